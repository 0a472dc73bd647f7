#pragma once

#include <post/toolpaths/posttoolpath.h>
#include <post/toolpaths/sourcemoves.h>

namespace post
{

/// Posts what isn't posted move by move: with a lathe tool, with a turret that stands still, with a saw whose turn the
/// table takes over, and where head and table are to share a turn.
/// @returns nothing for any other toolpath
[[nodiscard]] ROVAN_API std::optional<PostedSteps> PostSpecially(const SourceMoves& sources, const PoseSolver& solver,
                                                                 const ToolpathOptions& options);

} // namespace post
