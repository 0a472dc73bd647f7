#pragma once

#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <span>

namespace tpgraphic
{

/// What the mode is called in the user's language. Empty for a mode about a rotary axis that the machine lacks.
/// @param rotaryAxes the names of the machine's first two; empty where there is none
/// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
[[nodiscard]] misc::vxstring GetCaption(vxToolpathColorScheme::ToolpathDrawModes mode,
                                        std::span<const misc::vxstring, 2> rotaryAxes);

} // namespace tpgraphic
