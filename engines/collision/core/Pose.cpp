#include <engines/collision/core/Pose.h>

namespace collision
{

Pose Combine(const Pose& outer, const Pose& inner) noexcept
{
    return {cadcam::vxMatrix<double, 3, 3>::Multiply(outer.rotation, inner.rotation), outer.Place(inner.position)};
}

Pose GetInverse(const Pose& pose) noexcept
{
    Pose inverse = pose;
    inverse.rotation.Transpose();
    inverse.position = -pose.TurnBack(pose.position);
    return inverse;
}

} // namespace collision
