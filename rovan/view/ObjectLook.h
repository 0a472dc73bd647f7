#pragma once

#include <rovan/view/ObjectGroups.h>

#include <algorithm>
#include <cmath>

namespace rovan
{

/// How a view wants to see an object, whatever the object itself looks like.
struct ObjectLook
{
    ObjectGroupVisualState state = ObjectGroupVisualState::Visible;
    bool isShield = false;      ///< only hinted at, unless somebody wants it opaque: what it hides matters more
    bool surroundsWork = false; ///< the same, but it may be as transparent as it likes, if it is at all

    /// @param own that of the object
    [[nodiscard]] float GetTransparency(float own) const
    {
        constexpr float LeastOfTransparent = 0.5F;
        constexpr float OfShield = 0.8F;
        if (state == ObjectGroupVisualState::Hidden)
            return 1;
        if (state == ObjectGroupVisualState::Opaque)
            return 0;
        if (isShield || (surroundsWork && own == 0))
            return std::max(own, OfShield);
        return state == ObjectGroupVisualState::Transparent ? std::max(own, LeastOfTransparent) : own;
    }

    bool operator==(const ObjectLook&) const = default;
};

/// An object on its way from one look to another.
struct ChangingLook
{
    ObjectLook from;
    ObjectLook to;
    float part = 1; ///< of the way

    [[nodiscard]] float GetTransparency(float own) const
    {
        return std::lerp(from.GetTransparency(own), to.GetTransparency(own), part);
    }
    [[nodiscard]] bool IsHidden() const
    {
        return to.state == ObjectGroupVisualState::Hidden &&
               (part == 1 || from.state == ObjectGroupVisualState::Hidden);
    }
};

} // namespace rovan
