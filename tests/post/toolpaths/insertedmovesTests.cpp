/*
 * Checks the steps that are put between two posted steps: where they lie, how finely they divide a
 * turn or a distance, and when none can be chosen. A solver turns toolpath moves into steps,
 * offering more than one where the axes can hold the tool in several ways, and the tests pick one
 * by its index. InterpolateMovePair returns only what lies between its two ends, so a test that
 * looks at the whole way adds the ends itself.
 */
#include <post/toolpaths/insertedmoves.h>

#include <tests/post/toolpaths/ToolpathJudge.h>
#include <tests/support/Exceptions.h>

#include <post/vxPostException.h>

namespace
{

using namespace post;
using tests::Point;

// The first angle turns the table about z, the second tilts the head about y; the pairs of angles
// below keep this order.
const vx5axMachDef& GetMill()
{
    static const vx5axMachDef mill(vx5axMachDef::TableHead, {{{.direction = {0, 0, 1}}, {.direction = {0, 1, 0}}}});
    return mill;
}

struct Ends
{
    PostedStep from;
    PostedStep to;
};

// The tips lie at x = 50 and x = 60, so the middle of a straight way over the part is at 55.
Ends MakeEnds(const PoseSolver& solver, std::array<double, 2> from, std::array<double, 2> to)
{
    const auto make = [&](const Point& tip, const std::array<double, 2>& angles)
    {
        const cadcam::vx5axMove move{cadcam::vxCNCMove(tip, {0, 0, 1}, 800)};
        PostedStep step = solver.Solve(move, {})[0];
        solver.TurnTool(step, angles);
        // The move was solved with an upright tool, which lies along the table's axis and leaves
        // the table's angle open. The angles set since then are meant as they are, so both states
        // have to say so.
        step.SetAngleState(AngleState::Determined);
        step.SetPole(AngleState::Determined);
        return step;
    };
    return {make({50, 0, 0}, from), make({60, 0, 0}, to)};
}

/// The step half way: the others may be so long that it is the only one.
PostedStep MakeMiddle(const PostedStep& from, const PostedStep& to, const vxMachDef& machine, PostingSetup setup)
{
    setup.parameters.interpolationDistEnable = false;
    // Steps of 0.6 of the turn divide it into two parts, which leaves one step in the middle: for
    // 90 degrees the limit is 54. Dividing by distance is off, since it could add more.
    setup.parameters.interpolationStep = 0.6 * GetLargestTurn(from, to);
    const PostedSteps steps = InterpolateMovePair(from, to, *MakePoseSolver(machine, setup));
    EXPECT_EQ(steps.size(), 1U);
    // The check above doesn't end the function, so an empty result must not reach front().
    return steps.empty() ? PostedStep() : steps.front();
}

TEST(insertedmovesTest, LieBetweenTheirNeighbours)
{
    // At a tilt of 60 the directions are (0.866, 0, 0.5) and (0, 0.866, 0.5). Their sum (0.866,
    // 0.866, 1) leans by atan(1.2247), or 50.768 degrees, less than the 60 that even angles keep.
    // From 170 to -170 the way is 20 degrees across 180, not 340 back through 0.
    const struct
    {
        const char* name;
        vxQDLParam::InterpolationType type;
        std::array<double, 2> from;
        std::array<double, 2> to;
        std::array<double, 2> angles;
    } cases[] = {
        {"on the shortest way of the tool", vxQDLParam::InterpolateVectors, {0, 60}, {90, 60}, {45, 50.76848}},
        {"with even angles", vxQDLParam::InterpolateAngles, {0, 60}, {90, 60}, {45, 60}},
        {"across half a turn", vxQDLParam::InterpolateAngles, {170, 60}, {-170, 60}, {180, 60}},
        {"with even axes", vxQDLParam::InterpolateAxes, {0, 60}, {90, 60}, {45, 60}},
    };
    for (const auto& [name, type, from, to, angles] : cases)
    {
        SCOPED_TRACE(name);
        PostingSetup setup{.parameters = vxQDLParam(measures::vxUnitsFactory::Metric), .toolLength = 80};
        setup.parameters.interpolationType = type;
        const auto solver = MakePoseSolver(GetMill(), setup);
        const Ends ends = MakeEnds(*solver, from, to);
        const PostedStep step = MakeMiddle(ends.from, ends.to, GetMill(), setup);
        EXPECT_NEAR(step.GetAngles()[0], angles[0], 1e-4);
        EXPECT_NEAR(step.GetAngles()[1], angles[1], 1e-4);
        // Works the pose out again from the axes alone, to show that the step's point and angles
        // agree with the tip and direction it reports.
        const auto pose = tests::GetPose(GetMill(), setup, step.GetPoint(), step.GetAngles());
        EXPECT_LT(GetLength(pose.tip - step.GetToolpathPoint()), 1e-9);
        EXPECT_LT(GetLength(pose.direction - step.GetToolOrientation()), 1e-9);
        // With even axes the tip leaves its line: it goes from 50 to 60 off the table's axis
        // during a quarter turn, and half way between those places in the machine it is only about
        // 39 from the axis.
        const bool isOnPath = GetLength(pose.tip - Point{55, 0, 0}) < 1e-9;
        EXPECT_EQ(isOnPath, type != vxQDLParam::InterpolateAxes);
    }
}

/// Half way, the direction between those of the saws lies nearly along the tool.
TEST(insertedmovesTest, KeepSawsAtARightAngle)
{
    using enum RotaryAxis::Position;
    const vx6axCSMachDef machine({Table, Head, Head},
                                 {1, 0, 0},
                                 {{{.direction = {0, 0, 1}}, {.direction = {0, 1, 0}}, {.direction = {0, 0, 1}}}},
                                 {.mode = vxMachDef::Contour});
    const auto solver = MakePoseSolver(machine, {.parameters = vxQDLParam(machine.GetUnits())});
    // Tool and saw swap two perpendicular directions, so half way the mean of the saws is the
    // tool's direction but for the small part aside. That part is perpendicular to both, which
    // keeps the saw at a right angle at either end; the smaller it is, the less is left to find
    // the saw's direction from.
    const Point first = cadcam::GetNormalized(Point{0.3, 0.4, 0.7});
    const Point second = cadcam::GetNormalized(Cross(first, Point{1, 0, 0}));
    const auto make = [&](const Point& tool, const Point& saw)
    { return solver->Solve(cadcam::vx6axMove(cadcam::vx5axMove(cadcam::vxCNCMove({}, tool)), saw), {})[0]; };
    for (const double lean : {1e-3, 1e-5, 1e-7})
    {
        const Point aside = lean * Cross(first, second);
        const PostedStep from = make(first, cadcam::GetNormalized(second + aside));
        const PostedStep to = make(second, cadcam::GetNormalized(first + aside));
        const PostedStep step = MakeMiddle(from, to, machine, solver->GetSetup());
        EXPECT_NEAR(Dot(step.GetSawOrientation(), step.GetToolOrientation()), 0, 1e-12) << lean;
    }
}

/// The tool leans a little further, but the axes come to hold it in the other way. In a cut it is drawn back for that;
/// a rapid move has to be divided.
TEST(insertedmovesTest, TurnAxesOverBitByBitInRapidMoves)
{
    for (const bool isRapid : {false, true})
    {
        PostingSetup setup{.parameters = vxQDLParam(measures::vxUnitsFactory::Metric), .toolLength = 80};
        setup.parameters.interpolationRapidRateStepEnable = true;
        setup.parameters.autoAnglePair = false;
        setup.parameters.angleSelectOtherPair = true;
        const auto solver = MakePoseSolver(GetMill(), setup);
        // The index picks one of the ways to reach the same direction: the table at 0 with the
        // head tilted forward, or the table half a turn on with the head tilted back.
        const auto solve = [&](double lean, std::size_t way)
        {
            const cadcam::vx5axMove move{
                cadcam::vxCNCMove({100 * lean, 0, 0}, {std::sin(lean), 0, std::cos(lean)}, 800, isRapid)};
            return solver->Solve(move, {})[way];
        };
        PostedSteps steps = {solve(0.5, 0)};
        const PostedStep end = solve(0.6, 1);
        // The steps are complete before the list grows, so it does no harm that the first argument
        // lies in the list itself.
        std::ranges::move(InterpolateMovePair(steps.front(), end, *solver), std::back_inserter(steps));
        steps.push_back(end);
        double turn = 0;
        for (std::size_t index = 1; index < steps.size(); ++index)
            turn = std::max(turn, GetLargestTurn(steps[index - 1], steps[index]));
        // The rapid move spreads the half turn evenly over 19 parts of about 9.47 degrees; in the
        // cut one move takes it whole.
        EXPECT_NEAR(turn, isRapid ? 180.0 / 19 : 180, 1e-6);
    }
}

/// Where no axis turns, a machine with rotary axes goes as one without them. What the toolpath's creator gave the moves
/// lies in between.
TEST(insertedmovesTest, GoStraightWhereNothingTurns)
{
    const vx3axMachDef threeAxes;
    for (const vxMachDef* machine :
         {static_cast<const vxMachDef*>(&threeAxes), static_cast<const vxMachDef*>(&GetMill())})
        for (const bool hasPoints : {true, false})
        {
            PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
            setup.parameters.interpolationDist = 10;
            const auto solver = MakePoseSolver(*machine, setup);
            const auto make = [&](const Point& tip, const Point& second)
            {
                cadcam::vx5axMove move{cadcam::vxCNCMove(tip, {0, 0, 1}, 800)};
                move.SetExtension({.firstPoint = tip, .secondPoint = second, .hasPoints = hasPoints});
                return solver->Solve(move, {})[0];
            };
            const auto steps = InterpolateMovePair(make({0, 0, 0}, {1, 0, 0}), make({12, 0, 0}, {0, 1, 0}), *solver);
            // The way of 12 is divided into three parts, although two would keep below the
            // distance of 10.
            ASSERT_EQ(steps.size(), 2);
            if (machine != &threeAxes)
                continue;
            // A third of the way from (1, 0, 0) to (0, 1, 0) is (2/3, 1/3, 0), not brought back to
            // unit length. Points that are marked as absent must not be blended.
            const Point expected = hasPoints ? Point{2.0 / 3, 1.0 / 3, 0} : Point{0, 0, 1};
            EXPECT_LT(GetLength(steps[0].GetExtendedData().secondPoint - expected), 1e-12);
        }
}

TEST(insertedmovesTest, DontGuessWhichWayToTurnATool)
{
    // With the head at 90 the tool lies flat, and half a turn of the table makes its directions
    // opposite. Every plane through them offers an equally short way, so an error is expected
    // instead of a choice.
    const auto solver = MakePoseSolver(GetMill(), {.parameters = vxQDLParam(measures::vxUnitsFactory::Metric)});
    const Ends ends = MakeEnds(*solver, {0, 90}, {180, 90});
    EXPECT_THAT([&] { (void)InterpolateMovePair(ends.from, ends.to, *solver); },
                tests::Raises<vxPostException>(codes::OppositeOrientations));
}

} // namespace
