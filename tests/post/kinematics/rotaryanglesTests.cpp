/*
 * Checks the way back from a wanted tool direction to rotary angles. Random angles are turned into
 * a direction by the forward model PlaceTool, the solver finds angles for it, and the model places
 * the tool again; directions are compared, since two sets of angles can give the same one.
 * TryPoses feeds the first three tests with machines of one, two or three rotary axes. The later
 * tests use fixed machines for poses that leave an angle free or can't be reached.
 */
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

// Lists of unequal length differ. A direction that is off by 2e-5 can come from an angle off by
// about 0.00115 degrees, which stays under 0.002.
bool AreSameAngles(std::span<const double> left, std::span<const double> right)
{
    return std::ranges::equal(
        left, right, [](double one, double other) { return misc::AngleDistance(one, other) < 0.002; });
}

// Calls solve with 2000 random poses for each machine that has axisCount rotary axes; the loop's
// condition passes over the others. The callers cast the machine to a class by that count, so the
// two must match. It stops after the first failure, so one fault doesn't bring thousands of
// messages.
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
                 // The angles that made the direction have to be one of the two solutions. The two
                 // must also differ, as a solver that gave one way twice would pass the loop
                 // above.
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
                 const auto solutions =
                     vxRotaryAngleUtils::Get6axAngles(saw, pose.direction, pose.saw, true, {.pole = 1e-5});
                 for (const auto& solution : {solutions.first, solutions.second})
                 {
                     EXPECT_LT(GetLength(place(solution).direction - pose.direction), Slack);
                     EXPECT_LT(GetLength(place(solution).saw - pose.saw), Slack);
                 }
                 EXPECT_TRUE(AreSameAngles(solutions.first, angles) || AreSameAngles(solutions.second, angles));
                 EXPECT_FALSE(AreSameAngles(solutions.first, solutions.second));
             });
}

const RotaryAxis A = {.direction = {1, 0, 0}};
const RotaryAxis C = {.direction = {0, 0, 1}};
using enum RotaryAxis::Position;

TEST(rotaryanglesTest, TurnSawsOverAnUprightToolByTheLastAxis)
{
    for (const double spindle : {1, -1})
        for (const double third : {1, -1})
        {
            // With the tool upright, the first and third axes are parallel, so either could turn
            // the saw against the part. From {0, 1, 0}, the saw reaches {0.6, 0.8, 0} by about
            // -36.87 degrees around z, which is +36.87 around an axis that points down. A spindle
            // that points down needs A at a half turn as well.
            const vx6axCSMachDef machine({Table, Table, Head},
                                         {0, 1, 0},
                                         {C, A, {.direction = {0, 0, third}}},
                                         {.spindleDirection = {0, 0, spindle}, .mode = vxMachDef::Contour});
            const Point saw = {0.6, 0.8, 0};
            const auto solutions = vxRotaryAngleUtils::Get6axAngles(machine, {0, 0, 1}, saw, true, {});
            for (const auto& solution : {solutions.first, solutions.second})
            {
                const tests::ToolPose pose = tests::PlaceTool(machine, 0, {}, solution, {0, 1, 0});
                EXPECT_LT(GetLength(pose.direction - Point{0, 0, 1}), 1e-6) << spindle << ' ' << third;
                EXPECT_LT(GetLength(pose.saw - saw), 1e-6) << spindle << ' ' << third;
            }
        }
}

TEST(rotaryanglesTest, TellWhichAxisIsFree)
{
    const auto getState = [](const RotaryAxis& first, const RotaryAxis& second, const Point& direction)
    {
        // Validation is off because A before C would be refused: C lies along the spindle.
        const vx5axMachDef machine(vx5axMachDef::TableTable, {first, second}, {.validates = false});
        return vxRotaryAngleUtils::Get5axAngles(machine, direction, {}, true).state;
    };
    EXPECT_EQ(getState(C, A, {0, 0, 1}), AngleState::FirstAngleFree);
    // A slope of 1e-4 is about 0.0057 degrees and counts as upright; 1e-3, about 0.057 degrees,
    // doesn't.
    EXPECT_EQ(getState(C, A, {0, 1e-4, 1}), AngleState::FirstAngleFree);
    EXPECT_EQ(getState(C, A, {0, 1e-3, 1}), AngleState::Determined);
    // Here C turns the tool around itself, so the second angle is the one without effect.
    EXPECT_EQ(getState(A, C, {0, 0, 1}), AngleState::SecondAngleFree);
    const vx6axCSMachDef saw({Table, Table, Head}, {1, 0, 0}, {C, A, C}, {.mode = vxMachDef::Contour});
    const auto getStateOfSaw = [&saw](const Point& direction)
    { return vxRotaryAngleUtils::Get6axAngles(saw, direction, {1, 0, 0}, true, {}).state; };
    EXPECT_EQ(getStateOfSaw({0, 1e-4, 1}), AngleState::FirstAngleFree);
    EXPECT_EQ(getStateOfSaw({0, 1e-3, 1}), AngleState::Determined);
}

TEST(rotaryanglesTest, RefuseWhatTheMachineCantDo)
{
    // This axis leans 30 degrees from z, so turning around it tilts the tool by 60 degrees at
    // most; {1, 0, 0} would need 90.
    const RotaryAxis nutating = {.direction = {0, 0.5, 0.8660254037844386}};
    const vx4axMachDef fourAxes(Table, A);
    const vx5axMachDef fiveAxes(vx5axMachDef::TableTable, {C, nutating});
    const vx6axCSMachDef saw({Table, Head, Head}, {1, 0, 0}, {C, nutating, C}, {.mode = vxMachDef::Contour});
    using namespace vxRotaryAngleUtils;
    // Around A, the tool stays in the plane of y and z, which 0.1 in x leaves.
    EXPECT_THAT([&] { return Get4axAngle(fourAxes, {0.1, 0, 1}, 1e-10); },
                tests::Raises<vxPostException>(codes::UnsupportedMovement));
    EXPECT_THAT([&] { return Get5axAngles(fiveAxes, {1, 0, 0}, {}, true); },
                tests::Raises<vxPostException>(codes::UnsupportedMovement));
    EXPECT_THAT([&] { return Get6axAngles(saw, {1, 0, 0}, {0, 1, 0}, true, {}); },
                tests::Raises<vxPostException>(codes::NoSolutionForAngles));
    // The tool can stand upright here; it's the saw direction of no length that is refused.
    EXPECT_THAT([&] { return Get6axAngles(saw, {0, 0, 1}, {0, 0, 0}, true, {}); },
                tests::Raises<vxPostException>(codes::InvalidSawOrientation));
}

} // namespace
