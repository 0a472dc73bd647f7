/*
 * Turns the moves around the current one into rows of coloured text cells. The sheet is a member
 * whose rows are rebuilt at each GetSheet call, so a reference returned earlier shows the new
 * rows, while position and frame stay as they were set.
 */
#include <rovan/shell/view/vxRovanMoveListInformationProvider.h>

#include <rovan/operations/movelist/MoveListSheet.h>

vxRovanMoveListInformationProvider::vxRovanMoveListInformationProvider(const shell::Core& core,
                                                                       vxRovanMoveListInformation& moves)
    : m_core(core), m_moves(moves)
{
    m_sheet.position = mmedia::vxScreenPosition::TopRight;
    m_sheet.isFramed = false;
}

const mmedia::SheetTable& vxRovanMoveListInformationProvider::GetSheet()
{
    const MoveListSheet moves = MoveListSheet::Build(m_moves, m_core.GetCurrentOperation(), m_core.position.move);
    m_sheet.rows.clear();
    for (const MoveListSheet::Row& row : moves.rows)
    {
        auto& cells = m_sheet.rows.emplace_back();
        for (const auto& [text, color] : row)
            cells.push_back({.text = text, .image = {}, .color = color});
    }
    // The first row sets the column count for all, and there must be one.
    m_sheet.columnCount = m_sheet.rows.front().size();
    return m_sheet;
}
