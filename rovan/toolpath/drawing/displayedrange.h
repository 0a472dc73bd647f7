#pragma once

#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <rovan/toolpath/data/vxToolPathGraphic.h>

namespace tpgraphic
{

/// What the settings show of a toolpath: all, or what lies before, behind or around the tool; and of that the current
/// operation alone, if that is wanted.
/// @param graphic not null
[[nodiscard]] ToolpathRange GetDisplayedRange(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic,
                                              const DrawnSituation& situation);

/// The operation in which the simulation stands.
[[nodiscard]] ToolpathRange GetCurrentOperation(const DrawnSituation& situation);

/// What both have in common; empty at the place of the second one when that is nothing.
[[nodiscard]] ToolpathRange Intersect(const ToolpathRange& left, const ToolpathRange& right);

} // namespace tpgraphic
