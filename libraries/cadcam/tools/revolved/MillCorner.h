#pragma once

#include <cstdint>

namespace cadcam
{

/// Where the radius of a corner comes from. Files and callers know the numbers, and may hand in others, which the mills
/// refuse.
enum class CornerRadiusType : std::uint32_t
{
    None = 0,
    Given = 1,
    Full = 2 ///< as large as the kind of mill allows
};

/// How the corner between the end of a mill and its flank is rounded.
struct MillCorner
{
    double radius = 0;
    CornerRadiusType type = CornerRadiusType::None;

    bool operator==(const MillCorner&) const = default;
    friend MillCorner operator*(const MillCorner& corner, double factor)
    {
        return {corner.radius * factor, corner.type};
    }
};

} // namespace cadcam
