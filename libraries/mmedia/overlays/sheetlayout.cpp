/*
 * Works out the widths, the place on the screen and the row texts of a table, and spreads a title
 * over several lines. Widths are counted in characters: FitColumns sets them from the cells,
 * PlaceSheet multiplies their sum by the cell width, and GetRowText pads with blanks to the same
 * numbers. Rows therefore line up with the rectangle only if both get the same widths and the font
 * gives each character the same width.
 */
#include <mmedia/overlays/sheetlayout.h>

#include <misc/core/vxTokenizer.h>

#include <algorithm>
#include <numeric>

namespace mmedia
{

void FitColumns(const SheetTable& sheet, std::vector<std::int32_t>& columnWidths)
{
    columnWidths.resize(sheet.columnCount);
    for (std::size_t column = 0; column < sheet.columnCount; ++column)
    {
        std::size_t longest = 0;
        for (const SheetTable::Row& row : sheet.rows)
            if (column < row.size())
                longest = std::max(longest, row[column].text.size());
        // A longest text of 7 characters gives a width of 8, even if the column was wider before.
        if (longest > 0)
            columnWidths[column] = static_cast<std::int32_t>(longest + 1);
    }
}

SheetRectangle PlaceSheet(const SheetTable& sheet, std::span<const std::int32_t> columnWidths,
                          const CharacterCell& cell, const ScreenAnchors::Anchor& anchor, std::int32_t iconRoom)
{
    const std::int32_t width = cell.width * std::accumulate(columnWidths.begin(), columnWidths.end(), 0);
    const auto height = cell.height * static_cast<std::int32_t>(sheet.rows.size());
    constexpr std::int32_t centerShift = 20;

    std::int32_t left = anchor.x + iconRoom;
    std::int32_t top = anchor.y;
    // Heights count upwards, so a sheet at the bottom has its top raised by its height: 3 rows of
    // 16 pixels at an anchor of 10 reach from 58 down to 10.
    switch (sheet.position)
    {
    case vxScreenPosition::BottomLeft:
        top += height;
        break;
    case vxScreenPosition::BottomRight:
        top += height;
        [[fallthrough]];
    case vxScreenPosition::TopRight:
        left = anchor.x - width;
        break;
    case vxScreenPosition::BottomCenter:
        top += height;
        [[fallthrough]];
    case vxScreenPosition::TopCenter:
        // With a width of 200 the sheet reaches from 80 left of the anchor to 120 right of it;
        // iconRoom isn't used here.
        left = anchor.x - width / 2 + centerShift;
        break;
    default:
        break;
    }
    return {.left = left, .top = top, .right = left + width, .bottom = top - height};
}

misc::vxstring GetRowText(const SheetTable::Row& row, std::span<const std::int32_t> columnWidths)
{
    std::u16string text;
    const std::size_t columnCount = std::min(row.size(), columnWidths.size());
    for (std::size_t column = 0; column < columnCount; ++column)
    {
        const std::u16string_view cell = row[column].text;
        text += cell;
        const auto width = static_cast<std::size_t>(std::max(0, columnWidths[column]));
        // The minimum keeps the unsigned difference from wrapping round: a text longer than its
        // column gets no blanks and isn't cut.
        text.append(width - std::min(width, cell.size()), u' ');
    }
    return text;
}

std::vector<misc::vxstring> SplitTitle(const misc::vxstring& title, std::size_t lineCount)
{
    misc::vxTokenizer words(u" ", u"", true);
    words.Tokenize(title);
    std::vector<misc::vxstring> lines(lineCount);
    std::size_t word = 0;
    for (std::size_t line = 0; line < lineCount; ++line)
    {
        // The remainder goes to the first lines: 7 words in 3 lines give 3, 2 and 2. With fewer
        // words than lines the last ones stay empty.
        const bool takesOneMore = line < words.GetTokenCount() % lineCount;
        const std::size_t end = word + words.GetTokenCount() / lineCount + (takesOneMore ? 1 : 0);
        for (const std::size_t first = word; word < end; ++word)
            lines[line] += (word > first ? u" " : u"") + words.GetToken(word);
    }
    return lines;
}

} // namespace mmedia
