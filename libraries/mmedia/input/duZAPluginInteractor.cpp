#include <mmedia/input/duZAPluginInteractor.h>

#include <mmedia/drawing/ValueScope.h>

#include <misc/input/keynames.h>

#include <platform/messagebox.h>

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

/// While it lives, the mouse is being dragged.
class DragScope
{
public:
    explicit DragScope(vxScreenUserInputEvent& input) noexcept : m_input(input) { m_input.SetHandled(true); }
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
    Begin(m_toolReposition, std::make_unique<ClickMode>(m_hand, *m_window, m_commands.GetCommand(action)));
}

void duZAPluginInteractor::EnableZoomWindow()
{
    Begin(m_zoomWindow, std::make_unique<ZoomWindowMode>(m_hand, *m_window));
}

InteractionMode* duZAPluginInteractor::GetArmedMode() const
{
    for (const Mode* const mode : {&m_zoomWindow, &m_toolReposition, &m_pickPointRotation})
        if (IsArmed(*mode))
            return mode->get();
    return nullptr;
}

// Events

void duZAPluginInteractor::Handle(const Event& event)
{
    try
    {
        HandleUnguarded(event);
    }
    catch (const misc::vxException& error)
    {
        ShowError(error.GetMessageWithHistory());
    }
    catch (...)
    {
        ShowError(u"An internal error has occurred");
    }
}

/// The user lets go of the mouse while he reads, and nobody here will hear of it.
void duZAPluginInteractor::ShowError(const misc::vxstring& text)
{
    m_buttons = {};
    m_window->ReleaseMouse();
    platform::ShowMessageBox(text, {}, platform::ButtonsOk);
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
        if (const auto view = m_views.GetFocusedArena(); view && view->GetRotationCenter().isMarkerShown)
            view->HideCenterMarkerAndDraw();
        return;
    case Event::Kind::FocusLost:
        return DisableToolReposition();
    default:
        return;
    }
}

template <class Work>
void duZAPluginInteractor::WorkOnViews(const Work& work)
{
    const vxOpenGLSceneManager::Arena focused = m_views.GetFocusedArena();
    const vxOpenGLSceneManager::Arena hovered = m_views.GetHoveredArena() ? m_views.GetHoveredArena() : focused;
    if (focused)
        focused->DrawOnceAfter([&] { hovered->DrawOnceAfter(work); });
}

void duZAPluginInteractor::Run(const misc::vxVKey& key, const Event& event)
{
    const misc::vxstring action = m_keys->GetAction(misc::vxActionKeyBinding(key, event.modifiers));
    if (key.IsValid() && action != misc::vxKeyMappingActionStringSheet::UnknownAction)
        m_commands.GetCommand(action)->Execute();
}

/// The views hear of a press first, so that whatever it does is done in the view where it happens.
void duZAPluginInteractor::OnPress(const Event& event)
{
    const bool isDouble = event.kind == Event::Kind::DoubleClick;
    const misc::vxVKey key = isDouble ? m_buttons.DoubleClick(event.button) : m_buttons.Press(event.button);
    if (!key.IsValid())
        return;
    m_views.OnMouseMove(event.position);
    m_views.OnButtonDown(event.position);
    if (!m_views.HasFocusedArena())
        return; // it is a bar between views that was pressed

    const auto position = GetPosition(event);
    const bool isPress = !isDouble || event.button == platform::MouseButton::Left;
    vxScreenUserInputEvent& input = m_hand.GetInput();
    input.SetButtonState(isPress ? ButtonState::Pressed : ButtonState::Released, position);
    input.SetCurrentPosition(position);
    input.SetStartPosition(position);
    input.SetWheelDelta(0);
    m_dragged = position;

    WorkOnViews(
        [&]
        {
            InteractionMode* const mode = GetArmedMode();
            if (mode != nullptr && (event.button != platform::MouseButton::Left || mode->OnPress()))
                return;
            m_rotation.Stop(m_views.GetFocusedArena());
            Run(key, event);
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
        if (isLeft)
            m_views.OnButtonUp();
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
                return;
            }
            if (const auto view = m_views.GetFocusedArena(); event.button != platform::MouseButton::Middle)
            {
                view->HideCenterMarkerAndDraw();
                view->ClearAlignAxis();
            }
            m_rotation.Start(m_views.GetFocusedArena());
            Run(key, event);
            if (isLeft)
                m_cubes.OnLButtonUp(event.position);
        });
}

template <class Work>
void duZAPluginInteractor::Drag(const Event& event, const Work& work)
{
    vxScreenUserInputEvent& input = m_hand.GetInput();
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
    if (InteractionMode* const mode = GetArmedMode())
        return Drag(event, [&] { mode->OnMove(); });

    m_cubes.OnMouseMove(m_views.GetHoveredArena(), event.position, m_buttons.IsAnyDown());
    const misc::vxVKey key = m_buttons.GetDragged();
    const misc::vxActionKeyBinding binding(key, event.modifiers);
    if (key.IsValid() && m_keys->GetAction(binding) != misc::vxKeyMappingActionStringSheet::UnknownAction)
        Drag(event, [&] { Run(key, event); });
}

void duZAPluginInteractor::OnWheel(const Event& event)
{
    constexpr int Notch = 120;
    m_wheel += event.wheel;
    const int notches = m_wheel / Notch;
    m_wheel %= Notch;
    m_views.OnMouseMove(event.position);
    if (notches == 0 || !m_views.HasFocusedArena())
        return;
    m_hand.GetInput().SetCurrentPosition(GetPosition(event));
    m_hand.GetInput().SetWheelDelta(notches);
    WorkOnViews([&] { Run(misc::GetVKeyByName(u"wMouse"), event); });
}

void duZAPluginInteractor::OnKey(const Event& event)
{
    constexpr std::uint32_t Escape = 27;
    if (event.key == Escape)
        for (const Mode* const mode : {&m_pickPointRotation, &m_toolReposition, &m_zoomWindow})
            if (IsArmed(*mode))
                return Disable(*mode);
    m_views.OnMouseMove(event.position);
    if (!m_views.HasFocusedArena())
        return;
    m_hand.GetInput().SetCurrentPosition(GetPosition(event));
    m_hand.GetInput().SetWheelDelta(0);
    WorkOnViews([&] { Run({event.key, event.isExtendedKey}, event); });
}

} // namespace mmedia
