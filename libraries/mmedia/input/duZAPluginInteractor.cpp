/*
 * Turns the events of a window and of a 3D mouse into bound actions, work on the view cubes, or
 * moves of an armed mode. Handle passes each event through Guard to the method for its kind. That
 * method first writes positions, buttons or wheel notches into the input of m_hand, and then calls
 * Run inside WorkOnViews. The order matters, because commands are executed without arguments and
 * find the event only in that input. Held buttons, the last drag position, the rest of the wheel
 * and a failed key are carried from one event to the next.
 */
#include <mmedia/input/duZAPluginInteractor.h>

#include <misc/core/ValueScope.h>

#include <misc/input/keynames.h>

#include <platform/messagebox.h>

#include <cmath>
#include <initializer_list>

namespace mmedia
{

namespace
{

using ButtonState = vxScreenUserInputEvent::ButtonState;

vxScreenUserInputEvent::Position GetPosition(const platform::WindowEvent& event)
{
    return {event.position.x, event.position.y};
}

misc::vxVKey GetKey(const platform::SpaceMouseEvent& event)
{
    // Indexed by the kind of the event, so the names must stay in the order of its enumerators.
    constexpr const char16_t* Names[] = {u"SbMove", u"SbZero", u"SbButtDwn", u"SbButtUp"};
    return misc::GetVKeyByName(Names[static_cast<std::size_t>(event.kind)]);
}

/// A hand that only rests on the cap moves nothing.
vxScreenUserInputEvent::SpaceMouseSteps GetSteps(const platform::SpaceMouseEvent::Steps& steps)
{
    constexpr std::int32_t PartsOfStep = 6;
    // Whole division cuts towards zero on both sides: 5 and -5 give 0, 13 gives 2.
    return {steps[0] / PartsOfStep, steps[1] / PartsOfStep, steps[2] / PartsOfStep};
}

/// While it lives, the mouse is being dragged.
class DragScope
{
public:
    explicit DragScope(vxScreenUserInputEvent& input) noexcept : m_input(input) { m_input.SetHandled(true); }
    // The destructor takes the mark back also when a command throws, so that a failed drag doesn't
    // leave it set.
    ~DragScope() { m_input.SetHandled(false); }
    DragScope(const DragScope&) = delete;
    DragScope& operator=(const DragScope&) = delete;

private:
    vxScreenUserInputEvent& m_input;
};

} // namespace

duZAPluginInteractor::duZAPluginInteractor(Window window, vxOpenGLSceneManager& views, KeyMapping keys,
                                           ContinuousRotation::Hold hold)
    : m_window(std::move(window)), m_views(views), m_keys(std::move(keys)), m_rotation(std::move(hold))
{
    m_commands.InitCommands();
}

duZAPluginInteractor::~duZAPluginInteractor() = default;

// Modes

void duZAPluginInteractor::Begin(Mode& place, Mode mode)
{
    // The old mode is cancelled before it is replaced, since only Cancel gives back the cursor and
    // what it did to its view. Modes in the other two places stay armed.
    if (place)
        place->Cancel();
    place = std::move(mode);
    place->Arm();
}

void duZAPluginInteractor::Disable(const Mode& mode)
{
    if (IsArmed(mode))
        WorkOnViews([&] { mode->Cancel(); });
}

void duZAPluginInteractor::EnablePickPointDynamicRotation()
{
    Begin(
        m_pickPointRotation,
        std::make_unique<PickPointRotationMode>(m_hand, *m_window, m_commands.GetCommand(u"Action_Mouse_Rotate_Pos")));
}

void duZAPluginInteractor::EnableToolReposition(const misc::vxstring& action)
{
    // The command is looked up before Begin runs, so an action without one throws while the
    // earlier mode is still untouched.
    Begin(m_toolReposition, std::make_unique<ClickMode>(m_hand, *m_window, m_commands.GetCommand(action)));
}

void duZAPluginInteractor::EnableZoomWindow()
{
    Begin(m_zoomWindow, std::make_unique<ZoomWindowMode>(m_hand, *m_window));
}

InteractionMode* duZAPluginInteractor::GetArmedMode() const
{
    // More than one mode can be armed, as Begin cancels only the one in the same place. The first
    // in this order gets the mouse.
    for (const Mode* const mode : {&m_zoomWindow, &m_toolReposition, &m_pickPointRotation})
        if (IsArmed(*mode))
            return mode->get();
    return nullptr;
}

// Events

template <class Work>
void duZAPluginInteractor::Guard(std::uint32_t key, const Work& work)
{
    try
    {
        work();
    }
    catch (const misc::vxException& error)
    {
        ShowError(error.GetMessageWithHistory(), key);
    }
    catch (...)
    {
        ShowError(u"An internal error has occurred", key);
    }
}

/// The user lets go of the mouse while he reads, and nobody here will hear of it. A key that he still holds would bring
/// one message after the other.
void duZAPluginInteractor::ShowError(const misc::vxstring& text, std::uint32_t key)
{
    m_buttons = {};
    m_failedKey = key;
    m_window->ReleaseMouse();
    platform::ShowMessageBox(text, {}, platform::ButtonsOk);
}

void duZAPluginInteractor::Handle(const Event& event)
{
    // Only a pressed key can repeat by itself, so other events pass 0 and no key is blocked after
    // their failure.
    Guard(event.kind == Event::Kind::KeyDown ? event.key : 0, [&] { HandleUnguarded(event); });
}

void duZAPluginInteractor::HandleUnguarded(const Event& event)
{
    switch (event.kind)
    {
    case Event::Kind::Press:
    case Event::Kind::DoubleClick:
        return OnPress(event);
    case Event::Kind::Release:
        return OnRelease(event);
    case Event::Kind::Move:
        return OnMove(event);
    case Event::Kind::Wheel:
        return OnWheel(event);
    case Event::Kind::KeyDown:
        return OnKey(event);
    case Event::Kind::KeyUp:
        // Any key that comes up lifts the block, not just the one that failed.
        m_failedKey = 0;
        if (const auto view = m_views.GetFocusedArena(); view && view->GetRotationCenter().isMarkerShown)
            view->HideCenterMarkerAndDraw();
        return;
    case Event::Kind::FingersDown:
        // A new touch starts afresh. Otherwise its first place would be averaged with one from the
        // last touch and the view would jump.
        m_fingers = {};
        return OnFingers(event);
    case Event::Kind::FingersMove:
        return OnFingers(event);
    case Event::Kind::FocusLost:
        return OnFocusLost();
    default:
        return;
    }
}

template <class Work>
void duZAPluginInteractor::WorkOnViews(const Work& work)
{
    const vxOpenGLSceneManager::Arena focused = m_views.GetFocusedArena();
    // Without a view under the mouse the focused one stands in, so the inner call has a view
    // whenever there is a focus. Without a focus the work isn't done at all.
    const vxOpenGLSceneManager::Arena hovered = m_views.GetHoveredArena() ? m_views.GetHoveredArena() : focused;
    // The work runs inside both calls, so changes to either view end in one drawing each.
    if (focused)
        focused->DrawOnceAfter([&] { hovered->DrawOnceAfter(work); });
}

void duZAPluginInteractor::Run(const misc::vxVKey& key, std::uint16_t modifiers)
{
    const misc::vxstring action = m_keys->GetAction(misc::vxActionKeyBinding(key, modifiers));
    if (action != misc::vxKeyMappingActionStringSheet::UnknownAction)
        m_commands.GetCommand(action)->Execute();
}

/// The views hear of a press first, so that whatever it does is done in the view where it happens.
void duZAPluginInteractor::OnPress(const Event& event)
{
    const bool isDouble = event.kind == Event::Kind::DoubleClick;
    const misc::vxVKey key = isDouble ? m_buttons.DoubleClick(event.button) : m_buttons.Press(event.button);
    if (!key.IsValid())
        return;
    m_window->TakeFocusFromHost(); // which a window manager may have given to the host for this very press
    m_views.OnMouseMove(event.position);
    m_views.OnButtonDown(event.position);
    if (!m_views.HasFocusedArena())
        return; // it is a bar between views that was pressed

    const auto position = GetPosition(event);
    // A double click of the right or middle button is entered as released, every other press as
    // pressed.
    const bool isPress = !isDouble || event.button == platform::MouseButton::Left;
    vxScreenUserInputEvent& input = m_hand.GetInput();
    input.SetButtonState(isPress ? ButtonState::Pressed : ButtonState::Released, position);
    input.SetCurrentPosition(position);
    input.SetStartPosition(position);
    input.SetWheelDelta(0);
    // The first drag after a press starts from the press itself, not from where an earlier drag
    // ended.
    m_dragged = position;

    WorkOnViews(
        [&]
        {
            InteractionMode* const mode = GetArmedMode();
            // An armed mode swallows the other buttons and gets the left one. Only when it answers
            // false does the press go on to the binding and the cube below.
            if (mode != nullptr && (event.button != platform::MouseButton::Left || mode->OnPress()))
                return;
            // A view that still swings is stopped before the bound action begins to work on it.
            m_rotation.Stop(m_views.GetFocusedArena());
            Run(key, event.modifiers);
            if (event.button == platform::MouseButton::Left)
                m_cubes.OnLButtonDown(m_views.GetHoveredArena(), event.position);
        });
}

void duZAPluginInteractor::OnRelease(const Event& event)
{
    const misc::vxVKey key = m_buttons.Release(event.button);
    if (!key.IsValid())
        return;
    const bool isLeft = event.button == platform::MouseButton::Left;
    if (!m_views.HasFocusedArena())
    {
        if (isLeft || !m_buttons.IsAnyDown())
            m_views.OnButtonUp(); // any of them takes hold of a bar
        return;
    }

    const auto position = GetPosition(event);
    m_hand.GetInput().SetButtonState(ButtonState::Released, position);
    m_hand.GetInput().SetCurrentPosition(position);
    m_dragged = position;

    WorkOnViews(
        [&]
        {
            if (InteractionMode* const mode = GetArmedMode())
            {
                if (isLeft)
                    mode->OnRelease();
                // The bound action is left out here, as it was for the press.
                return;
            }
            if (const auto view = m_views.GetFocusedArena(); event.button != platform::MouseButton::Middle)
            {
                view->HideCenterMarkerAndDraw();
                view->ClearAlignAxis();
            }
            m_rotation.Start(m_views.GetFocusedArena());
            Run(key, event.modifiers);
            if (isLeft)
                m_cubes.OnLButtonUp(event.position);
        });
}

template <class Work>
void duZAPluginInteractor::Drag(const Event& event, const Work& work)
{
    vxScreenUserInputEvent& input = m_hand.GetInput();
    // Each step runs from the end of the one before. After a press at x = 100, moves to 110 and
    // 125 give the pairs 100 to 110 and 110 to 125.
    input.SetLastPosition(m_dragged);
    input.SetCurrentPosition(GetPosition(event));
    m_dragged = GetPosition(event);
    const DragScope scope(input);
    WorkOnViews(work);
}

void duZAPluginInteractor::OnMove(const Event& event)
{
    m_window->TakeFocusFromHost();
    m_views.OnMouseMove(event.position);
    if (!m_views.HasFocusedArena())
        return;
    // The mode hears of moves without a button too, which turning about a picked point relies on.
    if (InteractionMode* const mode = GetArmedMode())
        return Drag(event, [&] { mode->OnMove(); });

    m_cubes.OnMouseMove(m_views.GetHoveredArena(), event.position, m_buttons.IsAnyDown());
    const misc::vxVKey key = m_buttons.GetDragged();
    const misc::vxstring action = m_keys->GetAction(misc::vxActionKeyBinding(key, event.modifiers));
    // Without a bound action m_dragged stays behind. When a modifier key interrupts a drag, the
    // next step therefore covers the whole way since the last one.
    if (action != misc::vxKeyMappingActionStringSheet::UnknownAction)
        Drag(event, [&] { Run(key, event.modifiers); });
}

void duZAPluginInteractor::OnWheel(const Event& event)
{
    constexpr int Notch = 120;
    m_wheel += event.wheel;
    const int notches = m_wheel / Notch;
    // What is less than a notch is kept for the next event. Two turns of 80 give no notch with 80
    // left, then 160 / 120 = 1 notch with 40 left. Turns the other way work alike with negative
    // numbers.
    m_wheel %= Notch;
    m_views.OnMouseMove(event.position);
    if (notches == 0 || !m_views.HasFocusedArena())
        return;
    m_hand.GetInput().SetCurrentPosition(GetPosition(event));
    m_hand.GetInput().SetWheelDelta(notches);
    WorkOnViews([&] { Run(misc::GetVKeyByName(u"wMouse"), event.modifiers); });
}

void duZAPluginInteractor::OnKey(const Event& event)
{
    // A held key repeats, and each repeat would show the same error again. It is ignored until a
    // key comes up or OnFocusLost finds it released.
    if (event.key == m_failedKey)
        return;
    constexpr std::uint32_t Escape = 27;
    if (event.key == Escape)
        for (const Mode* const mode : {&m_pickPointRotation, &m_toolReposition, &m_zoomWindow})
            if (IsArmed(*mode))
                return Disable(*mode);
    m_views.OnMouseMove(event.position);
    if (!m_views.HasFocusedArena())
        return;
    m_hand.GetInput().SetCurrentPosition(GetPosition(event));
    // Clears the notches of an earlier wheel event, which a command called by a key would
    // otherwise still find.
    m_hand.GetInput().SetWheelDelta(0);
    WorkOnViews([&] { Run({event.key, event.isExtendedKey}, event.modifiers); });
}

/// Window managers may take it away for a moment, when the user clicks here: they see only the host's own window.
void duZAPluginInteractor::OnFocusLost()
{
    constexpr std::uint32_t FirstOfMouse = 256; // whose keys don't depend on the focus
    if (m_failedKey < FirstOfMouse && !m_window->IsKeyDown(m_failedKey))
        m_failedKey = 0; // it came up elsewhere
    // The focus may have gone to a window of the same host, and then the mode stays armed.
    if (!m_window->IsHostActive())
        DisableToolReposition();
}

void duZAPluginInteractor::OnFingers(const Event& event)
{
    const std::optional<TwoFingers::Step> step = m_fingers.Move(event.fingers);
    if (!step || !m_views.HasFocusedArena())
        return;
    constexpr float SmallestZoom = 0.001F;
    WorkOnViews(
        [&]
        {
            const auto view = m_views.GetFocusedArena();
            // Changes of up to a thousandth are left out: 1.0005 only pans, 0.98 zooms about the
            // middle of the fingers first.
            if (std::abs(step->zoom - 1) > SmallestZoom)
                view->ZoomAtWindowPoint(step->middle, step->zoom);
            // The view moves against the fingers, and its y counts upwards. Fingers that go 10
            // right and 5 down pan it by -10 and 5, so the picture follows them.
            view->Pan({-step->shift.x, step->shift.y}, true, true);
        });
}

// The 3D mouse

void duZAPluginInteractor::Handle(const platform::SpaceMouseEvent& event)
{
    Guard(GetKey(event).GetCode(), [&] { HandleUnguarded(event); });
}

void duZAPluginInteractor::HandleUnguarded(const platform::SpaceMouseEvent& event)
{
    using Kind = platform::SpaceMouseEvent::Kind;
    const misc::vxVKey key = GetKey(event);
    // Cleared before the comparison below, so an error in the action for rest or release doesn't
    // hold back the next such event.
    if (event.kind == Kind::Rest || event.kind == Kind::Release)
        m_failedKey = 0;
    if (key.GetCode() == m_failedKey || !m_views.HasFocusedArena() || !m_window->IsHostActive())
        return;

    vxScreenUserInputEvent& input = m_hand.GetInput();
    input.Set3dMouseTranslation(GetSteps(event.push));
    input.Set3dMouseRotation(GetSteps(event.turn));
    // -1 means no button, so that a move doesn't carry the number of an earlier press.
    input.Set3dMouseButton(event.kind == Kind::Press ? event.button : -1);
    WorkOnViews([&] { Run(key, m_window->GetHeldModifiers()); });
}

} // namespace mmedia
