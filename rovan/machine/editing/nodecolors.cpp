#include <rovan/machine/editing/nodecolors.h>

#include <algorithm>

namespace rovan
{
namespace
{

constexpr float Full = 255;

/// Bytes are cut, not rounded. But one that has been in a machine's file, with its eight decimals, stays the same.
std::uint32_t ToByte(float share) noexcept
{
    constexpr float FileTolerance = 1e-5F;
    return static_cast<std::uint32_t>(std::clamp(share * Full + FileTolerance * Full, 0.0F, Full));
}

} // namespace

misc::vxColor GetColor(std::uint32_t bytes) noexcept
{
    const auto getShare = [bytes](unsigned shift) { return static_cast<float>(bytes >> shift & 0xFF) / Full; };
    return {getShare(0), getShare(8), getShare(16)};
}

std::uint32_t GetColorBytes(const misc::vxColor& color) noexcept
{
    return ToByte(color.GetRed()) | ToByte(color.GetGreen()) << 8 | ToByte(color.GetBlue()) << 16;
}

} // namespace rovan
