#pragma once

#include <span>

namespace mmedia
{

class ViewHand;

/// What a user can do in a picture, with which key or mouse button he does it, and what happens then.
struct ViewAction
{
    enum class Group
    {
        Keyboard,
        Mouse,
        Other ///< hosts don't list it
    };

    const char16_t* name;
    const char16_t* keyword; ///< in key-map files
    const char16_t* binding; ///< by default, as vxActionKeyBinding::ToString writes it
    Group group;
    /// Called for a press, for each move of the mouse until the release, and for the release. Null when the application
    /// has a command of its own.
    void (*run)(ViewHand&);
};

/// Those that move the view.
[[nodiscard]] std::span<const ViewAction> GetViewActions() noexcept;

} // namespace mmedia
