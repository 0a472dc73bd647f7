/*
 * Wraps a curve or point for drawing: one pointer goes both to the base, which takes the bounding
 * box from it, and to a typed member, so that a visitor gets the geometry without a cast.
 */
#pragma once

#include <mmedia/objects/vx3dGraphicObjectBase.h>

#include <cadcam/curves/vx3dGeometry.h>

namespace mmedia
{

/// A curve or a point, drawn without light.
class vx3dGeometryGraphic final : public vx3dGraphicObjectBase
{
public:
    using Geometry = cadcam::vx3dGeometry<float>;

    explicit vx3dGeometryGraphic(const misc::vxAutoPointer<Geometry>& geometry)
        : vx3dGraphicObjectBase(geometry), m_geometry(geometry)
    {
    }

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

    [[nodiscard]] const misc::vxAutoPointer<Geometry>& GetGeometry() const noexcept { return m_geometry; }

private:
    misc::vxAutoPointer<Geometry> m_geometry;
};

} // namespace mmedia
