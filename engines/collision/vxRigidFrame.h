#pragma once

#include <cadcam/values/vxTPoint3d.h>

/// Where something stands that keeps its shape: a position, and a unit quaternion, w first. All of it is worked out in
/// float, as the material-removal verifier wants it.
struct ROVAN_API vxRigidFrame
{
    float x = 0;
    float y = 0;
    float z = 0;
    float qw = 1;
    float qx = 0;
    float qy = 0;
    float qz = 0;

    /// Scaling is left out.
    /// @throws vxcadcamException 2189 for a matrix that flattens an axis to nothing
    [[nodiscard]] static vxRigidFrame FromMatrix(const cadcam::vxMatrix<float, 4, 4>& matrix);
};
