#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>
#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <cadcam/curves/vx3dPolyLine.h>

#include <optional>
#include <vector>

namespace tpgraphic
{

/// The lines of a toolpath that can be pointed at: all that are drawn. Each operation has its own.
/// @param range that is displayed
[[nodiscard]] std::vector<misc::vxAutoPointer<cadcam::vx3dPolyLine<float>>>
GetPickedLines(const rovan::vxToolPathGraphic<float>& graphic, const ToolpathRange& range,
               const vxToolpathGraphicIniParams& settings);

/// Both ends of a line that a user has picked, in the coordinates of the toolpath.
struct PickedLine
{
    using Point = cadcam::vxTPoint3d<float>;

    Point start; ///< the one that he means
    Point end;
    float tolerance = 0.001F; ///< of each coordinate: they are rounded on their way through the scene
};

/// Finds the point again at which the line starts.
///
/// The toolpath may come to a place several times, so a neighbour has to lie at the other end of the line. Only the
/// first and the last point of the range do without, and all do when the line has no length. Of those that lie equally
/// near, the first one counts.
/// @returns nothing when the range has no such point
[[nodiscard]] std::optional<ToolpathPlace> FindPickedPoint(const rovan::vxToolPathGraphic<float>& graphic,
                                                           const ToolpathRange& range, const PickedLine& line);

} // namespace tpgraphic
