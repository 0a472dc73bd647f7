#include <rovan/toolpath/colouring/ColourBands.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <limits>

namespace tpgraphic
{
namespace
{

constexpr float Tolerance = 1e-6F; ///< the values of a scheme have six decimals
constexpr float LowestFloat = std::numeric_limits<float>::lowest();

constexpr misc::vxColor red(1, 0, 0);
constexpr misc::vxColor green(0.204F, 0.929F, 0.443F);

/// What stands for values outside those of the scheme.
struct BandEnds
{
    float lowest; ///< no value is below
    misc::vxColor low;
    std::optional<misc::vxColor> high; ///< else the largest value of the scheme has its own colour
};

BandEnds GetEnds(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    switch (mode)
    {
    case vxToolpathColorScheme::FirstRotaryAxis:
    case vxToolpathColorScheme::SecondRotaryAxis:
        return {LowestFloat, red, misc::vxColor(0, 0.071F, 0.698F)};
    case vxToolpathColorScheme::FirstRotaryAxisValueChange:
    case vxToolpathColorScheme::SecondRotaryAxisValueChange:
        return {LowestFloat, misc::vxColor(0, 1, 0), std::nullopt};
    case vxToolpathColorScheme::SegmentLength:
        return {0, red, green};
    case vxToolpathColorScheme::AxisPole:
        return {0, red, std::nullopt};
    default: // how sharply or how fast something turns
        return {0, green, red};
    }
}

} // namespace

ColourBands::ColourBands(vxToolpathColorScheme scheme)
{
    const BandEnds ends = GetEnds(scheme.GetDrawMode());
    misc::vxstring lowest = misc::ToString(ends.lowest, 0);
    scheme.AddRGB(lowest, ends.low.GetRed(), ends.low.GetGreen(), ends.low.GetBlue()); // unless it is there
    scheme.Sort(true, false);
    m_palette = MakePalette(scheme);
    for (const auto& [value, color] : scheme.GetColorList())
        m_thresholds.push_back(misc::FromString<float>(value));
    if (ends.high && m_palette.colors.size() > 1)
        m_palette.colors.back() = *ends.high;
}

std::size_t ColourBands::Find(float value) const noexcept
{
    const auto next = std::ranges::upper_bound(m_thresholds, value + Tolerance);
    return static_cast<std::size_t>(std::max<std::ptrdiff_t>(next - m_thresholds.begin() - 1, 0));
}

} // namespace tpgraphic
