#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// Whether the tool never gets narrower from the tip up to the arbor, so that material above its flanks can't stay.
/// Without a shank, the arbor is looked at, too.
/// @param tolerance how far lines may run from the arcs of the outline
/// @throws what ApproximateTool raises
[[nodiscard]] bool IsToolProfileMonotonic(const vxTool& tool, double tolerance);

/// Whether the outline never leads down, and inwards only along its top. One without elements doesn't pass.
[[nodiscard]] bool IsContourMonotonic(const vx2dContour<double>& contour, double tolerance);

} // namespace cadcam
