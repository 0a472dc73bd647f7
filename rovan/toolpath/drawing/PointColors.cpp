/*
 * Finds the colours of an operation's points by the source that the draw mode names. For contacts
 * and feeds, the constructor takes a table of colours from the settings, by kind; otherwise the
 * colours come from the operation itself. Fill and Get both go through ForEachStretch, so they
 * agree on the colour of a point.
 */
#include <rovan/toolpath/drawing/PointColors.h>

#include <rovan/toolpath/data/runs.h>
#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

PointColors::Bytes ToBytes(const misc::vxColor& color) noexcept
{
    // Clamping comes first, as a part of 1.2 would give 306, which wraps around to 50 in a byte. A
    // part of 0.5 gives 128.
    const auto toByte = [](float part)
    { return static_cast<std::uint8_t>(std::lround(std::clamp(part, 0.0F, 1.0F) * 255)); };
    // The result is opaque, whatever opacity the colour has.
    return {toByte(color.GetRed()), toByte(color.GetGreen()), toByte(color.GetBlue()), 255};
}

} // namespace

PointColors::PointColors(const vxToolpathGraphicIniParams& settings)
    : m_source(GetDrawMode(settings.GetDrawMode()).colourSource)
{
    // Only colours of the chosen source are taken from the settings, so a change to those of
    // another source doesn't make two of these differ.
    const auto set = [&](auto kind, const misc::vxColor& color) { m_colors[static_cast<std::size_t>(kind)] = color; };
    if (m_source == ColourSource::Interferences)
    {
        using enum Operation::ObjectInterferenceType;
        set(Unchecked, settings.GetUncheckedObjectInterferenceColor());
        set(NotChecked, settings.GetUncheckedObjectInterferenceColor());
        set(Collision, settings.GetCollisionColor());
        set(Free, settings.GetObjectInterferenceFreeColor());
        set(Proximity, settings.GetProximityColor());
    }
    else if (m_source == ColourSource::Feeds)
    {
        set(Operation::FeedType::Undefined, settings.GetUndefinedRateColor());
        set(Operation::FeedType::Feed, settings.GetFeedRateColor());
        set(Operation::FeedType::Rapid, settings.GetRapidRateColor());
    }
}

/// Calls for each stretch of points in one colour, with that.
template <class Function>
void PointColors::ForEachStretch(const Operation& operation, std::size_t begin, std::size_t end,
                                 const Function& function) const
{
    const auto callForOwn = [&](std::size_t first, std::size_t last, const Operation::vxColor* own)
    { function(first, last, own != nullptr ? own->color : rovan::vxToolPathGraphic<float>::CM_PHANTOM_COLOR()); };
    const auto callForKind = [&](std::size_t first, std::size_t last, const auto* kind)
    {
        // Entry 1 is used where no kind is known, and also for a kind beyond the table, which
        // keeps the access within its bounds. A new kind therefore needs both a call of set and
        // room in the table.
        const std::size_t index = kind != nullptr ? static_cast<std::size_t>(*kind) : 1;
        function(first, last, m_colors[index < m_colors.size() ? index : 1]);
    };
    switch (m_source)
    {
    case ColourSource::Colouring:
        return rovan::runs::ForEachStretch(begin, end, callForOwn, *operation.GetColorMapPtr());
    case ColourSource::Interferences:
        return rovan::runs::ForEachStretch(begin, end, callForKind, *operation.GetObjectInterferenceMapPtr());
    case ColourSource::Feeds:
        return rovan::runs::ForEachStretch(begin, end, callForKind, *operation.GetFeedMapPtr());
    }
}

void PointColors::Fill(const Operation& operation, std::size_t firstPoint, std::span<Bytes> colors) const
{
    // Stretches are counted in points of the operation, the room from its own start: with 100 as
    // the first point, a stretch from 120 to 150 fills places 20 to 49.
    ForEachStretch(operation,
                   firstPoint,
                   firstPoint + colors.size(),
                   [&](std::size_t begin, std::size_t end, const misc::vxColor& color)
                   { std::ranges::fill(colors.subspan(begin - firstPoint, end - begin), ToBytes(color)); });
}

misc::vxColor PointColors::Get(const Operation& operation, std::size_t point) const
{
    misc::vxColor found;
    ForEachStretch(
        operation, point, point + 1, [&](std::size_t, std::size_t, const misc::vxColor& color) { found = color; });
    return found;
}

} // namespace tpgraphic
