#pragma once

#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>
#include <rovan/toolpath/recording/ToolpathExtents.h>

#include <cstdint>
#include <vector>

namespace opCollection
{
class vxRovanCoreOperation;
}

namespace tpgraphic
{

/// What one tool does in an operation, as seen from the workpiece: an entry for each move, with what holds at its end.
/// The moves of the operation say the rest, such as the values of axes.
struct RecordedOperation
{
    using Point = cadcam::vxTPoint3d<float>;
    using Points = misc::vxAutoPointer<std::vector<Point>>;

    /// Moves that follow on each other and are alike. Of operations that run side by side, that which moves the tool
    /// counts.
    struct Run
    {
        using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;

        std::uint32_t firstMove = 0;
        Keeper::MoveType type = Keeper::MoveType::TYPE_UNDEFINED;
        Keeper::FeedType feed = Keeper::FeedType::Undefined;
    };

    const opCollection::vxRovanCoreOperation* operation = nullptr; ///< of the loaded programme
    bool isIncluded = false; ///< otherwise the tool doesn't work here, and all lists are empty
    std::uint32_t toolNumber = 0;

    /// Where the toolpath runs: at the tool's tip or at its centre.
    Points points = misc::MakeAutoPointer<std::vector<Point>>();
    /// The other ends of the lines that show the tool.
    Points toolEnds = misc::MakeAutoPointer<std::vector<Point>>();
    std::vector<Point> toolAxes;   ///< from the tip upwards, with length 1
    std::vector<float> poleAngles; ///< between the tool and the nearer of the machine's first two rotary axes as they
                                   ///< stand, in degrees from 0 to 90; empty on machines with fewer
    std::vector<Run> runs;
    ToolpathExtents extents;
};

/// The way of one tool through the whole programme, from which toolpaths are made and coloured.
struct Recording
{
    measures::vxUnitsFactory::Units units = measures::vxUnitsFactory::Metric;
    std::vector<RecordedOperation> operations; ///< one for each operation of the programme
    /// Whether the toolpath runs where it was asked to. Tools without a radius have no centre; their tips stand for it.
    bool isUsable = false;

    /// The extents of all operations.
    [[nodiscard]] ToolpathExtents GetExtents() const noexcept
    {
        ToolpathExtents extents;
        for (const RecordedOperation& operation : operations)
            extents.Extend(operation.extents);
        return extents;
    }
};

} // namespace tpgraphic
