#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanOperationDefines.h>

/// Which objects of the machine belong to a tool job. The job has been filled in, and the machine stands as it does in
/// the job's operation, with all that is mounted. Names are empty where there is no such object.
namespace vxRovanToolAssociation
{

using ToolJob = vxRovanOperationDefines::ToolJob;

/// What carries the workpiece of the job.
[[nodiscard]] misc::vxstring GetToolJobBranch(const ToolJob& job, const rovan::vxRovanMachDef& definition);

/// The job's workpiece itself or, for other kinds, the one that stands nearest to it in the same branch.
/// @param searchesMountedPart look at the part that the operation mounts when the job has no branch on the machine
[[nodiscard]] misc::vxstring FindObjectOfTypeForToolJob(const ToolJob& job, const rovan::vxRovanMachDef& definition,
                                                        rovan::mkdObjectType type, bool searchesMountedPart);

/// The last toolpath of the job's branch, if there is a stock, too.
/// @param standsWithWorkpiece only when, from where they part, nothing moves or displaces the workpieces, stocks and
/// toolpaths of the branch against the workpiece of the job
[[nodiscard]] misc::vxstring GetToolpathGeometryOfToolJob(const ToolJob& job, const rovan::vxRovanMachDef& definition,
                                                          bool standsWithWorkpiece);

} // namespace vxRovanToolAssociation
