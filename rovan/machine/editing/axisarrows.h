#pragma once

#include <rovan/machine/editing/AxisArrow.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/vxRovanMachDef.h>

namespace rovan
{

/// Axes that stand out.
using AxisMarks = std::vector<misc::vxAutoPointer<mkdAxis>>;

/// Arrows for those of the axes that the main tree holds. That of a linear axis stands in the middle of what the axis
/// carries.
[[nodiscard]] std::vector<AxisArrow> GetAxisArrows(const vxRovanMachDef& machine, const AxisMarks& axes);

} // namespace rovan
