/*
 * Gives the entries of a colour scheme new value texts, so that the colours spread over the values
 * of a toolpath. Each fitting first makes sure of two colours or throws, then computes a number
 * from an entry's place in the list and writes it back as text. Two of the fittings cut the scheme
 * down to one entry when there is no spread to show.
 */
#include <rovan/toolpath/colouring/schemefitting.h>

#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

constexpr double NoChange = 0.001; ///< what lies closer to 0 counts as 0

/// A single colour shows nothing, so grey stands before it.
void AddGreyToSingleColour(vxToolpathColorScheme& scheme)
{
    if (scheme.Size() != 1)
        return;
    // A copy, since Clear() empties the list. A lone colour at 5 becomes grey at 5 and the colour
    // at 6.
    const auto [value, color] = scheme.GetColorList().front();
    misc::vxstring first = value;
    misc::vxstring second = misc::ToString(misc::FromString<float>(value) + 1.0, 0);
    scheme.Clear();
    scheme.AddRGB(first, 0.5F, 0.5F, 0.5F);
    scheme.AddRGB(second, color.GetRed(), color.GetGreen(), color.GetBlue());
}

void PrepareForFitting(vxToolpathColorScheme& scheme)
{
    AddGreyToSingleColour(scheme);
    RequireSeveralColours(scheme);
}

void KeepFirstColour(vxToolpathColorScheme& scheme, float value)
{
    const misc::vxColor color = scheme.GetColorList().front().second;
    misc::vxstring text = misc::ToString(value, 0);
    scheme.Clear();
    scheme.AddRGB(text, color.GetRed(), color.GetGreen(), color.GetBlue());
}

template <class GetValue>
void SetValues(vxToolpathColorScheme& scheme, GetValue&& getValue)
{
    std::size_t place = 0;
    for (auto entry = scheme.GetListBegin(); entry != scheme.GetListEnd(); ++entry)
        entry->first = misc::ToString(getValue(static_cast<double>(place++)), 0);
}

} // namespace

void RequireSeveralColours(const vxToolpathColorScheme& scheme)
{
    if (scheme.Size() < 2)
        throw vxRovanToolpathExceptionHandler(codes::TooFewAnalysisColors,
                                              u"Increase the number of colors for toolpath analysis.");
}

void FitToRange(vxToolpathColorScheme& scheme, const ValueRange& range, double leastStep)
{
    PrepareForFitting(scheme);
    const double extent = static_cast<double>(range.highest) - range.lowest;
    // There are two entries or more by now, so the divisor is not 0. Three colours from 10 to 20
    // get 10, 15, 20; with a least step of 8, 10, 18, 26.
    const double step = std::max(extent / static_cast<double>(scheme.Size() - 1), leastStep);
    SetValues(scheme, [&](double place) { return range.lowest + place * step; });
}

void FitToRangeOrValue(vxToolpathColorScheme& scheme, const ValueRange& range)
{
    PrepareForFitting(scheme);
    // If the scheme came with one colour, the first is now the added grey, and that is what stays.
    if (range.lowest == range.highest)
        KeepFirstColour(scheme, range.lowest);
    else
        FitToRange(scheme, range);
}

void FitToChanges(vxToolpathColorScheme& scheme, float largest)
{
    PrepareForFitting(scheme);
    if (largest == 0)
        return KeepFirstColour(scheme, 0);
    const auto& entries = scheme.GetColorList();
    const auto firstAbove =
        std::ranges::find_if(entries, [](const auto& entry) { return misc::FromString<double>(entry.first) > 0; });
    const auto last = static_cast<double>(entries.size() - 1);
    // Place of the last entry not above 0, clamped so that another one follows it: values -2, -1,
    // 0, 1, 2 give 2. It has to be found before SetValues overwrites the texts.
    const double zero = std::clamp(static_cast<double>(firstAbove - entries.begin()) - 1, 0.0, last - 1);

    SetValues(scheme,
              [&](double place)
              {
                  if (place == zero)
                      return -NoChange;
                  if (place == zero + 1)
                      return NoChange;
                  // With five entries, zero at 2 and largest 8, places 0 and 1 get -8 and -4, and
                  // place 4 gets 8. Neither divisor can be 0 in the branch that uses it.
                  return place < zero ? largest * (place / zero - 1) : largest * (place - zero - 1) / (last - zero - 1);
              });
}

} // namespace tpgraphic
