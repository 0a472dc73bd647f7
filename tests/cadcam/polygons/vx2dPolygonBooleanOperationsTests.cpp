/*
 * Checks intersection, difference, symmetric difference and union of closed outlines, both for
 * polylines and for contours with arcs. The first tests compare areas and lengths worked out by
 * hand; the last two draw many shapes and compare the results with what must hold for areas and
 * for single points. Areas and point counts both rest on direction: an outline has a negative
 * signed area and a hole a positive one. Within a set of outlines, nesting makes holes, while a
 * single outline that runs over itself keeps whatever it runs around.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/polygons/vx2dPolygonBooleanOperations.h>

#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/making/polylinepoints.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/polygons/orienting.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <numeric>

namespace
{

using enum cadcam::vx2dBooleanOperation;
using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Operation = cadcam::vx2dBooleanOperation;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using PolyLines = std::vector<PolyLine>;
namespace Booleans = cadcam::vx2dPolygonBooleanOperations;

// The tests use the value of an operation as an index into arrays of four, so the values have to
// be 0 to 3: 0 is the intersection, 1 the difference, 2 the symmetric difference and 3 the union.
constexpr Operation Operations[] = {Intersection, Difference, SymmetricDifference, Union};

PolyLine MakeBox(const Point& min, const Point& max)
{
    return PolyLine({min, {max.x, min.y}, max, {min.x, max.y}, min});
}

/// Positive for outer boundaries, negative for holes.
std::vector<double> GetAreas(const PolyLines& boundaries)
{
    std::vector<double> areas;
    // The sign is turned round because GetSignedArea is negative for outlines. A square of side 2
    // with a hole of side 1 gives {4, -1}.
    for (const PolyLine& boundary : boundaries)
        areas.push_back(-cadcam::GetSignedArea(boundary));
    return areas;
}

double GetArea(const PolyLines& boundaries)
{
    // Holes count as negative, so the plain sum is the area covered: 4 - 1 = 3 for a square with a
    // hole.
    const std::vector<double> areas = GetAreas(boundaries);
    return std::accumulate(areas.begin(), areas.end(), 0.0);
}

TEST(PolygonBooleanOperations, CombineAreas)
{
    const PolyLine square = MakeBox({0, 0}, {2, 2});
    const PolyLine overlapping = MakeBox({1, 1}, {3, 3});
    const PolyLine inner = MakeBox({0.5, 0.5}, {1.5, 1.5});
    const PolyLine beside = MakeBox({2, 0}, {3, 2});
    const PolyLine away = MakeBox({5, 5}, {6, 6});
    // Areas are compared as lists, so the number of boundaries and their order matter as well.
    // Boxes all run the same way, yet a box inside another of the same set counts as a hole:
    // nesting decides, not direction. The symmetric difference leaves pieces that share an edge
    // apart, as in {4, 2} for "side by side", where the union joins them to {6}.
    const struct
    {
        const char* name;
        PolyLines first;
        PolyLines second;
        std::vector<double> areas[4]; ///< for each operation, in the order of their numbers
    } cases[] = {
        {"overlapping", {square}, {overlapping}, {{1}, {3}, {3, 3}, {7}}},
        {"one inside the other", {square}, {inner}, {{1}, {4, -1}, {4, -1}, {4}}},
        {"side by side", {square}, {beside}, {{}, {4}, {4, 2}, {6}}},
        {"apart", {square}, {away}, {{}, {4}, {4, 1}, {4, 1}}},
        {"nothing second", {square}, {}, {{}, {4}, {4}, {4}}},
        {"nothing first", {}, {square}, {{}, {}, {4}, {4}}},
        {"neighbours in one set", {square, beside}, {overlapping}, {{2}, {4}, {4, 2}, {8}}},
        {"hole filled", {square, inner}, {inner}, {{}, {4, -1}, {4, -1, 1}, {4}}},
        {"island in a hole",
         {square, inner, MakeBox({0.75, 0.75}, {1.25, 1.25})},
         {away},
         {{}, {4, -1, 0.25}, {4, -1, 0.25, 1}, {4, -1, 0.25, 1}}},
    };
    for (const auto& c : cases)
        for (const Operation operation : Operations)
            EXPECT_EQ(GetAreas(Booleans::ApplyToPolyLines(c.first, c.second, operation)),
                      c.areas[static_cast<std::size_t>(operation)])
                << c.name << static_cast<int>(operation);

    // The union of the two squares has eight corners, two of them where the sides cross, and the
    // first point is repeated at the end to close it: 9.
    EXPECT_EQ(Booleans::ApplyToPolyLines({square}, {overlapping}, Union).at(0).GetPoints().size(), 9);
}

TEST(PolygonBooleanOperations, KeepOutlinesThatMeetThemselves)
{
    // The areas are those of everything an outline runs around. The two triangles of the crossing
    // outline run opposite ways and would cancel out in a signed sum, but count 1 + 1 = 2. The way
    // to the hole and back adds nothing, so 16 - 4 = 12 is left. The square passed twice counts 4,
    // not 8, and the line at the end of the last one has no area.
    const struct
    {
        const char* name;
        PolyLine outline;
        double area;
    } cases[] = {
        {"crosses itself", PolyLine({{0, 0}, {2, 2}, {2, 0}, {0, 2}, {0, 0}}), 2},
        {"goes to its hole and back",
         PolyLine({{0, 0}, {4, 0}, {4, 4}, {0, 4}, {0, 0}, {1, 1}, {1, 3}, {3, 3}, {3, 1}, {1, 1}, {0, 0}}),
         12},
        {"runs around twice", PolyLine({{0, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}}), 4},
        {"ends in a line", PolyLine({{-1, 0}, {0, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}, {-1, 0}}), 4},
    };
    for (const auto& c : cases)
    {
        // The first box touches none of the outlines and adds 1 to a union; the second encloses
        // them all and has an area of 10 * 10 = 100. Each outline thus takes part once as the
        // first operand and once as the second.
        const PolyLine away = MakeBox({9, 9}, {10, 10});
        const PolyLine around = MakeBox({-5, -5}, {5, 5});
        EXPECT_NEAR(GetArea(Booleans::ApplyToPolyLines({c.outline}, {away}, Union)), c.area + 1, 1e-12) << c.name;
        EXPECT_NEAR(GetArea(Booleans::ApplyToPolyLines({c.outline}, {around}, Intersection)), c.area, 1e-12) << c.name;
        EXPECT_NEAR(GetArea(Booleans::ApplyToPolyLines({around}, {c.outline}, Difference)), 100 - c.area, 1e-12)
            << c.name;
    }
}

TEST(PolygonBooleanOperations, JoinWhatLiesSideBySide)
{
    // A gap or an overlap of 1e-8 has to be taken for a shared edge: the union is one piece and
    // the intersection is empty, even where the boxes really overlap by a strip 1e-8 wide. Turning
    // the boxes makes their coordinates inexact, so the edges no longer match to the last digit.
    // The second box is the lower one, so its side covers only a part of the other's.
    for (const double gap : {0.0, 1e-8, -1e-8})
        for (int angle = 0; angle < 90; ++angle)
        {
            PolyLine first = MakeBox({0, 0}, {2, 2});
            PolyLine second = MakeBox({2 + gap, 0.3}, {3, 1.7});
            cadcam::RotatePolyline(first, angle);
            cadcam::RotatePolyline(second, angle);
            EXPECT_EQ(Booleans::ApplyToPolyLines({first}, {second}, Union).size(), 1) << gap << ' ' << angle;
            EXPECT_EQ(Booleans::ApplyToPolyLines({first}, {second}, Intersection).size(), 0) << gap << ' ' << angle;
        }
}

TEST(PolygonBooleanOperations, KeepArcs)
{
    Contour disc;
    disc.PushBack(Arc({0, 0}, 1, 0, 360));
    // The box covers the right half of the disc. What remains is the left half circle, of length
    // pi, and three sides of the box, 3 + 2 + 3 = 8.
    const Contour box(MakeBox({0, -1}, {3, 1}));
    const std::vector<Contour> united = Booleans::Apply({disc}, {box}, Union, 1e-5);
    ASSERT_EQ(united.size(), 1);
    EXPECT_TRUE(united[0].IsClosed());
    EXPECT_NEAR(united[0].GetLength(), std::numbers::pi + 8, 1e-4);
    // The total length would come out nearly the same if the half circle were left as short lines,
    // so the arcs are measured on their own.
    double lengthOfArcs = 0;
    for (const auto& curve : united[0].GetElements())
        lengthOfArcs += cadcam::vxGeometryUtils::IsArc(*curve) ? curve->GetLength() : 0;
    EXPECT_NEAR(lengthOfArcs, std::numbers::pi, 0.05); // the lines at its ends stay
}

TEST(PolygonBooleanOperations, TakeTheSameArcForOneWhereverItBegins)
{
    Contour disc;
    disc.PushBack(Arc({0, 0}, 10, 0, 360));
    Contour turned;
    // It is the same circle, but its start lies elsewhere. If the two were cut into chords at
    // different points, thin slivers would remain in the difference, which therefore has to be
    // empty.
    turned.PushBack(Arc({0, 0}, 10, 45, 360));
    EXPECT_EQ(Booleans::Apply({disc}, {turned}, Difference, 1e-5).size(), 0);
    const std::vector<Contour> united = Booleans::Apply({disc}, {turned}, Union, 1e-5);
    ASSERT_EQ(united.size(), 1);
    EXPECT_NEAR(united[0].GetLength(), 20 * std::numbers::pi, 1e-3);
    // A circle left as chords could have the right length too; the small number of elements shows
    // that arcs have come back.
    EXPECT_LT(united[0].GetElements().size(), 10);

    const Contour box(MakeBox({0, 0}, {2, 2}));
    // A tolerance far larger than the box, or one that is no number, must not make the box vanish.
    for (const double tolerance : {100.0, std::numeric_limits<double>::quiet_NaN()})
        EXPECT_EQ(Booleans::Apply({box}, {}, Union, tolerance).size(), 1);
}

TEST(PolygonBooleanOperations, RefuseWhatTheyDontKnow)
{
    const PolyLines squares = {MakeBox({0, 0}, {2, 2})};
    // The nearest values on either side of the valid ones, 0 to 3.
    for (const int number : {-1, 4})
        EXPECT_THAT([&] { return Booleans::ApplyToPolyLines(squares, squares, static_cast<Operation>(number)); },
                    tests::Raises(0, u"Operation is not defined."));

    const PolyLine open({{0, 0}, {1, 0}, {1, 1}});
    EXPECT_THAT([&] { return Booleans::ApplyToPolyLines({open}, squares, Union); },
                tests::Raises(cadcam::codes::OpenPolyLine));

    // 1e308 is finite, but still too large to calculate with, and is refused just like a
    // coordinate that is no number.
    for (const double coordinate : {std::numeric_limits<double>::quiet_NaN(), 1e308})
    {
        const PolyLine unusable({{0, 0}, {1, 0}, {1, coordinate}, {0, 1}, {0, 0}});
        EXPECT_THAT([&] { return Booleans::ApplyToPolyLines(squares, {unusable}, Union); },
                    tests::Raises(0, u"Exception from boost::geometry: Coordinates are out of range"));
    }
}

/// Closed outlines of lines and arcs that don't cross themselves, and others that touch them or lie along them.
class Shapes
{
public:
    explicit Shapes(double scale) : m_curves(7, scale) {}

    Contour MakeShape()
    {
        // Draws rings until one passes IsSimple; nothing limits the number of attempts.
        for (;;)
            if (Contour shape = MakeRing(); IsSimple(shape))
                return shape;
    }

    /// Lies on an edge of the shape, or on a part of it, on either side.
    Contour MakeNeighbour(const Contour& shape)
    {
        const auto& elements = shape.GetElements();
        for (;;)
        {
            const auto& edge = *elements[m_curves.Choose(elements.size())];
            // Half of the choices take the whole edge, so that the ends coincide too. Otherwise
            // the start is drawn from parameters 0 to 0.4 and the end from 0.6 to 1, so they can't
            // meet or change places.
            const bool isWhole = m_curves.Choose(2) == 0;
            const Point start = isWhole ? edge.GetStartPoint() : GetPointOn(edge, m_curves.MakeNumber(0, 0.4));
            const Point end = isWhole ? edge.GetEndPoint() : GetPointOn(edge, m_curves.MakeNumber(0.6, 1));
            const Point corner = m_curves.MakePoint();
            Contour neighbour;
            if (cadcam::vxGeometryUtils::IsArc(edge))
            {
                // With the centre and direction of the edge, the new arc lies on the same circle
                // and covers the same side of it, not the rest of the circle.
                const auto& arc = dynamic_cast<const Arc&>(edge);
                neighbour.PushBack(Arc(arc.GetCenter(), start, end, arc.IsClockwise()));
            }
            else
                neighbour.PushBack(Line(start, end));
            neighbour.PushBack(Line(end, corner));
            neighbour.PushBack(Line(corner, start));
            if (IsSimple(neighbour))
                return neighbour;
        }
    }

private:
    static Point GetPointOn(const cadcam::vx2dGeometry<double>& curve, double parameter)
    {
        return cadcam::vxGeometryEvaluator::GetPointFromParameter(curve, parameter);
    }

    /// Thin shapes are no use: what lies inside can't be told from what lies on the boundary.
    bool IsSimple(const Contour& shape) const
    {
        const double scale = m_curves.GetScale();
        // The outline is divided by the scale before it is measured, so that the limit of 0.01
        // means the same for every size. At scale 1e5 it stands for a real area of 0.01 * 1e10 =
        // 1e8.
        PolyLine lines = cadcam::PolygonizeGeometry(shape, 1e-4 * scale);
        for (Point& point : lines.GetPoints())
            point = 1 / scale * point;
        return std::abs(cadcam::GetSignedArea(lines)) > 0.01 &&
               !cadcam::vx2dSelfIntersectionChecker::HasSelfIntersection(lines);
    }

    Contour MakeRing()
    {
        const std::size_t count = 3 + m_curves.Choose(6);
        std::vector<Point> corners;
        for (std::size_t index = 0; index < count; ++index)
            corners.push_back(m_curves.MakePoint());
        // Repeating the first corner lets the loop below make the closing edge like the others.
        corners.push_back(corners.front());
        Contour ring;
        // Equal corners in a row are passed over, as an edge between them would have no length and
        // an arc no direction.
        for (std::size_t next = 1; next < corners.size(); ++next)
            if (corners[next - 1] != corners[next])
                ring.PushBack(MakeEdge(corners[next - 1], corners[next]));
        return ring;
    }
    Contour::Element MakeEdge(const Point& start, const Point& end)
    {
        if (m_curves.Choose(3) != 0)
            return misc::MakeAutoPointer<Line>(start, end);
        // A centre on the perpendicular through the middle of the edge is equally far from both
        // ends. From (0, 0) to (2, 0) with the factor 0.5 it is (1, 1). The cross product there is
        // -2, so the arc isn't clockwise and takes the shorter way, a quarter of a circle. With
        // this choice no arc exceeds a half circle.
        const Point way = end - start;
        const Point centre = 0.5 * (start + end) + m_curves.MakeNumber(-2, 2) * Point{-way.y, way.x};
        return misc::MakeAutoPointer<Arc>(centre, start, end, Cross(end - centre, start - centre) > 0);
    }

    mutable tests::PlaneCurves m_curves;
};

/// 1 inside the areas, and 0 outside.
int CountAreasAround(const Point& point, const PolyLines& boundaries)
{
    // Each outline around the point adds 1 and each hole takes 1 away: on an island in a hole that
    // is 1 - 1 + 1 = 1. Boundaries that overlap or lack their outline give 2 or -1, which the
    // comparisons with true and false also reject.
    int count = 0;
    for (const PolyLine& boundary : boundaries)
        if (cadcam::GetPointLocation(point, boundary, 0.0) == cadcam::PointLocation::Inside)
            count += cadcam::GetSignedArea(boundary) < 0 ? 1 : -1;
    return count;
}

TEST(PolygonBooleanOperations, KeepEveryPart)
{
    for (const double scale : {1e-6, 1.0, 1e5})
    {
        Shapes shapes(scale);
        tests::PlaneCurves numbers(3, scale);
        const double tolerance = 1e-4 * scale;
        for (int turn = 0; turn < 300; ++turn)
        {
            SCOPED_TRACE(testing::Message() << "scale " << scale << ", turn " << turn);
            const double angle = turn % 2 == 0 ? 0 : numbers.MakeNumber(0, 6); // most shared edges aren't exact then
            const cadcam::vxMatrix<double, 3, 3> rotation(
                {std::cos(angle), -std::sin(angle), 0, std::sin(angle), std::cos(angle), 0, 0, 0, 1});
            const Contour shape = shapes.MakeShape();
            const Contour first = cadcam::TransformContour(shape, rotation);
            // Together with the angle, the turns go through four cases: separate shapes unturned
            // and turned, then a shape and its neighbour unturned and turned. Both get the same
            // rotation, so the shared edge stays shared except for rounding.
            const Contour second =
                cadcam::TransformContour(turn % 4 < 2 ? shapes.MakeShape() : shapes.MakeNeighbour(shape), rotation);

            PolyLines results[4];
            for (const Operation operation : Operations)
                results[static_cast<int>(operation)] =
                    cadcam::PolygonizeContours(Booleans::Apply({first}, {second}, operation, tolerance), tolerance);

            PolyLine inputs[] = {cadcam::PolygonizeGeometry(first, tolerance),
                                 cadcam::PolygonizeGeometry(second, tolerance)};
            // Drawn shapes may run either way, but GetArea and CountAreasAround take the direction
            // as the mark of a hole, so the inputs have to run like outlines first.
            for (PolyLine& input : inputs)
                cadcam::Orient(input, true);
            // Boundaries may be off by about the tolerance along their whole length. At scale 1
            // with lengths of 6 and 4 this allows 2 * 1e-4 * 10 = 0.002.
            const double wrongArea = 2 * tolerance * (first.GetLength() + second.GetLength());
            const double firstArea = GetArea({inputs[0]});
            const double secondArea = GetArea({inputs[1]});
            // The other three areas follow from this one: the difference loses the common part
            // once, the symmetric difference loses it from both shapes, and the union must not
            // count it twice.
            const double common = GetArea(results[0]);
            EXPECT_NEAR(GetArea(results[1]), firstArea - common, wrongArea);
            EXPECT_NEAR(GetArea(results[2]), firstArea + secondArea - 2 * common, wrongArea);
            EXPECT_NEAR(GetArea(results[3]), firstArea + secondArea - common, wrongArea);

            for (int count = 0; count < 30; ++count)
            {
                const Point point{scale * numbers.MakeNumber(-2, 2), scale * numbers.MakeNumber(-2, 2)};
                const auto isNear = [&](const Contour& contour)
                {
                    // Squares are compared, so this means nearer than three tolerances. There the
                    // approximated boundaries may rightly disagree about the side, and such points
                    // are left out.
                    return cadcam::vxMinSquaredDistance::Calculate(point, contour).squaredDistance <
                           9 * tolerance * tolerance;
                };
                if (isNear(first) || isNear(second))
                    continue;
                const bool isInFirst = CountAreasAround(point, {inputs[0]}) == 1;
                const bool isInSecond = CountAreasAround(point, {inputs[1]}) == 1;
                EXPECT_EQ(CountAreasAround(point, results[0]), isInFirst && isInSecond);
                EXPECT_EQ(CountAreasAround(point, results[1]), isInFirst && !isInSecond);
                EXPECT_EQ(CountAreasAround(point, results[2]), isInFirst != isInSecond);
                EXPECT_EQ(CountAreasAround(point, results[3]), isInFirst || isInSecond);
            }
        }
    }
}

// Adds up the signed angles under which the edges are seen from the point, and divides by a full
// turn. From the middle of a square, four edges of 90 degrees give 1, or -1 if it runs clockwise;
// from outside they cancel to 0; running around twice gives 2. The outline must be closed, and the
// point must not lie on it, where the angle is undefined.
int CountTurnsAround(const Point& point, const PolyLine& outline)
{
    double angle = 0;
    for (std::size_t end = 1; end < outline.GetPoints().size(); ++end)
    {
        const Point from = outline.GetPoints()[end - 1] - point;
        const Point to = outline.GetPoints()[end] - point;
        angle += std::atan2(Cross(from, to), from.x * to.x + from.y * to.y);
    }
    return static_cast<int>(std::lround(angle / (2 * std::numbers::pi)));
}

TEST(PolygonBooleanOperations, KeepWhatOutlinesRunAround)
{
    tests::PlaneCurves curves(5);
    constexpr double Tolerance = 1e-4;
    for (int turn = 0; turn < 400; ++turn)
    {
        Contour contour = curves.MakeContour(2 + curves.Choose(5));
        // ApplyToPolyLines refuses open outlines, so a contour that ends elsewhere is closed by a
        // line.
        if (contour.GetStartPoint() != contour.GetEndPoint())
            contour.PushBack(Line(contour.GetEndPoint(), contour.GetStartPoint()));
        const PolyLine outline = cadcam::PolygonizeGeometry(contour, Tolerance);
        // A union with nothing only sorts out the outline itself: crossing parts become separate
        // boundaries and holes.
        const PolyLines united = Booleans::ApplyToPolyLines({outline}, {}, Union);
        for (int count = 0; count < 30; ++count)
        {
            const Point point{curves.MakeNumber(-2, 2), curves.MakeNumber(-2, 2)};
            // The square of 1e-3, which is ten times the tolerance of the outline.
            if (cadcam::vxMinSquaredDistance::Calculate(point, outline).squaredDistance < 1e-6)
                continue;
            // Any number of turns other than 0 counts as inside, in either direction, and must be
            // covered exactly once.
            EXPECT_EQ(CountAreasAround(point, united), CountTurnsAround(point, outline) != 0) << turn;
        }
    }
}

} // namespace
