#pragma once

#include <rovan/toolpath/colouring/ColouringJob.h>

#include <limits>
#include <optional>

/// Writes colours into toolpaths. Whatever can fail has to be done before.
namespace tpgraphic
{

struct Palette
{
    /// Segments of one of the colours that are drawn thick, too.
    struct ThickLines
    {
        std::size_t color;
        float width;
    };

    std::vector<misc::vxColor> colors;
    std::optional<ThickLines> thickLines = {};
};

/// The colours of a scheme in their order.
/// @throws misc::vxRangeException<float> for a component outside 0 to 1
[[nodiscard]] Palette MakePalette(const vxToolpathColorScheme& scheme);

/// Takes away what an earlier colouring has left.
void Unpaint(const ColouredOperation& operation);

/// The way to the next operation is grey.
void PaintEnd(const ColouredOperation& operation);

void PaintWhole(const ColouredOperation& operation, const misc::vxColor& color);

/// @param getColor gives each segment its place in the palette. It is asked once for each, in their order.
template <class GetColor>
void Paint(const ColouredOperation& operation, const Palette& palette, GetColor&& getColor)
{
    using Keeper = ColouredOperation::Keeper;
    Unpaint(operation);
    auto& colors = *operation.keeper.GetColorMapPtr();
    auto& thickLines = *operation.keeper.GetExtraSegmentMapPtr();
    std::size_t last = std::numeric_limits<std::size_t>::max();
    for (std::size_t segment = 0; segment < operation.GetSegmentCount(); ++segment)
    {
        const std::size_t color = getColor(segment);
        if (color == last)
            continue;
        colors.emplace_hint(colors.end(), segment, Keeper::vxColor{palette.colors[color]});
        if (const auto& thick = palette.thickLines;
            thick && (segment == 0 || (color == thick->color) != (last == thick->color)))
            thickLines.emplace_hint(
                thickLines.end(), segment, Keeper::ExtraObject{thick->width, 2, color == thick->color});
        last = color;
    }
    if (colors.empty()) // a single point
        colors.emplace(0, Keeper::vxColor{palette.colors.front()});
    PaintEnd(operation);
}

} // namespace tpgraphic
