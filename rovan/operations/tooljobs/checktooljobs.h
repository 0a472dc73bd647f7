#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <list>

/// Finds what tools work on, also where it is only there because an operation mounts it. The machine that is given
/// stays as it is.
namespace vxRovanToolAssociation
{

using ToolJob = vxRovanOperationDefines::ToolJob;

/// Fills in the tool jobs of all operations. A job may name a workpiece, stock, toolpath or fixture, a coordinate
/// transform that carries such, or a mount adapter or mounted part. When it throws, all jobs stay as they were.
/// @throws exceptions::vxRovanException 23 for a tool that the operation doesn't have; 197, which names the objects,
/// when there is nothing to work on
/// @throws vxRovanMachDefSemanticException 10 for an unknown mount point, 176 for an unknown part to mount
void CheckToolJobs(std::list<vxRovanCADCAMInputOperation>& operations, const rovan::vxRovanMachDef& definition);

/// The job of a tool that works on the machine's workpiece. All its names are empty when there is none.
[[nodiscard]] ToolJob BuildToolJob(const misc::vxstring& toolName,
                                   const vxRovanCADCAMInputOperation::Mountings& mountings,
                                   const rovan::vxRovanMachDef& definition);

} // namespace vxRovanToolAssociation
