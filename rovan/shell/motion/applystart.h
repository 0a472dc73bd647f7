#pragma once

#include <rovan/shell/motion/Motion.h>

namespace shell
{

/// Puts all axes of the machine to where the programme starts, but for those that a transform of the current operation
/// places.
void ApplyStart(const Core& core, Motion& motion, const Programme::StartPosition& start);

} // namespace shell
