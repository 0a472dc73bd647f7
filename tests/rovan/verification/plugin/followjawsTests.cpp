/*
 * Checks that clamp and unclamp commands move the jaws of a chuck while verification is on. A
 * command hangs on a move as an attribute; with the verification plugin attached to the shell, the
 * jaws get a position that follows from the stock and the offset and replaces the programmed one.
 * The tests step through programmes and read the jaw axis, from the moves or from the machine.
 */
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <gmock/gmock.h>

#include <tests/rovan/multistream/merge/StreamProgramme.h>
#include <tests/rovan/shell/material/ChuckWithJaws.h>

namespace
{

using Command = vxChuckJawsStateChangeAttribute;

misc::vxAutoPointer<Command> MakeCommand(Command::ClampState state, std::int32_t offset)
{
    const auto command = misc::MakeAutoPointer<Command>(u"main_spindle", state, offset);
    command->SetClampTargetId(u"stock");
    return command;
}

/// They are told just before the move that closes or opens them.
TEST(FollowJaws, MovesThemAsTheStockWantsIt)
{
    constexpr float Contact = -30;
    constexpr float Opening = 7;
    tests::ChuckWithJaws chuck(tests::MakeBox(-20, 20, -20, 20, 0, 100));
    vxRovanShell& shell = chuck.simulation.shell;
    // Clears out the plugins that are there before the one under test is attached.
    shell.GetKinematicsProcessor().RemoveAllPlugins();
    shell.AttachGUI(
        nullptr, nullptr, std::make_unique<rovan::vxRovanVerificationPlugin>(shell, vxRovanStartUpParams()));
    chuck.GetMove(0, 2).AddAttribute(MakeCommand(Command::Clamp, 0));
    chuck.GetMove(0, 3).AddAttribute(MakeCommand(Command::Unclamp, static_cast<std::int32_t>(Opening)));
    shell.EnableVerification(true);
    EXPECT_EQ(chuck.GetMove(0, 2).GetAxisValue(3), 50);

    // Arrives at the move before the command, yet the move with the command has already lost its
    // programmed 50.
    shell.GoToNextMove();
    EXPECT_NEAR(chuck.GetMove(0, 2).GetAxisValue(3), Contact, 0.2);
    shell.GoToNextMove();
    EXPECT_NEAR(chuck.GetMove(0, 3).GetAxisValue(3), Contact + Opening, 0.2);
}

/// Operations of a single move close the chuck and open it again.
TEST(FollowJaws, MovesThemInOperationsOfOneMove)
{
    tests::ChuckWithJaws chuck(tests::MakeBox(-20, 20, -20, 20, 0, 100));
    vxRovanShell& shell = chuck.simulation.shell;
    shell.GetKinematicsProcessor().RemoveAllPlugins();
    shell.AttachGUI(
        nullptr, nullptr, std::make_unique<rovan::vxRovanVerificationPlugin>(shell, vxRovanStartUpParams()));
    shell.EnableVerification(true);
    const std::vector<float> move = {0, 300, 0, 50};
    auto operations =
        tests::MakeOperations({"millturn", {u"X", u"Z", u"C1", u"J"}, {{move}, {move, move}, {move}, {move, move}}});
    // There are six moves, in operations of 1, 2, 1 and 2: the clamp sits on number 1 and the
    // unclamp on number 4.
    operations.front().GetEnrichedPostedTP()->front().AddAttribute(MakeCommand(Command::Clamp, 0));
    std::next(operations.begin(), 2)->GetEnrichedPostedTP()->front().AddAttribute(MakeCommand(Command::Unclamp, 7));
    chuck.simulation.Load(operations);

    const auto run = [&]
    {
        std::vector<double> places;
        for (std::size_t count = 0; count < 6; ++count)
        {
            // Read before stepping, so the first value is that of the starting position.
            places.push_back(chuck.simulation.GetAxisValue(u"J"));
            shell.GoNStepsFw(1);
        }
        return places;
    };
    using testing::DoubleNear;
    const auto closed = DoubleNear(-30, 0.2);
    const auto open = DoubleNear(-23, 0.2);
    const std::vector<double> places = run();
    // The jaws keep their place through moves without commands, though each move is programmed at
    // 50: three times -30, then three times -30 + 7 = -23.
    EXPECT_THAT(places, testing::ElementsAre(closed, closed, closed, open, open, open));
    shell.RestartSimulation();
    EXPECT_EQ(run(), places);
    shell.RestartSimulation();
    // Jumps over the moves between; the position may not depend on how the move was reached.
    shell.GetWalk().SetCurrentMove(shell.GetProgramme()->GetMoveByNciNumber(4));
    EXPECT_EQ(chuck.simulation.GetAxisValue(u"J"), places[3]);
}

/// The other stream ends several moves meanwhile, and closes the other chuck when this one opens.
TEST(FollowJaws, OpensThemOnceInAMoveOfSeveralPieces)
{
    tests::ChuckWithJaws chuck(tests::MakeBox(-20, 20, -20, 20, 0, 100));
    vxRovanShell& shell = chuck.simulation.shell;
    shell.GetKinematicsProcessor().RemoveAllPlugins();
    shell.AttachGUI(
        nullptr, nullptr, std::make_unique<rovan::vxRovanVerificationPlugin>(shell, vxRovanStartUpParams()));

    // The last move lasts 3 against 1 for those of the other stream, so it is gone through in
    // pieces.
    const auto open = tests::MakeStreamOperation(1, {u"X", u"J"}, {{0, {0, 20}}, {1, {0, 20}}, {3, {0, 20}}});
    open.GetEnrichedPostedTP()->back().AddAttribute(MakeCommand(Command::Unclamp, 5));
    const auto close =
        tests::MakeStreamOperation(2, {u"Z2"}, {{0, {0}}, {1, {-1}}, {1, {-2}}, {1, {-3}}, {1, {-4}}, {1, {-5}}});
    std::next(close.GetEnrichedPostedTP()->begin(), 2)
        ->AddAttribute(misc::MakeAutoPointer<Command>(u"sub_spindle", Command::Clamp, 0));
    shell.LoadOperationsProgramme(tests::MakeStreamProgramme({open, close}, {{1, {1}}, {2, {2}}}), nullptr, {}, false);
    shell.EnableVerification(true);

    std::vector<double> places;
    for (std::size_t move = 0; move < 6; ++move)
    {
        places.push_back(chuck.simulation.GetAxisValue(u"J"));
        shell.GoNStepsFw(1);
    }
    // Opened once by 5, from 20 to 25. Opening again with each piece would go on to 30 and 35.
    EXPECT_THAT(places, testing::ElementsAre(20, 20, 25, 25, 25, 25));
}

} // namespace
