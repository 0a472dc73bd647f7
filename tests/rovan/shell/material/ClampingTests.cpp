/*
 * Checks where the jaws of a chuck come to rest when moves carry clamp or unclamp commands. The
 * tests attach commands to moves or to the posted toolpath, let the shell compute the jaw
 * positions, and read the result from the moves or from the axis J of the machine. The jaw's inner
 * face lies at x = 50 + J, so closing lowers J, and a stock that reaches x = 20 is touched at -30.
 * Tests that close jaws pass true to ComputeClampingPositions, those that open them pass false.
 * The simulation stands at the first move at the beginning, so a command at the second one belongs
 * to the next move.
 */
#include "ChuckWithJaws.h"

#include <rovan/errors/vxRovanException.h>

#include <gtest/gtest.h>

#include <tests/support/Exceptions.h>

#include <random>

namespace
{

using tests::ChuckWithJaws;
using tests::MakeBox;
using tests::MakePrism;
using Command = vxChuckJawsStateChangeAttribute;

constexpr float Step = 0.1F; ///< the target tolerance; rounding may add a little

// Addresses the jaws by their spindle. Tests that mean a certain jaw build the command from a list
// of names instead, and then the programmed place of that jaw counts too.
misc::vxAutoPointer<Command> MakeCommand(Command::ClampState state, std::int32_t offset = 0)
{
    const auto command = misc::MakeAutoPointer<Command>(u"main_spindle", state, offset);
    command->SetClampTargetId(u"stock");
    return command;
}

struct Grip
{
    const char* name;
    tests::Mesh stock;
    double start;
    double contact; ///< the value of J at which the jaw touches the stock
    friend std::ostream& operator<<(std::ostream& out, const Grip& grip) { return out << grip.name; }
};

/// A square with half diagonals of 30, one of them turned away from x by that angle.
tests::Mesh MakeTurnedSquare(double degrees)
{
    std::vector<cadcam::vxTPoint2d<double>> corners;
    for (int corner = 0; corner < 4; ++corner)
    {
        // At 10 degrees the first corner is at x = 29.5, y = 5.2, in front of the jaw. At 30
        // degrees it is at x = 26, y = 15, beyond the jaw's side at y = 10.
        const double angle = (degrees + 90 * corner) * std::numbers::pi / 180;
        corners.push_back({30 * std::cos(angle), 30 * std::sin(angle)});
    }
    return MakePrism(corners, 0, 100);
}

// For the flank, the side of the square falls back by tan(15°) = 0.268 for each unit of y. From
// the corner at y = 15 to the jaw's side at y = 10 that makes 1.34, so the contact is at 25.98 -
// 1.34 - 50 = -25.36. The nearby block begins only 1.3 before its contact.
const Grip grips[] = {
    {"block", MakeBox(-20, 20, -20, 20, 0, 100), 50, 20 - 50.0},
    {"blockNearby", MakeBox(-20, 20, -20, 20, 0, 100), -28.7, 20 - 50.0},
    {"edge", MakeTurnedSquare(10), 50, 30 * std::cos(std::numbers::pi / 18) - 50},
    // Here the edge passes beside the jaw, which is 10 wide to both sides: it comes to lie on the flank.
    {"flank",
     MakeTurnedSquare(30),
     50,
     30 * std::cos(std::numbers::pi / 6) - (15 - 10) * std::tan(std::numbers::pi / 12) - 50},
};

class AJaw : public testing::TestWithParam<Grip>
{
};

INSTANTIATE_TEST_SUITE_P(Grips, AJaw, testing::ValuesIn(grips),
                         [](const auto& grip) { return std::string(grip.param.name); });

TEST_P(AJaw, ClosesUntilItWouldTouch)
{
    const auto& [name, stock, start, contact] = GetParam();
    ChuckWithJaws chuck(stock, start);
    chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Clamp));
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    const float value = chuck.GetMove(0, 1).GetAxisValue(3);
    // A value below the contact would put the jaw inside the stock, so only rounding is allowed on
    // this side. In front of the stock the jaw may stop about one step early: for the edge,
    // anywhere from -20.457 to -20.346.
    EXPECT_GE(value, contact - 1e-3);
    EXPECT_LE(value, contact + 1.1 * Step);
}

const tests::Mesh block = MakeBox(-20, 20, -20, 20, 0, 100); ///< touched at -30

TEST(Clamping, StopsAtTheProgrammedPlaceBeforeThePart)
{
    struct Case
    {
        float programmed;
        float expected;
    };
    // The jaw stops at whichever comes first on its way down from 50: the block at -30 or the
    // programmed place. The last case ends 0.02 before the block, which is less than a step.
    for (const auto& [programmed, expected] : {Case{-60, -30}, Case{-25, -25}, Case{-29.98F, -29.98F}})
    {
        ChuckWithJaws chuck(block);
        const auto command = misc::MakeAutoPointer<Command>(std::vector<misc::vxstring>{u"jaw"}, Command::Clamp);
        command->SetClampTargetId(u"stock");
        chuck.GetMove(0, 1).AddAttribute(command);
        chuck.GetMove(0, 1).SetAxisValue(3, programmed);
        chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
        EXPECT_NEAR(chuck.GetMove(0, 1).GetAxisValue(3), expected, 1.1 * Step) << programmed;
    }
}

TEST(Clamping, HoldsJawsThatTouchThePartFromTheStart)
{
    // At -31 the jaw's face is at x = 19, already one unit inside the block. There is no free way
    // left to close, and the value must stay exactly as it was, not be moved back to the contact.
    ChuckWithJaws chuck(block, -31);
    chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Clamp));
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    EXPECT_EQ(chuck.GetMove(0, 1).GetAxisValue(3), -31);
}

/// The jaw slides on the chuck, which it touches all the time.
TEST(Clamping, FindsThePartByItself)
{
    ChuckWithJaws chuck(block);
    // The chuck reaches to z = 61 and the jaw begins at z = 60, so they overlap from the start. If
    // this counted as a contact, the jaw would stay at 50.
    chuck.GetPart(u"main_chuck").SetMesh(MakeBox(-150, 150, -20, 20, 30, 61));
    // The finished part is smaller than the stock around it. A jaw that went by it alone would
    // close to 10 - 50 = -40.
    chuck.GetPart(u"workpiece").SetMesh(MakeBox(-10, 10, -10, 10, 0, 50));
    // No target is set here, so the stock has to be found without its name.
    chuck.GetMove(0, 1).AddAttribute(misc::MakeAutoPointer<Command>(u"main_spindle", Command::Clamp, 0));
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    EXPECT_NEAR(chuck.GetMove(0, 1).GetAxisValue(3), -30, 1.1 * Step);
}

/// The initial stock beside it is only shown.
TEST(Clamping, FindsThePartOnItsCarrier)
{
    ChuckWithJaws chuck(block);
    // This one would stop the jaw at 40 - 50 = -10, and the workpiece alone at -40. Only the block
    // gives -30.
    chuck.GetPart(u"initialstock").SetMesh(MakeBox(-40, 40, -20, 20, 0, 100));
    chuck.GetPart(u"workpiece").SetMesh(MakeBox(-10, 10, -10, 10, 0, 50));
    const auto command = MakeCommand(Command::Clamp);
    // The target is the object that carries the parts, not a part.
    command->SetClampTargetId(u"workpiece_transform");
    chuck.GetMove(0, 1).AddAttribute(command);
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    EXPECT_NEAR(chuck.GetMove(0, 1).GetAxisValue(3), -30, 1.1 * Step);
}

TEST(Clamping, LeavesJawsClosedUntilTheyAreToldSomethingElse)
{
    ChuckWithJaws chuck(block);
    chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Clamp));
    chuck.GetMove(1, 1).AddAttribute(MakeCommand(Command::Unclamp, 5));
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    const float closed = chuck.GetMove(0, 1).GetAxisValue(3);
    // The closed place is written to the following moves too, beyond the end of the operation,
    // until the move with the unclamp command. From there on the programmed 50 remains, since this
    // call only closes.
    const std::vector<std::vector<float>> expected = {{50, closed, closed, closed}, {closed, 50, 50}};
    EXPECT_EQ(chuck.GetJawValues(), expected);

    // A second run begins with the moves as they are now.
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    EXPECT_EQ(chuck.GetJawValues(), expected);

    auto& position = chuck.simulation.shell.GetPosition();
    // Puts the simulation at the first move of the second operation, so that the unclamp command
    // is at the next move.
    position.operation = chuck.simulation.shell.GetProgramme()->GetOperationAt(1);
    position.move = position.operation->moves.begin();
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(false);
    // The offset counts from where the jaw has closed, not from the programmed 50.
    const float open = closed + 5;
    EXPECT_EQ(chuck.GetJawValues(), (std::vector<std::vector<float>>{expected.front(), {closed, open, open}}));
}

/// The programme doesn't know where jaws have closed, and only has a place for them.
TEST(Clamping, NeverOpensJawsThatFindNothing)
{
    // The jaw starts at 20. A programmed 50 would open it, so it stays; -60 lies in the closing
    // direction and is taken over, as nothing is in the way.
    for (const auto& [programmed, expected] : {std::pair(50.0F, 20.0F), {-60.0F, -60.0F}})
    {
        // The block lies at y = 100 to 140, far beside the jaw, which only reaches to y = 10.
        ChuckWithJaws chuck(MakeBox(-20, 20, 100, 140, 0, 100), 20);
        chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Clamp));
        chuck.GetMove(0, 1).SetAxisValue(3, programmed);
        chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
        EXPECT_EQ(chuck.GetMove(0, 1).GetAxisValue(3), expected) << programmed;
    }
}

/// Many programmes clamp in a small operation of its own. No way leads to its first move, so the jaws go at once.
TEST(Clamping, HearsWhatTheFirstMoveOfAnOperationSays)
{
    ChuckWithJaws chuck(block);
    auto operations = tests::MakeOperations(
        {"millturn", {u"X", u"Z", u"C1", u"J"}, {{{0, 300, 0, 50}, {0, 300, 45, 50}, {0, 300, 45, 50}}}});
    // The command has to be in the posted toolpath before Load makes the programme from it.
    operations.front().GetEnrichedPostedTP()->front().AddAttribute(MakeCommand(Command::Clamp));
    chuck.simulation.Load(operations);
    // The second run finds the closed places of the first one in the moves and must come to the
    // same result.
    for (int run = 0; run < 2; ++run)
    {
        chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
        const std::vector<float> values = chuck.GetJawValues().front();
        // An edge of the block is 28.3 away from the middle, so a jaw that met one would stop near
        // -21.7.
        EXPECT_NEAR(values[0], -30, 1.1 * Step); // where the flat side lies at the first move, not an edge
        EXPECT_EQ(values, std::vector<float>(3, values[0]));
        // The simulation already stands at this move, so the axis of the machine must follow at
        // once and not only with the next step.
        EXPECT_EQ(chuck.simulation.GetAxisValue(u"J"), values[0]);
        chuck.simulation.shell.RestartSimulation();
    }
}

/// They have a place of their own in the programme. It may hold them there, or go on from there.
TEST(Clamping, ClosesNamedJawsWhereTheProgrammeTakesThem)
{
    // The first list holds the places of J in an operation ahead, if there is one, the second
    // those in the operation whose first move has the command, and the third where the jaw must be
    // at each of these. In the fourth case the programme still holds the jaw at 50 during the
    // command, and it closes with the move after it.
    const struct
    {
        std::vector<float> before;
        std::vector<float> programmed;
        std::vector<float> expected;
    } cases[] = {{{}, {-60, -60, -60}, {-30, -30, -30}},
                 {{}, {-60}, {-30}},
                 {{50, 50}, {-60, -60, -60}, {-30, -30, -30}},
                 {{50, 50}, {50, -60, -60}, {50, -30, -30}},
                 {{50, 50}, {-25, -25}, {-25, -25}}};
    for (const auto& [before, programmed, expected] : cases)
    {
        ChuckWithJaws chuck(block);
        const auto makeMoves = [](const std::vector<float>& places)
        {
            tests::SampleJob::Moves moves;
            for (const float place : places)
                moves.push_back({0, 300, 0, place});
            return moves;
        };
        std::vector<tests::SampleJob::Moves> all = {makeMoves(programmed)};
        if (!before.empty())
            all.insert(all.begin(), makeMoves(before));
        auto operations = tests::MakeOperations({"millturn", {u"X", u"Z", u"C1", u"J"}, all});
        const auto command = misc::MakeAutoPointer<Command>(std::vector<misc::vxstring>{u"jaw"}, Command::Clamp);
        command->SetClampTargetId(u"stock");
        operations.back().GetEnrichedPostedTP()->front().AddAttribute(command);
        chuck.simulation.Load(operations);
        vxRovanShell& shell = chuck.simulation.shell;
        for (int run = 0; run < 2; ++run)
        {
            SCOPED_TRACE(testing::Message() << testing::PrintToString(programmed) << " in run " << run);
            if (!before.empty())
                shell.GoToNextOperation();
            for (std::size_t move = 0; move < programmed.size(); ++move)
            {
                // Computed at each move before the check, so a repeated call on jaws that are
                // already closed must not shift them.
                shell.GetJaws().ComputeClampingPositions(true);
                EXPECT_NEAR(chuck.simulation.GetAxisValue(u"J"), expected[move], 1.1 * Step) << move;
                shell.GoNStepsFw(1);
            }
            shell.RestartSimulation();
        }
    }
}

/// Somebody has opened them for a bar that is wider than the machine's own start allows.
TEST(Clamping, ClosesNamedJawsFromWhereTheProgrammeFoundThem)
{
    ChuckWithJaws chuck(MakeBox(-60, 60, -20, 20, 0, 100)); // touched at 10
    vxRovanShell& shell = chuck.simulation.shell;
    shell.UnloadSimulation();
    // At 50 the jaw's face is at x = 100, clear of the bar. At 0 it would be at x = 50, inside the
    // bar that reaches to 60.
    shell.ApplyAxisValue(u"J", 50);
    auto operations = tests::MakeOperations({"millturn", {u"X", u"Z"}, {{{0, 300}}}});
    // The two operations are made separately because their axes differ. The first one has no J, so
    // its moves can't tell where the jaw was before the command.
    operations.push_back(tests::MakeOperations({"millturn", {u"X", u"Z", u"J"}, {{{0, 300, -60}}}}).front());
    const auto command = misc::MakeAutoPointer<Command>(std::vector<misc::vxstring>{u"jaw"}, Command::Clamp);
    command->SetClampTargetId(u"stock");
    operations.back().GetEnrichedPostedTP()->front().AddAttribute(command);
    chuck.simulation.Load(operations);
    shell.GoToNextOperation();
    shell.GetJaws().ComputeClampingPositions(true);
    EXPECT_NEAR(chuck.simulation.GetAxisValue(u"J"), 10, 1.1 * Step);
}

TEST(Clamping, KeepsJawsClosedBehindOperationsThatDontMoveThem)
{
    ChuckWithJaws chuck(block);
    const std::vector<misc::vxstring> axes = {u"X", u"Z", u"C1", u"J"};
    const tests::SampleJob::Moves moves = {{0, 300, 0, 50}, {0, 300, 0, 50}};
    chuck.simulation.Place({"millturn", axes, {moves, moves, moves}});
    // J is the last name and is taken off, while the moves of this operation keep their four
    // values. The closed place has to get past this gap to the third operation, whose moves were
    // programmed at 50.
    auto& without = *chuck.simulation.shell.GetProgramme()->GetOperationAt(1);
    auto names = without.axisNames.GetList();
    names.pop_back();
    without.axisNames = opCollection::AxisNames(names);
    chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Clamp));
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    const float closed = chuck.GetMove(0, 1).GetAxisValue(3);
    EXPECT_NEAR(closed, -30, 1.1 * Step);
    EXPECT_EQ(chuck.GetMove(2, 0).GetAxisValue(3), closed);
}

TEST(Clamping, OpensJawsAsFarAsTheyGo)
{
    struct Case
    {
        float start;
        std::int32_t offset;
        float expected;
    };
    // An offset is added to the start, but the axis ends at 100, which cuts 98 + 5 = 103. An
    // offset of 0 opens the jaw to that end.
    for (const auto& [start, offset, expected] : {Case{20, 5, 25}, Case{98, 5, 100}, Case{20, 0, 100}})
    {
        ChuckWithJaws chuck(block, start);
        chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Unclamp, offset));
        chuck.simulation.shell.GetJaws().ComputeClampingPositions(false);
        EXPECT_EQ(chuck.GetMove(0, 1).GetAxisValue(3), expected) << start << " by " << offset;
    }
}

/// Also when it fails.
TEST(Clamping, MovesNothingThatAnybodyCouldSee)
{
    // The search for the contact may use the machine, but has to leave its plugins, the jaw, the
    // axis and the position as they were, and nobody may hear of a move.
    ChuckWithJaws chuck(block);
    auto& processor = chuck.simulation.shell.GetKinematicsProcessor();
    const auto plugins = processor.GetPlugins();
    const auto place = chuck.GetPart(u"jaw").GetTransform();
    const auto expectNothingHappened = [&]
    {
        EXPECT_EQ(processor.GetPlugins(), plugins);
        EXPECT_EQ(chuck.GetPart(u"jaw").GetTransform(), place);
        EXPECT_EQ(chuck.simulation.GetAxisValue(u"J"), 50);
        EXPECT_EQ(chuck.simulation.GetNciNr(), 1U);
        EXPECT_EQ(chuck.simulation.listener.Take(), "");
    };
    chuck.GetMove(0, 1).AddAttribute(MakeCommand(Command::Clamp));
    chuck.simulation.shell.GetJaws().EvaluateNextMoveClamping();
    expectNothingHappened();
    // Taken after the successful run, so these values already include the closed jaw. The failing
    // call below must not change them.
    const auto values = chuck.GetJawValues();

    // No jaw has this name.
    const auto unknown = misc::MakeAutoPointer<Command>(std::vector<misc::vxstring>{u"claw"}, Command::Clamp);
    chuck.GetMove(0, 1).AddAttribute(unknown);
    EXPECT_THROW(chuck.simulation.shell.GetJaws().ComputeClampingPositions(true), misc::vxException);
    expectNothingHappened();
    EXPECT_EQ(chuck.GetJawValues(), values);

    // Leaves the move without a value for J, which has index 3. The jaw values are not compared
    // after this, as reading them needs that index.
    chuck.GetMove(0, 1).SetAxisCount(3);
    EXPECT_THROW(chuck.simulation.shell.GetJaws().ComputeClampingPositions(true), exceptions::vxRovanException);
    EXPECT_THROW(chuck.simulation.shell.GetJaws().ComputeClampingPositions(false), misc::vxException);
    expectNothingHappened();
}

/// The verification has the jaws of the next move set whenever it hears of a position.
TEST(Clamping, PutsJawsInTheSamePlaceOnEveryWay)
{
    ChuckWithJaws chuck(block);
    chuck.GetMove(0, 2).AddAttribute(MakeCommand(Command::Clamp));
    chuck.GetMove(1, 1).AddAttribute(MakeCommand(Command::Unclamp, 7));
    tests::Simulation& simulation = chuck.simulation;
    // Each command is computed one move ahead: the clamping at the second move for the third, the
    // opening at the first move of the second operation for the one after it.
    simulation.listener.react = [&](const std::string& words)
    {
        const auto& move = simulation.shell.GetPosition().move;
        // The end has to be ruled out first, since the move is dereferenced below.
        if (words != "move" || move.IsEnd())
            return;
        if (&*move == &chuck.GetMove(0, 1))
            simulation.shell.GetJaws().ComputeClampingPositions(true);
        else if (&*move == &chuck.GetMove(1, 0))
        {
            simulation.shell.GetJaws().ComputeClampingPositions(false);
            simulation.shell.GetJaws().EvaluateNextMoveClamping();
        }
    };
    std::map<std::uint32_t, double> places; // of the jaw, by the NCI number
    simulation.shell.GetWalk().SetCurrentOperation(*simulation.shell.GetProgramme()->GetOperationAt(0), false);
    // Goes through all seven moves once and notes the jaw's place at each. The first operation has
    // the numbers 1 to 4 and the second 5 to 7. The walk doesn't step beyond the last move.
    for (std::uint32_t count = 1; count <= 7; ++count)
    {
        ASSERT_EQ(simulation.GetNciNr(), count);
        places[count] = simulation.GetAxisValue(u"J");
        if (count < 7)
            simulation.shell.GoNStepsFw(1);
    }
    EXPECT_EQ(places.at(2), 50);
    EXPECT_NEAR(places.at(3), -30, 1.1 * Step);
    EXPECT_EQ(places.at(5), places.at(3));
    // Number 7 comes after the unclamp command at number 6 and keeps the opened place, about -30 +
    // 7 = -23.
    EXPECT_NEAR(places.at(7), places.at(3) + 7, 1e-5);

    // The fixed seed gives the same sequence of jumps in every run, so a failure can be repeated
    // with the turn it prints.
    std::mt19937 random(5);
    for (int turn = 0; turn < 60; ++turn)
    {
        const auto number = static_cast<std::int32_t>(random() % 7);
        switch (random() % 5)
        {
        case 0:
            simulation.shell.GoNStepsFw(number);
            break;
        case 1:
            simulation.shell.GoNStepsBk(number);
            break;
        case 2:
            // Runs from 0 to 6/7, so the end of the programme is not asked for here.
            simulation.shell.SetCurrentMoveBySimulationProgression(number / 7.0);
            break;
        case 3:
            simulation.shell.RestartSimulation();
            break;
        default:
            const auto operation = simulation.shell.GetProgramme()->GetOperationAt(number < 4 ? 0 : 1);
            // Numbers 0 to 3 are the moves of the first operation, 4 to 6 those of the second: 5
            // becomes its move at index 1, which has NCI number 6.
            simulation.shell.GetWalk().SetCurrentMove(
                {operation, operation->moves.GetPosition(static_cast<std::size_t>(number < 4 ? number : number - 4))});
        }
        ASSERT_EQ(simulation.shell.GetModeStatus(), 1);
        // Compared exactly: the place may depend only on the move that was reached, not on the
        // steps, jumps or restarts that led there.
        EXPECT_EQ(simulation.GetAxisValue(u"J"), places.at(simulation.GetNciNr())) << turn;
    }
}

} // namespace
