/*
 * Gives operations, or runs within them, colours that are looked up rather than measured. The
 * colourings by tool, by operation, of the current operation and by removed material choose one
 * colour and paint the whole operation with it. Those by interference and by feed first copy the
 * colours of the scheme into the settings, then paint the runs that the keeper already holds with
 * what the settings say.
 */
#include <rovan/messages/vxRovanResource.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>
#include <rovan/toolpath/colouring/colourings.h>
#include <rovan/toolpath/colouring/painting.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

using Settings = vxToolpathGraphicIniParams;
using Keeper = ColouredOperation::Keeper;

constexpr misc::vxColor black;
constexpr misc::vxColor grey(0.5F, 0.5F, 0.5F);

misc::vxColor GetColor(const vxToolpathColorScheme& scheme, std::size_t index)
{
    // Black stands for a place past the end, so callers may pass the size of the scheme to say
    // that nothing was found.
    return index < scheme.Size() ? scheme.GetColorList()[index].second : black;
}

/// Where the scheme names a number, if it does.
std::vector<std::int32_t> ReadNumbers(const vxToolpathColorScheme& scheme)
{
    // Numbers and entries share their indices, so a place found in one is valid in the other.
    std::vector<std::int32_t> numbers;
    for (const auto& [value, color] : scheme.GetColorList())
        numbers.push_back(misc::FromString<std::int32_t>(value));
    return numbers;
}

/// A colour of the settings that a scheme can name: in the user's language, or by a number.
struct NamedColour
{
    std::uint32_t message; ///< of the section "Toolpath"
    const char16_t* number;
    void (Settings::*set)(const misc::vxColor&);
};

void TakeColours(const ColouringJob& job, std::span<const NamedColour> colours)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    const auto& entries = scheme.GetColorList();
    for (const NamedColour& colour : colours)
    {
        const auto find = [&](const misc::vxstring& name)
        { return std::ranges::find(entries, name, &vxToolpathColorScheme::Entry::first); };
        // The name in the user's language goes first, and the number is tried only if no entry has
        // that name.
        auto entry = find(rovan::Messages::GetMsg(u"Toolpath", colour.message));
        if (entry == entries.end())
            entry = find(colour.number);
        // A colour that the scheme doesn't name keeps its value in the settings.
        if (entry != entries.end())
            (job.settings.*colour.set)(entry->second);
    }
}

/// Gives each run of the map its colour.
template <class Map, class GetColor>
void PaintRuns(const ColouredOperation& operation, const Map& runs, GetColor&& getColor)
{
    // This clears the colours and the thick lines, but not the runs of feed or interference, which
    // are still to be read.
    Unpaint(operation);
    auto& colors = *operation.keeper.GetColorMapPtr();
    for (const auto& [point, value] : *runs)
        colors.emplace_hint(colors.end(), point, Keeper::vxColor{getColor(value)});
    // Does nothing if a run starts at point 0. Otherwise the points before the first run get the
    // colour of the type's zero value: with a single run from point 3, the map holds entries at 0
    // and 3.
    colors.emplace(0, Keeper::vxColor{getColor({})});
}

} // namespace

void ColourByTool(const ColouringJob& job)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    const std::vector<std::int32_t> numbers = ReadNumbers(scheme);
    for (const ColouredOperation& operation : job.operations)
    {
        // The first entry with the number wins. For a tool that isn't in the scheme, the place is
        // the count of the numbers, which GetColor turns into black.
        const auto place = std::ranges::find(numbers, static_cast<std::int32_t>(operation.recorded.toolNumber));
        PaintWhole(operation, GetColor(scheme, static_cast<std::size_t>(place - numbers.begin())));
    }
}

void ColourByOperation(const ColouringJob& job)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    const bool isByNumber = job.settings.GetOperationNumberLegacyMode();
    const std::vector<std::int32_t> numbers = isByNumber ? ReadNumbers(scheme) : std::vector<std::int32_t>();
    for (const ColouredOperation& operation : job.operations)
    {
        // Counted within the toolpath, so the first operations of two toolpaths get the same
        // colour. Operations beyond the end of the scheme are black.
        std::size_t place = operation.index;
        if (isByNumber)
        {
            // The last entry with the number; the first of all for a number that isn't there.
            const auto number = static_cast<std::int32_t>(operation.recorded.operation->number);
            const auto found = std::ranges::find(numbers.rbegin(), numbers.rend(), number);
            // Among the numbers 1, 2, 1, a search for 1 from the back stops at once, and 3 - 1
            // gives place 2.
            place = found != numbers.rend() ? static_cast<std::size_t>(numbers.rend() - found) - 1 : 0;
        }
        PaintWhole(operation, GetColor(scheme, place));
    }
}

void ColourCurrentOperation(const ColouringJob& job)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    // The scheme replaces only those colours for which it has an entry; the others stay as the
    // settings have them. This has to come before painting, which reads both from the settings.
    if (!scheme.Empty())
        job.settings.SetCurrentOperationHighlightColor(GetColor(scheme, 0));
    if (scheme.Size() > 1)
        job.settings.SetOtherOperationsHighlightColor(GetColor(scheme, 1));
    for (const ColouredOperation& operation : job.operations)
        PaintWhole(operation,
                   operation.index == job.situation.currentOperation ? job.settings.GetCurrentOperationHighlightColor()
                                                                     : job.settings.GetOtherOperationsHighlightColor());
}

void ColourByRemovedMaterial(const ColouringJob& job)
{
    // The first entry of the scheme, or black if it is empty.
    const misc::vxColor color = GetColor(job.GetScheme(), 0);
    for (const ColouredOperation& operation : job.operations)
        PaintWhole(operation, color);
}

void ColourByInterference(const ColouringJob& job)
{
    // Each row ties the message with the name of a colour to the number that may stand for it in a
    // scheme, and to the setter that takes it.
    static constexpr NamedColour colours[] = {{66, u"2", &Settings::SetCollisionColor},
                                              {79, u"3", &Settings::SetProximityColor},
                                              {65, u"1", &Settings::SetObjectInterferenceFreeColor},
                                              {67, u"4", &Settings::SetUncheckedObjectInterferenceColor}};
    // Has to come first, since getColor reads the settings while it paints.
    TakeColours(job, colours);
    const auto getColor = [&](Keeper::ObjectInterferenceType type)
    {
        switch (type)
        {
        case Keeper::ObjectInterferenceType::Collision:
            return job.settings.GetCollisionColor();
        case Keeper::ObjectInterferenceType::Proximity:
            return job.settings.GetProximityColor();
        case Keeper::ObjectInterferenceType::Free:
            return job.settings.GetObjectInterferenceFreeColor();
        // Types without a case of their own are shown as unchecked.
        default:
            return job.settings.GetUncheckedObjectInterferenceColor();
        }
    };
    for (const ColouredOperation& operation : job.operations)
        PaintRuns(operation, operation.keeper.GetObjectInterferenceMapPtr(), getColor);
}

void ColourByFeed(const ColouringJob& job)
{
    static constexpr NamedColour colours[] = {{68, u"1", &Settings::SetFeedRateColor},
                                              {69, u"2", &Settings::SetRapidRateColor}};
    TakeColours(job, colours);
    // No entry of a scheme can name this colour, so it is set to grey each time.
    job.settings.SetUndefinedRateColor(grey);
    const auto getColor = [&](Keeper::FeedType type)
    {
        switch (type)
        {
        case Keeper::FeedType::Feed:
            return job.settings.GetFeedRateColor();
        case Keeper::FeedType::Rapid:
            return job.settings.GetRapidRateColor();
        default:
            return job.settings.GetUndefinedRateColor();
        }
    };
    // The runs come from the keeper, so the recorded moves aren't looked at here.
    for (const ColouredOperation& operation : job.operations)
        PaintRuns(operation, operation.keeper.GetFeedMapPtr(), getColor);
}

} // namespace tpgraphic
