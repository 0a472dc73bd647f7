#pragma once

#include <cadcam/shapes/vxTruncatedCone.h>

#include <utility>

namespace cadcam
{

/// A cone with its base at the first centre and its tip at the second.
template <class T>
class ROVAN_API vxCone final : public vxTruncatedCone<T>
{
public:
    using typename vx3dShape<T>::SharedPoint;

    /// With a radius of 50, from the origin up to z = 100.
    vxCone() : vxCone(this->MakePoint({}), 50, this->MakePoint({0, 0, 100}), ClosedSurface) {}

    /// @param surfaces CenterlineSurfaces
    /// @throws misc::vxException "center1 and center2 should be not equal"
    vxCone(SharedPoint base, T radius, SharedPoint tip, std::uint32_t surfaces)
        : vxTruncatedCone<T>(std::move(base), radius, std::move(tip), 0, surfaces)
    {
    }
};

} // namespace cadcam
