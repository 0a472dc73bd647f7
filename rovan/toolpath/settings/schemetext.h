#pragma once

#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

/// Colour schemes as texts in an ini file: `value,red,green,blue;` or only the colours, whose values are then 1, 2, ...
namespace tpgraphic
{

/// Sorted. What can't be read becomes 0, and a list that doesn't come out even becomes the one built in.
/// @param restoreValues also takes the values; a text without ";" always has them
[[nodiscard]] vxToolpathColorScheme ReadScheme(vxToolpathColorScheme::ToolpathDrawModes mode,
                                               const misc::vxstring& text, bool restoreValues);

[[nodiscard]] misc::vxstring WriteScheme(const vxToolpathColorScheme& scheme, bool withValues);

/// The one built in.
/// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
[[nodiscard]] vxToolpathColorScheme MakeBaseScheme(vxToolpathColorScheme::ToolpathDrawModes mode,
                                                   bool isProgramSpecific);

} // namespace tpgraphic
