#include <cadcam/offset/offsetprofile.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;
using Points = std::vector<Point>;

Points GetCorners(const Contour& contour)
{
    Points corners = {contour.GetStartPoint()};
    for (const auto& element : contour.GetElements())
        corners.push_back(element->GetEndPoint());
    return corners;
}

TEST(OffsetProfileContour, MovesAllButTheAxis)
{
    const Points inner = {{0, 1}, {4, 1}, {4, 19}, {0, 19}};
    struct Case
    {
        const char* name;
        Points profile;
        Points expected;
    };
    const Case cases[] = {
        {"open", {{0, 0}, {5, 0}, {5, 20}, {0, 20}}, inner},
        {"hollow", {{3, 0}, {5, 0}, {5, 20}, {3, 20}}, inner},
        {"clockwise", {{0, 20}, {5, 20}, {5, 0}, {0, 0}}, inner},
        {"closed along the axis", {{5, 0}, {5, 20}, {0, 20}, {0, 9}, {0, 0}, {5, 0}}, inner},
        {"beginning on the axis", {{0, 9}, {0, 0}, {5, 0}, {5, 20}, {0, 20}}, inner},
        {"closed ring", {{5, 0}, {9, 0}, {9, 20}, {5, 20}, {5, 0}}, {{6, 1}, {8, 1}, {8, 19}, {6, 19}, {6, 1}}},
        {"thin open ring", {{9, 0}, {9, 1.5}}, {{8, 0}, {8, 1.5}}},
        {"the same from the top", {{9, 1.5}, {9, 0}}, {{8, 1.5}, {8, 0}}},
    };
    for (const Case& tested : cases)
    {
        const Points moved =
            GetCorners(OffsetProfileContour(Contour(tested.profile), {.chordTolerance = 0.01, .distance = 1}));
        ASSERT_EQ(moved.size(), tested.expected.size()) << tested.name;
        for (std::size_t i = 0; i < moved.size(); ++i)
            EXPECT_NEAR(GetLength(moved[i] - tested.expected[i]), 0, 1e-9) << tested.name;
    }
}

TEST(OffsetProfileContour, KeepsArcsOnlyWhereNothingMoves)
{
    const Contour ball =
        tests::MakeContour(vx2dArc<double>({0, 5}, 5, 270, 90), Line({5, 5}, {5, 20}), Line({5, 20}, {0, 20}));
    EXPECT_EQ(tests::GetKinds(OffsetProfileContour(ball, {})), "ALL");

    const Contour smaller = OffsetProfileContour(ball, {.chordTolerance = 0.01, .distance = 1});
    for (const Point& corner : GetCorners(smaller))
        EXPECT_TRUE(corner.y > 5 || std::abs(GetLength(corner - Point{0, 5}) - 4) <= 0.011) << corner.x;

    const Contour larger = OffsetProfileContour(ball, {.chordTolerance = 0.01, .distance = -1});
    EXPECT_NEAR(larger.GetBoundingBox().max.x, 6, 1e-9);
    EXPECT_NEAR(larger.GetBoundingBox().max.y, 21, 1e-9);
    const auto hasOuterCorner = [](const Contour& profile)
    {
        return std::ranges::any_of(GetCorners(profile),
                                   [](const Point& corner) { return GetLength(corner - Point{6, 21}) < 1e-9; });
    };
    EXPECT_FALSE(hasOuterCorner(larger));
    EXPECT_TRUE(
        hasOuterCorner(OffsetProfileContour(ball, {.chordTolerance = 0.01, .distance = -1, .eliminateArcs = true})));

    EXPECT_THAT([&] { (void)OffsetProfileContour(ball, {.chordTolerance = 0.01, .distance = 5.1}); },
                tests::Raises<vxcadcamException>(codes::CantConnectContours));
}

/// A solid outline whose radius changes with every step.
Points MakeSteps(tests::PlaneCurves& random)
{
    double height = random.MakeNumber(-1, 1);
    Points points = {{0, height}};
    for (std::size_t steps = 2 + random.Choose(6); steps > 0; --steps)
    {
        const double radius = random.MakeNumber(1, 10);
        points.push_back({radius, height});
        height += random.MakeNumber(1, 5);
        points.push_back({random.Choose(2) == 0 ? radius : random.MakeNumber(1, 10), height});
    }
    points.push_back({0, height});
    return points;
}

TEST(OffsetProfileContour, LeavesWhatLiesDeepEnough)
{
    tests::PlaneCurves random(5);
    for (int turn = 0; turn < 300; ++turn)
    {
        const Contour profile(MakeSteps(random));
        const double inset = random.MakeNumber(0.001, 0.4);
        const Contour moved = OffsetProfileContour(profile, {.chordTolerance = 1e-6, .distance = inset});
        const auto isInside = [](const Point& point, const Contour& half)
        {
            vx2dPolyLine<double> closed(GetCorners(half));
            closed.Close();
            return GetPointLocation(point, closed, 0.0) == PointLocation::Inside;
        };
        for (int i = 0; i < 200; ++i)
        {
            const Point point{random.MakeNumber(0.001, 10), random.MakeNumber(-1, profile.GetEndPoint().y)};
            const double distance = std::sqrt(vxMinSquaredDistance::Calculate(point, profile).squaredDistance);
            if (std::abs(distance - inset) <= 1e-5)
                continue;
            ASSERT_EQ(isInside(point, moved), isInside(point, profile) && distance > inset) << turn;
        }
    }
}

} // namespace
} // namespace cadcam
