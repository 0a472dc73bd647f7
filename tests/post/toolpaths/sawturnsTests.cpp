/*
 * Posts one path of upright moves on three machines whose saw has a fixed direction, and checks
 * that the table turns the part until each cut runs along it. Each case clones its machine, sets
 * the saw and divides turns at 5 degrees. ExpectToolpath judges the steps, then each pair of
 * neighbours is checked for its turn and its way.
 */
#include <tests/post/toolpaths/ToolpathJudge.h>

#include <post/kinematics/machinepoints.h>

#include <cadcam/values/vectors.h>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

/// The table turns, so that the saw cuts along the path with the one direction that it has.
TEST(sawturnsTest, TurnThePathToTheSaw)
{
    const RotaryAxis c = {.direction = {0, 0, 1}, .point = {310, 250, 0}};
    const RotaryAxis down = {.direction = {0, 0, -1}, .point = {-20, 30, 0}};
    const RotaryAxis b = {.direction = {0, 1, 0}, .point = {-15, 0, 80}};
    const struct
    {
        const char* name;
        vx5axMachDef machine;
        Point saw;
    } cases[] = {
        {"swivel head", {vx5axMachDef::TableHead, {c, b}}, {1, 0, 0}},
        {"table that turns the other way", {vx5axMachDef::TableHead, {down, b}}, {0, 2, 0}},
        {"trunnion", {vx5axMachDef::TableTable, {c, b}}, {-1, 1, 0}},
    };
    // Down into a cut with a sharp and a slight corner, back, and up again.
    const std::vector<Point> points = {
        {0, 0, 20}, {0, 0, 0}, {50, 0, 0}, {50, 40, 0}, {48, 80, 0}, {48, 10, 0}, {48, 10, 20}, {48, 10, 30}};
    // The corner at (50, 40, 0) turns by atan(2 / 40), about 2.9 degrees, which fits into one
    // step; the 90 degrees at (50, 0, 0) need at least 18.
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.name);
        const auto machine = test.machine.Clone();
        machine->SetDynamicDirection(misc::MakeAutoPointer<Point>(test.saw));
        PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        setup.parameters.interpolationStepEnable = true;
        setup.parameters.interpolationStep = 5;
        cadcam::vxToolPath toolpath;
        toolpath.SetUnits(machine->GetUnits());
        for (const Point& point : points)
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx3axMove>(point, Point{0, 0, 1}));
        const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {});
        tests::ExpectToolpath(toolpath, steps, *machine, setup, {.path = 0.35}); // with such steps
        ASSERT_GT(steps.size(), points.size());
        for (std::size_t index = 1; index < steps.size(); ++index)
        {
            EXPECT_LE(GetLargestTurn(steps[index - 1], steps[index]), 5 + 1e-9) << index;
            Point way = steps[index].GetToolpathPoint() - steps[index - 1].GetToolpathPoint();
            way.z = 0;
            // Plunging, rising and turning on the spot leave no way across the tool that could be
            // normalized below.
            if (GetSquaredLength(way) < 1e-12)
                continue;
            if (GetLargestTurn(steps[index - 1], steps[index]) > 1e-9) // a slight corner, just before it
            {
                // Turning while cutting is accepted on a short way only; on longer ones the axes
                // must stand still.
                EXPECT_LT(GetLength(way), 2.5) << index;
                continue;
            }
            const Point saw = vxMachDefUtils::GetDirectionOnPart(*machine, test.saw, steps[index - 1].GetAngles());
            EXPECT_LT(GetLength(saw - cadcam::GetNormalized(way)), 1e-9) << index;
        }
        // The way up gives no direction, so the table has to keep its angles there.
        EXPECT_NEAR(GetLargestTurn(steps.back(), steps[steps.size() - 3]), 0, 1e-9);
    }
}

} // namespace
