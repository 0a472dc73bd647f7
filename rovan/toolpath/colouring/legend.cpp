/*
 * Builds the list of colours and texts that explains a coloured toolpath. GetLegend goes one of
 * three ways: interference and feed read their colours from the settings, adjustable modes take
 * colours and limits from ColourBands, and the others pair the colours of the scheme with texts
 * for the mode. Colours and texts are matched by position alone, so the order of the texts has to
 * be that of the palette.
 */
#include <rovan/toolpath/colouring/legend.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/toolpath/colouring/ColourBands.h>
#include <rovan/toolpath/settings/drawmodes.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <cmath>
#include <span>

namespace tpgraphic
{
namespace
{

using Texts = std::vector<misc::vxstring>;

misc::vxstring GetText(std::uint32_t number)
{
    return rovan::Messages::GetMsg(u"Toolpath", number);
}

/// What the entries of a scheme stand for where their values don't tell it.
Texts GetMeanings(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    switch (mode)
    {
    case vxToolpathColorScheme::OperationHighlight:
        // The current operation comes first, then the others, as ColourCurrentOperation reads the
        // scheme.
        return {GetText(81), GetText(82)};
    case vxToolpathColorScheme::FirstRotaryAxisReversal:
    case vxToolpathColorScheme::SecondRotaryAxisReversal:
        return {u"+", u"\u21C4", u"\u2212", u"0"};
    case vxToolpathColorScheme::LiniarAxisReversal:
        return {u"\u2192", u"\u21C4"};
    case vxToolpathColorScheme::Height:
        // From plunge to retract, in the order of the slopes in ColourByHeight.
        return {u"\u2193", u"\u2198", u"\u2192", u"\u2197", u"\u2191"};
    case vxToolpathColorScheme::RemovedMaterial:
        // A single text keeps the legend to the first colour, the only one that
        // ColourByRemovedMaterial uses.
        return {GetText(77)};
    default:
        return {};
    }
}

/// Three are enough to read, unless values lie so close to each other that they would look alike.
std::uint16_t CountDecimals(std::span<const float> values)
{
    constexpr std::uint16_t MostDecimals = 6; // those of the schemes
    std::uint16_t decimals = 3;
    // The count only grows, so all values share the decimals that the closest pair needs. For 1
    // and 1.0004 the step of 0.0004 is below 0.001 but not below 0.0001, which gives 4. Equal
    // values would never be told apart, so the limit also ends the loop.
    for (std::size_t index = 1; index < values.size(); ++index)
        while (decimals < MostDecimals && values[index] - values[index - 1] < std::pow(10.0F, -decimals))
            ++decimals;
    return decimals;
}

misc::vxstring ToReadable(double value, std::uint16_t decimals)
{
    const double factor = std::pow(10, decimals);
    // With 3 decimals, -0.0004 becomes -0.4, rounds to -0, and turns into a plain 0 by the
    // addition.
    return misc::ToStringTrimmed(std::round(value * factor) / factor + 0.0, decimals); // never -0
}

/// Where each colour holds: below the second value, from there to the next, and so on. There is a first one.
Texts DescribeBands(std::span<const float> thresholds)
{
    // The first threshold is left out because it isn't written when there are others. A single one
    // leaves nothing to compare and gets 3 decimals.
    const std::uint16_t decimals = CountDecimals(thresholds.subspan(1));
    const auto write = [&](std::size_t index) { return ToReadable(thresholds[index], decimals); };
    Texts texts;
    // Thresholds 0, 10 and 20 give "< 10", "10 … 20" and "≥ 20". The last place is tested before
    // the first, so that a single threshold gets "≥" and nothing is read past the end.
    for (std::size_t index = 0; index < thresholds.size(); ++index)
        if (index + 1 == thresholds.size())
            texts.push_back(u"\u2265 " + write(index));
        else if (index == 0)
            texts.push_back(u"< " + write(index + 1));
        else
            texts.push_back(write(index) + u" \u2026 " + write(index + 1));
    return texts;
}

/// How much of the way lies behind the tool.
Texts DescribeShares(const vxToolpathColorScheme& scheme)
{
    const auto& entries = scheme.GetColorList();
    const auto read = [](const auto& entry) { return misc::FromString<double>(entry.first); };
    Texts texts;
    for (const auto& entry : entries)
    {
        // Computed inside the loop, since an empty scheme has neither a first nor a last entry.
        // Entries 0, 5 and 20 give 0 %, 25 % and 100 %; if the ends are equal, the share is 0
        // throughout.
        const double extent = read(entries.back()) - read(entries.front());
        const double share = extent > 0 ? (read(entry) - read(entries.front())) / extent : 0;
        texts.push_back(misc::ToString(std::lround(100 * share)) + u" %");
    }
    return texts;
}

std::vector<LegendEntry> Combine(const std::vector<misc::vxColor>& colors, const Texts& texts)
{
    std::vector<LegendEntry> entries;
    // The shorter list ends the legend, so colours without a text and texts without a colour are
    // dropped.
    for (std::size_t index = 0; index < std::min(colors.size(), texts.size()); ++index)
        entries.push_back({colors[index], texts[index]});
    return entries;
}

} // namespace

std::vector<LegendEntry> GetLegend(const vxToolpathGraphicIniParams& settings)
{
    const vxToolpathColorScheme::ToolpathDrawModes mode = settings.GetDrawMode();
    const vxToolpathColorScheme& scheme = settings.GetColorSchemeTable().GetToolpathColorScheme(mode);
    switch (mode)
    {
    case vxToolpathColorScheme::None:
        return {};
    case vxToolpathColorScheme::ObjectInterference:
        // The settings hold the colours that were really painted, also where the scheme didn't
        // name one. The message numbers are those by which ColourByInterference looks up its
        // entries.
        return {{settings.GetCollisionColor(), GetText(66)},
                {settings.GetProximityColor(), GetText(79)},
                {settings.GetObjectInterferenceFreeColor(), GetText(65)},
                {settings.GetUncheckedObjectInterferenceColor(), GetText(67)}};
    case vxToolpathColorScheme::Feed:
        return {{settings.GetFeedRateColor(), GetText(68)}, {settings.GetRapidRateColor(), GetText(69)}};
    default:
        break;
    }
    if (GetDrawMode(mode).IsAdjustable())
    {
        const ColourBands bands(scheme);
        return Combine(bands.GetPalette().colors, DescribeBands(bands.GetThresholds()));
    }
    Texts texts = mode == vxToolpathColorScheme::Toolpathsequence ? DescribeShares(scheme) : GetMeanings(mode);
    // Modes without texts of their own show the names of their entries, as ColourByTool does with
    // the numbers of tools.
    if (texts.empty())
        std::ranges::transform(scheme.GetColorList(), std::back_inserter(texts), &vxToolpathColorScheme::Entry::first);
    const bool isReversal = GetDrawMode(mode).axes != RotaryAxes::None; // all other modes with an axis measure it
    return Combine((isReversal ? MakeAxisReversalPalette(scheme) : MakePalette(scheme)).colors, texts);
}

} // namespace tpgraphic
