#include <rovan/toolpath/drawing/PointColors.h>

#include <rovan/toolpath/data/runs.h>
#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{

using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;

VertexColor ToVertexColor(const misc::vxColor& color) noexcept
{
    const auto toByte = [](float part)
    { return static_cast<std::uint8_t>(std::lround(std::clamp(part, 0.0F, 1.0F) * 255)); };
    return {toByte(color.GetRed()), toByte(color.GetGreen()), toByte(color.GetBlue()), 255};
}

PointColors::PointColors(const vxToolpathGraphicIniParams& settings)
    : m_source(tpgraphic::GetDrawMode(settings.GetDrawMode()).colourSource), m_colors{}
{
    const auto set = [&](auto kind, const misc::vxColor& color)
    { m_colors[static_cast<std::size_t>(kind)] = ToVertexColor(color); };
    if (m_source == ColourSource::Interferences)
    {
        using enum Keeper::ObjectInterferenceType;
        set(Unchecked, settings.GetUncheckedObjectInterferenceColor());
        set(NotChecked, settings.GetUncheckedObjectInterferenceColor());
        set(Collision, settings.GetCollisionColor());
        set(Free, settings.GetObjectInterferenceFreeColor());
        set(Proximity, settings.GetProximityColor());
    }
    else if (m_source == ColourSource::Feeds)
    {
        set(Keeper::FeedType::Undefined, settings.GetUndefinedRateColor());
        set(Keeper::FeedType::Feed, settings.GetFeedRateColor());
        set(Keeper::FeedType::Rapid, settings.GetRapidRateColor());
    }
}

void PointColors::Fill(const Keeper& operation, std::size_t firstPoint, std::span<VertexColor> colors) const
{
    const auto fill = [&](const auto& map, const auto& getColor)
    {
        rovan::runs::ForEachStretch(
            firstPoint,
            firstPoint + colors.size(),
            [&](std::size_t begin, std::size_t end, const auto* value)
            {
                const auto stretch = colors.subspan(begin - firstPoint, end - begin);
                std::ranges::fill(stretch, getColor(value));
            },
            map);
    };
    const auto getKindColor = [this](const auto* kind)
    {
        const std::size_t index = kind != nullptr ? static_cast<std::size_t>(*kind) : 1;
        return m_colors[index < m_colors.size() ? index : 1];
    };
    switch (m_source)
    {
    case ColourSource::Colouring:
        return fill(*operation.GetColorMapPtr(),
                    [](const Keeper::vxColor* own)
                    {
                        return ToVertexColor(own != nullptr ? own->color
                                                            : rovan::vxToolPathGraphic<float>::CM_PHANTOM_COLOR());
                    });
    case ColourSource::Interferences:
        return fill(*operation.GetObjectInterferenceMapPtr(), getKindColor);
    case ColourSource::Feeds:
        return fill(*operation.GetFeedMapPtr(), getKindColor);
    }
}

} // namespace tpgraphic
