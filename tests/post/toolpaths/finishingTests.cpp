/*
 * Checks the passes that run over a list of posted steps: unwinding angles, drawing the tool back
 * for large turns, joining toolpaths, dropping repeated steps and computing move times. Short
 * lists are built by hand and given to one pass, which changes them in place; the tests then
 * compare angles, counts or times. Passes that need a machine's geometry also get a pose solver,
 * so their results depend on the setup it was made from.
 */
#include <post/toolpaths/finishing.h>

#include <post/machines/vx5axMachDef.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/toolpaths/movetimes.h>

#include <gtest/gtest.h>

#include <limits>
#include <numbers>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

const RotaryAxis C = {.direction = {0, 0, 1}};
const RotaryAxis A = {.direction = {1, 0, 0}};

// The point serves for the machine and the part alike, so a case whose table carries the tip along
// has to build its step itself.
PostedStep MakeStep(double first, double second, const Point& point = {})
{
    return PostedStep(vxPosted5axMove({.point = point, .toolpathPoint = point}, {first, second}));
}

TEST(finishingTest, UnwindsAngles)
{
    // Whole turns are added until an angle is within half a turn of the unwound one before it.
    // From -170, 170 is 340 degrees away and becomes -190; the next -170 is 20 degrees from that
    // and stays. A difference of exactly 180, as from 10 to 190, is left alone.
    for (const auto& [angles, unwound] : {std::pair{std::array{350, 10, 20}, std::array{350, 370, 380}},
                                          std::pair{std::array{10, 190, 10}, std::array{10, 190, 10}},
                                          std::pair{std::array{10, 370, 0}, std::array{10, 10, 0}},
                                          std::pair{std::array{-170, 170, -170}, std::array{-170, -190, -170}}})
    {
        PostedSteps steps;
        // The second axis stays two turns up: the first step sets the level, and equal angles must
        // not be brought back to 0.
        for (const int angle : angles)
            steps.push_back(MakeStep(angle, 2 * 360));
        UnwindAngles(steps);
        for (std::size_t index = 0; index < steps.size(); ++index)
        {
            EXPECT_EQ(steps[index].GetAngles()[0], unwound[index]) << testing::PrintToString(angles);
            EXPECT_EQ(steps[index].GetAngles()[1], 720);
        }
    }
}

TEST(finishingTest, RetractsAtLargeTurnsOnly)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead, {C, A});
    const PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 50};
    // A height of 0 means that no retract is expected. The limit for a cut thus lies between 120
    // and 130 degrees, and a rapid move may turn by 130 without one.
    for (const auto& [turn, isRapid, height] : {std::tuple{120.0, false, 0.0}, // none
                                                std::tuple{130.0, true, 0.0},
                                                std::tuple{130.0, false, 100.0}})
    {
        const auto solver = MakePoseSolver(machine, setup);
        PostedSteps steps = {MakeStep(0, 0), MakeStep(0, 0)};
        solver->SetAngles(steps[0], std::array{0.0, 0.0});
        solver->SetAngles(steps[1], std::array{turn, 0.0});
        steps[1].SetRapid(isRapid);
        RetractAtLargeTurns(steps, *solver);
        if (height == 0)
        {
            EXPECT_EQ(steps.size(), 2);
            continue;
        }
        // Two steps go in between: the first draws back at the old angle, the second turns to the
        // new one away from the part. The checks below index them, so a wrong count has to end the
        // test.
        ASSERT_EQ(steps.size(), 4);
        EXPECT_EQ(steps[1].GetMoveType(), vxPostedMove::Retract);
        EXPECT_EQ(steps[2].GetMoveType(), vxPostedMove::ConnectionInClearanceArea);
        EXPECT_EQ(steps[1].GetAngles()[0], 0);
        EXPECT_EQ(steps[2].GetAngles()[0], turn);
        EXPECT_NEAR(steps[1].GetToolpathPoint().z, height, 1e-9);
    }
}

/// A table from 0 to 360 degrees can't go on from 31 to -83: it turns to 277, which is far.
TEST(finishingTest, RetractsBetweenToolpaths)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead,
                               {RotaryAxis{.direction = {0, 0, 1}, .minimum = 0, .maximum = 360}, A});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 50};
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    PostedSteps steps = {MakeStep(277, 0)};
    // Without the range, 277 could be taken as -83, only 114 degrees from 31 and too little for a
    // retract. Within 0 to 360 the turn is 246 degrees, so three steps join the one given.
    ContinueFrom(MakeStep(31, 0), steps, *MakePoseSolver(machine, setup));
    ASSERT_EQ(steps.size(), 4);
    EXPECT_TRUE(steps[1].IsRapid() && steps[2].IsRapid());
}

TEST(finishingTest, KeepsOneOfEqualSteps)
{
    // These steps differ in nothing but their place on the arc, so that place alone decides
    // whether both stay.
    const auto onArc = [](vxHelixFitInfo::Place place)
    {
        vxHelixFitInfo info;
        info.place = place;
        PostedStep step = MakeStep(1, 2);
        step.SetHelixFitInfo(misc::MakeAutoPointer<const vxHelixFitInfo>(info));
        return step;
    };
    using enum vxHelixFitInfo::Place;
    // Only neighbours are compared, within a tolerance: of the five steps the first three become
    // one, while the last stays although it equals the first, because (1, 3) lies between them.
    // The end of an arc survives after an inner move, but not after the arc's first.
    const struct
    {
        PostedSteps steps;
        std::size_t left;
    } cases[] = {{{}, 0},
                 {{MakeStep(1, 2)}, 1},
                 {{MakeStep(1, 2), MakeStep(1, 2), MakeStep(1 + 1e-13, 2), MakeStep(1, 3), MakeStep(1, 2)}, 3},
                 {{onArc(InnerMove), onArc(LastMove)}, 2},
                 {{onArc(FirstMove), onArc(LastMove)}, 1},
                 {{onArc(InnerMove), MakeStep(1, 2)}, 1}};
    for (const auto& [steps, left] : cases)
    {
        PostedSteps kept = steps;
        RemoveDuplicates(kept);
        EXPECT_EQ(kept.size(), left);
    }
}

/// Lengths and feed rates are per minute, times are in seconds.
TEST(movetimesTest, FollowTheTipOverThePart)
{
    const vx5axMachDef trunnion(vx5axMachDef::TableTable, {C, A});
    const vx5axMachDef fork(vx5axMachDef::HeadHead, {C, A});
    constexpr double Pi = 3.14159265358979323846;
    const struct
    {
        const char* name;
        const vx5axMachDef& machine;
        PostedStep previous;
        PostedStep next;
        double feedRate;
        bool isRapid;
        double toolLength;
        // The way that the time has to account for. A tip 10 from the axis of a table that turns
        // by 90 degrees draws an arc of 5 Pi over the part. Where the tip stays in place on the
        // part and in the machine, the turn counts as an arc of radius 30, whatever the tool
        // length: 90 degrees give 15 Pi, 180 give 30 Pi.
        double length;
    } cases[] = {
        {"a way", fork, MakeStep(0, 0), MakeStep(0, 0, {10, 0, 0}), 600, false, 0, 10},
        {"no feed rate", fork, MakeStep(0, 0), MakeStep(0, 0, {10, 0, 0}), 0, false, 0, 10},
        {"no rapid rate", fork, MakeStep(0, 0), MakeStep(0, 0, {10, 0, 0}), 0, true, 0, 10},
        {"nothing", fork, MakeStep(0, 0), MakeStep(0, 0), 600, false, 0, 0},
        {"a turning table", trunnion, MakeStep(0, 0, {10, 0, 0}), MakeStep(90, 0, {10, 0, 0}), 600, false, 0, 5 * Pi},
        {"a whole turn", trunnion, MakeStep(0, 0, {10, 0, 0}), MakeStep(360, 0, {10, 0, 0}), 600, false, 0, 20 * Pi},
        {"a head that holds nothing", fork, MakeStep(0, 0), MakeStep(90, 0), 600, false, 0, 15 * Pi},
        {"a table under the tip", trunnion, MakeStep(0, 0), MakeStep(180, 0), 600, false, 80, 30 * Pi},
        {"a table that takes the tip along, but for rounding",
         trunnion,
         MakeStep(0, 0, {10, 0, 0}),
         PostedStep(vxPosted5axMove({.point = {-10, 0, 0}, .toolpathPoint = {10 + 1e-8, 0, 0}}, {180, 0})),
         600,
         false,
         0,
         20},
        {"a turn beside the part",
         trunnion,
         PostedStep(
             vxPosted5axMove({.point = {100, 0, 0}, .toolpathPoint = {100, 0, 0}, .type = vxPostedMove::Retract}),
             1,
             true),
         PostedStep(vxPosted5axMove({.point = {-100, 0, 0},
                                     .toolpathPoint = {100.01, 0, 0},
                                     .type = vxPostedMove::ConnectionInClearanceArea},
                                    {180, 0}),
                    1,
                    true),
         600,
         true,
         0,
         200},
        {"half a turn in a short rapid move",
         fork,
         MakeStep(0, 0),
         MakeStep(180, 0, {10, 0, 0}),
         600,
         true,
         80,
         30 * Pi},
        {"a head about its tool", fork, MakeStep(0, 0), MakeStep(180, 0, {0, 0, 1e-11}), 600, false, 80, 30 * Pi},
        {"a feed rate that is no number",
         fork,
         MakeStep(0, 0),
         MakeStep(0, 0, {10, 0, 0}),
         std::numeric_limits<double>::quiet_NaN(),
         false,
         0,
         10}};
    for (const auto& each : cases)
    {
        PostingSetup setup{.parameters = vxQDLParam(each.machine.GetUnits()), .toolLength = each.toolLength};
        setup.dynamics.feedRate = 300;
        setup.dynamics.rapidRate = 9000;
        PostedSteps steps = {each.previous, each.next};
        // A time left from before must be cleared, as no move leads to the first step.
        steps[0].SetTime(7);
        steps[1].SetFeedRate(each.feedRate);
        steps[1].SetRapid(each.isRapid);
        ComputeMoveTimes(steps, *MakePoseSolver(each.machine, setup));
        // Comparing NaN with 0 gives false, so it falls back to the setup's rates just as 0 does.
        const double feedRate = each.feedRate > 0 ? each.feedRate : each.isRapid ? 9000 : 300;
        EXPECT_EQ(steps[0].GetTime(), 0) << each.name;
        EXPECT_EQ(steps[1].GetFeedRate(), feedRate) << each.name;
        // A length of 10 at 600 per minute takes 1 second, at the default 300 it takes 2.
        EXPECT_NEAR(steps[1].GetTime(), each.length / feedRate * 60, 1e-9) << each.name;
    }
}

} // namespace
