/*
 * Compares filled-in tool jobs by the part or branch they belong to, and picks the operation that
 * moves a tool. The comparisons share one key, the mounted part or else the branch, so that
 * dropping duplicates and renaming agree on what is the same. The functions that take operations
 * look at tool names instead, and need no filled-in jobs.
 */
#include <rovan/operations/tooljobs/associations.h>

#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>

namespace vxRovanToolAssociation
{
namespace
{

const misc::vxstring& GetAssociationKey(const ToolJob& job)
{
    // A job on a mounted vice has the key of the vice even when its branch is the table, so it
    // differs from a job on the table itself.
    return job.mountingTarget.empty() ? job.kinematicBranch : job.mountingTarget;
}

} // namespace

bool AreToolJobsEquivalent(const ToolJob& left, const ToolJob& right)
{
    // An empty branch marks a job that is not filled in. Two of those would have equal, empty keys
    // and pass as equivalent.
    if (left.kinematicBranch.empty() || right.kinematicBranch.empty())
        throw misc::vxException(0, u"Tool jobs must be validated first. Please use CheckToolJobs function first.");
    return GetAssociationKey(left) == GetAssociationKey(right);
}

bool IsSameToolAssociation(const ToolJob& left, const ToolJob& right)
{
    return left.toolName == right.toolName && AreToolJobsEquivalent(left, right);
}

std::vector<ToolJob> GetUniqueToolJobs(const std::vector<ToolJob>& jobs)
{
    std::vector<ToolJob> unique;
    // The first job has nothing to be compared with, so a list of one passes through even when it
    // is not filled in.
    for (const ToolJob& job : jobs)
        if (std::ranges::none_of(unique, [&](const ToolJob& kept) { return IsSameToolAssociation(kept, job); }))
            unique.push_back(job);
    return unique;
}

void MakeToolJobsUnique(const ToolJob& first, ToolJob& second)
{
    if (AreToolJobsEquivalent(first, second))
        throw misc::vxException(0, u"Tool jobs are equivalent, so they can not be made unique.");
    // The keys differ here, so the key of the second job tells it apart where tool and object
    // don't.
    if (first == second)
        second.objectName = misc::vxstring(GetAssociationKey(second));
}

bool IsOperationTool(const misc::vxstring& toolName, const vxRovanCADCAMInputOperation& operation)
{
    if (!operation.GetToolJobs().empty())
        return operation.GetToolJobs().front().toolName == toolName;
    return !operation.GetTools().empty() && operation.GetTools().front().GetName() == toolName;
}

bool HasToolJobForTool(const misc::vxstring& toolName, const vxRovanCADCAMInputOperation& operation)
{
    return std::ranges::find(operation.GetToolJobs(), toolName, &ToolJob::toolName) != operation.GetToolJobs().end();
}

std::optional<std::size_t> ChooseCandidate(const misc::vxstring& toolName, const rovan::vxRovanMachDef& definition,
                                           std::span<const vxRovanCADCAMInputOperation* const> operations)
{
    const auto hasJob = [&](const vxRovanCADCAMInputOperation* operation)
    { return HasToolJobForTool(toolName, *operation); };
    // The end is tested first, so back() is not reached with an empty span. With jobs in the first
    // two of three operations, index 0 is chosen; with a job in the last one, the axes decide.
    if (const auto chosen = std::ranges::find_if(operations, hasJob);
        chosen != operations.end() && !hasJob(operations.back()))
        return static_cast<std::size_t>(chosen - operations.begin());

    const auto carriers = rovan::vxRovanMachDefHelper::GetAncestors(definition.GetNameMap(), toolName);
    const auto carriesTool = [&](const misc::vxstring& axisName)
    {
        return std::ranges::any_of(
            carriers,
            [&](const auto& carrier)
            { return rovan::vxRovanMachDefHelper::IsAxis(*carrier) && carrier->GetName() == axisName; });
    };
    std::optional<std::size_t> best;
    std::ptrdiff_t bestScore = 0;
    // Only a higher score replaces the best. Scores of 1, 2 and 2 give index 1, and when no
    // operation drives a carrying axis the result stays empty.
    for (std::size_t index = 0; index < operations.size(); ++index)
        if (const std::ptrdiff_t score = std::ranges::count_if(operations[index]->GetAxisNames(), carriesTool);
            score > bestScore)
        {
            best = index;
            bestScore = score;
        }
    return best;
}

} // namespace vxRovanToolAssociation
