/*
 * Chooses the tool job that stands for a loaded operation, and the tools that work on an object.
 * The answer turns on whether the programme has jobs at all. If it has, the stored ones are used;
 * if not, GetToolJob goes through ComputeToolJob to BuildToolJob, which searches a copy of the
 * machine.
 */
#include <rovan/operations/tooljobs/operationjobs.h>

#include <rovan/operations/tooljobs/associations.h>
#include <rovan/operations/tooljobs/checktooljobs.h>

#include <algorithm>

namespace vxRovanToolAssociation
{

using opCollection::vxRovanCoreOperation;

bool HasNoToolJobs(const Programme& programme)
{
    return programme.GetFirstWithToolJobs() == nullptr;
}

ToolJob GetToolJob(const vxRovanCoreOperation& operation, const Programme& programme,
                   const rovan::vxRovanMachDef& definition)
{
    const vxRovanCoreOperation* const first = programme.GetFirstWithToolJobs();
    if (first == nullptr)
        return ComputeToolJob(operation, programme, definition);
    if (operation.toolJobs.empty())
        return {};
    const ToolJob& main = first->toolJobs.front();
    const auto isMain = [&](const ToolJob& job) { return IsSameToolAssociation(main, job); };
    // Returns the programme's job and not the operation's equivalent one, so the object name stays
    // the same across operations: the vice, say, even where this operation names the part in it.
    return std::ranges::any_of(operation.toolJobs, isMain) ? main : operation.toolJobs.front();
}

ToolJob ComputeToolJob(const vxRovanCoreOperation& operation, const Programme& programme,
                       const rovan::vxRovanMachDef& definition)
{
    if (operation.tools.empty())
        return {};
    const vxRovanCoreOperation* const first = programme.GetFirstWithTools();
    if (first == nullptr)
        return {};
    const misc::vxstring& main = first->tools.front().name;
    const auto own = operation.GetOwnTools();
    // The main tool has to be among the operation's own tools, while the fallback is the first of
    // all its tools.
    const bool hasMain = std::ranges::find(own, main, &vxRovanToolData::name) != own.end();
    return BuildToolJob(hasMain ? main : operation.tools.front().name, operation.mountings, definition);
}

std::vector<const vxRovanToolData*> GetToolsAssociatedWith(const Programme& programme, const misc::vxstring& objectName)
{
    const bool hasNoJobs = HasNoToolJobs(programme);
    std::vector<const vxRovanToolData*> tools;
    for (const auto& operation : programme.GetOperations())
    {
        // Tools are not merged across operations, so a name can occur several times in the result,
        // each time with that operation's data.
        for (const vxRovanToolData& tool : operation->tools)
            if (hasNoJobs || std::ranges::count(operation->toolJobs, ToolJob(tool.name, objectName)) > 0)
                tools.push_back(&tool);
        if (hasNoJobs)
            break;
    }
    return tools;
}

} // namespace vxRovanToolAssociation
