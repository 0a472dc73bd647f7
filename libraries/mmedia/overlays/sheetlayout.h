#pragma once

#include <mmedia/overlays/ScreenAnchors.h>

#include <span>

namespace mmedia
{

/// A rectangle in pixels from the lower left corner of the window.
struct SheetRectangle
{
    std::int32_t left = 0;
    std::int32_t top = 0;
    std::int32_t right = 0;
    std::int32_t bottom = 0;

    bool operator==(const SheetRectangle&) const = default;
};

/// Widens the columns to their longest text and a blank, counted in characters. A column without any text keeps its
/// width.
void FitColumns(const SheetTable& sheet, std::vector<std::int32_t>& columnWidths);

struct CharacterCell
{
    std::int32_t width = 0;
    std::int32_t height = 0;
};

/// Where a sheet stands when its corner or edge is free from the anchor on.
/// @param iconRoom left free beside it
[[nodiscard]] SheetRectangle PlaceSheet(const SheetTable& sheet, std::span<const std::int32_t> columnWidths,
                                        const CharacterCell& cell, const ScreenAnchors::Anchor& anchor,
                                        std::int32_t iconRoom);

/// The cells of a row, filled up with blanks to the widths of their columns.
[[nodiscard]] misc::vxstring GetRowText(const SheetTable::Row& row, std::span<const std::int32_t> columnWidths);

/// All words of a title in that many lines, the first of which may have a word more than the last.
[[nodiscard]] std::vector<misc::vxstring> SplitTitle(const misc::vxstring& title, std::size_t lineCount);

} // namespace mmedia
