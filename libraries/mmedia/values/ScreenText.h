#pragma once

#include <misc/core/vxColor.h>
#include <misc/core/vxstring.h>

namespace mmedia
{

/// A text that stands somewhere in a view, such as its name.
struct ScreenText
{
    float x = 0; ///< pixels from the lower left corner of the view
    float y = 0;
    misc::vxColor color;
    misc::vxstring text;
    bool isCentered = false;
    bool isLarge = false;
    bool isHighlighted = false; ///< on a disc

    /// What a text says, where and in which colour; not how.
    friend bool operator==(const ScreenText& left, const ScreenText& right) noexcept
    {
        return left.x == right.x && left.y == right.y && left.color == right.color && left.text == right.text;
    }
};

} // namespace mmedia
