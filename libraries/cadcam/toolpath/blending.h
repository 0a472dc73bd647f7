#pragma once

#include <cadcam/toolpath/vxCNCMove.h>

namespace cadcam
{

/// A move between two others of the same kind: with the sum of their positions, each times its weight. Feed rate, move
/// type and flag are those of the second.
/// @throws misc::vxException "Mixed move type defined" for moves of two kinds, "Undefined move type" for six-axis moves
/// @throws vxcadcamException NullVector when the orientations cancel each other
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxCNCMove> Blend(const vxCNCMove& first, double firstWeight,
                                                             const vxCNCMove& second, double secondWeight);

/// The move at this part of the way from the first to the second.
/// @param part from 0 to 1
[[nodiscard]] inline misc::vxAutoPointer<vxCNCMove> BlendAt(const vxCNCMove& first, const vxCNCMove& second,
                                                            double part)
{
    return Blend(first, 1 - part, second, part);
}

} // namespace cadcam
