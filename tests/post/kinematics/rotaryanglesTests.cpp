#include <post/kinematics/rotaryangles.h>

#include <post/vxPostException.h>

#include <tests/post/kinematics/ForwardChain.h>
#include <tests/post/kinematics/TestMachines.h>
#include <tests/support/Exceptions.h>

#include <misc/numbers/angles.h>

#include <gtest/gtest.h>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

/// A direction may be off by what an angle loses when it is settled at a half turn.
constexpr double Slack = 2e-5;

bool AreSameAngles(std::span<const double> left, std::span<const double> right)
{
    return std::ranges::equal(
        left, right, [](double one, double other) { return misc::AngleDistance(one, other) < 0.002; });
}

template <class Solve>
void TryPoses(int axisCount, const Solve& solve)
{
    tests::RandomPoses poses;
    for (const auto& [name, machine] : tests::MakeMachines())
        for (int count = 0; count < 2000 && machine->GetRotaryAxes().size() == std::size_t(axisCount); ++count)
        {
            SCOPED_TRACE(name);
            const std::vector<double> angles = poses.PickAngles(*machine);
            solve(*machine, angles);
            if (testing::Test::HasFailure())
                return;
        }
}

TEST(rotaryanglesTest, GiveTheToolOfFourAxesItsDirection)
{
    TryPoses(1,
             [](const vxMachDef& machine, const std::vector<double>& angles)
             {
                 const Point direction = tests::PlaceTool(machine, 0, {}, angles).direction;
                 const double angle =
                     vxRotaryAngleUtils::Get4axAngle(static_cast<const vx4axMachDef&>(machine), direction, 1e-10);
                 EXPECT_LT(GetLength(tests::PlaceTool(machine, 0, {}, {&angle, 1}).direction - direction), Slack);
             });
}

TEST(rotaryanglesTest, GiveTheToolOfFiveAxesItsDirectionInBothWays)
{
    TryPoses(2,
             [](const vxMachDef& machine, const std::vector<double>& angles)
             {
                 const Point direction = tests::PlaceTool(machine, 0, {}, angles).direction;
                 const auto solutions =
                     vxRotaryAngleUtils::Get5axAngles(static_cast<const vx5axMachDef&>(machine), direction, {}, true);
                 for (const auto& solution : {solutions.first, solutions.second})
                     EXPECT_LT(GetLength(tests::PlaceTool(machine, 0, {}, solution).direction - direction), Slack);
                 EXPECT_TRUE(AreSameAngles(solutions.first, angles) || AreSameAngles(solutions.second, angles));
                 EXPECT_FALSE(AreSameAngles(solutions.first, solutions.second));
             });
}

TEST(rotaryanglesTest, GiveSawsTheirTwoDirectionsInBothWays)
{
    TryPoses(3,
             [](const vxMachDef& machine, const std::vector<double>& angles)
             {
                 const auto& saw = static_cast<const vx6axCSMachDef&>(machine);
                 const auto place = [&](std::span<const double> at)
                 { return tests::PlaceTool(machine, 0, {}, at, saw.GetSawDirection()); };
                 const tests::ToolPose pose = place(angles);
                 const auto solutions = vxRotaryAngleUtils::Get6axAngles(saw, pose.direction, pose.saw, true, 1e-10);
                 for (const auto& solution : {solutions.first, solutions.second})
                 {
                     EXPECT_LT(GetLength(place(solution).direction - pose.direction), Slack);
                     EXPECT_LT(GetLength(place(solution).saw - pose.saw), Slack);
                 }
                 EXPECT_TRUE(AreSameAngles(solutions.first, angles) || AreSameAngles(solutions.second, angles));
                 EXPECT_FALSE(AreSameAngles(solutions.first, solutions.second));
             });
}

} // namespace
