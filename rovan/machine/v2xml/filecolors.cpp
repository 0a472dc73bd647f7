/*
 * Converts between the shares from 0 to 1 in an appearance and the bytes from 0 to 255 in an STL
 * file's colour. The fourth byte is opacity, so transparency is its complement in both directions.
 */
#include <rovan/machine/v2xml/filecolors.h>

#include <algorithm>

namespace rovan
{
namespace
{

std::uint8_t ToByte(float share) noexcept
{
    // Clamping comes first, because casting a float that doesn't fit the byte is undefined. The
    // cast drops the fraction: 0.5 gives 127.
    return static_cast<std::uint8_t>(std::clamp(share * 255, 0.0F, 255.0F));
}

} // namespace

void ApplyFileColors(mmedia::vxAppearance& appearance, const cadcam::vxSTLColorInfo& colors)
{
    const auto getShare = [&](std::size_t index) { return static_cast<float>(colors.color[index]) / 255; };
    const misc::vxColor color(getShare(0), getShare(1), getShare(2));
    appearance.SetColor(color);
    appearance.SetSecondColor(color);
    appearance.SetTransparency(1 - getShare(3));
}

void TakeColors(cadcam::vxSTLColorInfo& colors, const mmedia::vxAppearance& appearance)
{
    // Only the first colour goes back; the second has no place in the file's colour.
    const misc::vxColor& color = appearance.GetColor();
    colors.color = {ToByte(color.GetRed()),
                    ToByte(color.GetGreen()),
                    ToByte(color.GetBlue()),
                    ToByte(1 - appearance.GetTransparency())};
    colors.hasColor = true;
}

} // namespace rovan
