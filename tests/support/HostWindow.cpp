/*
 * Acts on an X server as both a program with a window and the user in front of it. The calls that
 * change something only queue requests on the object's one connection, then end with Wait, so
 * their effect is there once they return. Questions such as GetColor wait for their own reply
 * instead. Input that Do feigns passes through the server like real input, and what reaches the
 * window piles up on the connection until HasHeardOf takes it out.
 */
#include <tests/support/HostWindow.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <xcb/xcb.h>
#include <xcb/xtest.h>

namespace tests
{

// The number of the window comes from the connection, so m_connection has to stay declared before
// m_window.
HostWindow::HostWindow(std::uint16_t width, std::uint16_t height)
    : m_connection(xcb_connect(nullptr, nullptr)), m_window(xcb_generate_id(m_connection))
{
    const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data;
    // Other kinds of events are not sent for merely happening in the window, so HasHeardOf would
    // miss them unless a kind is added here.
    const std::uint32_t events = XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_POINTER_MOTION;
    xcb_create_window(m_connection,
                      XCB_COPY_FROM_PARENT,
                      m_window,
                      screen.root,
                      30,
                      20,
                      width,
                      height,
                      0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      screen.root_visual,
                      XCB_CW_EVENT_MASK,
                      &events);
    xcb_map_window(m_connection, m_window);
    Wait();
}

HostWindow::~HostWindow()
{
    // The server destroys the window and ends a grab of the mouse along with the connection.
    xcb_disconnect(m_connection);
}

void HostWindow::Resize(std::uint32_t width, std::uint32_t height) const
{
    // The values have to follow the order of the bits in the mask, width before height.
    const std::uint32_t size[] = {width, height};
    xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
    Wait();
}

void HostWindow::MoveUp(std::uint32_t distance) const
{
    // Wraps on purpose: 50 becomes 0xFFFFFFCE, which the server reads as -50. The position is
    // absolute, so a second call does not add to the first.
    const std::uint32_t y = 0 - distance;
    xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_Y, &y);
    Wait();
}

void HostWindow::CloseWindow() const
{
    xcb_destroy_window(m_connection, m_window);
    Wait();
}

void HostWindow::TakeFocus() const
{
    // X refuses the focus to a window that is not viewable, so this has to come after mapping and
    // before CloseWindow.
    xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, m_window, XCB_CURRENT_TIME);
    Wait();
}

void HostWindow::StopKeyRepeats() const
{
    // No key is named, so this holds for the whole keyboard of the server, other programs
    // included.
    constexpr std::uint32_t Off = XCB_AUTO_REPEAT_MODE_OFF;
    xcb_change_keyboard_control(m_connection, XCB_KB_AUTO_REPEAT_MODE, &Off);
    Wait();
}

bool HostWindow::CaptureMouse() const
{
    const auto request = xcb_grab_pointer(m_connection,
                                          0,
                                          m_window,
                                          XCB_EVENT_MASK_BUTTON_RELEASE,
                                          XCB_GRAB_MODE_ASYNC,
                                          XCB_GRAB_MODE_ASYNC,
                                          XCB_NONE,
                                          XCB_NONE,
                                          XCB_CURRENT_TIME);
    // A failed request gives no reply, and a grab held elsewhere gives another status; both count
    // as not captured.
    auto* const reply = xcb_grab_pointer_reply(m_connection, request, nullptr);
    const bool isCaptured = reply != nullptr && reply->status == XCB_GRAB_STATUS_SUCCESS;
    std::free(reply);
    return isCaptured;
}

void HostWindow::ReleaseMouse() const
{
    xcb_ungrab_pointer(m_connection, XCB_CURRENT_TIME);
    Wait();
}

void HostWindow::Do(std::uint8_t type, std::uint8_t detail, std::int16_t x, std::int16_t y) const
{
    // Positions count from the corner of the screen, not of the window: with the window at 30, 20,
    // its point 5, 5 is 35, 25.
    xcb_test_fake_input(m_connection, type, detail, XCB_CURRENT_TIME, XCB_NONE, x, y, 0);
    Wait();
}

std::uint8_t HostWindow::FindKey(std::uint32_t symbol) const
{
    const xcb_setup_t& setup = *xcb_get_setup(m_connection);
    const auto count = static_cast<std::uint8_t>(setup.max_keycode - setup.min_keycode + 1);
    const auto request = xcb_get_keyboard_mapping(m_connection, setup.min_keycode, count);
    auto* const keys = xcb_get_keyboard_mapping_reply(m_connection, request, nullptr);
    const xcb_keysym_t* const first = xcb_get_keyboard_mapping_keysyms(keys);
    // The symbols lie in one list, a fixed number for each key. With 7 per key and 8 as the lowest
    // number, place 212 belongs to key 8 + 212 / 7 = 38.
    const auto place = std::find(first, first + count * keys->keysyms_per_keycode, symbol) - first;
    const auto number = static_cast<std::uint8_t>(setup.min_keycode + place / keys->keysyms_per_keycode);
    std::free(keys);
    return number;
}

std::uint32_t HostWindow::GetColor(std::int16_t x, std::int16_t y) const
{
    const auto request = xcb_get_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, m_window, x, y, 1, 1, ~0U);
    auto* const image = xcb_get_image_reply(m_connection, request, nullptr);
    // No colour can equal this value, as the mask below clears the top byte of real ones.
    if (image == nullptr)
        return ~0U;
    const std::uint32_t color = *reinterpret_cast<const std::uint32_t*>(xcb_get_image_data(image)) & 0xFFFFFF;
    std::free(image);
    return color;
}

bool HostWindow::HasHeardOf(std::uint8_t type) const
{
    using namespace std::chrono_literals;
    const auto end = std::chrono::steady_clock::now() + 5s;
    bool isFound = false;
    while (!isFound && std::chrono::steady_clock::now() < end)
    {
        Wait();
        while (auto* const event = xcb_poll_for_event(m_connection))
        {
            // The top bit only marks events that another program sent. The queue is emptied even
            // after a match, so a later call does not find old events.
            isFound = isFound || (event->response_type & 0x7F) == type;
            std::free(event);
        }
    }
    return isFound;
}

/// Until the server has done all that was asked for.
void HostWindow::Wait() const
{
    // The answer itself is of no use. Asking sends what is queued, and the server handles the
    // requests of one connection in order, so a reply means the earlier ones are done.
    std::free(xcb_get_input_focus_reply(m_connection, xcb_get_input_focus(m_connection), nullptr));
}

} // namespace tests
