#pragma once

#include <cadcam/solidmeshes/facetedmesh.h>
#include <cadcam/values/vxPlane.h>

namespace cadcam
{

/// A body that is cut out of a box by one plane after the other.
class ConvexBody
{
public:
    explicit ConvexBody(const vx3dBoundingBox<double>& box);

    /// Takes away what lies beyond the plane, where its normal points to.
    void Cut(const vxPlane<double>& plane);

    /// No faces when nothing is left. Its points may be more than the faces name.
    [[nodiscard]] const FacetedSurface& GetSurface() const noexcept { return m_surface; }

private:
    FacetedSurface m_surface;
    double m_noise; ///< Corners no further than this from a plane lie on it.
};

} // namespace cadcam
