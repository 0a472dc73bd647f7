/*
 * Checks the search for the point of a line, arc, polyline or contour that is nearest to a given
 * point. In the plane, Calculate stops at the ends of a curve and tells the squared distance, the
 * parameter, the point and the index of the element, which ExpectNearest compares together. In
 * space, CalculateToLine prolongs the line instead, and two further functions only tell whether
 * points lie within a distance of a polyline.
 */
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <cadcam/curves/visitgeometry.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace
{

using namespace cadcam::vxMinSquaredDistance;

using Point = cadcam::vxTPoint2d<double>;
using SpacePoint = cadcam::vxTPoint3d<float>;
using Line = cadcam::vx2dLine<double>;
using Arc = cadcam::vx2dArc<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Contour = cadcam::vx2dContour<double>;

constexpr double Tolerance = 1e-14; // some units in the last place of numbers below 10

void ExpectNearest(const Nearest<Point>& actual, double squaredDistance, double parameter, const Point& point,
                   std::size_t element = 0)
{
    EXPECT_NEAR(actual.squaredDistance, squaredDistance, Tolerance);
    EXPECT_NEAR(actual.parameter, parameter, Tolerance);
    EXPECT_NEAR(actual.point.x, point.x, Tolerance);
    EXPECT_NEAR(actual.point.y, point.y, Tolerance);
    EXPECT_EQ(actual.element, element);
}

TEST(vxMinSquaredDistance, StopsAtTheEndsOfALine)
{
    const Line line({0, 0}, {2, 0});
    ExpectNearest(Calculate({0, 1}, Line({-1, 0}, {1, 0})), 1, 0.5, {0, 0});
    ExpectNearest(Calculate({-1, 1}, line), 2, 0, {0, 0});
    ExpectNearest(Calculate({3, 0}, line), 1, 1, {2, 0});
    // A line without length is treated as its point, with parameter 0.
    ExpectNearest(Calculate({3, 0}, Line({2, 0}, {2, 0})), 1, 0, {2, 0});
}

TEST(vxMinSquaredDistance, LooksFromTheCentreOfAnArc)
{
    const Arc quarter({0, 0}, 1, 0, 90);
    const double half = std::sqrt(0.5);
    // The point is sqrt(8) from the centre and the radius is 1, so the rest is the distance, met
    // at 45 degrees.
    ExpectNearest(Calculate({2, 2}, quarter), std::pow(1 - std::sqrt(8), 2), 0.5, {half, half});
    // Straight below the centre lies outside the sweep, so the ends compete: 1 + 4 = 5 to the
    // start against 9 to the end.
    ExpectNearest(Calculate({0, -2}, quarter), 5, 0, {1, 0});
    ExpectNearest(Calculate({0, -2}, Arc({0, 0}, 1, 0, -90)), 1, 1, {0, -1});
    ExpectNearest(Calculate({-1, -1}, quarter), 5, 1, {0, 1}); // both ends are as far
    ExpectNearest(Calculate({0, 2}, Arc({0, 0}, 1, 0, 0)), 5, 0, {1, 0});

    const Arc tiny({0, 0}, 1e-7, 0, 90);
    // The point lies about 0.6 degrees before the start. Its squared distances are 1e-18 to the
    // start and about 2e-14 to the end, far too small for a fixed tolerance to choose between
    // them.
    EXPECT_EQ(Calculate({1e-7, -1e-9}, tiny).parameter, 0);
}

TEST(vxMinSquaredDistance, NamesTheNearestElement)
{
    // Stays open: three sides, and none from the last corner back to the first.
    const std::vector<Point> square = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    ExpectNearest(Calculate({0.5, 0.5}, PolyLine(square)), 0.25, 0.5, {0.5, 0}); // the first of equally near ones
    ExpectNearest(Calculate({0.25, 2}, PolyLine(square)), 1, 0.75, {0.25, 1}, 2);
    ExpectNearest(Calculate({0.25, 2}, Contour(square)), 1, 0.75, {0.25, 1}, 2);
    ExpectNearest(Calculate({4, 4}, PolyLine({{1, 0}})), 25, 0, {1, 0});

    Contour nested;
    nested.PushBack(Contour());
    nested.PushBack(Contour(square));
    // The element counts in the outer contour, while the parameter is still that of the single
    // side within the nested one.
    ExpectNearest(Calculate({0.25, 2}, nested), 1, 0.75, {0.25, 1}, 1);
}

TEST(vxMinSquaredDistance, RefusesWhatHasNoPoints)
{
    EXPECT_THAT([] { (void)Calculate({0, 0}, Contour()); },
                tests::Raises(0,
                              u"cadcam::vxMinSquaredDistance::CalculateToGeometry: "
                              u"Impossible to calculate distance to empty contour"));
    EXPECT_THAT([] { (void)Calculate({0, 0}, PolyLine()); },
                tests::Raises(0,
                              u"cadcam::vxMinSquaredDistance::CalculateToGeometry: "
                              u"Impossible to calculate distance to epmty polyline"));
    // Without a direction a line can't be prolonged, so this is refused, unlike a line of one
    // point in the plane.
    EXPECT_THAT([] { (void)CalculateToLine({0, 0, 0}, {1, 1, 1}, {1, 1, 1}); },
                tests::Raises(0,
                              u"cadcam::vxMinSquaredDistance::CalculateToLine: "
                              u"Impossible to calculate distance to degenerate line"));
}

TEST(vxMinSquaredDistance, ProlongsALineInSpace)
{
    const Nearest<SpacePoint> nearest = CalculateToLine({5, 1, 0}, {0, 0, 0}, {1, 0, 0});
    EXPECT_EQ(nearest.squaredDistance, 1);
    EXPECT_EQ(nearest.parameter, 5);
    EXPECT_EQ(nearest.point, (SpacePoint{5, 0, 0}));
}

TEST(vxMinSquaredDistance, FindsPointsNearAPolyLine)
{
    using SpaceLine = cadcam::vx3dPolyLine<float>;
    const SpaceLine corner({{0, 0, 0}, {4, 0, 0}, {4, 4, 0}});
    EXPECT_TRUE(IsPointNearPolyLine({2, 0, 0.5F}, corner, 0.5F)); // exactly as far as allowed
    EXPECT_FALSE(IsPointNearPolyLine({2, 0, 0.5F}, corner, 0.49F));
    // Each coordinate is within 0.5 of the corner (4, 0), but the distance is sqrt(0.32), about
    // 0.57.
    EXPECT_FALSE(IsPointNearPolyLine({4.4F, -0.4F, 0}, corner, 0.5F)); // the box of the reach meets the line
    // A single point makes no segment, so nothing is near it, not even the point itself.
    EXPECT_FALSE(IsPointNearPolyLine({0, 0, 0}, SpaceLine({{0, 0, 0}}), 1));

    // Only the vertices count: halfway between these two, the line is about 1.5 away from the
    // corner's sides.
    EXPECT_TRUE(AreVerticesNearPolyLine(SpaceLine({{1, 0.1F, 0}, {4, 3, 0.1F}}), corner, 0.2F));
    EXPECT_FALSE(AreVerticesNearPolyLine(SpaceLine({{1, 0.1F, 0}, {2, 2, 0}}), corner, 0.2F));
    // Without vertices there is none that could be too far away.
    EXPECT_TRUE(AreVerticesNearPolyLine(SpaceLine(), SpaceLine(), 0));
}

} // namespace
