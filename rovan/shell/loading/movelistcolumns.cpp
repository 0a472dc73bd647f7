#include <rovan/shell/loading/movelistcolumns.h>

#include <rovan/operations/input/columns.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <algorithm>

namespace shell
{
namespace
{

using Switch = vxRovanCADCAMInputOperation::MovePresentationFormatSwitch;
using ColumnTitles = std::vector<misc::vxstring>;

/// As the rows of the list show them.
std::size_t CountCommentColumns(const vxRovanCADCAMInputOperation& input)
{
    std::size_t most = 0;
    if (input.GetEnrichedPostedTP())
        for (const vxEnrichedPostedMove& move : *input.GetEnrichedPostedTP())
            if (!move.GetComment().empty())
                most = std::max(most, SplitCells(move.GetComment()).size());
    return most;
}

bool IsTitle(const misc::vxstring& column)
{
    return std::u16string_view(column).find_first_not_of(u' ') != std::u16string_view::npos;
}

} // namespace

void SetMoveListColumns(const vxRovanCADCAMInputOperation& input, opCollection::vxRovanCoreOperation& operation)
{
    ColumnTitles comments = SplitColumns(input.GetCommentColumns(), u"\"");
    ColumnTitles axes;
    operation.movePresentationFormat = input.GetMovePresentationFormat();
    if (!input.GetHeaderAxisNames().empty() && operation.movePresentationFormat.empty())
    {
        for (const misc::vxstring& title : SplitAxisTitles(input.GetHeaderAxisNames()))
            (input.IsAxisAvailable(title) ? axes : comments).push_back(title);
        auto& format = operation.movePresentationFormat;
        format = {{u"MOVE", Switch::Show}, {u"COMMENTS", Switch::Show}};
        for (const misc::vxstring& axis : axes)
            format.emplace_back(axis, Switch::Show);
        format.emplace_back(u"MOVEVAL", axes.empty() ? Switch::Show : Switch::Hide);
        for (const misc::vxstring& axis : axes)
            operation.axisOrder += (operation.axisOrder.empty() ? misc::vxstring() : misc::vxstring(u"<EOC>")) + axis;
    }
    else
        operation.axisOrder = opCollection::vxRovanOperationAxisCache::GetAxisColumnHeader(operation);

    if (!std::ranges::any_of(comments, IsTitle))
        comments.assign(CountCommentColumns(input), u" ");
    operation.commentColumns = JoinColumns(comments);
}

void RestoreHeader(const opCollection::vxRovanCoreOperation& operation, vxRovanCADCAMInputOperation& input)
{
    ColumnTitles usualOrder;
    for (const auto& name : operation.axisNames.GetList())
        usualOrder.push_back(*name);
    const ColumnTitles axes = SplitColumns(operation.axisOrder, {});
    if (axes.empty() || axes == usualOrder)
        return;
    input.SetHeaderAxisNames(operation.commentColumns + JoinColumns(axes));
    input.SetCommentColumns({});
    input.SetMovePresentationFormat({});
}

} // namespace shell
