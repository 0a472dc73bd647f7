/*
 * Checks how posted steps are brought within the travel of rotary axes, either by adding whole
 * turns to the angles or by drawing the tool back, unwinding the axis and returning. The smaller
 * tests turn hand-picked C angles into steps with MakeSteps, pass them to the function under test
 * and compare the outcome with worked values. The last two tests build a toolpath from known axis
 * values, run it through PostToolpath, and hold the result against the toolpath, the rules in
 * ExpectNoSurprise and the limits.
 */
#include <tests/post/toolpaths/ToolpathJudge.h>

#include <post/moves/limits.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/keeplimits.h>
#include <post/toolpaths/rewinding.h>
#include <post/vxPostException.h>

#include <misc/numbers/angles.h>

#include <limits>
#include <numbers>

namespace
{

using namespace post;
using tests::Point;
using enum vxPostedMove::Type;

// Neither axis sets its travel here. MakeMachine limits C, and other tests set limits on their own
// machines.
const RotaryAxis C = {.direction = {0, 0, 1}};
const RotaryAxis B = {.direction = {0, 1, 0}};

PostingSetup MakeSetup(const vxMachDef& machine)
{
    // The parameters take the machine's units, so distances need no conversion. The offset differs
    // in each coordinate, so that a swapped or dropped component would show in the poses.
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .offset = {1, 2, -3}, .toolLength = 80};
    // Linear travel is left out of the limits, so a test that doesn't set it can't fail because of
    // it. DrawsTheToolBackAsFarAsTheMachineGoes switches to all limits.
    setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
    setup.parameters.interpolationDistEnable = false;
    return setup;
}

/// One axis winds on and on, while the others wander about.
cadcam::vxToolPath MakeWindingToolpath(const vxMachDef& machine, const PostingSetup& setup, std::size_t winding,
                                       double turns, std::mt19937& random)
{
    // Degrees per move. Five turns give 1800 / 8 = 225 moves, the last of them 1792 degrees from
    // the first.
    constexpr double Step = 8;
    std::uniform_real_distribution<double> pick(-1, 1);
    Point values = {300 * pick(random), 300 * pick(random), 300 * pick(random)};
    // The third angle of a six-axis machine starts at that axis's maximum and stays there unless
    // it is the winding one. The other angles start between 20 and 60 degrees, whatever the limits
    // are, so the posting has to find the turn that fits.
    const bool isFixed = machine.GetMachineType() == vxMachDef::SixAxis;
    std::vector<double> angles;
    for (const RotaryAxis& axis : machine.GetRotaryAxes())
        angles.push_back(isFixed && angles.size() == 2 ? axis.maximum : 20 + 40 * std::abs(pick(random)));
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(machine.GetUnits());
    for (double way = 0; way < 360 * std::abs(turns); way += Step)
    {
        // The move is made from the pose and not from the angles, so the winding has to be worked
        // out again when the toolpath is posted.
        toolpath.AddMove(tests::MakeMove(machine, tests::GetPose(machine, setup, values, angles)));
        values = values + Point{pick(random), pick(random), pick(random)};
        // The sign of turns gives the direction, while the loop counts the way without a sign.
        angles[winding] += std::copysign(Step, turns);
    }
    return toolpath;
}

/// While the tool is in a cut, all axes go a short way at a time. Before an axis turns further, the tool is drawn back
/// along its axis, and it comes back the same way. Once it is out of the part, it may go aside.
void ExpectNoSurprise(const PostedSteps& steps, const vxMachDef& machine, const PostingSetup& setup)
{
    // Works out where the tool really is from the axis values of a step, so the checks below hold
    // for heads and tables alike.
    const auto getPose = [&](const PostedStep& step)
    { return tests::GetPose(machine, setup, step.GetPoint(), step.GetAngles()); };
    // Steps are compared in pairs, so fewer than two steps pass unchecked. A failed assertion
    // leaves just this function, which is why callers wrap it in ASSERT_NO_FATAL_FAILURE.
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        const PostedStep& previous = steps[index - 1];
        const PostedStep& step = steps[index];
        SCOPED_TRACE(testing::Message() << "step " << index << " of type " << step.GetMoveType());
        // The largest change of a single axis between the two steps, not the sum over the axes.
        double turn = 0;
        for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
            turn = std::max(turn, std::abs(step.GetAngles()[axis] - previous.GetAngles()[axis]));
        const bool isThroughAir = previous.GetMoveType() == Retract && step.GetMoveType() == ConnectionInClearanceArea;
        ASSERT_TRUE(isThroughAir || turn <= 30) << turn;
        const Point way = getPose(step).tip - getPose(previous).tip;
        const Point direction = getPose(step).direction;
        // Of several retracts in a row, the first is measured, since a later one need not cover
        // the full distance by itself. The approach is measured whatever comes before it.
        if ((step.GetMoveType() == RewindRetract && !tests::IsRetract(previous.GetMoveType())) ||
            step.GetMoveType() == RewindApproach)
        {
            // Splits the way of the tip into a part along the tool and a remainder across it. The
            // part along the tool must be about 100 or more, positive when drawing back and
            // negative when returning, and the remainder must be nearly nothing. The tolerance
            // grows with the distance, because a small error in direction moves the tip further
            // aside on a longer way.
            const double distance = Dot(way, direction);
            const double tolerance = std::abs(distance) * tests::Exactness().direction;
            ASSERT_GT(step.GetMoveType() == RewindRetract ? distance : -distance, 100 - tolerance);
            ASSERT_LT(GetLength(way - distance * direction), tolerance);
            ASSERT_EQ(turn, 0);
        }
        if (step.GetMoveType() == Rewind)
        {
            // While an axis unwinds, the linear axes stand still, so the point has to be exactly
            // the same and not just close.
            ASSERT_EQ(step.GetPoint(), previous.GetPoint());
        }
    }
}

/// The tool stands upright beside the C axis of a table, and goes round with it.
PostedSteps MakeSteps(const PoseSolver& solver, const std::vector<double>& angles)
{
    // The steps are numbered from 0 in the order of the angles, and no angles give no steps. B
    // stays at 0, so C alone decides whether limits are kept.
    PostedSteps steps;
    for (const double angle : angles)
    {
        PostedStep step(vxPosted5axMove({.toolpathPoint = {50, 0, 10}, .type = Contour}, {}), steps.size());
        solver.TurnTool(step, std::array{angle, 0.0});
        steps.push_back(step);
    }
    return steps;
}

vx5axMachDef MakeMachine(double minimum, double maximum)
{
    // C comes first in the list, so index 0 below is the table axis, and so is the first angle of
    // a step.
    vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    machine.GetRotaryAxes()[0].minimum = minimum;
    machine.GetRotaryAxes()[0].maximum = maximum;
    return machine;
}

std::vector<double> GetAngles(const PostedSteps& steps)
{
    std::vector<double> angles;
    for (const PostedStep& step : steps)
        angles.push_back(step.GetAngles()[0]);
    return angles;
}

TEST(rewindingTest, ShiftsAngles)
{
    using Angles = std::vector<double>;
    // Climbs by 990 degrees, more than the 720 of travel it is tried with, so no shift by whole
    // turns can make it fit.
    const Angles climb = {10, 190, 370, 550, 700, 880, 1000};
    const struct
    {
        const char* name;
        double minimum;
        double maximum;
        Angles angles;
        Angles expected; ///< empty for what can't be brought within the limits
        bool rewinds = true;
        // In "at the limit", 700 to 880 would pass 720. The cut goes on to 720, the tool is drawn
        // back there, C unwinds to 360, the tool returns, and the rest follows one turn lower: 880
        // becomes 520 and 1000 becomes 640. In "by one shift", 400 and 500 would also fit as 40
        // and 140, but the lowest fit, two turns down, is expected. Angles that fit already stay
        // as they are, as in "inside".
        PostingSetup::AngleMode mode = PostingSetup::AngleMode::AsComputed;
    } cases[] = {{"nothing", -360, 360, {}, {}},
                 {"inside", -360, 360, {0, 100}, {0, 100}},
                 {"by one shift, as low as possible", -360, 360, {400, 500}, {-320, -220}, false},
                 {"just inside", -360, 360, {0, 360.00009}, {0, 360.00009}},
                 {"a locked axis", 90, 90, {-270, -270}, {90, 90}},
                 {"a locked axis that would have to turn", 90, 90, {90, 91}, {}},
                 {"too short a travel", -100, 100, {0, 90, 120}, {}},
                 {"no rewinding wanted", 0, 720, climb, {}, false},
                 {"at the limit", 0, 720, climb, {10, 190, 370, 550, 700, 720, 720, 360, 360, 520, 640}},
                 {"down, and from the limit", 0, 360, {0, -90}, {360, 270}},
                 {"given out in one turn", 0, 360, {350, 370}, {350, 370}, true, PostingSetup::AngleMode::From0To360},
                 {"given out in a turn outside", 0, 360, {10, -10}, {}, true, PostingSetup::AngleMode::From180To180}};
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        const vx5axMachDef machine = MakeMachine(each.minimum, each.maximum);
        PostingSetup setup = MakeSetup(machine);
        setup.parameters.retractAndRewindEnable = each.rewinds;
        // Unwinds in a single step, so the expected angles hold one 360 after 720 instead of a row
        // of small turns.
        setup.parameters.retractAndRewindAngleEnable = false;
        setup.angleModes[0] = each.mode;
        const auto solver = MakePoseSolver(machine, setup);
        PostedSteps steps = MakeSteps(*solver, each.angles);
        const bool isInside = KeepRotaryLimits(steps, *solver);
        // An empty expectation means failure, except where there were no angles to begin with: no
        // steps are within the limits.
        EXPECT_EQ(isInside, each.angles.empty() || !each.expected.empty());
        // On failure the steps must come back unchanged, not half shifted.
        EXPECT_EQ(GetAngles(steps), isInside ? each.expected : each.angles);
    }
}

TEST(rewindingTest, TellsHowFarLimitsAreExceeded)
{
    const vx5axMachDef machine = MakeMachine(0, 360);
    PostingSetup setup = MakeSetup(machine);
    setup.parameters.retractDistForLargeAngleChange = 0;
    const auto solver = MakePoseSolver(machine, setup);
    // Three angles lie above 360 and one below 0. The report must give the extremes, 400 and -20,
    // as angles and not as the excess over the limit.
    const PostedSteps steps = MakeSteps(*solver, {10, 370, 400, 380, -20});
    try
    {
        CheckLimits(steps, *solver);
        FAIL();
    }
    catch (const vxPostException& error)
    {
        EXPECT_EQ(error.GetErrorCode(), codes::LimitsExceeded);
        // The linear axes take indexes 0 to 2 of the report, so C is found at 3.
        EXPECT_EQ(error.GetLimitsReport().axes[3].highestAboveMaximum, 400);
        EXPECT_EQ(error.GetLimitsReport().axes[3].lowestBelowMinimum, -20);
        EXPECT_NE(error.GetMessage().View().find(u"set retract_dist_for_large_angle_change"),
                  std::u16string_view::npos);
    }
}

/// Between two cuts, if there is a place from which the next cut can go on to its end.
TEST(rewindingTest, ChoosesItsPlace)
{
    using Types = std::vector<vxPostedMove::Type>;
    const struct
    {
        const char* name;
        double maximum;
        Types types;  ///< of steps 60 degrees apart
        Types around; ///< of the moves before the tool is drawn back and after it comes back
    } cases[] = {
        {"the retract", 600, {Contour, ExitMacro, Retract, Approach, Contour, Contour}, {Retract, Approach}},
        {"the exit", 600, {Contour, ExitMacro, EntryMacro, Contour, Contour, Contour}, {ExitMacro, EntryMacro}},
        {"the safe connection",
         600,
         {Contour, ConnectionInClearanceArea, ConnectionOutsideClearanceArea, Contour, Contour, Contour},
         {ConnectionInClearanceArea, ConnectionOutsideClearanceArea}},
        {"none with too little travel",
         360,
         {Contour, Retract, Approach, Contour, Contour, Contour},
         {Contour, Contour}},
        {"only cuts", 600, Types(6, Contour), {Contour, Contour}}};
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        const vx5axMachDef machine = MakeMachine(0, each.maximum);
        const auto solver = MakePoseSolver(machine, MakeSetup(machine));
        PostedSteps steps = MakeSteps(*solver, {});
        std::vector<double> angles;
        // The angles run from 270 below the maximum to 30 above it, so just the last step is
        // outside. With 600 they are 330 to 630: rewinding after the third step turns 510, 570 and
        // 630 into 150, 210 and 270. With 360 they are 90 to 390, and rewinding at the retract
        // would turn 210 into -150, so the rewind has to wait for the last cut.
        for (std::size_t index = 0; index < each.types.size(); ++index)
            angles.push_back(each.maximum - 270 + 60 * static_cast<double>(index));
        steps = MakeSteps(*solver, angles);
        for (std::size_t index = 0; index < each.types.size(); ++index)
            steps[index].SetMoveType(each.types[index]);
        ASSERT_TRUE(KeepRotaryLimits(steps, *solver));
        const auto retract = std::ranges::find(steps, RewindRetract, &PostedStep::GetMoveType);
        const auto approach = std::ranges::find(steps, RewindApproach, &PostedStep::GetMoveType);
        ASSERT_NE(approach, steps.end());
        EXPECT_EQ((Types{(retract - 1)->GetMoveType(), (approach + 1)->GetMoveType()}), each.around);
        EXPECT_EQ(approach - retract, 38); // a whole turn, by 10 degrees at a time
    }
}

/// A part near the end of travel isn't refused, but no axis turns far with the tool in a cut.
TEST(rewindingTest, DrawsTheToolBackAsFarAsTheMachineGoes)
{
    // The room is what Z has left above the cutting height: more than the usual 100, less than
    // that, and none at all.
    for (const auto& [room, isPossible] : {std::pair{1000.0, true}, std::pair{30.0, true}, std::pair{0.0, false}})
    {
        vx5axMachDef machine = MakeMachine(0, 360);
        PostingSetup setup = MakeSetup(machine);
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        setup.parameters.retractToolAtMaxEnable = true;
        // Z is measured before the linear limits are set. The angle doesn't matter, as the table
        // turns about Z and leaves the height alone.
        const double height = MakeSteps(*MakePoseSolver(machine, setup), {0}).front().GetPoint().z;
        machine.SetTranslationLimits({-1000, -1000, -1000}, {1000, 1000, height + room});
        const auto solver = MakePoseSolver(machine, setup);
        PostedSteps steps = MakeSteps(*solver, {300, 400});
        if (!isPossible)
        {
            EXPECT_FALSE(KeepRotaryLimits(steps, *solver));
            EXPECT_EQ(GetAngles(steps), (std::vector<double>{300, 400}));
            continue;
        }
        ASSERT_TRUE(KeepRotaryLimits(steps, *solver));
        // Step 0 is at 300 degrees, step 1 at the limit of 360, and step 2 is the tool drawn back,
        // which must reach the very end of the Z travel.
        EXPECT_NEAR(steps[2].GetPoint().z, height + room, 1e-9);
    }
}

/// A machine in inches doesn't take 100 mm for 100 inches.
TEST(rewindingTest, TakesParametersInAnyUnits)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead, {C, B}, {.units = measures::vxUnitsFactory::Inch});
    PostingSetup setup = MakeSetup(machine);
    // Replaces the parameters made in the machine's units, so that their distances are in
    // millimetres while the steps are in inches.
    setup.parameters = vxQDLParam(measures::vxUnitsFactory::Metric);
    const auto solver = MakePoseSolver(machine, setup);
    PostedSteps steps = MakeSteps(*solver, {0, 150});
    RetractAtLargeTurns(steps, *solver);
    // The two given steps, with the tool drawn back before the turn of 150 degrees and returned to
    // depth after it. The height gained is 100 / 25.4, about 3.94 inches.
    ASSERT_EQ(steps.size(), 4);
    EXPECT_NEAR(steps[1].GetPoint().z - steps[0].GetPoint().z, 100 / 25.4, 1e-9);
}

/// Whatever axis winds, however far it travels.
TEST(rewindingTest, TurnsAxesBackWithoutLosingTheToolpath)
{
    // One generator with a fixed seed serves all runs, so failures repeat, but adding or
    // reordering cases changes the toolpaths of those that follow.
    std::mt19937 random{11};
    for (const auto& [name, original] : tests::MakeMachines())
        for (std::size_t winding = 0; winding < original->GetRotaryAxes().size(); ++winding)
            for (const auto& [minimum, maximum, turns] : {std::tuple{-180.0, 180.0, 5.0},
                                                          std::tuple{0.0, 360.0, -5.0},
                                                          std::tuple{-200.0, 700.0, 5.0},
                                                          std::tuple{-5000.0, -3000.0, -5.0}})
            {
                SCOPED_TRACE(testing::Message() << name << ", axis " << winding << " from " << minimum);
                // The limits are changed on a copy, because the original is used again for the
                // next range and axis.
                const auto machine = original->Clone();
                RotaryAxis& axis = machine->GetRotaryAxes()[winding];
                axis.minimum = minimum;
                axis.maximum = maximum;
                const PostingSetup setup = MakeSetup(*machine);
                const auto toolpath = MakeWindingToolpath(*machine, setup, winding, turns, random);
                PostedSteps steps;
                ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {}));
                // Lifts the bound on the path, while the other tolerances keep their defaults.
                const tests::Exactness exactness{.path = std::numeric_limits<double>::infinity()};
                ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup, exactness));
                ASSERT_NO_FATAL_FAILURE(ExpectNoSurprise(steps, *machine, setup));
                // Allows the same small excess as the "just inside" case above, where 360.00009
                // passes for 360.
                const bool isInside = std::ranges::none_of(
                    steps, [&](const PostedStep& step) { return ExceedsRotaryLimits(step, *machine, 1e-4); });
                ASSERT_TRUE(isInside);
            }
}

/// A saw that can't turn far itself, on a table that can.
TEST(rewindingTest, LetsTheTableTurnInsteadOfASaw)
{
    using enum RotaryAxis::Position;
    const RotaryAxis table = {.direction = {0, 0, 1}, .point = {310, 250, 0}, .minimum = -360, .maximum = 360};
    // With the head axis reversed, the table has to turn the other way to make up for it, so both
    // signs are tried.
    for (const Point& direction : {Point{0, 0, 1}, Point{0, 0, -1}})
        for (const auto& [minimum, maximum, turn, isRewound] :
             {std::tuple{20.0, 110.0, 40.0, false}, std::tuple{-60.0, 60.0, 5 * 360.0, true}})
        {
            const RotaryAxis third = {
                .direction = direction, .point = {5, 0, 0}, .minimum = minimum, .maximum = maximum};
            const vx6axCSMachDef machine(
                {Table, Head, Head}, {1, 0, 0}, {table, B, third}, {.mode = vxMachDef::Contour});
            PostingSetup setup = MakeSetup(machine);
            setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
            cadcam::vxToolPath toolpath;
            for (double way = 0; way <= turn; way += 8)
            {
                // With B at 0 the third axis is parallel to the table axis, which is what lets one
                // stand in for the other.
                const std::array angles = {0.0, 0.0, way};
                toolpath.AddMove(
                    tests::MakeMove(machine, tests::GetPose(machine, setup, {100 + way / 20, 0, 0}, angles)));
            }
            const auto steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
            ASSERT_NO_FATAL_FAILURE(ExpectNoSurprise(steps, machine, setup));
            for (const PostedStep& step : steps)
                ASSERT_FALSE(ExceedsRotaryLimits(step, machine, 1e-4));
            const bool hasRewind = std::ranges::count(steps, Rewind, &PostedStep::GetMoveType) > 0;
            EXPECT_EQ(hasRewind, isRewound);
        }
}

} // namespace
