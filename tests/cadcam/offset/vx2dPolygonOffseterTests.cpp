/*
 * Checks the curves that GenerateOffset lays beside polylines at a given distance on one side. A
 * table of small figures fixes the kinds and the total length of the resulting elements. A second
 * test works on random closed polylines and checks both directions: each sampled point of the
 * offset has the wanted distance, and sampled points at that distance lie on the offset.
 */
#include <cadcam/offset/vx2dPolygonOffseter.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace cadcam::vx2dPolygonOffseter
{
namespace
{

using Contour = vx2dContour<double>;
using Point = vxTPoint2d<double>;
using PolyLine = vx2dPolyLine<double>;

constexpr double Pi = std::numbers::pi;

TEST(vx2dPolygonOffseter, FollowsOneSide)
{
    // It runs counterclockwise, so Side::Right is outside and Side::Left inside.
    const PolyLine square({{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}});
    struct Case
    {
        const char* name;
        std::vector<PolyLine> polyLines;
        double distance;
        Side side;
        // One letter for each element in order, L for a line and A for an arc. Around the square
        // the four sides keep their length of 10 and each corner adds a quarter circle of radius
        // 1, which gives 40 + 2 * Pi.
        std::string kinds;
        double length;
    };
    const Case cases[] = {
        {"nothing", {}, 1, Side::Right, "", 0},
        {"a line", {PolyLine({{0, 0}, {10, 0}})}, 1, Side::Right, "L", 10},
        {"around a square", {square}, 1, Side::Right, "LALALALA", 40 + 2 * Pi},
        {"within it", {square}, 1, Side::Left, "LLLL", 32},
        {"beyond its middle", {square}, 5.1, Side::Left, "", 0},
        {"no distance", {square}, 1e-13, Side::Left, "LLLL", 40},
        {"there and half way back", {PolyLine({{0, 0}, {10, 0}, {4, 0}})}, 1, Side::Right, "LAL", 16 + Pi},
        {"squares side by side",
         {square, PolyLine({{10, 2}, {20, 2}, {20, 8}, {10, 8}, {10, 2}})},
         1,
         Side::Left,
         "LLLLLLLL",
         32 + 24},
        {"two lines in one",
         {PolyLine({{0, 0}, {7, 7}}), PolyLine({{9, 9}, {3, 3}})},
         1,
         Side::Right,
         "LL",
         13 * std::numbers::sqrt2},
    };
    for (const Case& tested : cases)
    {
        const Contour offset = GenerateOffset(tested.polyLines, tested.distance, tested.side);
        EXPECT_EQ(tests::GetKinds(offset), tested.kinds) << tested.name;
        EXPECT_NEAR(offset.GetLength(), tested.length, 1e-9) << tested.name;
    }
    // The table sees only kinds and lengths, so position and direction are checked here on the
    // first side.
    const Contour inner = GenerateOffset({square}, 1, Side::Left);
    EXPECT_NEAR(GetLength(inner.GetElements()[0]->GetStartPoint() - Point{1, 1}), 0, 1e-9);
    EXPECT_NEAR(GetLength(inner.GetElements()[0]->GetEndPoint() - Point{9, 1}), 0, 1e-9) << "it keeps the direction";

    EXPECT_THAT([&] { (void)GenerateOffset({square}, -1, Side::Left); },
                tests::Raises<vxcadcamException>(codes::NegativeOffset));
    // The distance is negative here too, yet the error expected is the one about crossovers.
    EXPECT_THAT([&] { (void)GenerateOffset({square}, -1, Side::Left, LineCrossovers::Kept); },
                tests::Raises<vxcadcamException>(codes::LineCrossoversKept));
}

/// Whether both sides of closed polylines together are all points at the distance.
TEST(vx2dPolygonOffseter, KeepsExactlyItsDistance)
{
    tests::PlaneCurves curves(17, 10);
    for (int turn = 0; turn < 1000; ++turn)
    {
        PolyLine polyLine = curves.MakePolyLine(2 + curves.Choose(8));
        polyLine.Close();
        const double distance = curves.MakeNumber(0.1, 3);
        // Points at the distance lie on both sides of the polyline, so the search for missing ones
        // below needs both offsets in one contour.
        Contour offset = GenerateOffset({polyLine}, distance, Side::Left);
        for (const auto& element : GenerateOffset({polyLine}, distance, Side::Right).GetElements())
            offset.PushBack(element);

        const auto getDistance = [](const Point& point, const vx2dGeometry<double>& curve)
        { return std::sqrt(vxMinSquaredDistance::Calculate(point, curve).squaredDistance); };
        // No offset point may be nearer or farther than the distance. The parameters close to 0
        // and 1 catch curves that are cut too late where they meet others.
        for (const auto& element : offset.GetElements())
            for (const double parameter : {0.001, 0.3, 0.7, 0.999})
                ASSERT_NEAR(getDistance(vxGeometryEvaluator::GetPointFromParameter(*element, parameter), polyLine),
                            distance,
                            1e-7)
                    << turn;
        for (const auto& line : polyLine.GetLines())
            for (int i = 0; i < 20; ++i)
            {
                const Point way = line.GetEndPoint() - line.GetStartPoint();
                // Steps through the middles of twenty equal parts of the line and goes sideways by
                // the distance, to the left for even i and to the right for odd i.
                const Point beside = line.GetStartPoint() + (i + 0.5) / 20 * way +
                                     (i % 2 == 0 ? distance : -distance) / GetLength(way) * Point{-way.y, way.x};
                // The point is at the distance from its own line, so it can only be too near to
                // another part of the polyline. Such points don't belong to the offset and are
                // skipped.
                const bool isOffset = getDistance(beside, polyLine) > distance - 1e-10;
                ASSERT_TRUE(!isOffset || getDistance(beside, offset) <= 1e-7) << turn;
            }
    }
}

} // namespace
} // namespace cadcam::vx2dPolygonOffseter
