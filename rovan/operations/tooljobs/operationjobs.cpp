#include <rovan/operations/tooljobs/operationjobs.h>

#include <rovan/operations/tooljobs/associations.h>
#include <rovan/operations/tooljobs/checktooljobs.h>

#include <algorithm>

namespace vxRovanToolAssociation
{
namespace
{

using opCollection::vxRovanCoreOperation;

/// The first one in which the list isn't empty, or null.
template <class List>
const vxRovanCoreOperation* FindFirstWith(const Operations& operations, List vxRovanCoreOperation::* list)
{
    const auto found = std::ranges::find_if(operations, [&](const auto& each) { return !((*each).*list).empty(); });
    return found != operations.end() ? found->get() : nullptr;
}

} // namespace

bool HasNoToolJobs(const Operations& operations)
{
    return FindFirstWith(operations, &vxRovanCoreOperation::toolJobs) == nullptr;
}

ToolJob GetToolJob(const vxRovanCoreOperation& operation, const Operations& operations,
                   const rovan::vxRovanMachDef& definition)
{
    const vxRovanCoreOperation* const first = FindFirstWith(operations, &vxRovanCoreOperation::toolJobs);
    if (first == nullptr)
        return ComputeToolJob(operation, operations, definition);
    if (operation.toolJobs.empty())
        return {};
    const ToolJob& main = first->toolJobs.front();
    const auto isMain = [&](const ToolJob& job) { return IsSameToolAssociation(main, job); };
    return std::ranges::any_of(operation.toolJobs, isMain) ? main : operation.toolJobs.front();
}

ToolJob ComputeToolJob(const vxRovanCoreOperation& operation, const Operations& operations,
                       const rovan::vxRovanMachDef& definition)
{
    if (operation.tools.empty())
        return {};
    const vxRovanCoreOperation* const first = FindFirstWith(operations, &vxRovanCoreOperation::tools);
    if (first == nullptr)
        return {};
    const misc::vxstring& main = first->tools.front().name;
    const bool hasMain = std::ranges::find(operation.tools, main, &vxRovanToolData::name) != operation.tools.end();
    return BuildToolJob(hasMain ? main : operation.tools.front().name, operation.mountings, definition);
}

std::vector<const vxRovanToolData*> GetToolsAssociatedWith(const Operations& operations,
                                                           const misc::vxstring& objectName)
{
    const bool hasNoJobs = HasNoToolJobs(operations);
    std::vector<const vxRovanToolData*> tools;
    for (const auto& operation : operations)
    {
        for (const vxRovanToolData& tool : operation->tools)
            if (hasNoJobs || std::ranges::count(operation->toolJobs, ToolJob(tool.name, objectName)) > 0)
                tools.push_back(&tool);
        if (hasNoJobs)
            break;
    }
    return tools;
}

} // namespace vxRovanToolAssociation
