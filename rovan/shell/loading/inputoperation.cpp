/*
 * Makes input operations out of stored ones, so that they can be loaded again. The tools of a
 * stored operation are in two parts: its own come first and go into the input operation, while the
 * common ones at the end are collected over all operations. Titles of columns are set first as
 * they are stored, and RestoreHeader then replaces them where they came from a header.
 */
#include <rovan/shell/loading/inputoperation.h>

#include <rovan/operations/input/columns.h>
#include <rovan/shell/loading/movelistcolumns.h>

#include <algorithm>

namespace shell
{
namespace
{

using Input = vxRovanCADCAMInputOperation;
using Operation = Programme::Operation;

/// Empty when no column has a title.
misc::vxstring GetCommentColumns(const Operation& operation)
{
    // SetMoveListColumns fills in titles of one blank where the host gave none. They don't count
    // here, so they aren't handed back as if they were the host's.
    const auto hasTitle = [](const misc::vxstring& column)
    { return std::u16string_view(column).find_first_not_of(u' ') != std::u16string_view::npos; };
    return std::ranges::any_of(SplitColumns(operation.commentColumns, u"\""), hasTitle) ? operation.commentColumns
                                                                                        : misc::vxstring();
}

Input::Texts GetAxisNames(const Operation& operation)
{
    Input::Texts names;
    for (const auto& name : operation.axisNames.GetList())
        names.push_back(*name);
    return names;
}

Input::Tools MakeTools(std::span<const vxRovanToolData> data)
{
    Input::Tools tools;
    for (const vxRovanToolData& tool : data)
    {
        misc::vxstring comment;
        // The parts are joined with nothing between them: "a" and "b" give "ab".
        for (const misc::vxstring& part : tool.comments)
            comment += part;
        tools.emplace_back(tool.tool, tool.name, tool.number, tool.tolerance, comment, tool.meshes, tool.isAdditive);
    }
    return tools;
}

Input::Transforms GetTransforms(const Operation& operation)
{
    Input::Transforms transforms;
    for (const auto& [name, matrix] : operation.transforms)
        transforms.emplace_back(name, cadcam::vxMatrix<double, 4, 4>(matrix));
    return transforms;
}

Input::Toolpath GetToolpath(const Operation& operation)
{
    auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const Programme::Move& move : operation.moves)
        toolpath->push_back(move);
    return toolpath;
}

} // namespace

Input::Tools CollectCommonTools(const opCollection::vxRovanOperationListImpl& operations)
{
    std::vector<vxRovanToolData> common;
    // With five tools and a commonToolCount of 2, tools[3] and tools[4] are taken here, and
    // MakeInputOperation takes the first three. The count mustn't exceed the number of tools.
    for (const auto& operation : operations.GetOperations())
        for (const vxRovanToolData& tool : std::span(operation->tools).last(operation->commonToolCount))
            if (std::ranges::find(common, tool.name, &vxRovanToolData::name) == common.end())
                common.push_back(tool);
    return MakeTools(common);
}

Input MakeInputOperation(const Operation& operation, const Programme::RTCPSettings& settings)
{
    Input input({},
                GetAxisNames(operation),
                MakeTools(std::span(operation.tools).first(operation.tools.size() - operation.commonToolCount)),
                operation.toolParams,
                GetTransforms(operation),
                GetToolpath(operation),
                operation.comment,
                static_cast<std::int32_t>(operation.number),
                operation.mountings);
    input.SetCommentColumns(GetCommentColumns(operation));
    input.SetMovePresentationFormat(operation.movePresentationFormat);
    // Must come after the two calls before it, since it empties the comment columns and the format
    // when it restores a header.
    RestoreHeader(operation, input);
    input.SetToolJobs(operation.toolJobs);
    input.SetPostConfig(operation.postConfig);
    input.SetUniqueNumber(operation.uniqueNumber);
    input.SetParentNumber(operation.parentNumber);
    input.SetStopPositions(operation.stopPositions);
    input.SetIndexedStopCommands(operation.indexedStopCommands);
    input.SetIndexedRTCPCommands(operation.indexedRTCPCommands);
    input.SetSpindleInformation(operation.spindles);
    input.SetMeshReplacements(operation.meshReplacements);
    input.SetWarningMessages(operation.warnings);
    input.SetToolsAndCustomToolPointsForToolpathRendering(operation.toolPoints);
    // Needs at least one move. The setting is looked up by the first move, since it becomes a
    // command of the initialization block, ahead of all moves. An entry may hold a null pointer,
    // so finding it isn't enough.
    const auto setting = settings.find(operation.moves.front().GetNciNr());
    if (setting != settings.end() && setting->second)
        input.AddInitializationBlockCommand(misc::MakeAutoPointer<vxCLIFRTCPCommand>(setting->second->command));
    // Of several points only the first is handed on.
    if (!operation.workCoordinatePoints.empty())
        input.SetWorkCoordinatePoint(operation.workCoordinatePoints.front());
    return input;
}

} // namespace shell
