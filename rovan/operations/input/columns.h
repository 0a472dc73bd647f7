#pragma once

#include <misc/core/vxstring.h>

#include <span>
#include <vector>

/// Titles of columns, and what stands in them, come in one text with "<EOC>" after each column but perhaps the last.

/// @param quotes between which "<EOC>" doesn't separate; empty for none
[[nodiscard]] std::vector<misc::vxstring> SplitColumns(const misc::vxstring& text, const misc::vxstring& quotes = {});

/// What a move's comment has in each column: empty texts where nothing stands between two "<EOC>". These don't separate
/// within double quotes.
[[nodiscard]] std::vector<misc::vxstring> SplitCells(const misc::vxstring& comment);

/// Puts another comment to the first, cell by cell, with a "+" between texts in the same cell.
/// @param places which cell of the result each one of the other becomes; those beyond keep their own
[[nodiscard]] misc::vxstring JoinCells(const misc::vxstring& comment, const misc::vxstring& other,
                                       std::span<const std::size_t> places = {});

/// Blanks separate the titles of axes where there is no "<EOC>".
[[nodiscard]] std::vector<misc::vxstring> SplitAxisTitles(const misc::vxstring& titles);

[[nodiscard]] misc::vxstring JoinColumns(const std::vector<misc::vxstring>& columns);
