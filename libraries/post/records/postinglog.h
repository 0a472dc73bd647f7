#pragma once

#include <post/toolpaths/posttoolpath.h>

namespace post
{

/// Writes what went into a toolpath's posting and what came out of it, in a compressed file.
/// @throws misc::vxException when the file can't be written
ROVAN_API void WritePostingLog(const misc::vxstring& fileName, const cadcam::vxToolPath& toolpath,
                               const PoseSolver& solver, const ToolpathOptions& options, const PostedSteps& steps);

/// Does so when HasEngineDebugLog. Nothing is raised.
ROVAN_API void WriteEngineDebugLog(const cadcam::vxToolPath& toolpath, const PoseSolver& solver,
                                   const ToolpathOptions& options, const PostedSteps& steps) noexcept;

/// Whether the file QuadrelEngine.ini beside the running program says where: in its section "DebugEngine", under
/// "LogFilesLocation". A folder that isn't there, or none, stands for that of the program.
[[nodiscard]] ROVAN_API bool HasEngineDebugLog() noexcept;

} // namespace post
