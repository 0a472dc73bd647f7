#pragma once

#include <platform/PixelSize.h>

#include <array>
#include <cstdint>

namespace platform
{

enum class MouseButton
{
    None,
    Left,
    Middle,
    Right
};

/// What happened to a window.
struct WindowEvent
{
    enum class Kind
    {
        Press,
        DoubleClick, ///< takes the place of the second press
        Release,
        Move,
        Wheel,
        KeyDown, ///< again and again while the key is held
        KeyUp,
        FingersDown, ///< two are on a touch screen now; one alone is told as the left button
        FingersMove,
        FocusLost, ///< keys reach another window, which may be the host's: see ViewWindow::IsHostActive
        Resize,
        Paint, ///< part of it was uncovered: call GlCanvas::Present
        Close  ///< somebody asks for it; the window is still there
    };

    Kind kind = Kind::Move;
    MouseButton button = MouseButton::None;
    PixelPoint position{};               ///< of the mouse, in the window; outside of it too while the mouse is captured
    int wheel = 0;                       ///< 120 for each notch, positive away from the user
    std::uint32_t key = 0;               ///< the code that Windows has for it: 'A' to 'Z', '0' to '9', 27 for Escape
    bool isExtendedKey = false;          ///< of the two with one code, that apart from the letters: arrows, right Ctrl
    std::uint16_t modifiers = 0;         ///< held at that moment: 1 for Shift, 2 for Ctrl and 4 for Alt, added up
    std::array<PixelPoint, 2> fingers{}; ///< in the window
};

} // namespace platform
