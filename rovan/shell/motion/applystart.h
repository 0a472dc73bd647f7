#pragma once

#include <rovan/shell/motion/Motion.h>

namespace shell
{

/// Puts all axes of the machine to where the programme starts, but for those that a transform of the current operation
/// places.
void ApplyStart(const Core& core, Motion& motion, const Programme::StartPosition& start);

/// Where the axis stands when the programme starts, in its first move if that has the axis.
[[nodiscard]] double GetStartValue(const Core& core, const misc::vxstring& axis);

} // namespace shell
