#pragma once

#include <misc/input/vxVKey.h>

#include <platform/WindowEvent.h>

namespace mmedia
{

/// Which buttons a user holds in a view, and by which key names bindings speak of them: "lMouse" for the left one,
/// "dlMouse" for its double click, "lrMouse" for the left and the right one together. The middle one is held alone.
class MouseButtons
{
public:
    using Button = platform::MouseButton;
    using Key = misc::vxVKey;

    // No key when the button doesn't count, as one that nobody has pressed here.

    Key Press(Button button);
    Key DoubleClick(Button button);
    Key Release(Button button);

    /// While the mouse moves. After a double click, this is that.
    [[nodiscard]] Key GetDragged() const;
    [[nodiscard]] bool IsAnyDown() const noexcept { return m_isLeftDown || m_isRightDown || m_isMiddleDown; }

private:
    bool m_isLeftDown = false;
    bool m_isRightDown = false;
    bool m_isMiddleDown = false;
    Button m_doubleClicked = Button::None; ///< the left or the right one, until its release
};

} // namespace mmedia
