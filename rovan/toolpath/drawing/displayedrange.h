#pragma once

#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <rovan/toolpath/data/vxToolPathGraphic.h>

namespace tpgraphic
{

/// What the settings show of a toolpath: all, or what lies before, behind or around the tool; and of that the current
/// operation alone, if that is wanted.
[[nodiscard]] ToolpathRange GetDisplayedRange(const rovan::vxToolPathGraphic<float>& graphic,
                                              const DrawnSituation& situation);

} // namespace tpgraphic
