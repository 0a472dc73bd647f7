#include <rovan/shell/loading/movelistcolumns.h>

#include <rovan/operations/input/columns.h>

#include <algorithm>

namespace shell
{
namespace
{

using Switch = vxRovanCADCAMInputOperation::MovePresentationFormatSwitch;

const misc::vxstring EndOfColumn = u"<EOC>";

/// Blanks separate words, but not between double quotes.
std::size_t CountWords(const misc::vxstring& comment)
{
    std::size_t count = 0;
    for (const misc::vxstring& column : SplitColumns(comment, u"\""))
    {
        bool isInWord = false;
        bool isQuoted = false;
        for (const char16_t character : std::u16string_view(column))
        {
            isQuoted = isQuoted != (character == u'"');
            const bool belongsToWord = isQuoted || character != u' ';
            count += belongsToWord && !isInWord ? 1 : 0;
            isInWord = belongsToWord;
        }
    }
    return count;
}

std::size_t CountCommentWords(const vxRovanCADCAMInputOperation& input)
{
    std::size_t most = 0;
    if (input.GetEnrichedPostedTP())
        for (const vxEnrichedPostedMove& move : *input.GetEnrichedPostedTP())
            if (!move.GetComment().empty())
                most = std::max(most, CountWords(move.GetComment()));
    return most;
}

/// A title counts from its first double quote to its last.
bool HasTitle(const misc::vxstring& column)
{
    return std::u16string_view(column).find(u'"') != std::u16string_view::npos;
}

/// Runs of blanks become single ones. Nothing is left when the text begins with one.
misc::vxstring JoinPieces(const misc::vxstring& text)
{
    const std::u16string_view all = text;
    if (all.empty() || all.front() == u' ')
        return {};
    std::u16string joined;
    for (const char16_t character : all)
        if (character != u' ' || joined.back() != u' ')
            joined += character;
    return joined;
}

} // namespace

void SetMoveListColumns(const vxRovanCADCAMInputOperation& input, bool hasStreams,
                        opCollection::vxRovanCoreOperation& operation)
{
    const std::size_t wordCount = CountCommentWords(input);
    misc::vxstring comments = input.GetCommentColumns();
    operation.movePresentationFormat = input.GetMovePresentationFormat();
    if (!input.GetHeaderAxisNames().empty() && operation.movePresentationFormat.empty())
    {
        auto& format = operation.movePresentationFormat;
        format = {{u"MOVE", Switch::Show}, {u"COMMENTS", Switch::Show}};
        std::vector<misc::vxstring> axes;
        for (std::size_t index = 0; const misc::vxstring& title : SplitAxisTitles(input.GetHeaderAxisNames()))
            if (index++ < wordCount || !input.IsAxisAvailable(title))
                comments += title + EndOfColumn;
            else
            {
                format.emplace_back(title, Switch::Show);
                axes.push_back(title);
            }
        format.emplace_back(u"MOVEVAL", axes.empty() ? Switch::Show : Switch::Hide);
        operation.axisOrder = JoinColumns(axes);
    }
    else
        for (const auto& name : operation.axisNames.GetList())
            operation.axisOrder += *name + EndOfColumn;

    if (!std::ranges::any_of(SplitColumns(comments), HasTitle))
        comments = {};
    if (comments.empty() && !hasStreams)
        for (std::size_t word = 0; word < wordCount; ++word)
            comments += u" " + EndOfColumn;
    operation.commentColumns = JoinPieces(comments);
}

void RestoreHeader(const opCollection::vxRovanCoreOperation& operation, vxRovanCADCAMInputOperation& input)
{
    misc::vxstring usualOrder;
    for (const auto& name : operation.axisNames.GetList())
        usualOrder += *name + EndOfColumn;
    if (operation.axisOrder.empty() || operation.axisOrder == usualOrder)
        return;
    std::vector<misc::vxstring> titles = SplitColumns(operation.commentColumns, u"\"");
    titles.resize(std::max(titles.size(), CountCommentWords(input)), u"-");
    input.SetHeaderAxisNames(JoinColumns(titles) + operation.axisOrder);
    input.SetCommentColumns({});
    input.SetMovePresentationFormat({});
}

} // namespace shell
