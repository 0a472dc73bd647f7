/*
 * Tests the whole way from a toolpath to posted steps. Most tests build a toolpath, post it with
 * PostToolpath and a solver for the machine, and let the shared judge compare the steps with it;
 * some also look for jumps, limits, retracts or the error that is to be raised. MakeRounds,
 * MakeWayAroundBar and MakeRandomMachine supply the input, and the random ones start from fixed
 * seeds, so a failure can be repeated. The last tests compare PostToolpath with the creator, which
 * keeps its posted moves between calls.
 */
#include <tests/post/toolpaths/ToolpathJudge.h>
#include <tests/support/Exceptions.h>

#include <post/creators/makepostedtpcreator.h>
#include <post/moves/limits.h>
#include <post/moves/postedmoves.h>
#include <post/vxPostException.h>

#include <misc/numbers/angles.h>

#include <functional>
#include <limits>
#include <numbers>

namespace
{

using namespace post;

/// Each machine wanders about; what it did is posted, and put back through the machine.
TEST(posttoolpathTest, BringsToolsWhereTheyHaveBeen)
{
    std::mt19937 random{7};
    for (const auto& [name, machine] : tests::MakeMachines())
    {
        SCOPED_TRACE(name);
        // The offset differs in each coordinate and isn't zero, so one that is lost, doubled or
        // mixed up between the axes shows in the result.
        const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .offset = {1, 2, -3}, .toolLength = 80};
        const auto solver = MakePoseSolver(*machine, setup);
        // Slides that turn with a table may come to lie in one plane, and go any way near that.
        const auto& carriers = machine->GetLinearAxes().carriers;
        const bool hasTurnedSlides = std::ranges::any_of(carriers, [](const auto& axes) { return axes.any(); });
        // An infinite tolerance switches off the check of the way between the moves where slides
        // are carried by a rotary axis; the moves themselves are still judged.
        const tests::Exactness exactness{.path = hasTurnedSlides ? std::numeric_limits<double>::infinity() : 0.5};
        for (int count = 0; count < 20; ++count)
        {
            const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 50, 2, random);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(toolpath, *solver, {}));
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup, exactness));
        }
    }
}

/// Also where both ways to hold the tool are as near, as often between round angles.
TEST(posttoolpathTest, TakesAMachineWithAFixedAxisForOneWithoutIt)
{
    using enum RotaryAxis::Position;
    std::mt19937 random{8};
    // Whole numbers, so the angles below are multiples of 45 up to 225 and of 15 up to 75. Such
    // round values make ties between two solutions likely, and a second angle of 0 puts the tool
    // in the pole.
    std::uniform_int_distribution<int> pick(0, 5);
    const std::array axes = {RotaryAxis{.direction = {0, 0, 1}}, RotaryAxis{.direction = {0, 1, 0}}};
    // Equal limits lock the axis at 0. It turns nothing, so the six axis machine can do just what
    // the one with two axes does.
    const RotaryAxis fixed = {.direction = {1, 0, 0}, .minimum = 0, .maximum = 0};
    PostingSetup setup{.parameters = vxQDLParam(measures::vxUnitsFactory::Metric)};
    setup.parameters.solutionForStartAngleType = vxQDLParam::UseSecondSolution;
    for (const auto& [type, first, second] : {std::tuple{vx5axMachDef::TableHead, Table, Head},
                                              {vx5axMachDef::TableTable, Table, Table},
                                              {vx5axMachDef::HeadHead, Head, Head}})
        for (int count = 0; count < 20; ++count)
        {
            SCOPED_TRACE(testing::Message() << "type " << type << ", toolpath " << count);
            const vx5axMachDef machine(type, axes);
            cadcam::vxToolPath toolpath;
            for (int index = 0; index < 12; ++index)
            {
                // The poses come from the machine's own angles, so each direction is one that it
                // can reach. The slides stay at zero, which leaves the choice of angles as the
                // matter of the test.
                const std::array angles = {45.0 * pick(random), 15.0 * pick(random)};
                toolpath.AddMove(tests::MakeMove(machine, tests::GetPose(machine, setup, {}, angles)));
            }
            const auto expected = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
            const vx6axMachDef withFixed({first, second, Head}, {axes[0], axes[1], fixed});
            const auto steps = PostToolpath(toolpath, *MakePoseSolver(withFixed, setup), {});
            ASSERT_EQ(steps.size(), expected.size());
            for (std::size_t index = 0; index < steps.size(); ++index)
                for (std::size_t axis = 0; axis < 2; ++axis)
                    ASSERT_NEAR(steps[index].GetAngles()[axis], expected[index].GetAngles()[axis], 1e-6);
        }
}

/// Round a part, with the tool leaning to it.
/// @param lean from the z axis, in degrees
cadcam::vxToolPath MakeRounds(int rounds, double lean)
{
    // 36 moves make 10 degrees each. The loop includes its end, so five rounds are 181 moves and
    // the last one stands where the first did.
    constexpr int MovesPerRound = 36;
    cadcam::vxToolPath toolpath;
    const double radians = lean * misc::RadiansPerDegree;
    for (int index = 0; index <= rounds * MovesPerRound; ++index)
    {
        const double turn = 10 * misc::RadiansPerDegree * index;
        // The tool leans outwards from the middle, along the radius on which its tip lies. So the
        // direction goes round once in each round, and the first rotary axis has to wind on with
        // it, however small the lean is.
        const tests::Point direction{
            std::sin(radians) * std::cos(turn), std::sin(radians) * std::sin(turn), std::cos(radians)};
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
            cadcam::vxCNCMove({50 * std::cos(turn), 50 * std::sin(turn), 80}, direction, 800)));
    }
    return toolpath;
}

/// Wherever a rotary axis turns far at once, the tool has been drawn back.
void ExpectNoJumps(const PostedSteps& steps, double limit)
{
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        // Both ends of the move have to be away from the part. If just one were, the tool would
        // still turn on its way to or from the cut.
        const auto isAway = [&](std::size_t at) { return tests::IsRetract(steps[at].GetMoveType()); };
        for (std::size_t axis = 0; axis < steps[index].GetAngles().size(); ++axis)
        {
            const double turn = std::abs(steps[index].GetAngles()[axis] - steps[index - 1].GetAngles()[axis]);
            // ASSERT leaves this function only, not the test that calls it, so callers wrap the
            // call in ASSERT_NO_FATAL_FAILURE. The angles are compared without taking off whole
            // turns, as an axis that winds back by 360 really moves that far.
            ASSERT_TRUE(turn <= limit || (isAway(index) && isAway(index - 1))) << index << " turns by " << turn;
        }
    }
}

TEST(posttoolpathTest, WindsAroundAnAxisWithinItsLimits)
{
    using enum vx5axMachDef::RotationType;
    // Five rounds need 1800 degrees, while c has 720 from end to end, so it must be turned back on
    // the way. The points of both axes lie off the origin, so that a turn also moves the slides.
    const RotaryAxis c = {.direction = {0, 0, 1}, .point = {20, 10, 0}, .minimum = -360, .maximum = 360};
    const RotaryAxis a = {.direction = {1, 0, 0}, .point = {0, 5, 60}, .minimum = -110, .maximum = 110};
    const vxMachDef::Point reach{600, 600, 600};
    // At 90 degrees the tool lies flat, at 40 it leans, and at 0.5 it is nearly in the pole, where
    // the first axis still has to make full rounds for a hardly visible change of direction.
    for (const auto type : {TableTable, HeadHead, TableHead})
        for (const double lean : {90.0, 40.0, 0.5})
        {
            SCOPED_TRACE(testing::Message() << "type " << type << ", leaning by " << lean);
            vx5axMachDef machine(type, {c, a});
            machine.SetTranslationLimits(-reach, reach);
            PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
            setup.parameters.machineLimits = vxQDLParam::AllLimits;
            const cadcam::vxToolPath toolpath = MakeRounds(5, lean);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
            for (const PostedStep& step : steps)
                ASSERT_FALSE(ExceedsRotaryLimits(step, machine, 1e-4) || ExceedsLinearLimits(step, machine, 1e-9));
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
            // A turn by more than 120 degrees between two steps passes only where both are
            // retracts, which is where winding back belongs.
            ASSERT_NO_FATAL_FAILURE(ExpectNoJumps(steps, 120));
        }
}

/// Of a bar that lies along X, on a table that turns it. The tool stands square to the bar.
cadcam::vxToolPath MakeWayAroundBar(std::initializer_list<std::pair<double, double>> heightsAndAngles)
{
    cadcam::vxToolPath toolpath;
    for (const auto& [height, angle] : heightsAndAngles)
    {
        const double radians = angle * misc::RadiansPerDegree;
        // At 0 this is (0, 0, 1), at 90 it is (0, -1, 0). The tip is a multiple of the same
        // vector, so the tool points straight at the axis of the bar, and the height is its
        // distance from there.
        const tests::Point up{0, -std::sin(radians), std::cos(radians)};
        // The last argument makes the move rapid: at height 100 the tool moves freely, at 20 it
        // cuts.
        toolpath.AddMove(
            misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(height * up, up, 500, height > 50)));
    }
    return toolpath;
}

/// A hole in one side, then one in the other: the bar turns half round below the tool. It needn't be turned back for
/// that, with the tool in the middle.
TEST(posttoolpathTest, TurnsBarsHalfRound)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {1, 0, 0}, .minimum = 0, .maximum = 360});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    // Takes the setup by reference and makes a new solver each time, so the change between the
    // calls below has its effect.
    const auto post = [&](double angle)
    {
        const auto way =
            MakeWayAroundBar({{100, angle}, {20, angle}, {100, angle}, {100, angle + 180}, {20, angle + 180}});
        return PostToolpath(way, *MakePoseSolver(machine, setup), {});
    };
    // There is no telling where the tool is to be while it is turned round.
    EXPECT_THAT([&] { (void)post(90); }, tests::Raises<vxPostException>(codes::OppositeOrientations));
    // The tips before and after the turn lie on opposite sides, and the straight line from one to
    // the other goes through the axis of the bar. Without steps by distance in rapid moves nothing
    // has to lie on that line, and the turn is possible.
    setup.parameters.interpolationRapidRateDistEnable = false;
    for (const double angle : {90, -90})
        for (const PostedStep& step : post(angle))
            EXPECT_GE(step.GetPoint().z, 80 + 20 - 1e-9) << angle;
}

/// Where the tool is drawn back for a large turn, each move of the toolpath stays one.
TEST(posttoolpathTest, KeepsMovesBesideRetracts)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {1, 0, 0}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    // No steps may be added for accuracy, so each inserted step that is left belongs to a retract.
    setup.parameters.interpolationStepEnable = setup.parameters.interpolationDistEnable = false;
    const PostedSteps steps =
        PostToolpath(MakeWayAroundBar({{20, 0}, {20, 130}, {20, 140}}), *MakePoseSolver(machine, setup), {});
    // Three moves of the toolpath and two inserted ones. These belong to the turn by 130 degrees;
    // the following one by 10 needs none.
    EXPECT_EQ(steps.size(), 5);
    EXPECT_EQ(std::ranges::count(steps, false, &PostedStep::IsInserted), 3);
}

/// An angle head can hold a tool in two ways that are near each other. Where it reaches its limit in a cut, it turns
/// over to the other one, by less than the usual turns for which the tool is drawn back. So it does where it comes back
/// from there, and is to hold the tool in the first way again.
TEST(posttoolpathTest, DrawsToolsBackWhereAxesTurnOver)
{
    // The spindle stands at 45 degrees between X and Z, so tilting about X moves the tool round a
    // cone, and most directions on the way can be reached by two pairs of angles.
    const RotaryAxis a = {.direction = {1, 0, 0}, .point = {0, 0, 200}, .minimum = -110, .maximum = 30};
    const vx5axMachDef machine(vx5axMachDef::TableHead,
                               {{{.direction = {0, 0, 1}}, a}},
                               {.spindleDirection = cadcam::GetNormalized(tests::Point{1, 0, 1})});
    for (const bool comesBack : {false, true})
    {
        SCOPED_TRACE(comesBack);
        PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 50};
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        // Off for the way back, where the toolpath starts beyond the limit and has to come into
        // the first way of holding the tool again.
        setup.parameters.autoAnglePair = !comesBack;
        cadcam::vxToolPath toolpath;
        for (int index = 0; index < 20; ++index)
        {
            const int place = comesBack ? 19 - index : index;
            // The second angle goes from 20 to 39 and passes its limit of 30 after place 10. From
            // place 11 on, these directions can be had only with the other pair. GetPose gives the
            // direction for the angles asked, and the tip is then set to a plain line along Y.
            auto pose = tests::GetPose(machine, setup, {}, std::array{1.0 * place, 20.0 + place});
            pose.tip = {60, 2.0 * place, 0};
            toolpath.AddMove(tests::MakeMove(machine, pose));
        }
        const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
        // One turning over means one retract. None would leave the tool turning in the cut, and
        // more would mean that the axes go back and forth between the two ways.
        EXPECT_EQ(std::ranges::count(steps, vxPostedMove::Retract, &PostedStep::GetMoveType), 1);
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
    }
}

/// Whether there is a rewind.
bool IsTurnedBack(const PostedSteps& steps)
{
    return std::ranges::count(steps, vxPostedMove::Rewind, &PostedStep::GetMoveType) > 0;
}

/// Angles that are given out in one turn jump where the axis goes on into the next one; the simulation is told.
TEST(posttoolpathTest, AnnouncesAnglesThatStartAgain)
{
    const vx5axMachDef machine;
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    // Applies to the first axis alone. Its angles are given out between 0 and 360, though the axis
    // itself goes on turning.
    setup.angleModes[0] = PostingSetup::AngleMode::From0To360;
    const PostedSteps steps = PostToolpath(MakeRounds(3, 40), *MakePoseSolver(machine, setup), {});
    int count = 0;
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        // Between two moves of a round the axis turns by a few degrees, so a difference above 180
        // can only come from starting again, as from 359 to 1.
        const bool jumps = std::abs(steps[index].GetAngles()[0] - steps[index - 1].GetAngles()[0]) > 180;
        const auto attributes = vxPostedMoveCaster::ToComplexMoveData(steps[index]).GetExtendedAttributes();
        // Looks at each step, so a message on the wrong step fails as much as a missing one. Three
        // rounds start again three times, which the count below confirms.
        EXPECT_EQ(attributes.size(), jumps ? 1 : 0) << index;
        count += jumps ? 1 : 0;
    }
    EXPECT_EQ(count, 3);
}

/// The tool tilts over the pole, or close by.
TEST(posttoolpathTest, PassesPoles)
{
    using enum vx5axMachDef::RotationType;
    const RotaryAxis c = {.direction = {0, 0, 1}, .point = {20, 10, 0}};
    const RotaryAxis a = {.direction = {1, 0, 0}, .point = {0, 5, 60}};
    for (const auto type : {TableTable, HeadHead, TableHead})
        for (const auto handling : {vxQDLParam::FreezeAngleAroundPole,
                                    vxQDLParam::UseRotationAngleAroundPole,
                                    vxQDLParam::LinearInterpolation,
                                    vxQDLParam::SmoothInterpolation})
            for (const auto& [beside, minimum] :
                 {std::pair{0.0, -110}, {0.005, -110}, {0.1, -110}, {1.0, -110}, {0.0, -5}, {0.1, -5}})
            {
                SCOPED_TRACE(testing::Message() << "type " << type << ", handling " << handling << ", " << beside
                                                << " beside the pole, from " << minimum);
                RotaryAxis limited = a; // from -5 on, the other axis has to turn by 180 degrees
                limited.minimum = minimum;
                const vx5axMachDef machine(type, {c, limited});
                PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
                setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
                setup.parameters.poleHandling = handling;
                cadcam::vxToolPath toolpath;
                for (int index = -10; index <= 10; ++index)
                {
                    // The tool leans from -0.2 to 0.2 along X while it moves along Y, so lean and
                    // travel are square to each other. The small part along Y keeps the direction
                    // out of the pole, except where it is 0.
                    const tests::Point direction =
                        cadcam::GetNormalized(tests::Point{0.02 * index, beside * misc::RadiansPerDegree, 1});
                    toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
                        cadcam::vxCNCMove({50, 3.0 * index, 0}, direction, 800)));
                }
                PostedSteps steps;
                ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
                ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
                ASSERT_NO_FATAL_FAILURE(ExpectNoJumps(steps, 120));
            }
}

/// A saw cuts a curve, and leans to its sides. Where it is upright, two axes turn it alike, and share its turn anew.
TEST(posttoolpathTest, KeepsSawsOnTheirCurve)
{
    const struct
    {
        const char* name;
        // An empty list leaves all eight at 0. 6e-5 degrees are about 1e-6 in the direction, the
        // size of a rounding error in a file with six decimals; such a lean must not be taken for
        // a real one that tells the axes where to go.
        std::array<double, 8> leans; ///< of the moves, in degrees
    } cases[] = {{"upright", {}},
                 {"with six decimals", {0, 6e-5, 0, -6e-5, 0, 6e-5, 0, 0}},
                 {"leans over bit by bit", {0, 0.3, 0.6, 0.9, 1.2, 1.5, 1.8, 2.1}},
                 {"stands up and leans over", {9, 6, 3, 0, 0, 3, 6, 9}}};
    for (const auto& [name, machine] : tests::MakeMachines())
        for (const auto& [way, leans] : cases)
        {
            if (machine->GetMachineType() != vxMachDef::ChainSaw || machine->GetLinearAxes().AreCarried())
                continue;
            SCOPED_TRACE(name + ", " + way);
            cadcam::vxToolPath toolpath;
            tests::ToolPose pose;
            for (std::size_t index = 0; index < leans.size(); ++index)
            {
                // The saw turns by 25 degrees from move to move, 175 in all, whatever the lean is.
                const double turn = 25 * misc::RadiansPerDegree * static_cast<double>(index);
                const double lean = leans[index] * misc::RadiansPerDegree;
                pose.saw = {std::cos(turn), std::sin(turn), 0};
                // Turns the z axis about the saw by the lean. The result stays square to the saw,
                // as the products with its x and y cancel: -sin(lean) * y * x + sin(lean) * x * y
                // = 0.
                pose.direction = {-std::sin(lean) * pose.saw.y, std::sin(lean) * pose.saw.x, std::cos(lean)};
                // Adds to the tip of the move before, so the path follows the saw in pieces of 5
                // mm and bends with it. The pose is declared outside the loop for this.
                pose.tip = pose.tip + 5 * pose.saw;
                toolpath.AddMove(tests::MakeMove(*machine, pose));
            }
            const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {}));
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup));
        }
}

/// A head that can't tilt past the pole turns half round there. Its other axis needn't be turned back for that, and
/// nothing else happens there.
TEST(posttoolpathTest, TurnsHalfRoundAtOnceInPoles)
{
    // Exactly one full turn, so each angle has one value within the limits, apart from the two
    // ends. The half turn can go one way only, and must still do without a rewind.
    const RotaryAxis c = {.direction = {0, 0, 1}, .minimum = -270, .maximum = 90};
    // The limit of the tilt is the pole itself. The tool can reach it, but the lean to the other
    // side has to come from the first axis.
    for (const auto& [minimum, maximum] : {std::pair{0, 115}, {-115, 0}})
        for (const auto handling : {vxQDLParam::FreezeAngleAroundPole, vxQDLParam::SmoothInterpolation})
        {
            SCOPED_TRACE(testing::Message() << "from " << minimum << ", handling " << handling);
            const RotaryAxis a = {.direction = {1, 0, 0},
                                  .minimum = static_cast<double>(minimum),
                                  .maximum = static_cast<double>(maximum)};
            const vx5axMachDef machine(vx5axMachDef::HeadHead, {c, a});
            PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
            setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
            setup.parameters.poleHandling = handling;
            cadcam::vxToolPath toolpath;
            const double azimuth = 15 * misc::RadiansPerDegree;
            // Leans from -40 to 40 degrees in one plane, 15 degrees off X, and stands upright at
            // index 0. The first axis has an angle of its own before and after, 180 degrees apart.
            for (int index = -10; index <= 10; ++index)
            {
                const double lean = 4 * misc::RadiansPerDegree * index;
                const tests::Point direction{
                    std::sin(lean) * std::cos(azimuth), std::sin(lean) * std::sin(azimuth), std::cos(lean)};
                toolpath.AddMove(
                    misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove({4.0 * index, 0, 20}, direction, 800)));
            }
            const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
            EXPECT_FALSE(IsTurnedBack(steps));
            // 21 moves have 20 ways between them, with room for two more steps on each, and the
            // half turn may take twice its 60 steps: 21 + 40 + 120 = 181. Many more steps would
            // mean that something else turns too.
            EXPECT_LT(steps.size(), 21 + 2 * 20 + 2 * 180 / 3); // 3 degrees at a time, or a little less
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
        }
}

/// A machine with axes in any directions, at any places.
misc::vxAutoPointer<vxMachDef> MakeRandomMachine(std::mt19937& random)
{
    using enum RotaryAxis::Position;
    std::uniform_real_distribution<double> pick(-1, 1);
    // Takes the size of the cube from which the point comes. pickDirection uses it with 1 and then
    // normalizes, so its directions have length 1.
    const auto pickPoint = [&](double size)
    { return tests::Point{size * pick(random), size * pick(random), size * pick(random)}; };
    const auto pickDirection = [&] { return cadcam::GetNormalized(pickPoint(1)); };
    const auto pickPosition = [&] { return pick(random) < 0 ? Head : Table; };
    const auto pickAxis = [&] { return RotaryAxis{.direction = pickDirection(), .point = pickPoint(300)}; };
    // The three slides get directions of their own and need not be square to each other. The tool
    // is also shifted by a random amount, so nothing can rely on a plain frame.
    vxMachDef::Basics basics{.spindleDirection = pickDirection(),
                             .linearAxes = {.x = pickDirection(), .y = pickDirection(), .z = pickDirection()},
                             .transforms = {.tool = misc::MakeAutoPointer<vxMachDef::Matrix>(
                                                vxMachDef::Matrix::CreateTranslation(pickPoint(200)))}};
    switch (random() % 5)
    {
    case 0:
        return vx3axMachDef(basics).Clone();
    case 1:
        return vx4axMachDef(pickPosition(), pickAxis(), basics).Clone();
    case 2:
        return vx5axMachDef(static_cast<vx5axMachDef::RotationType>(random() % 4), {pickAxis(), pickAxis()}, basics)
            .Clone();
    case 3:
    {
        basics.mode = vxMachDef::Contour;
        // From 0 to 3 of the axes are tables, and these come first: 2 gives table, table, head.
        const auto tables = random() % 4;
        // The cross product makes the saw square to the spindle, whatever the random direction is.
        const auto saw = cadcam::GetNormalized(Cross(basics.spindleDirection, pickDirection()));
        return vx6axCSMachDef({tables > 0 ? Table : Head, tables > 1 ? Table : Head, tables > 2 ? Table : Head},
                              saw,
                              {pickAxis(), pickAxis(), pickAxis()},
                              basics)
            .Clone();
    }
    default:
        RotaryAxis fixed = pickAxis();
        // Equal limits lock this axis, at an angle between -180 and 180. Two axes are left to turn
        // the tool, as on a five axis machine, but behind or before a fixed tilt.
        fixed.minimum = fixed.maximum = 180 * pick(random);
        return vx6axMachDef({pickPosition(), pickPosition(), pickPosition()}, {pickAxis(), pickAxis(), fixed}, basics)
            .Clone();
    }
}

TEST(posttoolpathTest, KnowsMachinesOfAnyShape)
{
    std::mt19937 random{11};
    for (int count = 0; count < 1000; ++count)
    {
        SCOPED_TRACE(count);
        const auto machine = MakeRandomMachine(random);
        const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        // The toolpath comes from the same machine and setup that it is then posted for. So it is
        // known that the machine can do it, and an exception is a failure here.
        const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 10, 1, random);
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {}));
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup, {}));
    }
}

/// What a machine has done within its limits, it can do again.
TEST(posttoolpathTest, StaysWithinLimitsWhereItCan)
{
    std::mt19937 random{5};
    std::uniform_real_distribution<double> pick(-1, 1);
    for (int count = 0; count < 1000; ++count)
    {
        SCOPED_TRACE(count);
        const auto machine = MakeRandomMachine(random);
        // The limits have to be set before the toolpath is made, as this is to stay within them.
        // Locked axes keep their angle.
        for (RotaryAxis& axis : machine->GetRotaryAxes())
            if (!axis.IsLocked())
            {
                // The lower limit falls between -220 and -20 and the upper between 20 and 220. So
                // 0 is always inside, and the axis has at least 40 degrees, but often less than a
                // full turn.
                axis.minimum = -120 + 100 * pick(random);
                axis.maximum = 120 + 100 * pick(random);
            }
        PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
        const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 10, 1, random);
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {}));
        // Looks at each step, the inserted ones as well, since an axis could pass its limit
        // between two moves that are both inside.
        for (const PostedStep& step : steps)
            ASSERT_FALSE(ExceedsRotaryLimits(step, *machine, 1e-4));
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup, {}));
    }
}

/// The tool tilts over the pole, far beside the centre of the table. Turned half round there, the part would need more
/// room than the slides have.
TEST(posttoolpathTest, StartsSoThatSlidesHaveRoom)
{
    const RotaryAxis c = {.direction = {0, 0, 1}, .point = {310, 250, 0}, .minimum = -200, .maximum = 110};
    const RotaryAxis a = {.direction = {1, 0, 0}, .point = {0, 30, -120}, .minimum = -70, .maximum = 145};
    vx5axMachDef machine(vx5axMachDef::TableTable, {c, a});
    const vxMachDef::Point reach{907, 907, 907};
    machine.SetTranslationLimits(-reach, reach);
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    cadcam::vxToolPath toolpath;
    // The toolpath is made from axis values that are within the limits, so there is at least one
    // way to do it. The second angle falls from 18.5 to -69.6, just short of its -70, and passes 0
    // between indexes 10 and 11: there the tool is in the pole.
    for (int index = 0; index < 49; ++index)
    {
        const std::array angles = {-96.828 + 1.6583 * index, 18.503 - 1.8361 * index};
        const tests::Point values = {-96.661 - 7.3539 * index, -149.025 - 3.1028 * index, 58.61 - 1.5344 * index};
        toolpath.AddMove(tests::MakeMove(machine, tests::GetPose(machine, setup, values, angles)));
    }
    PostedSteps steps;
    ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
}

/// It has no cuts to keep clear of.
TEST(posttoolpathTest, PostsRapidMovesAlone)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {1, 0, 0}});
    cadcam::vxToolPath toolpath;
    // The tool goes from above to below and back. Leaning by 0.1 along Y keeps the two directions
    // 168.6 degrees apart, so it is clear to which side it turns; exactly opposite ones would
    // leave that open.
    for (const double height : {1.0, -1.0, 1.0})
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
            cadcam::vxCNCMove({0, 0, 100 * height}, cadcam::GetNormalized(tests::Point{0, 0.1, height}), 0, true)));
    const PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
}

TEST(posttoolpathTest, RefusesWaysWithoutAnEnd)
{
    cadcam::vxToolPath toolpath;
    // A single cutting move of 1e12 without any turn. To go along it in steps would take
    // practically forever, so an exception is expected in place of a result.
    for (const double height : {0.0, 1e12})
        toolpath.AddMove(
            misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove({0, 0, height}, {0, 0, 1}, 800, false)));
    const vx5axMachDef machine;
    const auto solver = MakePoseSolver(machine, {.parameters = vxQDLParam(machine.GetUnits())});
    EXPECT_THROW((void)PostToolpath(toolpath, *solver, {}), misc::vxException);
}

TEST(posttoolpathTest, TurnsTheOnlyAxisHalfRound)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {1, 0, 0}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    cadcam::vxToolPath toolpath;
    // The two directions are exactly opposite, so no plane is given in which the tool should turn
    // from one to the other. The first call below has to fail for this.
    for (const double height : {1.0, -1.0})
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
            cadcam::vxCNCMove({10 * height, 0, 0}, {0, 0, height}, 800, false)));
    const auto post = [&] { return PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}); };
    EXPECT_THAT([&] { (void)post(); }, tests::Raises<vxPostException>(codes::OppositeOrientations));
    // Between angles there is a way: the axis goes from one value to the other, although the
    // directions don't tell how. The setup is held by reference, so the next call uses this.
    setup.parameters.interpolationType = vxQDLParam::InterpolateAngles;
    const PostedSteps steps = post();
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
    // The 180 degrees have to come in steps of 3 or less, with a little room for rounding, unless
    // the tool is drawn back.
    ASSERT_NO_FATAL_FAILURE(ExpectNoJumps(steps, 3.0001));
}

/// From the retract, which leads into the material now, to the approach, of which the first cut has come.
TEST(posttoolpathTest, CutsNothingRapidlyOnTheWayBack)
{
    // Forwards, the tool comes down rapidly to 50, goes on to the part at 300, cuts at 800 and
    // leaves rapidly. Backwards, that last move becomes the way down into the material.
    const struct
    {
        tests::Point tip;
        double feedRate; ///< 0 for a rapid move
    } moves[] = {{{0, 0, 80}, 0}, {{0, 0, 50}, 0}, {{0, 0, 0}, 300}, {{50, 0, 0}, 800}, {{50, 0, 50}, 0}};
    cadcam::vxToolPath toolpath;
    for (const auto& [tip, feedRate] : moves)
        toolpath.AddMove(
            misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(tip, {0, 0, 1}, feedRate, feedRate == 0)));
    const vx5axMachDef machine;
    const auto solver = MakePoseSolver(machine, {.parameters = vxQDLParam(machine.GetUnits())});
    const PostedSteps steps = PostToolpath(toolpath, *solver, {.isReversed = true});
    EXPECT_EQ(steps.front().GetToolpathPoint(), moves[4].tip);
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        const tests::Point& tip = steps[index].GetToolpathPoint();
        // Of the way back, just the part above 50 at the end may be rapid. The first move goes
        // down from (50, 0, 50) and must be a cut, though it was rapid in the toolpath. Inserted
        // steps are held to the same rule.
        EXPECT_EQ(steps[index].IsRapid(), tip.z > 50) << tip.x << ' ' << tip.z;
        // 300 is the lowest feed rate among the cuts. The rapid moves were given 0, and this must
        // not be passed on to a move that has become a cut.
        EXPECT_GE(steps[index].GetFeedRate(), 300);
    }
}

TEST(posttoolpathTest, RefusesSawsOnMachinesThatCannotTurnThem)
{
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(measures::vxUnitsFactory::Inch); // which is less than being none of theirs
    toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx6axMove>(
        cadcam::vx5axMove(cadcam::vxCNCMove({0, 0, 0}, {0, 0, 1}, 800, false)), tests::Point{1, 0, 0}));
    const vx3axMachDef mill;
    const vx4axMachDef table(RotaryAxis::Position::Table, {.direction = {1, 0, 0}});
    // The casts give both pointers one type, without which the list in the loop could not be
    // deduced.
    for (const vxMachDef* machine : {static_cast<const vxMachDef*>(&mill), static_cast<const vxMachDef*>(&table)})
        EXPECT_THAT((
                        [&]
                        {
                            const auto solver =
                                MakePoseSolver(*machine, {.parameters = vxQDLParam(machine->GetUnits())});
                            (void)PostToolpath(toolpath, *solver, {});
                        }),
                    tests::Raises<vxPostException>(codes::SixAxisToolpath));
}

/// A toolpath that lies otherwise on the part needs the same axis values as one that was made there.
TEST(posttoolpathTest, PlacesToolpathsOnThePart)
{
    const double half = std::numbers::sqrt3 / 2;
    // A turn by 30 degrees round Z and a shift by (20, -10, 5). The one below turns by 90 degrees
    // and shifts by (3, 4, 50). Both turn and shift, so applying them in the wrong order would
    // give other points.
    const vxMachDef::Matrix turn{{half, -0.5, 0, 20, 0.5, half, 0, -10, 0, 0, 1, 5, 0, 0, 0, 1}};
    const vxMachDef::Matrix workpiece{{0, -1, 0, 3, 1, 0, 0, 4, 0, 0, 1, 50, 0, 0, 0, 1}};
    const auto toolpath = MakeRounds(1, 20);
    cadcam::vxToolPath placed;
    // Moves the toolpath by hand, one move at a time. Posting the result without a transform gives
    // the values that the option has to reach.
    for (const auto& move : toolpath)
        placed.AddMove(GetPlaced(*move, turn));
    for (const bool hasWorkpiece : {false, true})
    {
        SCOPED_TRACE(hasWorkpiece);
        vx5axMachDef machine;
        if (hasWorkpiece)
            machine.SetTransforms({.workpiece = misc::MakeAutoPointer<vxMachDef::Matrix>(workpiece)});
        const auto solver = MakePoseSolver(machine, {.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80});
        ToolpathOptions options{.transform = misc::MakeAutoPointer<vxMachDef::Matrix>(turn)};
        const PostedSteps expected = PostToolpath(placed, *solver, {});
        const PostedSteps steps = PostToolpath(toolpath, *solver, options);
        // The axes have to do the same as before, and just the toolpath points and directions that
        // go with them are given as they were before the transform.
        options.undoesTransform = true;
        const PostedSteps undone = PostToolpath(toolpath, *solver, options);
        ASSERT_EQ(steps.size(), expected.size());
        ASSERT_EQ(undone.size(), expected.size());
        for (std::size_t index = 0; index < steps.size(); ++index)
        {
            EXPECT_LT(GetLength(steps[index].GetPoint() - expected[index].GetPoint()), 1e-9);
            EXPECT_LT(GetLength(steps[index].GetToolpathPoint() - expected[index].GetToolpathPoint()), 1e-9);
            // Compared exactly, unlike the lines above: undoing the transform must not touch the
            // axis values at all, not even by rounding.
            EXPECT_EQ(undone[index].GetPoint(), steps[index].GetPoint());
        }
        const auto& first = *toolpath.begin();
        tests::Point point = first->GetPosition();
        tests::Point direction = first->GetOrientation();
        if (hasWorkpiece)
        {
            // The transform of the toolpath is undone, but that of the workpiece is not, so it
            // belongs to the expected values. The first point (50, 0, 80) comes to (3, 54, 130).
            // For the direction, the second argument leaves out the shift.
            point.Transform(workpiece);
            direction.Transform(workpiece, true);
        }
        EXPECT_LT(GetLength(undone.front().GetToolpathPoint() - point), 1e-9);
        EXPECT_LT(GetLength(undone.front().GetToolOrientation() - direction), 1e-9);

        // The creator gets a clone, so the machine of the test stays its own. With the same setup
        // and transform, its moves have to equal those of PostToolpath.
        const auto creator = MakePostedTPCreator(machine.Clone(), solver->GetSetup());
        creator->SetToolpathTransform(options.transform, true);
        creator->CreatePostedToolpath(toolpath);
        EXPECT_EQ(creator->GetPostedMoves(), undone);
        const auto single = creator->PostSingleMove(*first, vxPostedMove::Contour);
        // Takes the transform away again. The single move before was placed by the creator, while
        // the next one has been placed already and would otherwise be moved twice.
        creator->SetToolpathTransform({});
        const auto expectedSingle = creator->PostSingleMove(**placed.begin(), vxPostedMove::Contour);
        EXPECT_LT(GetLength(single[0]->GetPoint() - expectedSingle[0]->GetPoint()), 1e-9);
    }
}

TEST(posttoolpathTest, FreesToolpathsThatAreGivenAway)
{
    const vx5axMachDef machine;
    const auto creator = MakePostedTPCreator(machine.Clone(), {.parameters = vxQDLParam(machine.GetUnits())});
    cadcam::vxToolPath toolpath = MakeRounds(1, 20);
    creator->CreatePostedToolpath(toolpath);
    // A copy, taken before the moves are cleared, so it can be compared with the second posting.
    const PostedSteps expected = creator->GetPostedMoves();
    creator->ClearPostedMoves();
    cadcam::vxToolPath inInches;
    // A toolpath in units other than the machine's is refused, also when it is given away. The
    // posting after it has to come out as expected all the same, so the failure must leave nothing
    // behind in the creator.
    inInches.SetUnits(measures::vxUnitsFactory::Inch);
    inInches.AddMove(*toolpath.begin());
    EXPECT_THROW(creator->CreatePostedToolpath(std::move(inInches)), vxPostException);
    // The first posting took the toolpath as it was and left it whole. This one gives it away, so
    // it has to be empty afterwards, and the posted moves must be the same.
    creator->CreatePostedToolpath(std::move(toolpath));
    EXPECT_TRUE(toolpath.IsEmpty()); // NOLINT(bugprone-use-after-move): it says what is left
    EXPECT_EQ(creator->GetPostedMoves(), expected);
}

} // namespace
