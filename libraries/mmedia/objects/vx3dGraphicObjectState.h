#pragma once

#include <cadcam/values/vxMatrix.h>

namespace mmedia
{

/// What a scene keeps for each name under which objects were added.
struct vx3dGraphicObjectState
{
    bool isShown = false;  ///< its axes are drawn where the transformation puts them
    bool isMarked = false; ///< kept for whoever sets it
    bool canShowLabels = false;
    bool shouldSmoothAngle = false;
    cadcam::vxMatrix<double, 4, 4> transformation = {};

    bool operator==(const vx3dGraphicObjectState&) const = default;
};

} // namespace mmedia
