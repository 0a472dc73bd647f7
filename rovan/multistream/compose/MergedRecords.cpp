/*
 * Merges the records of simultaneous operations one operation at a time and hands the result to
 * the common operation. Add expects the parts so far with the new one last: its warnings, meshes,
 * tools and columns are appended unless they are known, while the earlier parts only serve to
 * judge whether a differing transform deserves a warning. Such warnings join those of the
 * operations, so WriteTo belongs after the last Add.
 */
#include <rovan/multistream/compose/MergedRecords.h>

#include <rovan/multistream/compose/addwarning.h>
#include <rovan/multistream/streams/operationnumbers.h>
#include <rovan/operations/input/columns.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <functional>

namespace
{

using Operation = MergedRecords::Operation;
using Transform = Operation::Transforms::value_type;
using MeshReplacement = Operation::MeshReplacements::value_type;

// Compares by what getName yields, so a later entry with a known name is dropped even if the rest
// of it differs.
template <class List, class GetName = std::identity>
void AppendNew(List& list, const List& added, GetName getName = {})
{
    for (const auto& each : added)
        if (std::ranges::find(list, std::invoke(getName, each), getName) == list.end())
            list.push_back(each);
}

/// Whether the first stream that knows any of the operations knows another one of them, too.
bool AreOfOneStream(StreamParts parts, const MergedRecords::Streams& streams)
{
    // The first stream that holds one of the parts decides alone: with streams {1, 2} and {3},
    // parts 1 and 3 give a count of 1 and so false, parts 1 and 2 give true.
    for (const auto& [id, operations] : streams)
    {
        const auto isInStream = [&operations](const StreamPart& part)
        { return std::ranges::find(operations, GetOperationNumber(*part.operation)) != operations.end(); };
        if (const auto count = std::ranges::count_if(parts, isInStream); count > 0)
            return count > 1;
    }
    return false;
}

bool ShareTransform(const StreamPart& left, const StreamPart& right)
{
    return std::ranges::find_first_of(left.operation->GetTransforms(),
                                      right.operation->GetTransforms(),
                                      {},
                                      &Transform::first,
                                      &Transform::first) != left.operation->GetTransforms().end();
}

/// Whether the operations place the same objects, so that it matters when they do it differently.
bool HaveCommonTransforms(StreamParts parts)
{
    return std::ranges::adjacent_find(parts, ShareTransform) != parts.end();
}

} // namespace

void MergedRecords::Add(StreamParts parts)
{
    const Operation& operation = *parts.back().operation;
    MergeTransforms(parts);
    AppendNew(m_warnings, operation.GetWarningMessages());
    AppendNew(m_meshReplacements, operation.GetMeshReplacements(), &MeshReplacement::first);
    MergeTools(operation);
    const Operation::ToolPoints toolPoints = operation.GetToolsAndCustomToolPointsForToolpathRendering();
    m_toolPoints.insert(toolPoints.begin(), toolPoints.end());
    AppendNew(m_axisTitles, SplitAxisTitles(operation.GetHeaderAxisNames()));
    AppendNew(m_commentColumns, SplitColumns(operation.GetCommentColumns()));
    // Appended whole, without a look for entries that are there already.
    std::ranges::copy(operation.GetMovePresentationFormat(), std::back_inserter(m_movePresentationFormat));
}

// Replaces the lists of the operation; warnings that it had remain only if the constructor was
// given them.
void MergedRecords::WriteTo(Operation& operation) const
{
    operation.SetTransforms(m_transforms);
    operation.SetWarningMessages(m_warnings);
    operation.SetMeshReplacements(m_meshReplacements);
    operation.SetTools(m_tools);
    operation.SetToolParams(m_toolParams);
    operation.SetToolsAndCustomToolPointsForToolpathRendering(m_toolPoints);
    operation.SetHeaderAxisNames(JoinColumns(m_axisTitles));
    operation.SetCommentColumns(JoinColumns(m_commentColumns));
    operation.SetMovePresentationFormat(m_movePresentationFormat);
}

void MergedRecords::MergeTransforms(StreamParts parts)
{
    for (const Transform& transform : parts.back().operation->GetTransforms())
    {
        // True when no operation has placed this object before. An entry found in the list then
        // stems from the initial transforms and gives way to the operation's. After that the first
        // operation's placement stays, and a differing one can only cause a warning.
        const bool isFirst = m_placed.insert(transform.first).second;
        const auto known = std::ranges::find(m_transforms, transform.first, &Transform::first);
        if (known == m_transforms.end())
            m_transforms.push_back(transform);
        else if (isFirst)
            known->second = transform.second;
        else if (known->second != transform.second && parts.size() > 1 && !AreOfOneStream(parts, m_streams) &&
                 HaveCommonTransforms(parts))
            AddWarningOnce(GetHeldTool(transform.first), codes::vxRovan::DifferentDefinitions, m_warnings);
    }
}

void MergedRecords::MergeTools(const Operation& operation)
{
    const Operation::ToolParams& params = operation.GetToolParams();
    // Parameters belong to tools by index, which holds only where both lists are equally long.
    const bool hasParams = params.size() == operation.GetTools().size();
    for (std::size_t index = 0; index < operation.GetTools().size(); ++index)
    {
        const cadcam::vxEnrichedTool& tool = operation.GetTools()[index];
        const auto known = std::ranges::find(m_tools, tool.GetName(), &cadcam::vxEnrichedTool::GetName);
        if (known != m_tools.end())
        {
            if (!(*known->GetTool() == *tool.GetTool()))
                AddWarningOnce(tool.GetName(), codes::vxRovan::DifferentDefinitions, m_warnings);
            continue;
        }
        // Parameters are taken only until the first tool without them. After T1 with and T2
        // without, the sizes are 1 and 2, so those of T3 are dropped; at index 1 they would belong
        // to T2. The check must come before the tool is appended.
        if (hasParams && m_toolParams.size() == m_tools.size())
            m_toolParams.push_back(params[index]);
        m_tools.push_back(tool);
    }
}

/// The tool that the transform places. The transform itself where it places something else.
misc::vxstring MergedRecords::GetHeldTool(const misc::vxstring& transform) const
{
    const auto node = m_definition.GetObjectNode(transform, m_definition.FindOwnerName(transform));
    const misc::vxstring tool = rovan::MachineTrees::FindFirstOfType(node, rovan::mkdObjectType::HeldTool);
    return tool.empty() ? transform : tool;
}
