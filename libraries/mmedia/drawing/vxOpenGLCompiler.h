#pragma once

#include <mmedia/drawing/vxDisplayListCache.h>
#include <mmedia/objects/vx3dGraphicObjectVisitor.h>

#include <cadcam/curves/vx3dGeometry.h>

namespace mmedia
{

/// Tells OpenGL what a graphic object is. Who calls it has set the object's material, and may record a list.
class vxOpenGLCompiler final : public vx3dGraphicObjectVisitor, private cadcam::vx3dGeometryConstVisitor<float>
{
public:
    /// @param smoothingAngle in degrees: see GlMeshes
    vxOpenGLCompiler(double smoothingAngle, vxDisplayListCache& cache) noexcept
        : m_smoothingAngle(smoothingAngle), m_cache(cache)
    {
    }

    /// The children are drawn with the appearance of the group.
    /// @throws misc::vxException "Accessing VX_NULL pointer" for an empty child
    void Visit(vx3dGroupGraphic& group) override;
    void Visit(vx3dCustomGraphic& custom) override;
    /// @throws misc::vxException "Not implemented yet" for a torus
    void Visit(vx3dShapeGraphic<float>& shape) override;
    void Visit(vx3dGeometryGraphic& geometry) override;
    void Visit(vxMeshGraphic& mesh) override;
    /// @throws misc::vxException "Not supported" for one that is to be simplified in both directions
    void Visit(vxPointGridGraphic& grid) override;
    /// @throws misc::vxException "Not implemented yet"
    void Visit(vx3dArcGraphic<float>& arc) override;

private:
    void Visit(const cadcam::vx3dPolyLine<float>& polyLine) override;
    void Visit(const cadcam::vx3dArc<float>& arc) override;
    void Visit(const cadcam::vx3dLine<float>& line) override;
    void Visit(const cadcam::vx3dPoint<float>& point) override;

    double m_smoothingAngle;
    vxDisplayListCache& m_cache;
};

} // namespace mmedia
