/*
 * Posts two moves and compares the steps with a second path that lies beside the first.
 * PostToolpath makes the steps from one path, and MarkStrayingCuts then judges them against the
 * moves collected from the other, so the offset between the paths is known exactly.
 */
#include <post/toolpaths/tippath.h>

#include <tests/post/toolpaths/ToolpathJudge.h>

#include <misc/numbers/angles.h>

namespace
{

using namespace post;

/// A table that turns by 1.8 degrees takes the tip 0.012 mm outwards half the way, from steps that lie beside the path
/// already.
TEST(tippathTest, AddsWhatStepsLieBesideThePath)
{
    // The first axis turns about Z, so going from -0.9 to 0.9 degrees at radius 100 lifts the arc
    // 100 * (1 - cos 0.9°) = 0.012 above its chord.
    const vx5axMachDef machine(vx5axMachDef::TableTable, {{{.direction = {0, 0, 1}}, {.direction = {1, 0, 0}}}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    // With interpolation on, steps could be inserted between the two moves, and the count of 2
    // below would not hold.
    setup.parameters.interpolationStepEnable = setup.parameters.interpolationDistEnable = false;
    const auto solver = MakePoseSolver(machine, setup);
    for (const auto& [aside, leavesPath] : {std::pair{0.035, false}, {0.045, true}})
    {
        cadcam::vxToolPath turned;
        cadcam::vxToolPath wanted;
        for (const double degrees : {-0.9, 0.9})
        {
            const double angle = degrees * misc::RadiansPerDegree;
            const tests::Point out{std::cos(angle), std::sin(angle), 0};
            const tests::Point direction = cadcam::GetNormalized(out + tests::Point{0, 0, 1});
            const auto add = [&](cadcam::vxToolPath& toolpath, const tests::Point& place)
            { toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(place, direction, 800))); };
            add(turned, 100 * out);
            add(wanted, 100 * out - tests::Point{aside, 0, 0});
        }
        PostedSteps steps = PostToolpath(turned, *solver, {});
        ASSERT_EQ(steps.size(), 2);
        // The deviations add up to about 0.047 for the first pair and 0.057 for the second, so the
        // tolerance has to lie between them. Neither offset would show this without the arc.
        MarkStrayingCuts(steps, CollectSourceMoves(wanted, {}, false), *solver);
        EXPECT_EQ(steps.back().LeavesPath(), leavesPath) << aside;
    }
}

} // namespace
