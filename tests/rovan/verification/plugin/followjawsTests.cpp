#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <gtest/gtest.h>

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
    shell.GetKinematicsProcessor().RemoveAllPlugins();
    shell.AttachGUI(
        nullptr, nullptr, std::make_unique<rovan::vxRovanVerificationPlugin>(shell, vxRovanStartUpParams()));
    chuck.GetMove(0, 2).AddAttribute(MakeCommand(Command::Clamp, 0));
    chuck.GetMove(0, 3).AddAttribute(MakeCommand(Command::Unclamp, static_cast<std::int32_t>(Opening)));
    shell.EnableVerification(true);
    EXPECT_EQ(chuck.GetMove(0, 2).GetAxisValue(3), 50);

    shell.GoToNextMove();
    EXPECT_NEAR(chuck.GetMove(0, 2).GetAxisValue(3), Contact, 0.2);
    shell.GoToNextMove();
    EXPECT_NEAR(chuck.GetMove(0, 3).GetAxisValue(3), Contact + Opening, 0.2);
}

} // namespace
