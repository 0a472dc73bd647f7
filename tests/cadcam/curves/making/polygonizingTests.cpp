/*
 * Checks how curves become polylines that stay within a tolerance. The plane tests compare exact
 * points for small cases, then measure random arcs by the length and height over their chords.
 * Others cover lists of contours, the count of lines an arc needs, and arcs and other curves in
 * space. Limits such as full circles, closed contours, vanishing lengths and unusable tolerances
 * have cases of their own.
 */
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dPoint.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Points = std::vector<Point>;
using tests::MakeContour;

Points Polygonize(const cadcam::vx2dGeometry<double>& curve, double tolerance = 0.01)
{
    return cadcam::PolygonizeGeometry(curve, tolerance).GetPoints();
}

TEST(PolygonizeGeometry, KeepsEndsAndDropsRepetitions)
{
    const Arc quarter({0, 0}, 1, 0, 90);
    EXPECT_EQ(Polygonize(cadcam::vx2dPoint<double>(1, 2)), (Points{{1, 2}}));
    EXPECT_EQ(Polygonize(Line({1, 2}, {1, 2 + 1e-13})), (Points{{1, 2}}));
    EXPECT_EQ(Polygonize(PolyLine({{0, 0}, {1e-13, 0}})), (Points{{0, 0}, {1e-13, 0}})); // as it was given
    // The middle of the quarter's single chord is 1 - cos 45 degrees = 0.29 away from the arc,
    // well within 1.
    EXPECT_EQ(Polygonize(quarter, 1), (Points{{1, 0}, {0, 1}}));
    // A circle gets two lines however large the tolerance is; with one, start and end would
    // coincide and nothing would be left.
    EXPECT_EQ(Polygonize(Arc({0, 0}, 1, 90, -360), 5), (Points{{0, 1}, {0, -1}, {0, 1}}));
    // A chord over 90 degrees is 0.293 off, just within 0.3, so the half circle takes two lines.
    EXPECT_EQ(Polygonize(Arc({0, 0}, 1, 360, 180), 0.3), (Points{{1, 0}, {0, 1}, {-1, 0}})); // exactly on the axes
    EXPECT_EQ(Polygonize(Arc({3, 4}, 1e-13, 0, 90)), (Points{{3, 4}}));
    EXPECT_EQ(Polygonize(Contour()), Points());
    // Inside a contour the near repetition {1e-13, 1} is dropped, unlike in the lone polyline
    // above, and joints between elements appear once.
    EXPECT_EQ(Polygonize(MakeContour(quarter, PolyLine({{0, 1}, {1e-13, 1}, {0, 2}}), Line({0, 2}, {0, 3})), 1),
              (Points{{1, 0}, {0, 1}, {0, 2}, {0, 3}}));
}

TEST(PolygonizeGeometry, ClosesWhatIsClosed)
{
    const Line there({0, 0}, {1, 0});
    // The last line is too short to add a point, yet the result must end exactly on its start and
    // not at {1e-13, 0}.
    EXPECT_EQ(Polygonize(MakeContour(there, Line({1, 0}, {1, 1}), Line({1, 1}, {1e-13, 0}), Line({1e-13, 0}, {0, 0}))),
              (Points{{0, 0}, {1, 0}, {1, 1}, {0, 0}}));
    EXPECT_EQ(Polygonize(MakeContour(there, Line({1, 0}, {1, 1}))), (Points{{0, 0}, {1, 0}, {1, 1}}));

    // A closed part leaves an open contour open, and a part without length leaves the others alone.
    const Contour loop = MakeContour(Line({1, 0}, {2, 0}), Line({2, 0}, {1, 0}));
    // The loop comes back to {1, 0}, which must stay although that point has been passed before.
    EXPECT_EQ(Polygonize(MakeContour(there, loop)), (Points{{0, 0}, {1, 0}, {2, 0}, {1, 0}}));
    EXPECT_EQ(Polygonize(MakeContour(there, MakeContour(Line({1, 0}, {1, 0})), Line({1, 0}, {1, 1}))),
              (Points{{0, 0}, {1, 0}, {1, 1}}));
}

TEST(PolygonizeGeometry, RefusesTolerancesThatTakeTooManyPoints)
{
    const auto message = u"cadcam::vx2dGeometryPolygonizer<double>::CompileArc: Polygonized arc size exceeded 1Gb "
                         u"memory.Polygonization tolerance is too small";
    // NaN compares false with every number, so a plain check for too small a value would let it
    // through.
    for (const double tolerance : {0.0, -1.0, 1e-11, std::nan("")})
        EXPECT_THAT([&] { Polygonize(Arc({0, 0}, 1, 0, 1), tolerance); }, tests::Raises(0, message));
}

TEST(PolygonizeGeometry, StaysWithinTheToleranceOfArcsWithNoMoreLinesThanNeeded)
{
    std::mt19937_64 random(1);
    const auto get = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    for (int turn = 0; turn < 2000; ++turn)
    {
        // Drawing the exponent spreads the radii evenly over the magnitudes from 0.001 to 10000;
        // the tolerance then runs from a ten-millionth of the radius up to the radius itself.
        const double radius = std::pow(10, get(-3, 4));
        const double tolerance = radius * std::pow(10, get(-7, 0));
        const Arc arc({get(-1e3, 1e3), get(-1e3, 1e3)}, radius, get(0, 360), get(-360, 360));
        const Points points = Polygonize(arc, tolerance);

        ASSERT_GE(points.size(), 2);
        EXPECT_EQ(points.front(), arc.GetStartPoint());
        EXPECT_EQ(points.back(), arc.GetEndPoint());
        double length = 0;
        double sagitta = 0;
        for (std::size_t next = 1; next < points.size(); ++next)
        {
            // Half a chord is radius * sin(a / 2) for the angle a it spans, which gives back the
            // arc above it and its height. At radius 1 and 60 degrees, half is 0.5, the arc 1.047
            // and the height 0.134. The limits keep asin and sqrt from returning NaN when rounding
            // puts half slightly above the radius.
            const double half = GetLength(points[next] - points[next - 1]) / 2;
            length += 2 * radius * std::asin(std::min(1.0, half / radius));
            sagitta = std::max(sagitta, radius - std::sqrt(std::max(0.0, radius * radius - half * half)));
        }
        // The arcs above the chords add up to the whole length if the points follow the arc
        // without gaps or detours.
        EXPECT_NEAR(length, arc.GetLength(), 1e-7 * radius + 1e-9);
        EXPECT_LE(sagitta, tolerance + 1e-9 * (1 + radius));
        const double angle = arc.GetLength() / radius / static_cast<double>(points.size()); // with one line more
        EXPECT_LE(radius * (1 - std::cos(angle / 2)), tolerance);
    }
}

TEST(PolygonizeContours, LeavesOutSinglePoints)
{
    const Contour line = MakeContour(Line({0, 0}, {1, 0}));
    // The empty contour and the one with a single point give no polyline, so results don't share
    // the indices of the input: the second result belongs to the fourth contour.
    const auto polyLines = cadcam::PolygonizeContours({Contour(), line, Contour(Points{{1, 2}}), line}, 0.01);
    ASSERT_EQ(polyLines.size(), 2);
    EXPECT_EQ(polyLines[1].GetPoints(), (Points{{0, 0}, {1, 0}}));
}

TEST(GetArcSegmentCount, HoldsInBothPrecisions)
{
    // The middle of a line over 60 degrees is 1 - cos 30 degrees away.
    EXPECT_EQ(cadcam::GetArcSegmentCount(0.13397459621, 1.0, 360.0), 7);
    // 1 - cos 30 degrees is 0.133974596215..., between this tolerance and the one above, so a
    // change in the last digit decides between six and seven lines.
    EXPECT_EQ(cadcam::GetArcSegmentCount(0.13397459622, 1.0, 360.0), 6);
    EXPECT_EQ(cadcam::GetArcSegmentCount(0.134F, 1.F, 360.F), 6);
    // Without a sweep there is still one line, so the count can serve as a divisor.
    EXPECT_EQ(cadcam::GetArcSegmentCount(0.1, 1.0, 0.0), 1);
    // One line may span 2 * acos(1 - 1e-11), about 8.94e-6 radians or 5.12e-4 degrees. The sweep
    // holds 5.6 of these, rounded up to 6.
    EXPECT_EQ(cadcam::GetArcSegmentCount(1e-5, 1e6, 0.00286), 6) << "almost straight";
    // A tolerance of zero gives a smallest angle instead of zero, which keeps a division by it
    // finite; float gets a larger one.
    EXPECT_EQ(cadcam::GetArcSegmentAngle(0.0, 1.0), 1e-12);
    EXPECT_EQ(cadcam::GetArcSegmentAngle(0.F, 1.F), 1e-6F);
    // Converting infinity to an integer is undefined in C++, so the count has to stop at the
    // largest value.
    EXPECT_EQ(cadcam::GetArcSegmentCount(1.0, 1.0, std::numeric_limits<double>::infinity()),
              std::numeric_limits<std::uint64_t>::max());
}

TEST(Polygonize3dGeometry, StaysWithinTheToleranceOfArcsAndKeepsEnds)
{
    using Space = cadcam::vxTPoint3d<float>;
    using SpaceArc = cadcam::vx3dArc<float>;
    constexpr float Tolerance = 0.01F;
    constexpr float Rounding = 1e-5F; // some units in the last place of 40
    const Space centre{10, 20, 30};
    const struct
    {
        // Centre, start vector, end vector and normal. The normal sets the direction and needn't
        // have length 1: {0, -2, 0} takes the quarter from x to z, {0, 2, 0} the other 270
        // degrees.
        SpaceArc arc;
        // One more than the lines. At radius 10 a line may span 5.125 degrees, so 90 degrees take
        // 18 lines and 19 points, and 270 degrees take 53 lines and 54 points. The arc with radius
        // 0.005 lies within the tolerance and keeps just its ends.
        std::size_t points;
        Space middle; ///< seen from the centre
    } cases[] = {
        {{centre, {10, 0, 0}, {0, 0, 10}, {0, -2, 0}}, 19, {std::sqrt(50.F), 0, std::sqrt(50.F)}},
        {{centre, {10, 0, 0}, {0, 0, 10}, {0, 2, 0}}, 54, {-std::sqrt(50.F), 0, -std::sqrt(50.F)}},
        {{centre, {0, 10, 0}, {0, -10, 0}, {0, 0, 1}}, 37, {-10, 0, 0}},
        {{centre, {0, 0.005F, 0}, {0, -0.005F, 0}, {0, 0, 1}}, 2, {}},
    };
    for (const auto& [arc, count, middle] : cases)
    {
        const auto points = cadcam::Polygonize3dGeometry(arc, Tolerance).GetPoints();
        ASSERT_EQ(points.size(), count);
        EXPECT_EQ(points.front(), arc.GetStartPoint());
        EXPECT_EQ(points.back(), arc.GetEndPoint());
        for (const Space& point : points)
            EXPECT_NEAR(GetLength(point - centre), GetLength(arc.GetStartVector()), Rounding);
        // With an odd count both indices name the same point. With an even one, such as 26 and 27
        // of 54, this is the middle of a chord, which may be off by the tolerance.
        const Space found = 0.5F * (points[(count - 1) / 2] + points[count / 2]) - centre;
        EXPECT_LE(GetLength(found - middle), Tolerance) << count;
    }
}

TEST(Polygonize3dGeometry, KnowsAllCurves)
{
    using Points3d = std::vector<cadcam::vxTPoint3d<float>>;
    const Points3d line = {{1, 2, 3}, {4, 5, 6}};
    const auto polygonize = [](const cadcam::vx3dGeometry<float>& curve)
    { return cadcam::Polygonize3dGeometry(curve, 0.01F).GetPoints(); };
    EXPECT_EQ(polygonize(cadcam::vx3dLine<float>(line[0], line[1])), line);
    EXPECT_EQ(polygonize(cadcam::vx3dLine<float>(line[0], line[0])), Points3d{line[0]});
    // A polyline keeps its repeated point, while the line without length above shrinks to one.
    EXPECT_EQ(polygonize(cadcam::vx3dPolyLine<float>({line[0], line[0], line[1]})),
              (Points3d{line[0], line[0], line[1]}));
    EXPECT_THAT([&] { polygonize(cadcam::vx3dPoint<float>(1, 2, 3)); }, tests::Raises(0, u"Not implemented"));

    using SpaceArc = cadcam::vx3dArc<float>;
    // A zero normal leaves the plane and direction of the arc open.
    EXPECT_THAT([&] { polygonize(SpaceArc({}, {1, 0, 0}, {0, 1, 0}, {})); }, tests::Raises(cadcam::codes::NullVector));
    EXPECT_THAT([&] { polygonize(SpaceArc({}, {std::nanf(""), 0, 0}, {0, 1, 0}, {0, 0, 1})); }, tests::Raises(0));
}

} // namespace
