/*
 * Tests what the first rotary axis does while the tool stands along it, where the tool's direction
 * leaves the angle of that axis open. Two tests build posted steps by hand with MakeSteps and give
 * them to SmoothPoles alone. The others build a toolpath, send it through MakePoseSolver and
 * PostToolpath, and then look at the angles or let the shared judge compare the steps with the
 * toolpath. Where a test changes the setup, it does so before the solver is made from it.
 */
#include <tests/post/toolpaths/ToolpathJudge.h>

#include <post/moves/vxPosted5axMove.h>
#include <post/toolpaths/poles.h>

#include <misc/numbers/angles.h>

namespace
{

using namespace post;
using tests::Point;

// The machines built by hand here list C first, so a tool along Z is parallel to their first
// rotary axis: that is the pole. There B is at 0, and C matters again as soon as the tool leans,
// since it decides to which side.
const RotaryAxis C = {.direction = {0, 0, 1}};
const RotaryAxis B = {.direction = {0, 1, 0}};

PostingSetup MakeSetup(const vxMachDef& machine, vxQDLParam::PoleHandling handling)
{
    // The parameters are made for the machine's own units. The setup is returned by value, so a
    // test can still change its limits or steps before making a solver.
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.poleHandling = handling;
    return setup;
}

/// The tool comes leaning, stands upright for a while 50 mm beside the table's axis, and leaves leaning another way.
struct PoleCase
{
    const char* name;
    vxQDLParam::PoleHandling handling;
    // Must not be empty, as MakeSteps places the way out 10 and 20 mm after the last entry. A
    // single entry makes a corner: the tool is upright at one point, and there is no upright way
    // along which the turn could be spread.
    std::vector<double> upright; ///< how far the tip has come along X at each upright move
    // In degrees and signed. The sign is also the direction in which the table is expected to
    // turn, not just the difference between the two ends.
    double turn;                 ///< of the table, from the way in to the way out
    bool isRapid = false;
};

PostedSteps MakeSteps(const PoseSolver& solver, const PoleCase& each)
{
    // With upright at {0, 10} and a turn of 90, the tip goes through x = 30, 40, 50, 60, 70, 80.
    // The first angle is 10, 10, 10, 10, 100, 100 and the second 2, 1, 0, 0, 1, 2, so the whole
    // turn falls on the move from 60 to 70 until SmoothPoles spreads it.
    PostedSteps steps;
    const auto add = [&](double way, double first, double second, AngleState state)
    {
        // The size is read before the step is added, so it numbers the steps from 0. The way in
        // takes 0 and 1, and the first upright move is 2; the arcs and the search in
        // LeaveTurnsToOthers count on these numbers.
        PostedStep step(
            vxPosted5axMove(
                {.toolpathPoint = {50 + way, 0, 10}, .isRapid = each.isRapid, .type = vxPostedMove::Contour},
                {},
                state),
            steps.size());
        solver.TurnTool(step, std::array{first, second});
        steps.push_back(step);
    };
    add(-20, 10, 2, AngleState::Determined);
    add(-10, 10, 1, AngleState::Determined);
    // Upright moves keep the 10 degrees of the way in, but are marked as free in the first angle.
    // This state is what tells them from the leaning moves, whose angles are determined.
    for (const double way : each.upright)
        add(way, 10, 0, AngleState::FirstAngleFree);
    add(each.upright.back() + 10, 10 + each.turn, 1, AngleState::Determined);
    add(each.upright.back() + 20, 10 + each.turn, 2, AngleState::Determined);
    return steps;
}

/// The tip of the tool stays on its path, and the tool upright, however fast the table has to turn.
TEST(polesTest, TurnTheTableWithoutLeavingThePath)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    // The cases differ in where there is room for the turn. In the short move, 110 degrees have to
    // fit into 1 mm, which takes at least 37 steps of 3 degrees. The negative turns check that the
    // table goes the shorter way down, for instance from 10 through 0 to -10.
    const PoleCase cases[] = {{"evenly", vxQDLParam::LinearInterpolation, {0, 10}, 90},
                              {"evenly over uneven moves", vxQDLParam::LinearInterpolation, {0, 1, 10}, -90},
                              {"smoothly", vxQDLParam::SmoothInterpolation, {0, 10}, 90},
                              {"the other way round", vxQDLParam::SmoothInterpolation, {0, 10}, -20},
                              {"at a corner", vxQDLParam::SmoothInterpolation, {0}, 90},
                              {"in a short move", vxQDLParam::SmoothInterpolation, {0, 1}, 110},
                              {"at the end", vxQDLParam::FreezeAngleAroundPole, {0, 10}, 90},
                              {"in rapid moves", vxQDLParam::SmoothInterpolation, {0}, 150, true}};
    for (const PoleCase& each : cases)
    {
        SCOPED_TRACE(each.name);
        PostingSetup setup = MakeSetup(machine, each.handling);
        // Puts rapid moves under the same limit of 3 degrees that the loop below asks of every
        // case. The last case needs it: its 150 degrees take at least 50 steps.
        setup.parameters.interpolationRapidRateStepEnable = true;
        setup.parameters.interpolationRapidRateStep = 3;
        const auto solver = MakePoseSolver(machine, setup);
        PostedSteps steps = MakeSteps(*solver, each);
        // Has to be read before the call below, which changes the steps in place. It is the far
        // end of the line on which the tip must stay.
        const double end = steps.back().GetToolpathPoint().x;
        SmoothPoles(steps, *solver);
        double steepest = 0;
        for (std::size_t index = 1; index < steps.size(); ++index)
        {
            const PostedStep& previous = steps[index - 1];
            const PostedStep& step = steps[index];
            // The remainder lies between -180 and 180, so an angle that goes from 359 to 1 counts
            // as a turn by 2 and not by -358.
            const double way = std::remainder(step.GetAngles()[0] - previous.GetAngles()[0], 360);
            EXPECT_LE(std::abs(way), 3 + 1e-9);
            // The product is negative just where a step turns against the sign of the whole turn;
            // steps that don't turn give 0 and pass.
            EXPECT_GE(way * each.turn, -1e-9) << "turns back";
            steepest = std::max(steepest, std::abs(way));
            // The steps themselves may be right while the way between them is not, so the middle
            // of each move is put through the machine. Were the table to turn 3 degrees during a
            // move of 10 mm along X, the tip would be sin(1.5°) * 5 = 0.13 mm beside the line
            // halfway, which is more than the 0.05 allowed.
            const std::array angles = {previous.GetAngles()[0] + way / 2,
                                       (previous.GetAngles()[1] + step.GetAngles()[1]) / 2};
            const auto pose = tests::GetPose(machine, setup, 0.5 * (previous.GetPoint() + step.GetPoint()), angles);
            // 0.02 is a little over 1 degree. Halfway between an upright step and one that leans
            // by 1 degree the direction is off by half a degree, about 0.009, and that has to
            // pass.
            EXPECT_LT(GetLength(pose.direction - step.GetToolOrientation()), 0.02);
            EXPECT_LT(tests::GetDistanceToLine(pose.tip, {0, 0, 10}, {end, 0, 10}), 0.05);
        }
        // Keeps the limit above from being met by cutting the turn into needlessly many tiny
        // steps: somewhere a step has to come near the 3 degrees.
        EXPECT_GT(steepest, 2);
    }
}

/// A toolpath whose tool comes to stand along the first rotary axis, goes on like that, and leans another way then.
cadcam::vxToolPath MakeToolpathThroughPole(const vxMachDef& machine, double upright, std::mt19937& random)
{
    std::uniform_real_distribution<double> pick(-1, 1);
    const auto axis = cadcam::GetNormalized(machine.GetRotaryAxes()[0].direction);
    // The fixed vector only has to point elsewhere than the axis; along it, the cross product
    // would be zero and have no direction. Across and the cross product of axis and across then
    // span the plane square to the axis.
    const Point across = cadcam::GetNormalized(Cross(axis, Point{0.3, 0.7, 0.2}));
    const auto lean = [&](double angle, double azimuth)
    {
        const Point side = std::cos(azimuth) * across + std::sin(azimuth) * Cross(axis, across);
        return std::cos(angle) * axis + std::sin(angle) * side;
    };
    const Point start{200 * pick(random), 200 * pick(random), 200 * pick(random)};
    // In radians, so the tool comes and leaves at unrelated sides, and the first axis has to make
    // up the difference at the pole.
    const double azimuths[] = {3 * pick(random), 3 * pick(random)};
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(machine.GetUnits());
    const auto add = [&](double way, const Point& direction)
    { toolpath.AddMove(tests::MakeMove(machine, {start + Point{way, 0.2 * way, 0}, direction, {}})); };
    // The lean falls from 0.1 to 0.02 radians while the tool nears the pole, all of it to one
    // side, so the first axis has no reason to turn before it gets there.
    for (int index = 5; index > 0; --index)
        add(-index, lean(0.02 * index, azimuths[0]));
    // Without an upright way, one move stands in the pole, as three would lie on the same point.
    // With upright at 0.5 the moves are at 0, 0.5 and 1, and the way out begins at 2.
    for (int index = 0; index < (upright > 0 ? 3 : 1); ++index)
        add(upright * index, axis);
    for (int index = 1; index <= 5; ++index)
        add(2 * upright + index, lean(0.02 * index, azimuths[1]));
    return toolpath;
}

TEST(polesTest, KeepToolsOnTheirPath)
{
    std::mt19937 random{3};
    // Cases may be skipped below, so the number that were really judged is kept and checked at the
    // end.
    int count = 0;
    for (const auto& [name, machine] : tests::MakeMachines())
        for (const auto handling : {vxQDLParam::FreezeAngleAroundPole,
                                    vxQDLParam::UseRotationAngleAroundPole,
                                    vxQDLParam::LinearInterpolation,
                                    vxQDLParam::SmoothInterpolation})
            for (const double upright : {0.0, 0.5, 5.0, 20.0})
            {
                // Slides that turn with a table may come to lie in one plane, and go any way near that.
                const auto& carriers = machine->GetLinearAxes().carriers;
                // Skipped machines draw no random numbers, since the toolpath is made after this
                // check. So they don't change the toolpaths that the other machines get.
                if (machine->GetMachineType() != vxMachDef::FiveAxis ||
                    std::ranges::any_of(carriers, [](const auto& axes) { return axes.any(); }))
                    continue;
                SCOPED_TRACE(testing::Message() << name << ", " << handling << ", " << upright);
                const PostingSetup setup = MakeSetup(*machine, handling);
                const auto toolpath = MakeToolpathThroughPole(*machine, upright, random);
                PostedSteps steps;
                try
                {
                    // A toolpath made without regard to the machine's reach may ask for something
                    // it can't do. Only a vxPostException is taken for that; others end the test.
                    steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {});
                }
                catch (const vxPostException&)
                {
                    continue;
                }
                ++count;
                tests::ExpectToolpath(toolpath, steps, *machine, setup);
                // The angles are compared as they stand, without taking off whole turns, so a jump
                // by 360 degrees fails as well. Moves in the clearance area are left out, as the
                // axis may turn far there.
                double turn = 0;
                for (std::size_t index = 1; index < steps.size(); ++index)
                    if (steps[index].GetMoveType() != vxPostedMove::ConnectionInClearanceArea)
                        turn = std::max(turn, std::abs(steps[index].GetAngles()[0] - steps[index - 1].GetAngles()[0]));
                EXPECT_LE(turn, 3.1);
            }
    // Each machine gives up to 16 cases, from four ways of handling and four lengths, so more than
    // 50 need at least four machines.
    EXPECT_GT(count, 50);
}

/// Straight over the pole the table has to turn half round, and there is a way to do so without turning it back.
TEST(polesTest, TurnTheWayThatIsFree)
{
    RotaryAxis c = C;
    RotaryAxis b = B;
    c.minimum = 0;
    c.maximum = 360;
    // The tool leans by up to 11.3 degrees to either side of the pole. As b stops at -1, it can't
    // tilt through to the other side, and c has to turn by 180. From 30, say, c can go to 210
    // only, as -150 is outside its limits.
    b.minimum = -1;
    b.maximum = 110;
    for (const auto type : {vx5axMachDef::TableTable, vx5axMachDef::HeadHead, vx5axMachDef::TableHead})
        for (int azimuth = 0; azimuth < 360; azimuth += 15)
        {
            SCOPED_TRACE(testing::Message() << type << ", " << azimuth);
            const vx5axMachDef machine(type, {c, b});
            PostingSetup setup = MakeSetup(machine, vxQDLParam::SmoothInterpolation);
            setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
            const double radians = azimuth * misc::RadiansPerDegree;
            const Point side = {std::cos(radians), std::sin(radians), 0};
            cadcam::vxToolPath toolpath;
            // Place and lean follow the same side, and both pass zero at index 0, where the tool
            // stands exactly in the pole at x = 50.
            for (int index = -10; index <= 10; ++index)
                toolpath.AddMove(tests::MakeMove(machine,
                                                 {Point{50, 0, 0} + 3.0 * index * side,
                                                  cadcam::GetNormalized(0.02 * index * side + Point{0, 0, 1}),
                                                  {}}));
            const auto steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
            // Adds up the turns without their signs. Turning 10 degrees the wrong way first would
            // make 200 of the 180, so the sum shows a detour that the two ends don't.
            double turn = 0;
            for (std::size_t index = 1; index < steps.size(); ++index)
                turn += std::abs(steps[index].GetAngles()[0] - steps[index - 1].GetAngles()[0]);
            EXPECT_NEAR(turn, 180, 1e-6);
            tests::ExpectToolpath(toolpath, steps, machine, setup);
        }
}

TEST(polesTest, LeaveTurnsToOthers)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    const struct
    {
        PoleCase toolpath;
        // First and last are step numbers as MakeSteps gives them. With two upright moves, 2 to 3
        // covers the upright part, and 4 to 5 the way out behind it.
        std::vector<SourceArc> arcs;
        // MakeSteps gives 5 steps for one upright move and 6 for two. So the turn of 130 at a
        // corner must add none, while the 90 degrees after an arc add 30 steps of 3 degrees. In
        // both cases the last upright move stays at 10; without an arc in the way it has already
        // reached 100.
        std::size_t count; ///< of steps
        double upright;    ///< the angle of the last upright move
    } cases[] = {
        {{"a retract", vxQDLParam::SmoothInterpolation, {0}, 130}, {}, 5, 10},
        {{"the end of an arc", vxQDLParam::SmoothInterpolation, {0, 10}, 90},
         {{.info = {}, .first = 2, .last = 3}},
         36,
         10},
        {{"nobody", vxQDLParam::SmoothInterpolation, {0, 10}, 90}, {{.info = {}, .first = 4, .last = 5}}, 50, 100}};
    for (const auto& [toolpath, arcs, count, upright] : cases)
    {
        const auto solver = MakePoseSolver(machine, MakeSetup(machine, toolpath.handling));
        PostedSteps steps = MakeSteps(*solver, toolpath);
        SmoothPoles(steps, *solver, arcs);
        EXPECT_EQ(steps.size(), count) << toolpath.name;
        // Inserted steps are passed over, so that the one found is the move that MakeSteps made.
        // Its number is 1 plus the count of upright moves: 3 for {0, 10}.
        const auto last =
            std::ranges::find_if(steps,
                                 [&](const PostedStep& step)
                                 { return !step.IsInserted() && step.GetSource() == 1 + toolpath.upright.size(); });
        EXPECT_NEAR(last->GetAngles()[0], upright, 1e-9) << toolpath.name;
    }
}

/// A machine that doesn't move along Y mills a face: the table turns each place into the plane of the other slides.
/// Where these have little travel, it turns until they reach the place.
TEST(polesTest, MakeRoomForSlides)
{
    const std::vector<Point> face = {{50, 0, 0}, {50, 20, 0}, {20, 40, 0}, {-30, 40, 0}};
    // With no travel along Y, the tip at (50, 20) has to be turned by 21.8 degrees onto X, where
    // it stands at 53.9. With little travel, the first tip can't stay at x = 50, as the slide ends
    // at 30; turned by 53.1 degrees it comes to (30, 40), which is within reach. The last case
    // ends exactly at -200, where a rounding error alone could seem to be outside.
    const struct
    {
        const char* name;
        Point minimum;
        Point maximum;
        std::vector<Point> tips;
    } cases[] = {
        {"no travel along Y", {-200, 0, -200}, {200, 0, 200}, face},
        {"beside the axis", {-200, 7, -200}, {200, 7, 200}, face},
        {"little travel", {-20, 15, -200}, {30, 200, 200}, face},
        {"at a limit, but for rounding", {-200, -200, -200}, {200, 200, 200}, {{-180, -20, 0}, {-200, -10, 0}}}};
    for (const auto& [name, minimum, maximum, tips] : cases)
    {
        SCOPED_TRACE(name);
        vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
        machine.SetTranslationLimits(minimum, maximum);
        PostingSetup setup = MakeSetup(machine, vxQDLParam::UseRotationAngleAroundPole);
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        cadcam::vxToolPath toolpath;
        for (const Point& tip : tips)
            toolpath.AddMove(tests::MakeMove(machine, {tip, {0, 0, 1}, {}}));
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
    }
}

/// The table has no reason to turn while the tool goes along the very end of a slide.
TEST(polesTest, StayAlongTheLimit)
{
    vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    machine.SetTranslationLimits({-200, -200, -200}, {200, 200, 200});
    PostingSetup setup = MakeSetup(machine, vxQDLParam::UseRotationAngleAroundPole);
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    cadcam::vxToolPath toolpath;
    // Takes the values of the slides instead of a tip, and works out the pose for a table at 30
    // degrees. That way the moves lie exactly along the limit at this angle, which the test can
    // then ask for.
    const auto add = [&](const Point& values, double lean)
    { toolpath.AddMove(tests::MakeMove(machine, tests::GetPose(machine, setup, values, std::array{30.0, lean}))); };
    // This lean of 1 degree fixes the table at 30 before the upright moves, which by themselves
    // would leave it free.
    add({-190, -20, 0}, 1);
    for (const double way : {-20, -10, 10, 20})
        add({-200, way, 0}, 0);
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    for (const PostedStep& step : steps)
        ASSERT_NEAR(step.GetAngles()[0], 30, 1e-6) << step.GetSource();
}

/// Once the table has made room, it stays there as long as the slides can follow.
TEST(polesTest, MakeRoomOnce)
{
    vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    machine.SetTranslationLimits({-200, -200, -200}, {200, 200, 200});
    PostingSetup setup = MakeSetup(machine, vxQDLParam::UseRotationAngleAroundPole);
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    cadcam::vxToolPath toolpath;
    // The second tip is 10 mm too far out. Turning by 13.1 degrees brings it from (210, -20) to
    // (200, -67.1), and the same turn puts the third at about (197, -56), so one angle serves all.
    // The check below wants it from the first step on.
    for (const Point& tip : {Point{150, 0, 0}, {210, -20, 0}, {205, -10, 0}})
        toolpath.AddMove(tests::MakeMove(machine, {tip, {0, 0, 1}, {}}));
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    for (const PostedStep& step : steps)
        ASSERT_NEAR(step.GetAngles()[0], steps.front().GetAngles()[0], 1e-6) << step.GetSource();
}

/// With little travel along Y, as lathes have it, the table follows the tool around.
TEST(polesTest, FollowToolsWhereASlideIsShort)
{
    vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    machine.SetTranslationLimits({-200, -10, -200}, {200, 10, 200});
    PostingSetup setup = MakeSetup(machine, vxQDLParam::UseRotationAngleAroundPole);
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    cadcam::vxToolPath toolpath;
    // The tips go most of the way round the axis. At a corner, 70.7 from the axis, the 10 mm along
    // Y leave the table about 8 degrees to either side, so it has to turn along with the tool, and
    // must do so without a retract.
    for (const Point& tip : {Point{50, 20, 0}, {50, 50, 0}, {-50, 50, 0}, {-50, -50, 0}, {50, -50, 0}})
        toolpath.AddMove(tests::MakeMove(machine, {tip, {0, 0, 1}, {}}));
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    EXPECT_EQ(std::ranges::count(steps, vxPostedMove::Retract, &PostedStep::GetMoveType), 0);
    tests::ExpectToolpath(toolpath, steps, machine, setup);
}

/// A slide reaches just past the axis of the table, which turns round once while the tool goes across.
TEST(polesTest, TurnOnceOnTheWayAcross)
{
    vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    machine.SetTranslationLimits({-5, -200, -200}, {200, 200, 200});
    PostingSetup setup = MakeSetup(machine, vxQDLParam::UseRotationAngleAroundPole);
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    cadcam::vxToolPath toolpath;
    // The last tip lies at x = -10, which is 5 mm past the end of the slide with the table at 0.
    // The test wants exactly one retract for the whole way: none would miss the turn, and more
    // would mean turning again.
    for (const Point& tip : {Point{5, 25, 0}, {20, 15, 0}, {20, -15, 0}, {-10, -25, 0}})
        toolpath.AddMove(tests::MakeMove(machine, {tip, {0, 0, 1}, {}}));
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    EXPECT_EQ(std::ranges::count(steps, vxPostedMove::Retract, &PostedStep::GetMoveType), 1);
    tests::ExpectToolpath(toolpath, steps, machine, setup);
}

/// The tool goes round further out than any slide gets, so that only the corners of their travel are left. The table
/// follows it there, and doesn't turn on from corner to corner.
TEST(polesTest, KeepToTheSameCorner)
{
    for (const auto type : {vx5axMachDef::TableTable, vx5axMachDef::TableHead})
    {
        vx5axMachDef machine(type, {C, B});
        machine.SetTranslationLimits({-200, -200, -200}, {200, 200, 200});
        PostingSetup setup = MakeSetup(machine, vxQDLParam::UseRotationAngleAroundPole);
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        cadcam::vxToolPath toolpath;
        // The tips are further than 200 from the axis but nearer than the 282.8 of a corner. The
        // first, at 257.4, fits a corner only between 39 and 51 degrees. From first to last they
        // go round by about 55 degrees, which the table can follow without a retract.
        for (const Point& tip : {Point{-168, 195, 0}, {-204, 86, 0}, {-239, -23, 0}})
            toolpath.AddMove(tests::MakeMove(machine, {tip, {0, 0, 1}, {}}));
        const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
        EXPECT_EQ(std::ranges::count(steps, vxPostedMove::Retract, &PostedStep::GetMoveType), 0);
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
    }
}

/// A toolpath begins with the tool upright, and the table stands as it has to when the tool first leans.
TEST(polesTest, StartAsTheToolWillLean)
{
    for (const auto type : {vx5axMachDef::TableTable, vx5axMachDef::HeadHead, vx5axMachDef::TableHead})
        for (const double azimuth : {20.0, 70.0, 160.0})
        {
            SCOPED_TRACE(testing::Message() << type << ", " << azimuth);
            // With the second axis ending at -1, the tool can't be leaned by turning the first
            // axis half round and tilting backwards. This leaves one angle to start from, apart
            // from whole turns.
            const vx5axMachDef machine(type, {C, {.direction = {0, 1, 0}, .minimum = -1, .maximum = 110}});
            PostingSetup setup = MakeSetup(machine, vxQDLParam::SmoothInterpolation);
            setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
            const double radians = azimuth * misc::RadiansPerDegree;
            cadcam::vxToolPath toolpath;
            for (int index = 0; index < 8; ++index)
            {
                // The lean is 0 for indexes 0 to 3 and then grows from 0.05 to 0.2. The four
                // upright moves come before anything tells the angle, so it has to be found by
                // looking ahead.
                const double lean = 0.05 * std::max(0, index - 3);
                const Point direction = {lean * std::cos(radians), lean * std::sin(radians), 1};
                toolpath.AddMove(
                    tests::MakeMove(machine, {{50 + 10.0 * index, 0, 0}, cadcam::GetNormalized(direction), {}}));
            }
            const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
            for (const PostedStep& step : steps)
                EXPECT_NEAR(step.GetAngles()[0], steps.back().GetAngles()[0], 1e-6) << step.GetSource();
            tests::ExpectToolpath(toolpath, steps, machine, setup);
        }
}

/// The table has to stand elsewhere, and turning there it would take the tip further than the slides go.
TEST(polesTest, DrawToolsBackToTurnWhereSlidesHaveNoRoom)
{
    const auto lean = [](double azimuth)
    {
        const double radians = azimuth * misc::RadiansPerDegree;
        return cadcam::GetNormalized(Point{0.1 * std::cos(radians), 0.1 * std::sin(radians), 1});
    };
    const Point up = {0, 0, 1};
    using enum vxQDLParam::PoleHandling;
    // In the first case the table has to turn by 104 degrees, from 38 to 142. At both ends the tip
    // is less than 70 off along Y (55.4 and 61.6), but on the way it would reach 95. In the
    // second, x = 80 is beyond 70 unless the table turns by 29 degrees. In the third, the final
    // lean wants 90 degrees, at which the start at 100 has no room, so the table can't begin
    // there.
    const struct
    {
        const char* name;
        vxQDLParam::PoleHandling handling;
        Point reach; ///< of the slides to either side
        std::vector<tests::ToolPose> poses;
    } cases[] = {{"to lean to the other side",
                  UseRotationAngleAroundPole,
                  {160, 70, 500},
                  {{{90, 0, 0}, lean(38), {}}, {{95, 0, 0}, up, {}}, {{100, 0, 0}, lean(142), {}}}},
                 {"to go on", UseRotationAngleAroundPole, {70, 160, 500}, {{{60, 0, 0}, up, {}}, {{80, 0, 0}, up, {}}}},
                 {"to lean for the first time",
                  SmoothInterpolation,
                  {160, 70, 500},
                  {{{100, 0, 0}, up, {}}, {{50, 0, 0}, up, {}}, {{45, 0, 0}, lean(90), {}}}}};
    for (const auto& [name, handling, reach, poses] : cases)
    {
        SCOPED_TRACE(name);
        vx5axMachDef machine(vx5axMachDef::TableHead, {C, {.direction = {0, 1, 0}, .minimum = -1, .maximum = 110}});
        machine.SetTranslationLimits(-reach, reach);
        PostingSetup setup = MakeSetup(machine, handling);
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        cadcam::vxToolPath toolpath;
        for (const tests::ToolPose& pose : poses)
            toolpath.AddMove(tests::MakeMove(machine, pose));
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
    }
}

/// Also where the table has to stand at 0 before.
TEST(polesTest, SpreadTurnsFromAnyAngle)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    const auto solver = MakePoseSolver(machine, MakeSetup(machine, vxQDLParam::SmoothInterpolation));
    for (const double start : {0.0, 20.0})
    {
        cadcam::vxToolPath toolpath;
        const auto add = [&](double way, double lean, double azimuth)
        {
            const double side = azimuth * std::numbers::pi / 180;
            const Point direction{lean * std::cos(side), lean * std::sin(side), 1};
            toolpath.AddMove(tests::MakeMove(machine, {{way, 30, 0}, cadcam::GetNormalized(direction), {}}));
        };
        // The two leaning moves are 90 degrees apart, and the tool is upright from 10 to 110
        // between them. There the azimuth has no effect, so 0 is as good as any.
        add(0, 0.1, start);
        for (const double way : {10, 110})
            add(way, 0, 0);
        add(120, 0.1, start + 90);
        const PostedSteps steps = PostToolpath(toolpath, *solver, {});
        // x = 60 is the middle of the upright way, where half of the 90 degrees should be done.
        // The step found may lie a little past it, hence the 5 degrees allowed.
        const auto halfway =
            std::ranges::find_if(steps, [](const PostedStep& step) { return step.GetToolpathPoint().x >= 60; });
        EXPECT_NEAR(std::abs(halfway->GetAngles()[0] - steps.front().GetAngles()[0]), 45, 5) << start;
    }
}

} // namespace
