#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

namespace shell
{

/// Makes the times of the pieces of each arc add up to what the host says of the whole arc. A piece that would be left
/// without time keeps its own.
/// @param toolpath may be empty
/// @param isOwn whether its moves may be changed
/// @returns the toolpath itself, or a copy when something had to change that may not
[[nodiscard]] vxRovanCADCAMInputOperation::Toolpath
CorrectArcTimes(const vxRovanCADCAMInputOperation::Toolpath& toolpath, bool isOwn);

} // namespace shell
