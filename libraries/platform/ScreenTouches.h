#pragma once

#include <platform/ScreenConnection.h>
#include <platform/WindowEvent.h>

#include <cstdint>
#include <map>
#include <optional>

/// For the sources of this folder only.
namespace platform
{

/// The fingers on a window of a touch screen. One alone does what a mouse does with its left button. When a second one
/// comes, that comes up, and only what two fingers do counts until all of them have gone.
///
/// The server tells by the same way of buttons that are pressed elsewhere.
class ScreenTouches
{
public:
    /// Has the server tell of the fingers, which it else takes for a mouse. Nothing where it knows no touch screens.
    ScreenTouches(const ScreenConnection& connection, std::uint32_t window);

    struct Change
    {
        /// The press as the server would tell it; a move has the same form.
        std::optional<xcb_button_press_event_t> mouse = std::nullopt;
        std::optional<WindowEvent> fingers = std::nullopt;
        /// When a button of the mouse was pressed, wherever it was and whoever else hears of it.
        std::optional<xcb_timestamp_t> press = std::nullopt;
    };
    /// Nothing for what doesn't tell of fingers.
    [[nodiscard]] Change Follow(const xcb_generic_event_t& received);

private:
    [[nodiscard]] std::optional<WindowEvent> GetFingers(WindowEvent::Kind kind) const;

    std::uint8_t m_extension = 0; ///< the server's number for it
    std::map<std::uint32_t, PixelPoint> m_fingers;
    bool m_isMouse = false; ///< the only finger stands for one
};

} // namespace platform
