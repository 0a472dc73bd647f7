#pragma once

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <misc/core/vxColor.h>

namespace rovan
{

/// Shows in the picture how an axis moves.
struct AxisArrow
{
    cadcam::vxTPoint3d<float> origin;
    cadcam::vxTPoint3d<float> direction; ///< in the machine's coordinates, as is the origin
    misc::vxColor color;                 ///< red, green and blue for axes along x, y and z
    bool isRotational = false;
};

/// Axes that stand out.
using AxisMarks = std::vector<misc::vxAutoPointer<mkdAxis>>;

/// Arrows for those of the axes that the main tree holds. That of a linear axis stands in the middle of what the axis
/// carries.
[[nodiscard]] std::vector<AxisArrow> GetAxisArrows(const vxRovanMachDef& machine, const AxisMarks& axes);

} // namespace rovan
