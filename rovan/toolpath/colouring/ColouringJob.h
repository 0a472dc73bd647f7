#pragma once

#include <rovan/toolpath/colouring/colourtoolpaths.h>

#include <cstdint>
#include <vector>

namespace tpgraphic
{

[[nodiscard]] inline bool HasPoints(const RecordedOperation& recorded)
{
    return recorded.isIncluded && !recorded.points->empty();
}

/// An operation in which the tool of a toolpath works. Its segment k leads from point k to the next one, and belongs to
/// move k + 1.
struct ColouredOperation
{
    using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;

    const RecordedOperation& recorded;
    Keeper& keeper;
    std::size_t index; ///< in the programme
    bool isLast;       ///< of its toolpath

    [[nodiscard]] const std::vector<RecordedOperation::Point>& GetPoints() const { return *recorded.points; }
    [[nodiscard]] std::size_t GetSegmentCount() const { return GetPoints().size() - 1; }
};

/// What a colouring works on.
struct ColouringJob
{
    std::span<const ColouredToolpath> toolpaths;
    std::vector<ColouredOperation> operations; ///< of all toolpaths, without those that have no points
    vxToolpathGraphicIniParams& settings;
    const ColouringSituation& situation;

    [[nodiscard]] const vxToolpathColorScheme& GetScheme() const
    {
        return settings.GetColorSchemeTable().GetToolpathColorScheme(settings.GetDrawMode());
    }
    void StoreScheme(const vxToolpathColorScheme& scheme) const
    {
        vxToolpathColorSchemeTable table = settings.GetColorSchemeTable();
        table.SetToolpathColorScheme(scheme);
        settings.SetColorSchemeTable(table);
    }
};

} // namespace tpgraphic
