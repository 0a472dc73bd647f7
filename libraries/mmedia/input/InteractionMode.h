#pragma once

#include <mmedia/actions/ViewHand.h>

#include <misc/input/vxCommand.h>

namespace mmedia
{

/// Has the mouse to itself while it is armed: nothing that is bound to the buttons happens meanwhile. The cursor is a
/// cross then.
class InteractionMode
{
public:
    /// Both outlive the mode.
    InteractionMode(ViewHand& hand, platform::ViewWindow& window) noexcept : m_hand(hand), m_window(window) {}
    virtual ~InteractionMode() = default;
    InteractionMode(const InteractionMode&) = delete;
    InteractionMode& operator=(const InteractionMode&) = delete;

    void Arm();
    /// Nothing when it isn't armed.
    void Cancel();
    [[nodiscard]] bool IsArmed() const noexcept { return m_isArmed; }

    /// Hears of the left button.
    /// @returns false when the mode has ended, and the press counts as any other
    virtual bool OnPress() = 0;
    virtual void OnRelease() {}
    virtual void OnMove() {}

protected:
    using View = vxOpenGLSceneManager::Arena;

    [[nodiscard]] ViewHand& GetHand() const noexcept { return m_hand; }
    /// Leaves the view as if the mode had never been.
    virtual void End() = 0;

private:
    ViewHand& m_hand;
    platform::ViewWindow& m_window;
    bool m_isArmed = false;
};

/// A click chooses the point about which the view then turns along with the mouse, without any button, until the next
/// one.
class PickPointRotationMode final : public InteractionMode
{
public:
    /// @param turn what turns the view in an ordinary drag
    PickPointRotationMode(ViewHand& hand, platform::ViewWindow& window, misc::vxAutoPointer<misc::vxCommand> turn)
        : InteractionMode(hand, window), m_turn(std::move(turn))
    {
    }

    bool OnPress() override;
    void OnMove() override;

private:
    void End() override;

    misc::vxAutoPointer<misc::vxCommand> m_turn;
    View m_view; ///< null until the click
};

/// Each click calls a command.
class ClickMode final : public InteractionMode
{
public:
    ClickMode(ViewHand& hand, platform::ViewWindow& window, misc::vxAutoPointer<misc::vxCommand> command)
        : InteractionMode(hand, window), m_command(std::move(command))
    {
    }

    bool OnPress() override;

private:
    void End() override {}

    misc::vxAutoPointer<misc::vxCommand> m_command;
};

/// The view shows what lies in a rectangle that is drawn with the mouse: between the places where the button goes down
/// and comes up, or between two clicks.
class ZoomWindowMode final : public InteractionMode
{
public:
    using InteractionMode::InteractionMode;

    bool OnPress() override;
    void OnMove() override;
    void OnRelease() override;

private:
    void End() override;

    View m_view; ///< null until the first press
    ViewHand::Position m_corner;
    ViewHand::Position m_opposite;
};

} // namespace mmedia
