#include <cadcam/curves/isequal.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/offset/vx2dContourOffsetterImpl.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized" // in its headers
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/multi_polygon.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#pragma GCC diagnostic pop

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <vector>

namespace
{

using cadcam::vx2dContourOffsetterImpl::OffsetClosedContours;
using std::numbers::pi;
using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Contours = std::vector<Contour>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

Contour MakePolygon(std::vector<Point> corners)
{
    corners.push_back(corners.front());
    return Contour(corners);
}

Contour MakeSquare(const Point& corner, double side)
{
    return MakePolygon({corner, corner + Point{side, 0}, corner + Point{side, side}, corner + Point{0, side}});
}

/// Positive for an outline that runs counter-clockwise.
double GetArea(const Contour& contour)
{
    const Point origin = contour.GetStartPoint();
    double area = 0;
    for (const auto& element : contour.GetElements())
    {
        area += Cross(element->GetStartPoint() - origin, element->GetEndPoint() - origin) / 2;
        if (const auto* arc = dynamic_cast<const Arc*>(&*element))
        {
            const double sweep = arc->GetSweepAngle() * pi / 180;
            area += arc->GetRadius() * arc->GetRadius() * (sweep - std::sin(sweep)) / 2;
        }
    }
    return area;
}

double GetArea(const Contours& contours)
{
    double area = 0;
    for (const Contour& contour : contours)
        area += GetArea(contour);
    return area;
}

std::size_t CountLines(const Contours& contours)
{
    std::size_t lines = 0;
    for (const Contour& contour : contours)
        lines += static_cast<std::size_t>(std::ranges::count_if(
            contour.GetElements(), [](const auto& element) { return cadcam::vxGeometryUtils::IsLine(*element); }));
    return lines;
}

std::size_t CountArcs(const Contours& contours)
{
    std::size_t elements = 0;
    for (const Contour& contour : contours)
        elements += contour.GetElements().size();
    return elements - CountLines(contours);
}

/// The largest error in the distance between points of the moved outline and the old one.
double GetDistanceError(const Contours& moved, const Contours& contours, double distance)
{
    double error = 0;
    for (const Contour& loop : moved)
        for (const auto& element : loop.GetElements())
            for (const double parameter : {0.0, 0.1, 0.5, 0.9, 1.0})
            {
                const Point point = cadcam::vxGeometryEvaluator::GetPointFromParameter(*element, parameter);
                double squaredDistance = std::numeric_limits<double>::max();
                for (const Contour& contour : contours)
                    squaredDistance = std::min(squaredDistance,
                                               cadcam::vxMinSquaredDistance::Calculate(point, contour).squaredDistance);
                error = std::max(error, std::abs(std::sqrt(squaredDistance) - std::abs(distance)));
            }
    return error;
}

TEST(ContourOffsetter, OffsetsOutlines)
{
    const Contour square = MakeSquare({0, 0}, 10);
    const Contour clockwise = MakePolygon({{0, 0}, {0, 10}, {10, 10}, {10, 0}});
    const Contour hole = MakeSquare({3, 3}, 4);
    const Contour circle = tests::MakeContour(Arc({1, 2}, 5, 0, 360));
    // Two blocks with a bridge between them that is 2 wide.
    const Contour dumbbell = MakePolygon({{0, 0},
                                          {10, 0},
                                          {10, 4},
                                          {14, 4},
                                          {14, 0},
                                          {24, 0}, //
                                          {24, 10},
                                          {14, 10},
                                          {14, 6},
                                          {10, 6},
                                          {10, 10},
                                          {0, 10}});
    const Contour slot = tests::MakeContour(Line({0, 0}, {10, 0}),
                                            Arc({10, 2}, {10, 0}, {10, 4}, false),
                                            Line({10, 4}, {0, 4}),
                                            Arc({0, 2}, {0, 4}, {0, 0}, false));
    // Its inner corner is 2 away from the side opposite.
    const Contour notch = MakePolygon({{0, 0}, {4, 0}, {4, 4}, {0, 4}, {2, 2}});
    const Contour thereAndBack = MakePolygon({{0, 0}, {10, 0}});
    const Contour point = tests::MakeContour(cadcam::vx2dPoint<double>(3, 4));
    const double rim = 1 - pi / 4; // what a quarter of a circle leaves of its square

    const struct
    {
        const char* name;
        Contours contours;
        double distance;
        std::size_t loops;
        std::size_t lines;
        std::size_t arcs;
        double area;
    } cases[] = {
        {"square grows", {square}, 1, 1, 4, 4, 140 + pi},
        {"square shrinks", {square}, -1, 1, 4, 0, 64},
        {"clockwise square grows", {clockwise}, 1, 1, 4, 4, 140 + pi},
        {"square vanishes", {square}, -5, 0, 0, 0, 0},
        {"hole shrinks while the square grows", {square, hole}, 1, 2, 8, 4, 140 + pi - 4},
        {"hole grows", {hole, square}, -1, 2, 8, 4, 64 - 32 - pi},
        {"hole closes", {square, hole}, 2, 1, 4, 4, 180 + 4 * pi},
        {"only the corners of a frame are left", {square, MakeSquare({1, 1}, 8)}, -0.5, 4, 8, 4, 1 - pi / 4},
        {"frame vanishes", {square, MakeSquare({1, 1}, 8)}, -2, 0, 0, 0, 0},
        {"circle grows", {circle}, 1, 1, 0, 4, 36 * pi},
        {"circle shrinks", {circle}, -4, 1, 0, 4, pi},
        {"circle vanishes", {circle}, -5, 0, 0, 0, 0},
        {"slot grows", {slot}, 1, 1, 2, 4, 60 + 9 * pi},
        {"slot shrinks", {slot}, -1, 1, 2, 4, 20 + pi},
        {"dumbbell splits where nothing is left", {dumbbell}, -1, 2, 10, 4, 128 + 4 * rim},
        {"dumbbell closes its gaps", {dumbbell}, 2, 1, 6, 8, 28 * 14 - 32 * rim},
        {"squares with a common side shrink apart", {square, MakeSquare({10, 0}, 10)}, -1, 2, 8, 0, 128},
        {"squares with a common side grow together", {square, MakeSquare({10, 0}, 10)}, 1, 1, 6, 4, 260 + pi},
        {"squares that touch at a corner", {square, MakeSquare({10, 10}, 10)}, -1, 2, 8, 0, 128},
        {"squares that just meet", {square, MakeSquare({12, 0}, 10)}, 1, 1, 6, 8, 280 + 2 * pi},
        {"notch reaches the other side", {notch}, -1, 2, 6, 2, 1 - pi / 4 + std::pow(2 - std::numbers::sqrt2, 2) / 2},
        {"line there and back", {thereAndBack}, 1, 1, 2, 4, 20 + pi},
        {"line there and back has nothing to lose", {thereAndBack}, -1, 0, 0, 0, 0},
        {"point", {point}, 2, 1, 0, 4, 4 * pi},
        {"contour without elements", {Contour()}, 1, 0, 0, 0, 0},
    };
    for (const auto& [name, contours, distance, loops, lines, arcs, area] : cases)
    {
        SCOPED_TRACE(name);
        const Contours moved = OffsetClosedContours(contours, distance);
        EXPECT_EQ(moved.size(), loops);
        EXPECT_EQ(CountLines(moved), lines);
        EXPECT_EQ(CountArcs(moved), arcs);
        EXPECT_NEAR(GetArea(moved), area, 1e-9);
        EXPECT_TRUE(std::ranges::all_of(moved, &Contour::IsClosed));
    }
}

/// Round a centre, with corners at random distances and arcs between some of them. It may cross itself.
Contour MakeStar(tests::PlaneCurves& random, double smallest, double largest, double grid)
{
    std::vector<Point> corners;
    const std::size_t count = 3 + random.Choose(20);
    for (std::size_t i = 0; i < count; ++i)
    {
        const double angle =
            2 * pi * (static_cast<double>(i) + random.MakeNumber(0.1, 0.9)) / static_cast<double>(count);
        const double radius = random.MakeNumber(smallest, largest);
        const auto place = [grid](double value) { return grid > 0 ? std::round(value / grid) * grid : value; };
        const Point corner{place(radius * std::cos(angle)), place(radius * std::sin(angle))};
        if (corners.empty() || (corner != corners.back() && corner != corners.front()))
            corners.push_back(corner);
    }
    corners.push_back(corners.front());

    Contour star;
    for (std::size_t i = 1; i < corners.size(); ++i)
    {
        const Point way = corners[i] - corners[i - 1];
        const double bulge = random.MakeNumber(0.01, 0.6); // the tangent of a quarter of the sweep
        const double toCentre = (1 - bulge * bulge) / (4 * bulge);
        const bool isClockwise = random.Choose(2) == 0;
        const Point aside = (isClockwise ? -toCentre : toCentre) * Point{-way.y, way.x};
        if (random.Choose(2) == 0)
            star.PushBack(Line(corners[i - 1], corners[i]));
        else
            star.PushBack(Arc(0.5 * (corners[i - 1] + corners[i]) + aside, corners[i - 1], corners[i], isClockwise));
    }
    return star;
}

using BoostPoint = boost::geometry::model::d2::point_xy<double>;
using BoostPolygon = boost::geometry::model::polygon<BoostPoint, false>;

/// With short lines in the place of arcs.
BoostPolygon ConvertToBoost(const Contours& contours)
{
    BoostPolygon polygon;
    polygon.inners().resize(contours.size() - 1);
    for (std::size_t i = 0; i < contours.size(); ++i)
        for (const Point& point : cadcam::PolygonizeGeometry(contours[i], 1e-3).GetPoints())
            (i == 0 ? polygon.outer() : polygon.inners()[i - 1]).emplace_back(point.x, point.y);
    boost::geometry::correct(polygon);
    return polygon;
}

double GetAreaByBoost(const BoostPolygon& polygon, double distance)
{
    namespace buffer = boost::geometry::strategy::buffer;
    constexpr int PointsOfCircle = 180;
    boost::geometry::model::multi_polygon<BoostPolygon> moved;
    boost::geometry::buffer(polygon,
                            moved,
                            buffer::distance_symmetric<double>(distance),
                            buffer::side_straight(),
                            buffer::join_round(PointsOfCircle),
                            buffer::end_round(PointsOfCircle),
                            buffer::point_circle(PointsOfCircle));
    return boost::geometry::area(moved);
}

// On the grid, distances are such that many curves just touch, lie on each other or end on one another.
TEST(ContourOffsetter, AgreesWithBoostOnRandomOutlines)
{
    int compared = 0;
    for (std::uint32_t seed = 0; compared < 1000; ++seed)
    {
        tests::PlaneCurves random(seed);
        const double grid = random.Choose(2) == 0 ? 1 : 0;
        Contours contours = {MakeStar(random, 3, 10, grid)};
        if (random.Choose(3) == 0)
            contours.push_back(MakeStar(random, 1, 2, grid));
        const BoostPolygon polygon = ConvertToBoost(contours);
        if (!boost::geometry::is_valid(polygon))
            continue;
        ++compared;

        const double size = grid > 0 ? 0.5 * static_cast<double>(1 + random.Choose(6)) : random.MakeNumber(0.01, 4);
        const double distance = random.Choose(2) == 0 ? size : -size;
        SCOPED_TRACE(testing::Message() << "outline " << seed << " by " << distance);
        const Contours moved = OffsetClosedContours(contours, distance);
        double length = 0;
        for (const Contour& loop : moved)
            length += loop.GetLength();
        EXPECT_TRUE(std::ranges::all_of(moved, &Contour::IsClosed));
        EXPECT_LT(GetDistanceError(moved, contours, distance), 1e-5);
        EXPECT_NEAR(GetArea(moved), GetAreaByBoost(polygon, distance), 0.003 * length + 0.01);
    }
}

TEST(ContourOffsetter, TakesPointsCloseToEachOther)
{
    tests::PlaneCurves random(2);
    for (int turn = 0; turn < 2000; ++turn)
    {
        // The first one has points 6e-7 and 1e-7 before a corner.
        const double angle = turn == 0 ? 1 : random.MakeNumber(0, 2 * pi);
        const double gap = turn == 0 ? 6e-7 : std::pow(10, random.MakeNumber(-9, -5));
        const Point along{std::cos(angle), std::sin(angle)};
        const Point across{-along.y, along.x};
        const Point corner = 10.0 * along;
        const Contour square = MakePolygon(
            {{0, 0}, corner - gap * along, corner - (gap / 6) * along, corner, corner + 10.0 * across, 10.0 * across});
        const double distance = turn % 2 == 0 ? 1 : -1;
        ASSERT_NEAR(GetArea(OffsetClosedContours({square}, distance)), distance > 0 ? 140 + pi : 64, 1e-4) << turn;
    }
}

// Where two arcs touch, rounding may let their directions cross, and then there is more than half a turn to go round.
TEST(ContourOffsetter, GoesRoundTipsBetweenTouchingArcs)
{
    const Point tip{4, 5};
    for (int x = 1; x <= 12; ++x)
        for (int y = 1; y <= 12; ++y)
        {
            const Point arm{0.5 * x, 0.5 * y};
            const Point across{-arm.y, arm.x};
            const Point innerEnd = tip - arm + across;
            const Point outerEnd = tip + 1.5 * (across - arm);
            const Contours sickle = {tests::MakeContour(Arc(tip - arm, tip, innerEnd, false),
                                                        Line(innerEnd, outerEnd),
                                                        Arc(tip - 1.5 * arm, outerEnd, tip, true))};
            const Contours grown = OffsetClosedContours(sickle, 1);
            EXPECT_EQ(grown.size(), 1U) << x << ", " << y;
            EXPECT_LT(GetDistanceError(grown, sickle, 1), 1e-6) << x << ", " << y;
        }
}

// Outlines may cross themselves and each other, run back along themselves, or hold full circles.
TEST(ContourOffsetter, KeepsTheDistanceFromTangledOutlines)
{
    for (std::uint32_t seed = 0; seed < 1000; ++seed)
    {
        tests::PlaneCurves random(seed);
        Contours contours;
        for (std::size_t count = 1 + random.Choose(3); count > 0; --count)
        {
            contours.push_back(random.MakeContour(2 + random.Choose(8)));
            if (contours.back().GetEndPoint() != contours.back().GetStartPoint())
                contours.back().PushBack(Line(contours.back().GetEndPoint(), contours.back().GetStartPoint()));
        }
        const double size = random.Choose(3) == 0 ? 0.25 : std::pow(10, random.MakeNumber(-5, 1));
        const double distance = random.Choose(2) == 0 ? size : -size;
        SCOPED_TRACE(testing::Message() << "outlines " << seed << " by " << distance);
        const Contours moved = OffsetClosedContours(contours, distance);
        EXPECT_TRUE(std::ranges::all_of(moved, &Contour::IsClosed));
        EXPECT_LT(GetDistanceError(moved, contours, distance), 1e-6);
        EXPECT_TRUE(distance < 0 || !moved.empty());
    }
}

// Far from the origin the coordinates themselves are rough.
TEST(ContourOffsetter, WorksInAnySizeAndPlace)
{
    const struct
    {
        double scale;
        double place; ///< in sizes of the outline
        double precision;
    } cases[] = {
        {1e-9, 0, 1e-12}, {1e-6, 100, 1e-11}, {1, 1e3, 1e-11}, {1, 1e7, 1e-7}, {1e9, 0, 1e-12}, {1e100, 0, 1e-12}};
    for (const auto& [scale, place, precision] : cases)
    {
        SCOPED_TRACE(testing::Message() << scale << " at " << place);
        const auto move = [&](const Point& point) { return scale * (point + Point{place, -place}); };
        const Contours plate = {tests::MakeContour(Line(move({0, 0}), move({10, 0})),
                                                   Line(move({10, 0}), move({10, 6})),
                                                   Arc(move({5, 6}), move({10, 6}), move({0, 6}), false),
                                                   Line(move({0, 6}), move({0, 0}))),
                                tests::MakeContour(Arc(move({5, 5}), 2 * scale, 0, 360))};
        const Contours grown = OffsetClosedContours(plate, scale);
        EXPECT_EQ(grown.size(), 2U);
        EXPECT_NEAR(
            GetArea(grown) / (scale * scale), 60 + 22 + 12.5 * pi + 5 * pi + pi / 2 + pi / 2 - pi, 1e3 * precision);
        const Contours shrunk = OffsetClosedContours(plate, -scale);
        EXPECT_EQ(shrunk.size(), 2U);
        EXPECT_NEAR(GetArea(shrunk) / (scale * scale), 40 + 8 * pi - 9 * pi, 1e3 * precision);
    }
}

TEST(ContourOffsetter, CopiesWhatItCannotMove)
{
    const Contours square = {MakeSquare({0, 0}, 10)};
    const Contours farSquare = {MakeSquare({1e15, 0}, 10)};
    for (const auto& [contours, distance] :
         {std::pair(square, 0.0), std::pair(square, 1e-12), std::pair(square, -1e-13), std::pair(farSquare, 0.1)})
    {
        const Contours copy = OffsetClosedContours(contours, distance);
        ASSERT_EQ(copy.size(), 1U);
        EXPECT_TRUE(cadcam::IsEqual(copy[0], contours[0]));
        EXPECT_NE(&*copy[0].GetElements()[0], &*contours[0].GetElements()[0]);
    }
    EXPECT_TRUE(OffsetClosedContours({}, 1).empty());
}

TEST(ContourOffsetter, RefusesWhatEnclosesNothing)
{
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    constexpr double Nan = std::numeric_limits<double>::quiet_NaN();
    const Contour open(std::vector<Point>{{0, 0}, {10, 0}, {10, 10}});
    const Contour nearlyClosed(std::vector<Point>{{0, 0}, {10, 0}, {10, 10}, {0, 1e-15}});
    const Contour endless = MakePolygon({{0, 0}, {Infinity, 0}, {0, 1}});
    const Contour unknown = MakePolygon({{0, 0}, {Nan, 0}, {0, 1}});
    for (const Contour& contour : {open, nearlyClosed, endless, unknown})
        for (const double distance : {0.0, 1.0})
            EXPECT_THAT([&] { (void)OffsetClosedContours({MakeSquare({0, 0}, 1), contour}, distance); },
                        tests::Raises(0,
                                      u"cadcam::vx2dContourOffsetterImpl::ValidateInput: "
                                      u"Doesn't support open contours."));
    for (const double distance : {Infinity, -Infinity, Nan})
        EXPECT_THROW((void)OffsetClosedContours({MakeSquare({0, 0}, 1)}, distance), misc::vxRangeException<double>);
}

} // namespace
