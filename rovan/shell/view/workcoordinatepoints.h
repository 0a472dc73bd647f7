#pragma once

#include <rovan/shell/core/Core.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

namespace shell
{

/// Where the work coordinate points are once the last whole move is done: on the toolpaths of the parts on which the
/// current operation works. Without an operation there is one on the workpiece of a machine that has all that a job
/// needs.
[[nodiscard]] vxRovanGraphRepresentation::WorkCoordinatePoints GetWorkCoordinatePoints(const Core& core);

} // namespace shell
