#pragma once

#include <post/builders/PoseSolver.h>

#include <cadcam/toolpath/vxToolPath.h>

namespace post
{

struct ToolpathOptions
{
    bool hasExtendedData = true; ///< moves without it are smaller
    bool isReversed = false;     ///< whether the last move comes first
    bool hasLatheTool = false;

    /// Where the toolpath lies on the part. Empty for a toolpath that is in its frame.
    misc::vxAutoPointer<const vxMachDef::Matrix> transform = {};
    /// Whether posted moves tell places and directions as if there were no transform. The axes follow it all the same.
    bool undoesTransform = false;
};

/// Posts all moves of a toolpath for any machine.
/// @param toolpath in the frame of the part; the workpiece transform of the machine applies to it
/// @param last of the toolpath that the machine has followed before, if any
/// @throws vxPostException MetricToolpath, InchToolpath for a toolpath in other units than the machine; SixAxisToolpath
/// for that of a saw, on a machine with one rotary axis or none; LimitsExceeded where it leaves the limits that count;
/// and as the stages in the headers beside this one do
[[nodiscard]] ROVAN_API PostedSteps PostToolpath(const cadcam::vxToolPath& toolpath, const PoseSolver& solver,
                                                 const ToolpathOptions& options, const PostedStep* last = nullptr);

/// The same with less memory: once it has been read, the toolpath has no moves any more.
[[nodiscard]] ROVAN_API PostedSteps PostToolpath(cadcam::vxToolPath&& toolpath, const PoseSolver& solver,
                                                 const ToolpathOptions& options, const PostedStep* last = nullptr);

} // namespace post
