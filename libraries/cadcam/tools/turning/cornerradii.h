#pragma once

#include <cadcam/tools/turning/grooveinsert.h>
#include <cadcam/tools/turning/vxParallelogramTurningTool.h>
#include <cadcam/tools/turning/vxRegularTurningTool.h>

/// Whether the arcs have room at the corners of an insert.
namespace cadcam
{

/// @throws misc::vxException "...: ... must be ..." for a length below 0 or an impossible angle
[[nodiscard]] bool IsCornerRadiusValid(const vxRegularTurningTool::Sizes& insert);
[[nodiscard]] bool IsCornerRadiusValid(const vxParallelogramTurningTool::Sizes& insert);

/// @throws misc::vxException as above, also for lengths that don't fit each other, and "...: Invalid groove type."
[[nodiscard]] bool IsCornerRadiusValid(const GrooveInsert& insert);

} // namespace cadcam
