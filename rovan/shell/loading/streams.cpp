/*
 * Prepares an input programme for building its operations one at a time. KeepInput makes a copy
 * with corrected arc times, and the stream queries read the synchronization data. AddCommonParts
 * merges the shared tools and transforms into a separate list of operations and leaves the
 * programme as it is.
 */
#include <rovan/shell/loading/streams.h>

#include <rovan/shell/loading/arctimes.h>

#include <algorithm>

namespace shell
{
namespace
{

using Input = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;

std::size_t AddTools(const Input::Tools& common, Input& operation)
{
    // An operation's own tool wins over a common one of the same name, and new ones go to the end.
    // With own T1, T2 and common T2, T3 it ends up with T1, T2, T3, and the count is 1.
    Input::Tools tools = operation.GetTools();
    for (const cadcam::vxEnrichedTool& tool : common)
        if (std::ranges::find(tools, tool.GetName(), &cadcam::vxEnrichedTool::GetName) == tools.end())
            tools.push_back(tool);
    const std::size_t count = tools.size() - operation.GetTools().size();
    operation.SetTools(tools);
    return count;
}

void AddTransforms(const Input::Transforms& common, Input& operation)
{
    // Whole entries are compared, so one with the same name but another value is still added.
    Input::Transforms transforms = operation.GetTransforms();
    for (const auto& transform : common)
        if (std::ranges::find(transforms, transform) == transforms.end())
            transforms.push_back(transform);
    operation.SetTransforms(transforms);
}

} // namespace

misc::vxAutoPointer<const vxRovanOperationsProgramme> KeepInput(const vxRovanOperationsProgramme& programme)
{
    const auto kept = misc::MakeAutoPointer<vxRovanOperationsProgramme>(programme);
    Operations operations = programme.GetOperations();
    for (Input& operation : operations)
        operation.SetEnrichedPostedTP(CorrectArcTimes(operation.GetEnrichedPostedTP(), false));
    kept->SetOperations(operations);
    return kept;
}

std::uint32_t CountStreams(const vxRovanOperationsProgramme& programme)
{
    const auto& data = programme.GetSynchronizationData();
    return data ? static_cast<std::uint32_t>(data->GetStreams().size()) : 0;
}

bool HasStream(const vxRovanOperationsProgramme& programme, std::int32_t stream)
{
    // Streams count from 1 but their keys from 0, so stream 1 has key 0. The check comes first
    // because 0 would wrap round in the unsigned subtraction.
    if (stream < 1 || !programme.GetSynchronizationData())
        return false;
    const auto& streams = programme.GetSynchronizationData()->GetStreams();
    const auto found = streams.find(static_cast<std::uint64_t>(stream) - 1);
    return found != streams.end() && !found->second.empty();
}

std::vector<std::size_t> AddCommonParts(const vxRovanOperationsProgramme& programme, Operations& operations)
{
    std::vector<std::size_t> toolCounts;
    for (Input& operation : operations)
    {
        toolCounts.push_back(AddTools(programme.GetGlobalTools(), operation));
        AddTransforms(programme.GetGlobalTransforms(), operation);
    }
    return toolCounts;
}

} // namespace shell
