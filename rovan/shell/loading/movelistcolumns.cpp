/*
 * Decides on the titles of the columns for comments and axes, and finds out later whether they
 * came from a header. Titles in a header count only when the host gives no format: they are then
 * divided into axes and comments, and a format is made for them. Otherwise the operation's own
 * axes are the columns. RestoreHeader tells the cases apart by the stored axisOrder alone.
 */
#include <rovan/shell/loading/movelistcolumns.h>

#include <rovan/operations/input/columns.h>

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
    // The comment with the most cells decides: comments of one and of three cells give 3. Empty
    // comments don't count.
    std::size_t most = 0;
    if (input.GetEnrichedPostedTP())
        for (const vxEnrichedPostedMove& move : *input.GetEnrichedPostedTP())
            if (!move.GetComment().empty())
                most = std::max(most, SplitCells(move.GetComment()).size());
    return most;
}

/// As the host has given them: nothing follows the last one.
misc::vxstring JoinGivenTitles(const ColumnTitles& titles)
{
    misc::vxstring joined;
    for (const misc::vxstring& title : titles)
        joined += joined.empty() ? title : u"<EOC>" + title;
    return joined;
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
    const bool hasTitles = !input.GetHeaderAxisNames().empty() && operation.movePresentationFormat.empty();
    if (hasTitles)
    {
        // Titles that aren't available axes go behind the comment columns that the host has named
        // separately.
        for (const misc::vxstring& title : SplitAxisTitles(input.GetHeaderAxisNames()))
            (input.IsAxisAvailable(title) ? axes : comments).push_back(title);
        auto& format = operation.movePresentationFormat;
        format = {{u"MOVE", Switch::Show}, {u"COMMENTS", Switch::Show}};
        for (const misc::vxstring& axis : axes)
            format.emplace_back(axis, Switch::Show);
        // The values of a move get this column only when no title names an axis.
        format.emplace_back(u"MOVEVAL", axes.empty() ? Switch::Show : Switch::Hide);
    }
    else
        for (const auto& name : operation.axisNames.GetList())
            axes.push_back(*name);

    // When no column has a title, one blank title per cell still gives each part of the comments
    // its column.
    if (!std::ranges::any_of(comments, IsTitle))
        comments.assign(CountCommentColumns(input), u" ");
    operation.commentColumns = JoinColumns(comments);
    // RestoreHeader depends on the way of joining: an order equal to JoinColumns of the axis names
    // passes there for one that no header gave.
    operation.axisOrder = hasTitles ? JoinGivenTitles(axes) : JoinColumns(axes);
}

void RestoreHeader(const opCollection::vxRovanCoreOperation& operation, vxRovanCADCAMInputOperation& input)
{
    ColumnTitles usualOrder;
    for (const auto& name : operation.axisNames.GetList())
        usualOrder.push_back(*name);
    // The order is empty, for instance, when all titles were comments. The stored comment columns
    // and format then suffice.
    if (operation.axisOrder.empty() || operation.axisOrder == JoinColumns(usualOrder))
        return;
    // Comments go first, then axes. The other two are emptied because loading would otherwise add
    // the comment columns twice, and a format would keep the header from being used at all.
    input.SetHeaderAxisNames(operation.commentColumns + operation.axisOrder);
    input.SetCommentColumns({});
    input.SetMovePresentationFormat({});
}

} // namespace shell
