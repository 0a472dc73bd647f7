#pragma once

#include <misc/input/vxActionKeyBinding.h>

#include <span>

/// What users can do in the picture, and with which key or mouse button they do it.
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
};

[[nodiscard]] std::span<const ViewAction> GetViewActions() noexcept;
