/*
 * Lays out a window of moves around the current one as rows of coloured cells. Build collects the
 * titles first, because their number sets the width of the sheet, then has FindWindow choose where
 * to start and walks forward from there. Sub-moves get no row: a current sub-move is shown as the
 * move that follows it. The texts come from vxRovanMoveListInformation, while the marks and
 * colours are added here.
 */
#include <rovan/operations/movelist/MoveListSheet.h>

#include <rovan/messages/vxRovanResource.h>

#include <algorithm>
#include <cmath>

namespace
{

using misc::vxColor;
using opCollection::vxRovanCoreOperation;
using Position = opCollection::CoreMoves::Position;

constexpr vxColor Highlight(0.3F, 0.55F, 0.8F);
constexpr vxColor Faded(0.04F, 0.075F, 0.15F);

/// What the simulation has noticed at a move; the first mark counts.
struct Mark
{
    std::uint32_t bits;
    const char16_t* text;
    vxColor color;
};
using Move = opCollection::vxRovanCoreMove;
// The order is the priority, as the search stops at the first hit: a move with both a collision
// and a limit mark shows the red X.
constexpr Mark Marks[] = {
    {Move::CollisionMark | Move::ToolCollisionMark, u" X", {1, 0, 0}},
    {Move::LimitMark | Move::RefusalMark, u" !", {1, 0, 0}},
    {Move::GougeMark, u" X", {0.89F, 0.4236F, 0.0353F}},
    {Move::ExcessMark, u" X", {0, 0.5F, 1}},
    {Move::ProximityMark, u" !", {1, 1, 0}},
    {Move::StopMark, u" S", {1, 0, 1}},
};

/// The share of the way from one colour to the other.
vxColor Blend(const vxColor& from, const vxColor& to, float share)
{
    const auto blend = [&](float a, float b) { return a - (a - b) * share; };
    return {
        blend(from.GetRed(), to.GetRed()), blend(from.GetGreen(), to.GetGreen()), blend(from.GetBlue(), to.GetBlue())};
}

/// The move itself, or the one to which a sub-move belongs; the end when there is none.
Position SkipSubMoves(Position move)
{
    while (!move.IsEnd() && move->IsSubMove())
        ++move;
    return move;
}

struct Window
{
    Position first;
    std::size_t currentRow; ///< from 0
};

Window FindWindow(const vxRovanCoreOperation& operation, Position current, std::size_t visibleMoves)
{
    // With 5 visible rows, 2 lie before the current move. An operation with fewer moves than rows
    // is shown from its start, so there the current row moves instead. The max keeps 0 visible
    // rows from wrapping round below zero.
    const std::size_t before =
        operation.GetNumberOfMoves() < visibleMoves ? visibleMoves : (std::max<std::size_t>(visibleMoves, 1) - 1) / 2;
    std::size_t row = 0;
    Position first = current;
    // Start and row number change together and only at whole moves, so the window never begins
    // with a sub-move.
    while (row < before && current.GetIndex() > 0)
        if (!(--current)->IsSubMove())
        {
            first = current;
            ++row;
        }
    return {first, row};
}

MoveListSheet::Row MakeRow(const misc::vxstring& mark, const std::vector<misc::vxstring>& texts, const vxColor& color,
                           std::size_t columnCount)
{
    MoveListSheet::Row row = {{mark, color}};
    for (const misc::vxstring& text : texts)
        row.push_back({text, color});
    // Pads short rows and cuts long ones, so that each row is as wide as the titles.
    row.resize(columnCount, {{}, color});
    return row;
}

} // namespace

MoveListSheet MoveListSheet::Build(vxRovanMoveListInformation& information, const vxRovanCoreOperation& operation,
                                   const Position& current, std::size_t visibleMoves)
{
    constexpr unsigned int NumberTitle = 199;
    constexpr unsigned int MoveIdTitle = 4;
    // Number, id and columns must stay in the order in which GetTextRow writes a short row, or the
    // titles stand over the wrong cells.
    std::vector<misc::vxstring> titles = {rovan::Messages::GetMsg(u"vxRovan", NumberTitle)};
    if (operation.hasMoveIds)
        titles.push_back(rovan::Messages::GetMsg(u"RovMoveList", MoveIdTitle));
    std::ranges::copy(information.GetColumns(operation), std::back_inserter(titles));
    // One more for the cell with the mark, which comes before the texts.
    const std::size_t columnCount = titles.size() + 1;

    MoveListSheet sheet{{MakeRow(u" ", titles, Highlight, columnCount)}};
    auto [move, currentRow] = FindWindow(operation, SkipSubMoves(current), visibleMoves);
    for (std::size_t row = 0; row < visibleMoves; ++row)
    {
        if (move.IsEnd())
        {
            sheet.rows.emplace_back(columnCount);
            continue;
        }
        // Converted before subtracting, since unsigned row numbers would wrap round above the
        // current row.
        const float distance = std::abs(static_cast<float>(row) - static_cast<float>(currentRow));
        const vxColor middle = Blend(Highlight, Faded, 0.5F);
        // Other rows start half faded, so that even the nearest differs clearly from the current
        // one. With 5 rows and the current one in row 2, row 1 goes a fifth of the way from middle
        // to faded, and row 0 two fifths.
        const vxColor plain =
            row == currentRow ? Highlight : Blend(middle, Faded, distance / static_cast<float>(visibleMoves));
        const auto isMarked = [&](const Mark& mark) { return (move->GetAdditionalInfo() & mark.bits) != 0; };
        const auto* const mark = std::ranges::find_if(Marks, isMarked);
        const bool hasMark = mark != std::end(Marks);
        // The colour of a mark wins over the highlight, also in the current row.
        sheet.rows.push_back(MakeRow(hasMark ? mark->text : u"  ",
                                     information.GetTextRow(operation, move, false),
                                     hasMark ? mark->color : plain,
                                     columnCount));
        move = SkipSubMoves(++move);
    }
    return sheet;
}
