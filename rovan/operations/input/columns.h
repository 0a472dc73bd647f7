#pragma once

#include <misc/core/vxstring.h>

#include <vector>

/// Titles of columns, and what stands in them, come in one text with "<EOC>" after each column but perhaps the last.

/// @param quotes between which "<EOC>" doesn't separate; empty for none
[[nodiscard]] std::vector<misc::vxstring> SplitColumns(const misc::vxstring& text, const misc::vxstring& quotes = {});

/// Blanks separate the titles of axes where there is no "<EOC>".
[[nodiscard]] std::vector<misc::vxstring> SplitAxisTitles(const misc::vxstring& titles);

[[nodiscard]] misc::vxstring JoinColumns(const std::vector<misc::vxstring>& columns);
