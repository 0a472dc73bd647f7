#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <vector>

/// Which tool jobs the loaded operations have. A programme that names none works on the machine's workpiece with its
/// first tool.
namespace vxRovanToolAssociation
{

using ToolJob = vxRovanOperationDefines::ToolJob;
using Programme = opCollection::vxRovanOperationListImpl;

[[nodiscard]] bool HasNoToolJobs(const Programme& programme);

/// The job that the simulation shows and measures during the operation: that of the programme's first job where the
/// operation has it, too, else the operation's first. All names are empty when only other operations have jobs.
[[nodiscard]] ToolJob GetToolJob(const opCollection::vxRovanCoreOperation& operation, const Programme& programme,
                                 const rovan::vxRovanMachDef& definition);

/// The job of an operation whose programme names none. All names are empty when the operation has no tools, or the
/// machine no workpiece.
[[nodiscard]] ToolJob ComputeToolJob(const opCollection::vxRovanCoreOperation& operation, const Programme& programme,
                                     const rovan::vxRovanMachDef& definition);

/// The tools that work on the object, operation by operation. In a programme without jobs those of the first operation.
/// They go with the operations.
[[nodiscard]] std::vector<const vxRovanToolData*> GetToolsAssociatedWith(const Programme& programme,
                                                                         const misc::vxstring& objectName);

} // namespace vxRovanToolAssociation
