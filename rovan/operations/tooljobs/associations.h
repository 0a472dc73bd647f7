#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <optional>
#include <span>
#include <vector>

/// A tool job says which tool of an operation works on which object of the machine. These functions compare jobs that
/// CheckToolJobs has filled in. Two jobs are equivalent when their objects belong to the same mounted part, or else to
/// the same branch of the machine: a vice and the workpiece in it.
namespace vxRovanToolAssociation
{

using ToolJob = vxRovanOperationDefines::ToolJob;

/// @throws misc::vxException "Tool jobs must be validated first. Please use CheckToolJobs function first.", as does all
/// that compares jobs
[[nodiscard]] bool AreToolJobsEquivalent(const ToolJob& left, const ToolJob& right);

/// Equivalent, and with the same tool.
[[nodiscard]] bool IsSameToolAssociation(const ToolJob& left, const ToolJob& right);

/// Of jobs that are the same association, only the first.
[[nodiscard]] std::vector<ToolJob> GetUniqueToolJobs(const std::vector<ToolJob>& jobs);

/// Where both name the same tool and object, which then stands in several branches, the second job names its branch
/// instead.
/// @throws misc::vxException "Tool jobs are equivalent, so they can not be made unique."
void MakeToolJobsUnique(const ToolJob& first, ToolJob& second);

/// Whether it is the tool of the first job or, in an operation without jobs, the first tool.
[[nodiscard]] bool IsOperationTool(const misc::vxstring& toolName, const vxRovanCADCAMInputOperation& operation);
[[nodiscard]] bool HasToolJobForTool(const misc::vxstring& toolName, const vxRovanCADCAMInputOperation& operation);

/// Of the operations that run at the same time, the one that moves this tool: by their tool jobs, or else the one that
/// drives most of the axes that carry the tool. Only the last operation is asked whether the jobs leave it open.
/// @param toolName an object of the machine, too
[[nodiscard]] std::optional<std::size_t>
ChooseCandidate(const misc::vxstring& toolName, const rovan::vxRovanMachDef& definition,
                std::span<const vxRovanCADCAMInputOperation* const> operations);

} // namespace vxRovanToolAssociation
