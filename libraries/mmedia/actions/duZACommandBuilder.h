#pragma once

#include <mmedia/actions/ViewHand.h>

#include <misc/input/vxGenericCommandObjectBuilder.h>

namespace mmedia
{

/// The commands by which a hand works on views: those of GetViewActions, and whatever the application adds.
class duZACommandBuilder final : public misc::vxGenericCommandObjectBuilder
{
public:
    /// @param hand outlives the commands
    explicit duZACommandBuilder(ViewHand& hand) noexcept : m_hand(hand) {}

    void InitCommands() override;

    /// @param run is called with the hand
    /// @throws vxmiscException ActionHasCommand when the action has a command already, which it keeps
    template <class Run>
    void AddCommand(const misc::vxstring& action, Run run);

private:
    template <class Run>
    class Command;

    ViewHand& m_hand;
};

template <class Run>
class duZACommandBuilder::Command final : public misc::vxCommand
{
public:
    Command(ViewHand& hand, Run run) : m_hand(hand), m_run(std::move(run)) {}
    void Execute() override { m_run(m_hand); }

private:
    ViewHand& m_hand;
    Run m_run;
};

template <class Run>
void duZACommandBuilder::AddCommand(const misc::vxstring& action, Run run)
{
    RegisterCommand({action, misc::MakeAutoPointer<Command<Run>>(m_hand, std::move(run))});
}

} // namespace mmedia
