#pragma once

#include <cadcam/values/vxTPoint3d.h>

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

} // namespace rovan
