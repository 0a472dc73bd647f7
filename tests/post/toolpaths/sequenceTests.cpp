/*
 * Checks which of the possible axis angles PostInOrder takes for each move, and that the axes get
 * from one to the next without needless jumps. MakeSources turns wanted angles into moves, for
 * which the solver finds the same angles again or another set that holds the tool alike. FindJumps
 * then tells where the axes turned over. Further tests cover start angles, saws with three rotary
 * axes, a lathe and random machines.
 */
#include <post/toolpaths/sequence.h>

#include <tests/post/toolpaths/ToolpathJudge.h>

#include <tests/support/Exceptions.h>

#include <post/moves/limits.h>
#include <post/toolpaths/posttoolpath.h>
#include <post/vxPostException.h>

#include <misc/numbers/angles.h>

namespace
{

using namespace post;
using tests::Point;

struct Travel
{
    double minimum = -100000;
    double maximum = 100000;
};

/// A table that turns about Z, and a head that tilts about Y.
vx5axMachDef MakeMill(const Travel& tilt = {}, const Travel& turn = {})
{
    // Each tool direction has two solutions here: the table turned by 180 degrees and the tilt
    // reversed, so {-100, 30} equals {80, -30}. At a tilt of 0 the tool is parallel to the table's
    // axis, which is a pole: any turn will do.
    return {vx5axMachDef::TableHead,
            {{{.direction = {0, 0, 1}, .minimum = turn.minimum, .maximum = turn.maximum},
              {.direction = {0, 1, 0}, .point = {20, 0, 100}, .minimum = tilt.minimum, .maximum = tilt.maximum}}}};
}

PostingSetup MakeSetup()
{
    PostingSetup setup{.parameters = vxQDLParam(measures::vxUnitsFactory::Metric), .toolLength = 80};
    setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
    return setup;
}

/// Where the axes stand while the tool goes along a line beside the centre of the table.
struct Pose
{
    double turn;
    double tilt;
    vxPostedMove::Type type = vxPostedMove::Contour;
    bool isRapid = false;
};

// The angles only decide how the tool leans; the tips lie on the X axis at 51, 52 and so on. The
// index in the notes is what GetSource later gives back for a step.
SourceMoves MakeSources(const vxMachDef& machine, const PostingSetup& setup, std::span<const Pose> poses)
{
    SourceMoves sources;
    double x = 50;
    for (const Pose& pose : poses)
    {
        auto place = tests::GetPose(machine, setup, {}, std::array{pose.turn, pose.tilt});
        place.tip = {++x, 0, 0};
        sources.moves.push_back(
            {tests::MakeMove(machine, place, pose.isRapid), {.type = pose.type, .index = sources.moves.size()}});
    }
    return sources;
}

/// Where an axis turns further than it may from step to step.
std::vector<std::size_t> FindJumps(const PostedSteps& steps)
{
    constexpr double LongestTurn = 3.02; // near a pole its tolerance is added
    std::vector<std::size_t> jumps;
    for (std::size_t index = 1; index < steps.size(); ++index)
        if (GetLargestTurn(steps[index - 1], steps[index]) > LongestTurn)
            jumps.push_back(index);
    return jumps;
}

TEST(sequenceTest, TurnsOverWhereItHarmsLeast)
{
    constexpr auto Link = vxPostedMove::ConnectionInClearanceArea;
    const Travel all;
    // A table range of 0 to 200 forces a turnover: -10 has to become {170, -40}, but 60 would
    // become 240. The moves at 10, 8 and 5 fit both ways, as 190, 188 and 185, so the change may
    // come at several places. The link at 8 takes it, which is move 2. Without a link the cut
    // holds on until -10, which is move 3.
    const struct
    {
        const char* name;
        Travel tilt;
        Travel turn;
        std::vector<Pose> poses;
        std::optional<std::size_t> turnsOverBefore; ///< which move
    } cases[] = {
        {"through a pole", all, all, {{0, 10}, {0, -10}, {0, 10}}, {}},
        {"beside a pole", all, all, {{0, 5}, {176, 5}}, {}},
        {"along the end of an axis", {0, 30}, all, {{0, 30}, {60, 30}}, {}},
        {"in a link", all, {0, 200}, {{60, 40}, {10, 40}, {8, 40, Link}, {5, 40}, {-10, 40}, {-60, 40}}, 2},
        {"in a cut, as late as it can", all, {0, 200}, {{60, 40}, {10, 40}, {5, 40}, {-10, 40}, {-60, 40}}, 3},
        {"in the midst of a cut", all, {0, 200}, {{60, 70}, {-60, 70}}, 1},
        {"before the start", {-30, 110}, all, {{0, -10, Link}, {0, -20}, {0, -40}}, {}},
        {"before it first leans", {-30, 110}, all, {{0, 0, Link}, {0, -10}, {0, -40}}, {}},
        {"round the end of an axis, in a rapid move", {0, 110}, all, {{0, 100}, {170, 100, Link, true}}, {}},
    };
    // Other cases must avoid the jump. {176, 5} is also {-4, -5}, just 4 degrees of turn away
    // through the pole. A tilt of -40 is out of range, so the table has to start at 180 although
    // {0, -10} would fit at first. In the last case the tool's shortest swing would pass a tilt of
    // about 154, beyond 110, so the axes must go round.
    for (const auto& [name, tilt, turn, poses, turnsOverBefore] : cases)
    {
        SCOPED_TRACE(name);
        const auto machine = MakeMill(tilt, turn);
        PostingSetup setup = MakeSetup();
        // Dividing rapid moves at 3 degrees keeps them below the 3.02 that FindJumps allows; the
        // last case needs that.
        setup.parameters.interpolationRapidRateStepEnable = true;
        setup.parameters.interpolationRapidRateStep = 3;
        const PostedSteps steps = PostInOrder(MakeSources(machine, setup, poses), *MakePoseSolver(machine, setup));
        for (const PostedStep& step : steps)
            EXPECT_FALSE(ExceedsRotaryLimitsModulo(step, machine, 1e-3));
        const auto jumps = FindJumps(steps);
        ASSERT_EQ(jumps.size(), turnsOverBefore ? 1 : 0);
        if (turnsOverBefore)
        {
            EXPECT_EQ(steps[jumps[0]].GetSource(), *turnsOverBefore);
        }
    }
}

TEST(sequenceTest, RefusesAStartOutsideTheLimits)
{
    const auto machine = MakeMill({0, 30});
    const PostingSetup setup = MakeSetup();
    // The other solution, {180, -40}, is out of range as well, so no start is left.
    const auto sources = MakeSources(machine, setup, std::array{Pose{0, 40}});
    EXPECT_THAT([&] { (void)PostInOrder(sources, *MakePoseSolver(machine, setup)); },
                tests::Raises<vxPostException>(codes::LimitsExceeded));
}

TEST(sequenceTest, StartsAsTheParametersSay)
{
    const auto machine = MakeMill();
    const auto post = [&](auto set)
    {
        PostingSetup setup = MakeSetup();
        set(setup.parameters);
        const auto steps =
            PostInOrder(MakeSources(machine, setup, std::array{Pose{-100, 30}}), *MakePoseSolver(machine, setup));
        return std::pair(steps[0].GetAngles()[0], steps[0].GetAngles()[1]);
    };
    const auto expect = [](const std::pair<double, double>& angles, double turn, double tilt)
    {
        EXPECT_NEAR(angles.first, turn, 1e-6);
        EXPECT_NEAR(angles.second, tilt, 1e-6);
    };
    // Without their signs, 80 and 30 add up to 110, but 100 and 30 to 130.
    expect(post([](vxQDLParam&) {}), 80, -30); // the smaller angles
    expect(post([](vxQDLParam& parameters) { parameters.solutionForStartAngleType = vxQDLParam::UseSecondSolution; }),
           -100,
           30);
    const auto prefer = [](vxQDLParam::StartAngleType type, double angle)
    {
        return [=](vxQDLParam& parameters)
        {
            parameters.startAngleType = type;
            parameters.preferredStartAngle = angle;
        };
    };
    // FirstSolution applies the angle to the table, SecondSolution to the tilt. For 250 the
    // table's -100 is taken a whole turn on, as 260, since 80 would be 170 away. For a tilt of 20,
    // 30 is nearer than -30.
    expect(post(prefer(vxQDLParam::FirstSolution, 90)), 80, -30);
    expect(post(prefer(vxQDLParam::FirstSolution, 250)), 260, 30);
    expect(post(prefer(vxQDLParam::SecondSolution, 20)), -100, 30);
}

vx6axCSMachDef MakeSaw()
{
    using enum RotaryAxis::Position;
    // Turning both Z axes by 180 degrees and reversing the tilt holds the saw the same way, so
    // there are two solutions here too.
    return {{Table, Head, Head},
            {1, 0, 0},
            {{{.direction = {0, 0, 1}}, {.direction = {0, 1, 0}}, {.direction = {0, 0, 1}}}},
            {.mode = vxMachDef::Contour}};
}

TEST(sequenceTest, StartsSawsWithTheSmallerAngles)
{
    const auto machine = MakeSaw();
    // For 20 the axes stand at 20, 25 and 40, in sum 85, or at -160, -25 and -140, in sum 325. For
    // -100 and 110 the other way has the smaller sum, so the test covers both outcomes.
    for (const double turn : {-100, -30, 20, 110})
    {
        const auto post = [&](vxQDLParam::StartAngleSolution solution)
        {
            PostingSetup setup = MakeSetup();
            setup.parameters.solutionForStartAngleType = solution;
            cadcam::vxToolPath toolpath;
            toolpath.AddMove(
                tests::MakeMove(machine, tests::GetPose(machine, setup, {}, std::array{turn, 25.0, 2 * turn})));
            const auto steps = PostInOrder(CollectSourceMoves(toolpath, {}, true), *MakePoseSolver(machine, setup));
            double sum = 0;
            for (const double angle : steps[0].GetAngles())
                sum += misc::AngleDistance(angle, 0.0);
            return sum;
        };
        EXPECT_LT(post(vxQDLParam::UseFirstSolution), post(vxQDLParam::UseSecondSolution)) << turn;
    }
}

/// Of both ways to hold a saw, the one near the preferred angle is taken, but no axis is wound up to that.
TEST(sequenceTest, StartsSawsNearAnAngleWithoutWholeTurns)
{
    const auto machine = MakeSaw();
    PostingSetup setup = MakeSetup();
    setup.parameters.startAngleType = vxQDLParam::FirstSolution;
    setup.parameters.preferredStartAngle = 250;
    cadcam::vxToolPath toolpath;
    toolpath.AddMove(tests::MakeMove(machine, tests::GetPose(machine, setup, {}, std::array{80.0, 25.0, 30.0})));
    const auto steps = PostInOrder(CollectSourceMoves(toolpath, {}, true), *MakePoseSolver(machine, setup));
    // The pose made with 80 can also be held with -100. That equals 260, just 10 from 250, yet it
    // stays -100 here, unlike on the mill above.
    EXPECT_NEAR(steps[0].GetAngles()[0], -100, 1e-6);
}

/// A lathe without a slide across its plane drills all around its part, from toolpaths with rounded numbers. It can't
/// go straight from hole to hole, so rapid moves aren't to be divided.
TEST(sequenceTest, GoesRoundWithoutASlideAcross)
{
    const RotaryAxis c = {.direction = {0, 0, 1}};
    vx4axMachDef machine(RotaryAxis::Position::Table, c, {.spindleDirection = {1, 0, 0}});
    // With Y fixed at 0, the table has to turn each hole into the plane of the tool.
    machine.SetTranslationLimits({-1000, 0, -1000}, {1000, 0, 1000});
    PostingSetup setup = MakeSetup();
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    setup.parameters.interpolationRapidRateDistEnable = false;
    // Rounding puts 60 * cos(40°) = 45.96267 at 45.963, so the point no longer lies exactly along
    // its tool direction. It is off by 0.0007 at most, within the tip tolerance of 0.001.
    const auto round = [](double value) { return std::round(value * 1000) / 1000; };
    cadcam::vxToolPath toolpath;
    for (int hole = 0; hole < 9; ++hole)
        for (const double radius : {60.0, 50.0, 40.0, 60.0})
        {
            const double angle = 40 * hole * misc::RadiansPerDegree;
            const Point out{std::cos(angle), std::sin(angle), 0};
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(
                {round(radius * out.x), round(radius * out.y), -5.0 * hole}, out, 200, radius == 60)));
        }
    PostedSteps steps;
    ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
    for (const PostedStep& step : steps)
        ASSERT_EQ(step.GetPoint().y, 0);
    // Between holes 40 degrees apart, an arc of radius 60 leaves the straight line by 60 * (1 -
    // cos(20°)) = 3.6, so the path tolerance has to be wide.
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup, {.tip = 0.001, .path = 20}));
}

/// The axes of random machines wander about, and what they did is posted: they get there again without a jump.
TEST(sequenceTest, GoesOnSmoothlyOnAnyMachine)
{
    std::mt19937 random{5};
    std::uniform_real_distribution<double> pick(-1, 1);
    const auto pickPoint = [&](double size) { return size * Point{pick(random), pick(random), pick(random)}; };
    constexpr std::array Types = {vx5axMachDef::HeadHead, vx5axMachDef::TableHead, vx5axMachDef::TableTable};
    for (std::size_t count = 0; count < 300; ++count)
    {
        const Point first = cadcam::GetNormalized(pickPoint(1));
        // The cross product is perpendicular to the first axis and keeps the two from being
        // parallel; the added share of the first makes them oblique.
        const Point second = cadcam::GetNormalized(Cross(first, pickPoint(1)) + 0.5 * pick(random) * first);
        const vx5axMachDef machine(Types[count % Types.size()],
                                   {{{.direction = first, .point = pickPoint(50)},
                                     {.direction = second, .point = pickPoint(50), .minimum = -200, .maximum = 200}}},
                                   {.spindleDirection = cadcam::GetNormalized(pickPoint(1))});
        PostingSetup setup = MakeSetup();
        // Machine types repeat after three counts and these values after two, so six counts in a
        // row go through each pairing.
        const auto toolpath = tests::MakeRandomToolpath(machine, setup, 30, count % 2 == 0 ? 2 : 20, random);
        const auto solver = MakePoseSolver(machine, setup);
        const PostedSteps steps = PostInOrder(CollectSourceMoves(toolpath, {}, true), *solver);
        SCOPED_TRACE(count);
        ASSERT_TRUE(FindJumps(steps).empty());
    }
}

} // namespace
