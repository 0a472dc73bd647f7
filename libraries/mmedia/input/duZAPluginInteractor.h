#pragma once

#include <mmedia/actions/duZACommandBuilder.h>
#include <mmedia/input/ContinuousRotation.h>
#include <mmedia/input/InteractionMode.h>
#include <mmedia/input/MouseButtons.h>
#include <mmedia/input/TwoFingers.h>
#include <mmedia/input/vxViewCubeInputHandler.h>

#include <misc/input/vxKeyMappingService.h>

#include <platform/SpaceMouse.h>

#include <array>

namespace mmedia
{

/// Lets the user work with the views of a window: by what his keys and buttons are bound to, by the cubes of the views
/// and the bars between them, and by modes in which the mouse does one thing only.
///
/// However much an event changes, each view is drawn once for it. What goes wrong is shown to the user, and nobody else
/// hears of it.
class duZAPluginInteractor
{
public:
    using Window = std::shared_ptr<platform::ViewWindow>;
    using KeyMapping = misc::vxAutoPointer<misc::vxKeyMappingService>;

    /// @param window whose events Handle gets
    /// @param views outlive the interactor
    /// @param hold keeps all that until the work of a moment is done
    duZAPluginInteractor(Window window, vxOpenGLSceneManager& views, KeyMapping keys, ContinuousRotation::Hold hold);
    ~duZAPluginInteractor();

    /// What actions do. The application adds its own.
    [[nodiscard]] duZACommandBuilder& GetCommands() noexcept { return m_commands; }

    /// Of the mouse, the keyboard and a touch screen; others change nothing.
    void Handle(const platform::WindowEvent& event);
    /// Nothing while the user works elsewhere.
    void Handle(const platform::SpaceMouseEvent& event);

    // Modes. They end by themselves, with Escape, or when they are disabled. To enable one anew begins it anew.

    void EnablePickPointDynamicRotation();
    void DisablePickPointDynamicRotation() { Disable(m_pickPointRotation); }
    [[nodiscard]] bool IsPickPointDynamicRotationEnabled() const { return IsArmed(m_pickPointRotation); }

    /// Also ends when the user turns to another program.
    /// @param action that each click does
    /// @throws misc::vxmiscException UnknownAction for one without a command
    void EnableToolReposition(const misc::vxstring& action);
    void DisableToolReposition() { Disable(m_toolReposition); }
    [[nodiscard]] bool IsToolRepositionEnabled() const { return IsArmed(m_toolReposition); }

    void EnableZoomWindow();
    [[nodiscard]] bool IsZoomWindowEnabled() const { return IsArmed(m_zoomWindow); }

    /// One step, for a host that has a timer of its own. Nothing for a view without a swing.
    void ContinuousRotate() { m_rotation.Step(m_views.GetFocusedArena()); }

private:
    using Mode = std::unique_ptr<InteractionMode>;
    using Event = platform::WindowEvent;

    static void Begin(Mode& place, Mode mode);
    void Disable(const Mode& mode);
    [[nodiscard]] static bool IsArmed(const Mode& mode) { return mode && mode->IsArmed(); }
    /// Null when none has the mouse.
    [[nodiscard]] InteractionMode* GetArmedMode() const;

    /// @param key that the user may still hold then; 0 for none
    template <class Work>
    void Guard(std::uint32_t key, const Work& work);
    void ShowError(const misc::vxstring& text, std::uint32_t key);
    void HandleUnguarded(const Event& event);
    void HandleUnguarded(const platform::SpaceMouseEvent& event);

    void OnPress(const Event& event);
    void OnRelease(const Event& event);
    void OnMove(const Event& event);
    void OnWheel(const Event& event);
    void OnKey(const Event& event);
    void OnFocusLost();
    void OnFingers(const Event& event);

    /// Draws the views of the user once after the work.
    template <class Work>
    void WorkOnViews(const Work& work);
    /// The action of a key or button, if it has one.
    void Run(const misc::vxVKey& key, std::uint16_t modifiers);
    /// Moves on from where the last drag has come to.
    template <class Work>
    void Drag(const Event& event, const Work& work);

    Window m_window;
    vxOpenGLSceneManager& m_views;
    KeyMapping m_keys;
    ViewHand m_hand{m_views};
    duZACommandBuilder m_commands{m_hand};
    MouseButtons m_buttons;
    TwoFingers m_fingers;
    vxScreenUserInputEvent::Position m_dragged; ///< up to where drags have followed the mouse
    int m_wheel = 0;                            ///< what is left of notches
    std::uint32_t m_failedKey = 0;              ///< counts again when it was let go
    vxViewCubeInputHandler m_cubes;
    ContinuousRotation m_rotation;
    Mode m_zoomWindow;
    Mode m_toolReposition;
    Mode m_pickPointRotation;
};

} // namespace mmedia
