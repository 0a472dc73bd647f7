/*
 * Acts as a user through its own connection to the X server: it looks for a top-level window,
 * sends it events and reads its size and caption. All of that goes to m_window, which is 0 until
 * WaitForWindow has found one, so that call comes first. Each question waits for its reply before
 * the next step.
 */
#include <tests/support/ScreenUser.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <span>
#include <xcb/xcb.h>

namespace tests
{
namespace
{

// XCB allocates replies with malloc and leaves them to the caller, so they have to go through
// free, not delete.
template <class Reply>
std::unique_ptr<Reply, void (*)(void*)> Own(Reply* reply)
{
    return {reply, std::free};
}

} // namespace

// Without a name XCB takes the display from DISPLAY, so that has to be set before the object is
// made.
ScreenUser::ScreenUser(std::uint32_t ignored)
    : m_connection(xcb_connect(nullptr, nullptr), xcb_disconnect), m_ignored(ignored)
{
}

// Returns at once if a window is already known, even if it has gone since; WaitForEmptyScreen is
// what forgets it.
void ScreenUser::WaitForWindow()
{
    while (m_window == 0)
        m_window = FindWindow();
}

// Goes on as long as FindWindow gives any window, also a different one than before.
void ScreenUser::WaitForEmptyScreen()
{
    while (m_window != 0)
        m_window = FindWindow();
}

void ScreenUser::Press(std::uint32_t keysym)
{
    xcb_key_press_event_t event{};
    event.response_type = XCB_KEY_PRESS;
    event.detail = FindKey(keysym);
    Send(event);
}

void ScreenUser::Mouse(std::uint8_t what, int x, int y)
{
    // XCB uses the same structure for press and release; only the response type tells them apart.
    xcb_button_press_event_t event{};
    event.response_type = what;
    event.detail = XCB_BUTTON_INDEX_1;
    event.event_x = static_cast<std::int16_t>(x);
    event.event_y = static_cast<std::int16_t>(y);
    Send(event);
}

// Only sends a message. The window stays until its program removes it, which WaitForEmptyScreen
// can wait for.
void ScreenUser::CloseWindow()
{
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.data.data32[0] = GetAtom("WM_DELETE_WINDOW");
    Send(event);
}

int ScreenUser::GetWidth() const
{
    xcb_connection_t* const connection = m_connection.get();
    return Own(xcb_get_geometry_reply(connection, xcb_get_geometry(connection, m_window), nullptr))->width;
}

int ScreenUser::GetHeight() const
{
    xcb_connection_t* const connection = m_connection.get();
    return Own(xcb_get_geometry_reply(connection, xcb_get_geometry(connection, m_window), nullptr))->height;
}

std::string ScreenUser::GetCaption() const
{
    xcb_connection_t* const connection = m_connection.get();
    // The length counts units of four bytes, so up to 400 bytes of the caption arrive.
    const auto request = xcb_get_property(connection, 0, m_window, GetAtom("_NET_WM_NAME"), XCB_ATOM_ANY, 0, 100);
    const auto name = Own(xcb_get_property_reply(connection, request, nullptr));
    // The value has no terminating zero, so its length has to be passed on.
    return {static_cast<const char*>(xcb_get_property_value(name.get())),
            static_cast<std::size_t>(xcb_get_property_value_length(name.get()))};
}

std::uint32_t ScreenUser::FindWindow() const
{
    xcb_connection_t* const connection = m_connection.get();
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
    const auto tree = Own(xcb_query_tree_reply(connection, xcb_query_tree(connection, root), nullptr));
    const std::span windows(xcb_query_tree_children(tree.get()), tree->children_len);
    // Children come from the bottom of the stack upwards, and only the lowest that isn't ignored
    // is considered.
    const auto found = std::ranges::find_if(windows, [this](xcb_window_t window) { return window != m_ignored; });
    if (found == windows.end())
        return 0;
    const xcb_window_t window = *found;
    const auto request = xcb_get_window_attributes(connection, window);
    const auto state = Own(xcb_get_window_attributes_reply(connection, request, nullptr));
    // The window may have vanished since the list was made; then there is no state.
    return state && state->map_state == XCB_MAP_STATE_VIEWABLE ? window : 0;
}

std::uint32_t ScreenUser::GetAtom(const std::string& name) const
{
    xcb_connection_t* const connection = m_connection.get();
    const auto request = xcb_intern_atom(connection, 0, static_cast<std::uint16_t>(name.size()), name.c_str());
    return Own(xcb_intern_atom_reply(connection, request, nullptr))->atom;
}

std::uint8_t ScreenUser::FindKey(std::uint32_t keysym) const
{
    xcb_connection_t* const connection = m_connection.get();
    const xcb_setup_t& setup = *xcb_get_setup(connection);
    // An int, because a keycode of 8 bits would wrap at 255 and never pass the end.
    for (int code = setup.min_keycode; code <= setup.max_keycode; ++code)
    {
        const auto key = static_cast<xcb_keycode_t>(code);
        const auto mapping =
            Own(xcb_get_keyboard_mapping_reply(connection, xcb_get_keyboard_mapping(connection, key, 1), nullptr));
        // Only the first symbol of a key counts, the one without Shift.
        if (*xcb_get_keyboard_mapping_keysyms(mapping.get()) == keysym)
            return key;
    }
    ADD_FAILURE() << "the keyboard has no key " << keysym;
    return 0;
}

template <class Event>
void ScreenUser::Send(const Event& event)
{
    // The X protocol gives every event 32 bytes, and xcb_send_event reads that many.
    static_assert(sizeof(Event) == 32);
    xcb_connection_t* const connection = m_connection.get();
    // With an empty event mask the server passes the event to the client that created the window.
    xcb_send_event(connection, 0, m_window, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&event));
    // The server has it when it answers.
    Own(xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr));
}

} // namespace tests
