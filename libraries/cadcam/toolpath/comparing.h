#pragma once

#include <cadcam/toolpath/vxCNCMove.h>

namespace cadcam
{

/// Whether both are of the same kind, stand less than the distance apart, and point the same way, also with their
/// sides. All else doesn't count.
/// @param cosine of the angle that makes another direction
/// @throws vxcadcamException NullVector for directions without a length, and for six-axis moves without a side
[[nodiscard]] ROVAN_API bool CompareMoves(const vxCNCMove& first, const vxCNCMove& second, double distance,
                                          double cosine);

} // namespace cadcam
