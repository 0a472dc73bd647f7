/*
 * Shows one X11 window, on the screen or inside a window of a host, and turns the server's
 * messages into events for a handler. Receive polls the connection, and Add translates each
 * message into a queue in which outdated events are merged. HandleFirst takes one out, calls the
 * handler and then passes keys and moves on to the host. The state owns the connection and what
 * was made on it, and is shared because a handler may destroy the window. Xcb buffers requests
 * until a flush or the wait for an answer, hence the flushes after changes.
 */
#include <platform/ViewWindow.h>

#include <platform/ScreenConnection.h>
#include <platform/ScreenKeyboard.h>
#include <platform/ScreenPainter.h>
#include <platform/ScreenTouches.h>
#include <platform/text.h>

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <string>
#include <utility>

#include <unistd.h>

namespace platform
{
namespace
{

// The caller must know the type from response_type: the core events share one size, but each lays
// out its fields in its own way.
template <class Event>
const Event& As(const xcb_generic_event_t& event)
{
    return reinterpret_cast<const Event&>(event);
}

/// Beyond the three buttons are the wheels.
MouseButton FindButton(std::uint8_t number)
{
    // The index is the server's number of the button: 1 is the left one, 2 the middle one and 3
    // the right one.
    constexpr MouseButton Buttons[] = {MouseButton::None, MouseButton::Left, MouseButton::Middle, MouseButton::Right};
    return number < std::size(Buttons) ? Buttons[number] : MouseButton::None;
}

/// Of a button, in the state that comes with each event.
int GetMask(std::uint8_t button)
{
    // Button 1 has the bit 0x100, so button 3 gives 0x400.
    return XCB_BUTTON_MASK_1 << (button - XCB_BUTTON_INDEX_1);
}

std::uint32_t GetInputKind(WindowEvent::Kind kind)
{
    switch (kind)
    {
    case WindowEvent::Kind::Move:
        return InputMouseMovement;
    case WindowEvent::Kind::Resize:
    case WindowEvent::Kind::Paint:
        return InputPainting;
    // What is neither movement nor painting comes here, such as Close, FocusLost and the wheel. It
    // is therefore delivered to those who wait for keys and buttons.
    default:
        return InputKeysAndButtons;
    }
}

/// @param state as the server tells it with each event
std::uint16_t GetModifiers(std::uint16_t state)
{
    // The values add up: Shift and Alt, which is usually the first modifier, give 1 + 4 = 5.
    const auto get = [state](std::uint16_t mask, int value) { return (state & mask) != 0 ? value : 0; };
    return static_cast<std::uint16_t>(get(XCB_MOD_MASK_SHIFT, 1) + get(XCB_MOD_MASK_CONTROL, 2) +
                                      get(XCB_MOD_MASK_1, 4));
}

std::optional<PixelSize> FindSize(const ScreenConnection& connection, std::uint32_t window)
{
    const auto request = xcb_get_geometry(connection.Get(), window);
    const Owned<xcb_get_geometry_reply_t> area(xcb_get_geometry_reply(connection.Get(), request, nullptr));
    // No answer, as for a window that has gone, gives no size. Open then fails instead of building
    // a window in a host that doesn't exist.
    return area ? std::optional(PixelSize{area->width, area->height}) : std::nullopt;
}

std::uint32_t MakeWindow(const ScreenConnection& connection, std::uint32_t parent, const PixelSize& size,
                         const ColorVisual& visual)
{
    // A window whose visual differs from its parent's needs a colormap of its own, and a border
    // pixel as well. Without them the server refuses to create it.
    const xcb_colormap_t colors = xcb_generate_id(connection.Get());
    xcb_create_colormap(connection.Get(), XCB_COLORMAP_ALLOC_NONE, colors, connection.GetScreen().root, visual.visual);
    const xcb_window_t window = xcb_generate_id(connection.Get());
    // There is no background, and what was painted stays in its place: so nothing flickers while the size changes.
    const std::uint32_t settings[] = {0,
                                      XCB_GRAVITY_NORTH_WEST,
                                      XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE |
                                          XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
                                          XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_EXPOSURE |
                                          XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE,
                                      colors};
    // The settings must stand in the order of the bits in the mask, from the lowest to the
    // highest: border, gravity, events, colormap. The server also refuses a length of zero, so an
    // empty size becomes 1 x 1.
    xcb_create_window(connection.Get(),
                      visual.depth,
                      window,
                      parent,
                      0,
                      0,
                      static_cast<std::uint16_t>(std::max(1, size.width)),
                      static_cast<std::uint16_t>(std::max(1, size.height)),
                      0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      visual.visual,
                      XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY | XCB_CW_EVENT_MASK | XCB_CW_COLORMAP,
                      settings);
    return window;
}

} // namespace

/// Outlives the window while a handler runs that has destroyed it.
class ViewWindow::State
{
public:
    struct Event
    {
        WindowEvent event;
        xcb_generic_event_t received{}; ///< for the host's window, once the handler is through
    };

    /// @param host 0 for a window of its own
    State(std::unique_ptr<ScreenConnection> screenConnection, std::uint32_t host, const PixelSize& size,
          const ColorVisual& visual)
        : connection(std::move(screenConnection)),
          window(MakeWindow(*connection, host == 0 ? connection->GetScreen().root : host, size, visual)),
          keyboard(*connection),
          touches(*connection, window),
          painter(*connection, window, visual.depth),
          m_host(host),
          m_size(size)
    {
    }

    [[nodiscard]] xcb_connection_t* Get() const noexcept { return connection->Get(); }

    void Open(std::u16string_view caption);
    [[nodiscard]] PixelSize GetSize();
    void SetSize(const PixelSize& size);

    /// Takes over what the server has sent by now.
    [[nodiscard]] const std::deque<Event>& Receive();
    [[nodiscard]] bool HasEvents() const noexcept { return isOpen && !m_events.empty(); }
    void HandleFirst();

    [[nodiscard]] xcb_cursor_t MakeCursor(CursorShape shape) const;
    /// That which holds the window and lies on the screen itself; 0 when the window has gone.
    [[nodiscard]] std::uint32_t FindTopWindow(std::uint32_t inner) const;
    /// The window that keys reach, or one of the values for none.
    [[nodiscard]] std::uint32_t GetFocus() const;
    /// Whether both have the same top window.
    [[nodiscard]] bool IsOfHost(std::uint32_t other) const;
    void TakeFocus() const;
    void TakeFocusFromHost();

    // Comes first among the members, as the others are made from it. Members are destroyed in
    // reverse, so it also goes last.
    const std::unique_ptr<ScreenConnection> connection;
    const std::uint32_t window;
    ScreenKeyboard keyboard;
    ScreenTouches touches;
    ScreenPainter painter;
    // Shared, so that HandleFirst can keep the handler alive while it replaces itself through
    // SetHandler.
    std::shared_ptr<const Handler> handler;
    // Cleared by the window's destructor; HasEvents is then false, even with events left in the
    // queue.
    bool isOpen = true;

private:
    void SetProperty(std::string_view name, xcb_atom_t type, std::string_view text);
    void SetProperty(std::string_view name, xcb_atom_t type, std::uint32_t number);

    void Add(const xcb_generic_event_t& received);
    void Add(const WindowEvent& event, const xcb_generic_event_t& received) { m_events.push_back({event, received}); }
    void AddKey(const xcb_generic_event_t& received, bool isDown);
    void AddButton(const xcb_generic_event_t& received, bool isDown);
    void AddLostReleases(const xcb_generic_event_t& mouse);
    void AddMove(const xcb_generic_event_t& received);
    void AddTouch(const xcb_generic_event_t& received);
    void AddResize(const xcb_generic_event_t& received);
    [[nodiscard]] bool IsDoubleClick(const xcb_button_press_event_t& press);
    void GiveFocusBack(xcb_timestamp_t press);
    void PassOn(const Event& event);

    const int m_descriptor = xcb_get_file_descriptor(Get());
    bool m_isSilent = false; ///< since the screen has gone
    const std::uint32_t m_host;
    PixelSize m_size;     ///< of the window within the host's
    // Kept apart from m_size, which GetSize may already have changed before the server's event is
    // read. Compared with m_size, that event would look like a mere move, and the handler would
    // never hear of the new size.
    PixelSize m_toldSize; ///< that the handler knows
    // Stays 0 inside a host, as only a window of its own asks to be told of closing.
    std::uint32_t m_closeRequest = 0;
    std::deque<Event> m_events;
    xcb_button_press_event_t m_lastPress{};
    int m_heldButtons = 0;             ///< as far as the handler knows
    std::uint32_t m_focusedBefore = 0; ///< the part of the host that the keys were taken from
};

void ViewWindow::State::SetProperty(std::string_view name, xcb_atom_t type, std::string_view text)
{
    xcb_change_property(Get(),
                        XCB_PROP_MODE_REPLACE,
                        window,
                        connection->GetAtom(name),
                        type,
                        8,
                        static_cast<std::uint32_t>(text.size()),
                        text.data());
}

void ViewWindow::State::SetProperty(std::string_view name, xcb_atom_t type, std::uint32_t number)
{
    xcb_change_property(Get(), XCB_PROP_MODE_REPLACE, window, connection->GetAtom(name), type, 32, 1, &number);
}

void ViewWindow::State::Open(std::u16string_view caption)
{
    if (m_host != 0)
    {
        // Each client has its own event mask for a window, so this doesn't disturb what the host
        // has chosen for itself. AddResize relies on these events to follow the host's size.
        constexpr std::uint32_t SizeAndEnd = XCB_EVENT_MASK_STRUCTURE_NOTIFY;
        xcb_change_window_attributes(Get(), m_host, XCB_CW_EVENT_MASK, &SizeAndEnd);
    }
    else
    {
        const std::string name = EncodeUtf8(caption);
        const xcb_atom_t utf8 = connection->GetAtom("UTF8_STRING");
        SetProperty("WM_NAME", utf8, name);
        SetProperty("_NET_WM_NAME", utf8, name);
        SetProperty("_NET_WM_PID", XCB_ATOM_CARDINAL, static_cast<std::uint32_t>(getpid()));
        // With this protocol set, the window manager sends a message when the user closes the
        // window, instead of cutting the connection.
        m_closeRequest = connection->GetAtom("WM_DELETE_WINDOW");
        SetProperty("WM_PROTOCOLS", XCB_ATOM_ATOM, m_closeRequest);
    }
    // Comes after the properties, because window managers read them when the window is mapped.
    xcb_map_window(Get(), window);
    xcb_flush(Get());
}

/// The server's answer, not what its last event told: the host may draw before it handles that.
PixelSize ViewWindow::State::GetSize()
{
    // Inside a host its size is the one that counts, and the window is made to fit. This waits for
    // the server at each call.
    const auto size = FindSize(*connection, m_host != 0 ? m_host : window);
    if (!size)
        return {};
    if (m_host != 0 && *size != m_size)
        SetSize(*size);
    return *size;
}

void ViewWindow::State::SetSize(const PixelSize& size)
{
    m_size = size;
    // The server takes no zero, while m_size keeps the true size: a host of 0 x 0 leaves a window
    // of 1 x 1.
    const std::uint32_t lengths[] = {static_cast<std::uint32_t>(std::max(1, size.width)),
                                     static_cast<std::uint32_t>(std::max(1, size.height))};
    xcb_configure_window(Get(), window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, lengths);
    xcb_flush(Get());
}

const std::deque<ViewWindow::State::Event>& ViewWindow::State::Receive()
{
    while (const Owned<xcb_generic_event_t> received{xcb_poll_for_event(Get())})
    {
        Add(*received);
        // What follows a release at once tells whether the key is still held. By the time of an answer it is here.
        if (!m_events.empty() && m_events.back().event.kind == WindowEvent::Kind::KeyUp)
            static_cast<void>(GetFocus());
    }
    // The poll also gives null when the connection is broken, so this is asked after the loop. The
    // exchange makes it count once; events that are already queued are still returned.
    if (xcb_connection_has_error(Get()) != 0 && !std::exchange(m_isSilent, true))
        Silence(m_descriptor);
    return m_events;
}

void ViewWindow::State::Add(const xcb_generic_event_t& received)
{
    // The top bit marks what came through xcb_send_event. Without the mask, a key press sent that
    // way would be 0x82 instead of 2 and fall through to the default.
    constexpr int SentByAnotherProgram = 0x80;
    switch (received.response_type & ~SentByAnotherProgram)
    {
    case XCB_KEY_PRESS:
    case XCB_KEY_RELEASE:
        return AddKey(received, (received.response_type & ~SentByAnotherProgram) == XCB_KEY_PRESS);
    case XCB_BUTTON_PRESS:
        // Before the press itself, so that the handler hears of a lost release first and doesn't
        // get two presses of a button in a row.
        AddLostReleases(received);
        return AddButton(received, true);
    case XCB_BUTTON_RELEASE:
        return AddButton(received, false);
    case XCB_MOTION_NOTIFY:
        AddLostReleases(received);
        return AddMove(received);
    case XCB_CONFIGURE_NOTIFY:
        return AddResize(received);
    case XCB_EXPOSE:
        if (As<xcb_expose_event_t>(received).count == 0) // the last of several parts
            Add({.kind = WindowEvent::Kind::Paint}, received);
        return;
    case XCB_FOCUS_OUT:
        Add({.kind = WindowEvent::Kind::FocusLost}, received);
        return;
    case XCB_CLIENT_MESSAGE:
        // The first number names the protocol. The window stays open: the event only tells that
        // somebody wants it closed.
        if (m_closeRequest != 0 && As<xcb_client_message_event_t>(received).data.data32[0] == m_closeRequest)
            Add({.kind = WindowEvent::Kind::Close}, received);
        return;
    case XCB_MAPPING_NOTIFY:
        return keyboard.Reload();
    // Such messages can be longer than the fixed form that the queue copies, so they have to be
    // read here, from the received one.
    case XCB_GE_GENERIC:
        return AddTouch(received);
    default:
        return;
    }
}

std::uint32_t ViewWindow::State::FindTopWindow(std::uint32_t inner) const
{
    for (std::uint32_t window = inner;;)
    {
        const auto request = xcb_query_tree(Get(), window);
        const Owned<xcb_query_tree_reply_t> tree(xcb_query_tree_reply(Get(), request, nullptr));
        // Climbs until the parent is the root: for a window in a host in a frame, the result is
        // the frame. Each step waits for an answer, and a window that vanishes on the way ends the
        // search with 0.
        if (tree == nullptr || tree->parent == tree->root || tree->parent == XCB_NONE)
            return tree == nullptr ? 0 : window;
        window = tree->parent;
    }
}

void ViewWindow::State::AddKey(const xcb_generic_event_t& received, bool isDown)
{
    const auto& pressed = As<xcb_key_press_event_t>(received);
    const ScreenKeyboard::Key key = keyboard.Find(pressed.detail, pressed.state);
    // A key without a code is dropped here, so the host doesn't get it from PassOn either.
    if (key.code == 0)
        return;
    // For a key that is held, the server also tells that it was let go, at the very time of the next press.
    if (isDown && !m_events.empty() && m_events.back().event.kind == WindowEvent::Kind::KeyUp)
    {
        // The last event is a KeyUp, so what was received with it is a key release. A finger that
        // really lifts and presses again leaves different times, and then both events stay.
        const auto& released = As<xcb_key_release_event_t>(m_events.back().received);
        if (released.detail == pressed.detail && released.time == pressed.time)
            m_events.pop_back();
    }
    // Works together with the step above. With a press of A and its release at 100 in the queue, a
    // new press at 100 first removes the release and here the older press, so one KeyDown remains.
    if (isDown && !m_events.empty() && m_events.back().event.kind == WindowEvent::Kind::KeyDown &&
        m_events.back().event.key == key.code)
        m_events.pop_back(); // who is late only wants to know that it is still held
    Add({.kind = isDown ? WindowEvent::Kind::KeyDown : WindowEvent::Kind::KeyUp,
         .position = {pressed.event_x, pressed.event_y},
         .key = key.code,
         .isExtendedKey = key.isExtended,
         .modifiers = GetModifiers(pressed.state)},
        received);
}

void ViewWindow::State::AddButton(const xcb_generic_event_t& received, bool isDown)
{
    using Kind = WindowEvent::Kind;
    const auto& mouse = As<xcb_button_press_event_t>(received);
    const PixelPoint position{mouse.event_x, mouse.event_y};
    const std::uint16_t modifiers = GetModifiers(mouse.state);
    constexpr int Notch = 120;
    // The server tells of the wheel as of buttons 4 and 5, with a press and a release for each
    // notch. Only the press counts, or each notch would turn twice.
    if (mouse.detail == XCB_BUTTON_INDEX_4 || mouse.detail == XCB_BUTTON_INDEX_5)
    {
        if (isDown)
            Add({.kind = Kind::Wheel,
                 .position = position,
                 .wheel = mouse.detail == XCB_BUTTON_INDEX_4 ? Notch : -Notch,
                 .modifiers = modifiers},
                received);
        return;
    }
    const MouseButton button = FindButton(mouse.detail);
    // Further buttons, such as those of a wheel that tilts, must leave before GetMask, as the
    // state has bits for the first five only.
    if (button == MouseButton::None)
        return;
    // With left and right held this is 0x500; the release of the left one leaves 0x400.
    // AddLostReleases compares it with the state of later events.
    m_heldButtons = isDown ? m_heldButtons | GetMask(mouse.detail) : m_heldButtons & ~GetMask(mouse.detail);
    // IsDoubleClick remembers the press it is asked about, so it must be called once for each
    // press and not for a release.
    const Kind kind = !isDown ? Kind::Release : IsDoubleClick(mouse) ? Kind::DoubleClick : Kind::Press;
    Add({.kind = kind, .button = button, .position = position, .modifiers = modifiers}, received);
}

bool ViewWindow::State::IsDoubleClick(const xcb_button_press_event_t& press)
{
    constexpr std::uint32_t LongestPause = 500; // in milliseconds
    constexpr int FarthestMove = 4;
    // The subtraction has no sign and so survives the wrap of the server's clock: from 0xFFFFFF00
    // to 0x10 are 0x110, or 272 milliseconds. At the start the last press has button 0, which
    // matches none. The positions are those on the screen, so a window that moves in between
    // doesn't matter.
    const bool isDouble = press.detail == m_lastPress.detail && press.time - m_lastPress.time <= LongestPause &&
                          std::abs(press.root_x - m_lastPress.root_x) <= FarthestMove &&
                          std::abs(press.root_y - m_lastPress.root_y) <= FarthestMove;
    m_lastPress = isDouble ? xcb_button_press_event_t{} : press; // the third one begins anew
    return isDouble;
}

/// Of buttons that came up while the mouse belonged to another window, such as a menu of the host.
/// @param mouse a press or a move, which have the same form as a release
void ViewWindow::State::AddLostReleases(const xcb_generic_event_t& mouse)
{
    for (const std::uint8_t button : {XCB_BUTTON_INDEX_1, XCB_BUTTON_INDEX_2, XCB_BUTTON_INDEX_3})
    {
        // Picks a button that is held as far as the handler knows, but not in the server's state.
        // With 0x500 held and a state of 0x400, the left button is released and the right one is
        // left alone.
        if ((m_heldButtons & ~As<xcb_button_press_event_t>(mouse).state & GetMask(button)) == 0)
            continue;
        // The release takes its position, time and modifiers from the current event, as nobody
        // knows those of the real one. Its type remains that of a press or move; AddButton goes by
        // isDown instead.
        xcb_generic_event_t release = mouse;
        reinterpret_cast<xcb_button_release_event_t&>(release).detail = button;
        AddButton(release, false);
    }
}

void ViewWindow::State::AddMove(const xcb_generic_event_t& received)
{
    const auto& mouse = As<xcb_motion_notify_event_t>(received);
    // Only a move at the very end is replaced. One that stands before a press stays, so the order
    // of moves and clicks is kept.
    if (!m_events.empty() && m_events.back().event.kind == WindowEvent::Kind::Move)
        m_events.pop_back(); // who is late only wants to know where it is now
    Add({.kind = WindowEvent::Kind::Move,
         .position = {mouse.event_x, mouse.event_y},
         .modifiers = GetModifiers(mouse.state)},
        received);
}

void ViewWindow::State::AddTouch(const xcb_generic_event_t& received)
{
    const ScreenTouches::Change change = touches.Follow(received);
    if (change.mouse)
    {
        xcb_generic_event_t mouse{};
        // The cleared event is the larger one, so what the copy doesn't fill is zero.
        std::memcpy(&mouse, &*change.mouse, sizeof(*change.mouse));
        // Takes the same way as a message of the server, so that lost releases, double clicks and
        // merged moves work for touches, too.
        Add(mouse);
    }
    if (change.fingers)
        Add(*change.fingers, received);
    if (change.press)
        GiveFocusBack(*change.press);
}

/// Who clicks into another part of the host wants to write there. Some hosts and window managers do nothing, as for
/// them the right window has the focus already. What others do must hold: the server ignores a request that is older
/// than the last one, so this one has the time before the press.
void ViewWindow::State::GiveFocusBack(xcb_timestamp_t press)
{
    // There is something to give back only after TakeFocusFromHost, and only while this window
    // still has the keys. If somebody else has taken them since, they stay there.
    if (m_focusedBefore == 0 || GetFocus() != window)
        return;
    const auto request = xcb_query_pointer(Get(), window);
    const Owned<xcb_query_pointer_reply_t> pointer(xcb_query_pointer_reply(Get(), request, nullptr));
    // A press within the window itself leaves the focus here. At a width of 100, the places 0 to
    // 99 are inside.
    const bool isHere = pointer && pointer->win_x >= 0 && pointer->win_x < m_size.width && pointer->win_y >= 0 &&
                        pointer->win_y < m_size.height;
    if (isHere)
        return;
    // For a press at 5000 the request carries 4999, so one of the host with 5000 wins, whichever
    // arrives first. The exchange forgets the old window, so the focus is returned once.
    xcb_set_input_focus(Get(), XCB_INPUT_FOCUS_PARENT, std::exchange(m_focusedBefore, 0), press - 1);
    xcb_flush(Get());
}

void ViewWindow::State::AddResize(const xcb_generic_event_t& received)
{
    const auto& change = As<xcb_configure_notify_event_t>(received);
    const PixelSize size{change.width, change.height};
    // Inside a host the window's own changes are reported as well, but they only echo SetSize. The
    // host's are those that matter.
    if (change.window != (m_host != 0 ? m_host : window))
        return;
    if (m_host != 0)
        SetSize(size);
    if (size == m_toldSize)
        return; // it has only moved
    // One Resize is enough, as the event carries no size and the handler can ask GetSize. The new
    // one goes to the end.
    std::erase_if(m_events, [](const Event& event) { return event.event.kind == WindowEvent::Kind::Resize; });
    Add({.kind = WindowEvent::Kind::Resize}, received);
    m_toldSize = size;
}

void ViewWindow::State::HandleFirst()
{
    // Copied and removed before the call: a handler that handles messages itself changes the
    // queue, and a reference into it would not last.
    const Event first = m_events.front();
    m_events.pop_front();
    // The local copy keeps the handler alive while it runs, even if it sets another. Without a
    // handler the event is dropped, but still passed on.
    if (const auto called = handler)
        (*called)(first.event);
    // Uses nothing but the state, which HandleInput holds, so it also works when the handler has
    // destroyed the window.
    PassOn(first);
}

/// The host's window hears of keys and moves, as if there were no other above it.
void ViewWindow::State::PassOn(const Event& event)
{
    // The mask decides who receives the copy: the clients that have chosen this kind of event on
    // the host's window. Other kinds, such as clicks, stay here.
    std::uint32_t listeners = XCB_EVENT_MASK_NO_EVENT;
    if (event.event.kind == WindowEvent::Kind::KeyDown)
        listeners = XCB_EVENT_MASK_KEY_PRESS;
    else if (event.event.kind == WindowEvent::Kind::KeyUp)
        listeners = XCB_EVENT_MASK_KEY_RELEASE;
    else if (event.event.kind == WindowEvent::Kind::Move)
        listeners = XCB_EVENT_MASK_POINTER_MOTION;
    if (m_host == 0 || listeners == XCB_EVENT_MASK_NO_EVENT)
        return;
    xcb_key_press_event_t copy = As<xcb_key_press_event_t>(event.received); // that of a move has the same form
    // Names the window that the event is for. The position can stay as it is, because the window
    // lies at 0, 0 of its host.
    copy.event = m_host;
    xcb_send_event(Get(), 0, m_host, listeners, reinterpret_cast<const char*>(&copy));
    xcb_flush(Get());
}

std::unique_ptr<ViewWindow> ViewWindow::Open(std::uint32_t host, const PixelSize& size, std::u16string_view caption)
{
    auto connection = ScreenConnection::Open();
    if (!connection)
        return nullptr;
    const auto visual = FindColorVisual(*connection);
    // Inside a host the given size is ignored in favour of the host's present one.
    const auto possibleSize = host != 0 ? FindSize(*connection, host) : size;
    if (!visual || !possibleSize)
        return nullptr;
    auto state = std::make_shared<State>(std::move(connection), host, *possibleSize, *visual);
    state->Open(caption);
    return std::unique_ptr<ViewWindow>(new ViewWindow(std::move(state)));
}

std::unique_ptr<ViewWindow> ViewWindow::OpenInside(std::uint32_t hostWindow)
{
    // Refused here because Open takes 0 to mean a window on the screen itself.
    return hostWindow == 0 ? nullptr : Open(hostWindow, {}, {});
}

std::unique_ptr<ViewWindow> ViewWindow::Open(const PixelSize& size, std::u16string_view caption)
{
    return Open(0, size, caption);
}

// The base takes its descriptor before the member takes over the state.
ViewWindow::ViewWindow(std::shared_ptr<State> state)
    : InputSource(xcb_get_file_descriptor(state->Get())), m_state(std::move(state))
{
}

ViewWindow::~ViewWindow()
{
    // Stops a HandleInput that is still running further up the stack. The state itself goes with
    // its last owner.
    m_state->isOpen = false;
}

void ViewWindow::SetHandler(Handler handler)
{
    m_state->handler = handler ? std::make_shared<const Handler>(std::move(handler)) : nullptr;
}

bool ViewWindow::HasInput(std::uint32_t kinds)
{
    // The events stay in the queue, so a kind that nobody waits for now isn't lost.
    return std::ranges::any_of(m_state->Receive(),
                               [kinds](const State::Event& event)
                               { return (GetInputKind(event.event.kind) & kinds) != 0; });
}

void ViewWindow::HandleInput()
{
    // The handler may destroy this object, after which m_state must not be touched; the loop goes
    // on with its own reference.
    const auto state = m_state;
    // HasEvents is asked before each step: if the first of three handlers' calls has dealt with
    // the other two events, the count is still 2, but the queue is empty.
    for (std::size_t count = state->Receive().size(); count > 0 && state->HasEvents(); --count)
        state->HandleFirst(); // whose handler may handle the others, too
}

std::uint32_t ViewWindow::GetNumber() const noexcept
{
    return m_state->window;
}

PixelSize ViewWindow::GetSize() const
{
    // May also resize the window to fit its host, although this method is const.
    return m_state->GetSize();
}

void ViewWindow::SetSize(const PixelSize& size)
{
    m_state->SetSize(size);
}

PixelPoint ViewWindow::GetPosition() const
{
    xcb_connection_t* const connection = m_state->Get();
    // Translates the window's own corner to the root, as its geometry would only tell the place
    // within its parent.
    const auto request =
        xcb_translate_coordinates(connection, m_state->window, m_state->connection->GetScreen().root, 0, 0);
    const Owned<xcb_translate_coordinates_reply_t> place(xcb_translate_coordinates_reply(connection, request, nullptr));
    return place ? PixelPoint{place->dst_x, place->dst_y} : PixelPoint{};
}

std::optional<PixelPoint> ViewWindow::GetCursorPosition() const
{
    const auto request = xcb_query_pointer(m_state->Get(), m_state->window);
    const Owned<xcb_query_pointer_reply_t> pointer(xcb_query_pointer_reply(m_state->Get(), request, nullptr));
    // On another screen the pointer has no position relative to this window.
    if (!pointer || pointer->same_screen == 0)
        return std::nullopt;
    return PixelPoint{pointer->win_x, pointer->win_y};
}

/// The server keeps it for as long as it is shown, so it may be freed at once.
xcb_cursor_t ViewWindow::State::MakeCursor(CursorShape shape) const
{
    xcb_connection_t* const connection = Get();
    // The numbers of these shapes in the font that each server has. The next one is that of the outline.
    const std::uint16_t picture = shape == CursorShape::Cross ? 34 : 68;
    const auto outline = static_cast<std::uint16_t>(picture + 1);
    constexpr std::uint16_t White = 0xFFFF;
    const xcb_font_t font = xcb_generate_id(connection);
    // The 6 is the length of the font's name.
    xcb_open_font(connection, font, 6, "cursor");
    const xcb_cursor_t cursor = xcb_generate_id(connection);
    // The same font gives the picture and its outline, glyphs 34 and 35 for the cross. The three
    // zeros make the picture black, and the outline around it is white, so it shows on any ground.
    xcb_create_glyph_cursor(connection, cursor, font, font, picture, outline, 0, 0, 0, White, White, White);
    xcb_close_font(connection, font);
    return cursor;
}

void ViewWindow::SetCursor(CursorShape shape)
{
    xcb_connection_t* const connection = m_state->Get();
    const xcb_cursor_t cursor = m_state->MakeCursor(shape);
    xcb_change_window_attributes(connection, m_state->window, XCB_CW_CURSOR, &cursor);
    xcb_free_cursor(connection, cursor);
    xcb_flush(connection);
}

void ViewWindow::CaptureMouse(CursorShape shape)
{
    xcb_connection_t* const connection = m_state->Get();
    const xcb_cursor_t cursor = m_state->MakeCursor(shape);
    constexpr std::uint16_t Wanted =
        XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION;
    // The 0 has all mouse events reported relative to this window, wherever the pointer is. The
    // asynchronous modes let events flow on instead of freezing them until they are released.
    const auto request = xcb_grab_pointer(connection,
                                          0,
                                          m_state->window,
                                          Wanted,
                                          XCB_GRAB_MODE_ASYNC,
                                          XCB_GRAB_MODE_ASYNC,
                                          XCB_NONE,
                                          cursor,
                                          XCB_CURRENT_TIME);
    // The answer is fetched because xcb would otherwise keep it. A refused grab leaves the mouse
    // as it was.
    const Owned<xcb_grab_pointer_reply_t> reply(xcb_grab_pointer_reply(connection, request, nullptr));
    xcb_free_cursor(connection, cursor);
    xcb_flush(connection);
}

void ViewWindow::ReleaseMouse()
{
    xcb_ungrab_pointer(m_state->Get(), XCB_CURRENT_TIME);
    xcb_flush(m_state->Get());
}

void ViewWindow::State::TakeFocus() const
{
    // Should the window cease to be visible, the server moves the focus to its parent, which is
    // the host.
    xcb_set_input_focus(Get(), XCB_INPUT_FOCUS_PARENT, window, XCB_CURRENT_TIME);
    xcb_flush(Get());
}

void ViewWindow::TakeFocus()
{
    m_state->TakeFocus();
}

std::uint32_t ViewWindow::State::GetFocus() const
{
    const auto request = xcb_get_input_focus(Get());
    const Owned<xcb_get_input_focus_reply_t> reply(xcb_get_input_focus_reply(Get(), request, nullptr));
    return reply ? reply->focus : xcb_window_t{XCB_INPUT_FOCUS_NONE};
}

bool ViewWindow::State::IsOfHost(std::uint32_t other) const
{
    if (other == window)
        return true;
    // None and PointerRoot are the numbers 0 and 1 rather than windows, so no tree is asked for.
    const std::uint32_t owner = other > XCB_INPUT_FOCUS_POINTER_ROOT ? FindTopWindow(other) : 0;
    // Without the test for 0, two failed searches would count as the same top window.
    return owner != 0 && owner == FindTopWindow(window);
}

void ViewWindow::State::TakeFocusFromHost()
{
    const std::uint32_t focus = GetFocus();
    // Leaves the focus alone while the user works in another program. If it is here already,
    // m_focusedBefore must keep the host's window instead of being replaced by this one.
    if (focus == window || !IsOfHost(focus))
        return;
    m_focusedBefore = focus;
    TakeFocus();
}

void ViewWindow::TakeFocusFromHost()
{
    m_state->TakeFocusFromHost();
}

bool ViewWindow::IsHostActive() const
{
    const std::uint32_t focus = m_state->GetFocus();
    // With PointerRoot the keys go to whatever lies under the pointer, so no other program holds
    // them.
    return focus == XCB_INPUT_FOCUS_POINTER_ROOT || m_state->IsOfHost(focus);
}

bool ViewWindow::IsKeyDown(std::uint32_t key) const
{
    return m_state->keyboard.IsDown(key);
}

std::uint16_t ViewWindow::GetHeldModifiers() const
{
    const auto request = xcb_query_pointer(m_state->Get(), m_state->window);
    const Owned<xcb_query_pointer_reply_t> pointer(xcb_query_pointer_reply(m_state->Get(), request, nullptr));
    // This is the state at the moment of the call, which may be ahead of the events still in the
    // queue.
    return pointer ? GetModifiers(pointer->mask) : std::uint16_t{0};
}

std::optional<int> ViewWindow::GetHeldDigit() const
{
    // The lowest digit wins: with 3 and 7 held, the result is 3. The codes of these keys are those
    // of the characters.
    for (int digit = 0; digit <= 9; ++digit)
        if (IsKeyDown(static_cast<std::uint32_t>('0' + digit)))
            return digit;
    return std::nullopt;
}

int ViewWindow::GetPixelsPerInch() const
{
    const std::string settings =
        m_state->connection->GetText(m_state->connection->GetScreen().root, "RESOURCE_MANAGER");
    constexpr std::string_view Name = "Xft.dpi:";
    const auto place = settings.find(Name);
    // The name must begin a line. If it is first found within one, as behind a comment sign, the
    // default is used.
    if (place == std::string::npos || (place > 0 && settings[place - 1] != '\n'))
        return DefaultPixelsPerInch;
    const auto begin = settings.find_first_not_of(" \t", place + Name.size());
    int resolution = 0;
    // A line with a tab and 144 behind the colon gives 144. Where no number follows, the
    // resolution stays 0 and the default is returned.
    if (begin != std::string::npos)
        std::from_chars(settings.data() + begin, settings.data() + settings.size(), resolution);
    return resolution > 0 ? resolution : DefaultPixelsPerInch;
}

void ViewWindow::Show(const PixelSize& size, std::span<const std::uint32_t> pixels)
{
    m_state->painter.Paint(size, pixels);
}

} // namespace platform
