#pragma once

#include <post/toolpaths/sourcemoves.h>

namespace post
{

/// Gives each move of a toolpath that tells nothing of a saw the direction in which that cuts: along the path, as it
/// leads there and on. Between cuts the saw turns bit by bit.
/// @throws misc::vxException for a toolpath that never cuts across its tool
/// @throws vxcadcamException NullVector for a tool along its saw
ROVAN_API void AddSawDirections(SourceMoves& sources);

} // namespace post
