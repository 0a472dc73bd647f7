#pragma once

#include <platform/export.h>

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace cadcam
{

/// The colours that the header of a binary STL file may carry, as the bytes that stand there.
struct ROVAN_API vxSTLColorInfo
{
    bool hasColor = false;
    std::array<std::uint8_t, 4> color{}; ///< red, green, blue, alpha
    bool hasMaterial = false;            ///< only together with a colour
    std::array<std::uint8_t, 12> material{};

    bool operator==(const vxSTLColorInfo&) const = default;
};

[[nodiscard]] ROVAN_API vxSTLColorInfo ParseSTLHeader(std::string_view header) noexcept;

/// The start of a header with these colours.
[[nodiscard]] ROVAN_API std::string MakeSTLHeader(const vxSTLColorInfo& colors);

} // namespace cadcam
