#pragma once

#include <misc/core/vxColor.h>

#include <cstdint>

/// Records have other numbers for how things look than appearances do.
namespace rovan
{

/// A colour 0x00BBGGRR.
[[nodiscard]] misc::vxColor GetColor(std::uint32_t bytes) noexcept;
[[nodiscard]] std::uint32_t GetColorBytes(const misc::vxColor& color) noexcept;

/// Percent, of what appearances have from 0 to 1.
[[nodiscard]] constexpr float ToPercent(float share) noexcept
{
    return share * 100;
}
[[nodiscard]] constexpr float FromPercent(float percent) noexcept
{
    return percent * 0.01F;
}

} // namespace rovan
