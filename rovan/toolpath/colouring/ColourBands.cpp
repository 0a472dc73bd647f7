#include <rovan/toolpath/colouring/ColourBands.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

constexpr float Tolerance = 1e-6F; ///< the values of a scheme have six decimals

} // namespace

ColourBands::ColourBands(vxToolpathColorScheme scheme, const Ends& ends)
{
    misc::vxstring lowest = misc::ToString(ends.lowest, 0);
    scheme.AddRGB(lowest, ends.low.GetRed(), ends.low.GetGreen(), ends.low.GetBlue()); // unless it is there
    scheme.Sort(true, false);
    m_palette = MakePalette(scheme);
    for (const auto& [value, color] : scheme.GetColorList())
        m_thresholds.push_back(misc::FromString<float>(value) - Tolerance);
    if (ends.high && m_palette.colors.size() > 1)
        m_palette.colors.back() = *ends.high;
}

std::size_t ColourBands::Find(float value) const noexcept
{
    const auto next = std::ranges::upper_bound(m_thresholds, value);
    return static_cast<std::size_t>(std::max<std::ptrdiff_t>(next - m_thresholds.begin() - 1, 0));
}

} // namespace tpgraphic
