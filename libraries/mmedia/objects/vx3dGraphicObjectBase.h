#pragma once

#include <mmedia/objects/vx3dGraphicObject.h>

#include <cadcam/curves/vx3dObject.h>

namespace mmedia
{

/// A graphic object that shows a mesh, a shape or a curve.
class ROVAN_API vx3dGraphicObjectBase : public vx3dGraphicObject
{
public:
    using GeometryPointer = misc::vxAutoPointer<cadcam::vx3dObject<float>>;

    /// Shared with whoever else holds it; empty when there is none.
    [[nodiscard]] virtual GeometryPointer GetGeometryObject() const { return m_geometry; }

    /// The box of the geometry; empty without one.
    [[nodiscard]] Box GetBoundingBox() const override
    {
        const GeometryPointer geometry = GetGeometryObject();
        return geometry.IsNull() ? Box() : geometry->GetBoundingBox();
    }

protected:
    vx3dGraphicObjectBase() = default;
    explicit vx3dGraphicObjectBase(GeometryPointer geometry) : m_geometry(std::move(geometry)) {}

private:
    GeometryPointer m_geometry;
};

} // namespace mmedia
