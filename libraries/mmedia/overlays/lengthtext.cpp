/*
 * Chooses unit and decimals for a length and writes it out, with fewer decimals the longer it is.
 * The unit is chosen separately from the text, so one choice can serve several lengths.
 */
#include <mmedia/overlays/lengthtext.h>

#include <mmedia/drawing/SceneSettings.h>

#include <misc/core/numbertext.h>

#include <array>

namespace mmedia
{
namespace
{

constexpr float LongestInMillimetres = 10000;

/// Above each of these lengths one decimal less is needed.
constexpr std::array DecimalSteps{0.010001f, 0.100001f, 1.000001f, 10.000001f};

std::uint16_t CountDecimals(float length, std::uint16_t most)
{
    std::uint16_t decimals = most;
    // A length of 0.5 exceeds two steps, so 4 decimals become 2. At least one always remains.
    for (const float step : DecimalSteps)
        if (length > step && decimals > 1)
            --decimals;
    return decimals;
}

} // namespace

LengthUnit ChooseLengthUnit(float length, std::int32_t units)
{
    if (units != SceneSettings::Metric)
        return {u"in", 1, CountDecimals(length, 5)};
    // 12500 millimetres are written as 12.5 metres.
    if (length > LongestInMillimetres)
        return {u"m", 1000, 1};
    return {u"mm", 1, CountDecimals(length, 4)};
}

misc::vxstring GetLengthText(float length, const LengthUnit& unit)
{
    return misc::ToString(length / unit.divisor, unit.decimals);
}

} // namespace mmedia
