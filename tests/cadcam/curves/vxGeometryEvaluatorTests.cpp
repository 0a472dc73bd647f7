/*
 * Checks the mapping between a parameter and a point on a curve, where 0 is the start and 1 the
 * end. Lines and arcs go on beyond that range; along a contour the parameter is the share of the
 * whole length.
 */
#include <cadcam/curves/vxGeometryEvaluator.h>

#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace
{

using namespace cadcam::vxGeometryEvaluator;

using Line = cadcam::vx2dLine<double>;
using Arc = cadcam::vx2dArc<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Contour = cadcam::vx2dContour<double>;
using Geometry = cadcam::vx2dGeometry<double>;

constexpr double Tolerance = 1e-12;

void ExpectNear(const Point& actual, const Point& expected)
{
    EXPECT_NEAR(actual.x, expected.x, Tolerance);
    EXPECT_NEAR(actual.y, expected.y, Tolerance);
}

/// A line of length 3, a half circle of length pi, and a line of length 1.
Contour Hook()
{
    Contour hook;
    hook.PushBack(Line({0, 0}, {3, 0}));
    hook.PushBack(Arc({3, 1}, 1, 270, 180));
    hook.PushBack(Line({3, 2}, {2, 2}));
    return hook;
}

TEST(vxGeometryEvaluator, ProlongsLinesAndArcs)
{
    EXPECT_EQ(GetPointFromParameter(Line({1, 1}, {2, 3}), 2), (Point{3, 5}));
    // Twice the sweep of 90 degrees ends at 180; below, -1 turns the sweep of -90 round to 90.
    ExpectNear(GetPointFromParameter(Arc({0, 0}, 1, 0, 90), 2), {-1, 0});
    ExpectNear(GetPointFromParameter(Arc({0, 0}, 1, 0, -90), -1), {0, 1});
}

TEST(vxGeometryEvaluator, MeasuresContoursByLength)
{
    const Contour hook = Hook();
    const double length = hook.GetLength();
    // The length is 4 + pi. Way 3 is the joint of line and arc, 3 + pi / 2 the middle of the arc,
    // and length - 1 its end.
    const struct
    {
        double way;
        Point point;
    } cases[] = {
        {1.5, {1.5, 0}}, {3, {3, 0}}, {3 + std::acos(-1) / 2, {4, 1}}, {length - 1, {3, 2}}, {length - 0.5, {2.5, 2}}};
    for (const auto& [way, point] : cases)
    {
        ExpectNear(GetPointFromParameter(hook, way / length), point);
        EXPECT_NEAR(GetParameterFromPoint(hook, point), way / length, Tolerance);
    }
}

} // namespace
