#pragma once

#include <misc/input/vxVKey.h>

#include <platform/WindowEvent.h>

#include <array>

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

    /// The buttons that are held while the mouse moves. After a double click, this is that.
    [[nodiscard]] Key GetDragged() const;
    [[nodiscard]] bool IsAnyDown() const noexcept;

private:
    struct State
    {
        bool isDown = false;
        bool isDouble = false; ///< goes on after a double click
    };

    [[nodiscard]] State& Get(Button button) noexcept { return m_states[static_cast<std::size_t>(button)]; }
    [[nodiscard]] const State& Get(Button button) const noexcept { return m_states[static_cast<std::size_t>(button)]; }
    /// The key of a button that is held.
    [[nodiscard]] Key GetKey(Button button) const;

    std::array<State, 4> m_states; ///< by Button
};

} // namespace mmedia
