/*
 * Turns the touch events of the X Input extension into mouse events for a lone finger and into
 * window events for two. The constructor agrees on a version with the server and selects the
 * events; if that fails, m_extension stays 0 and Follow reports nothing. Follow keeps the last
 * place of each finger by its touch number, while m_isMouse tells whether a press has been
 * reported that still needs its release.
 */
#include <platform/ScreenTouches.h>

#include <iterator>
#include <utility>
#include <xcb/xinput.h>

namespace platform
{
namespace
{

using Touch = xcb_input_touch_begin_event_t; // the others have the same form

/// Places come in parts of a pixel.
std::int16_t ToPixels(xcb_input_fp1616_t place)
{
    // The lower 16 bits are the fraction, which the shift drops: 0x000A8000, or 10.5, becomes 10.
    return static_cast<std::int16_t>(place >> 16);
}

xcb_button_press_event_t MakeMouseEvent(const Touch& touch, std::uint8_t type)
{
    xcb_button_press_event_t mouse{};
    mouse.response_type = type;
    mouse.detail = XCB_BUTTON_INDEX_1;
    mouse.time = touch.time;
    mouse.root = touch.root;
    mouse.event = touch.event;
    mouse.root_x = ToPixels(touch.root_x);
    mouse.root_y = ToPixels(touch.root_y);
    mouse.event_x = ToPixels(touch.event_x);
    mouse.event_y = ToPixels(touch.event_y);
    mouse.state = static_cast<std::uint16_t>(touch.mods.effective | XCB_BUTTON_MASK_1);
    mouse.same_screen = 1;
    return mouse;
}

} // namespace

ScreenTouches::ScreenTouches(const ScreenConnection& connection, std::uint32_t window)
{
    // This belongs to the connection, which keeps it, so it isn't put into an Owned.
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(connection.Get(), &xcb_input_id);
    if (extension == nullptr || extension->present == 0)
        return;
    constexpr std::uint16_t FirstMajor = 2;
    constexpr std::uint16_t FirstMinor = 2;
    // The server has to hear which version its client speaks before it takes requests for touches,
    // which came with 2.2.
    const auto request = xcb_input_xi_query_version(connection.Get(), FirstMajor, FirstMinor);
    const Owned<xcb_input_xi_query_version_reply_t> version(
        xcb_input_xi_query_version_reply(connection.Get(), request, nullptr));
    if (!version || version->major_version < FirstMajor || version->minor_version < FirstMinor)
        return;

    const auto select = [&](std::uint32_t place, std::uint32_t events)
    {
        // The request reads the mask from the memory right behind the head, so the two must stay
        // together in this order. The length counts words of four bytes.
        const struct
        {
            xcb_input_event_mask_t head;
            std::uint32_t events;
        } wanted{{.deviceid = XCB_INPUT_DEVICE_ALL_MASTER, .mask_len = 1}, events};
        xcb_input_xi_select_events(connection.Get(), place, 1, &wanted.head);
    };
    // The server refuses a mask that has some of these three but not all.
    select(window,
           XCB_INPUT_XI_EVENT_MASK_TOUCH_BEGIN | XCB_INPUT_XI_EVENT_MASK_TOUCH_UPDATE |
               XCB_INPUT_XI_EVENT_MASK_TOUCH_END);
    // Raw events go to root windows only.
    select(connection.GetScreen().root, XCB_INPUT_XI_EVENT_MASK_RAW_BUTTON_PRESS);
    m_extension = extension->major_opcode;
}

ScreenTouches::Change ScreenTouches::Follow(const xcb_generic_event_t& received)
{
    const auto& touch = reinterpret_cast<const Touch&>(received);
    if (m_extension == 0 || touch.extension != m_extension)
        return {};
    // Has to come before the places are read: a raw event has none, and shares only the first
    // fields, the time among them.
    if (touch.event_type == XCB_INPUT_RAW_BUTTON_PRESS) // which begins in the same way
        return {.press = touch.time};
    const PixelPoint place{ToPixels(touch.event_x), ToPixels(touch.event_y)};
    switch (touch.event_type)
    {
    case XCB_INPUT_TOUCH_BEGIN:
        m_fingers[touch.detail] = place;
        if (m_fingers.size() == 1)
        {
            m_isMouse = true;
            return {.mouse = MakeMouseEvent(touch, XCB_BUTTON_PRESS)};
        }
        if (std::exchange(m_isMouse, false)) // comes up where the second finger is, so that nobody takes it for a click
            return {.mouse = MakeMouseEvent(touch, XCB_BUTTON_RELEASE),
                    .fingers = GetFingers(WindowEvent::Kind::FingersDown)};
        return {};
    case XCB_INPUT_TOUCH_UPDATE:
        m_fingers[touch.detail] = place;
        if (m_isMouse)
            return {.mouse = MakeMouseEvent(touch, XCB_MOTION_NOTIFY)};
        // One finger left over from two gets nothing here, as GetFingers wants exactly two.
        return {.fingers = GetFingers(WindowEvent::Kind::FingersMove)};
    case XCB_INPUT_TOUCH_END:
        m_fingers.erase(touch.detail);
        if (std::exchange(m_isMouse, false))
            return {.mouse = MakeMouseEvent(touch, XCB_BUTTON_RELEASE)};
        // When the third of three fingers goes, the two that stay begin anew from where they are
        // now.
        return {.fingers = GetFingers(WindowEvent::Kind::FingersDown)};
    default:
        return {};
    }
}

/// Nothing unless there are two.
std::optional<WindowEvent> ScreenTouches::GetFingers(WindowEvent::Kind kind) const
{
    if (m_fingers.size() != 2)
        return std::nullopt;
    // The map is sorted by touch number, so the two keep their order from event to event.
    return WindowEvent{.kind = kind, .fingers = {m_fingers.begin()->second, std::next(m_fingers.begin())->second}};
}

} // namespace platform
