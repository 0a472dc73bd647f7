#pragma once

#include <mmedia/objects/vx3dGraphicObjectBase.h>

#include <cadcam/shapes/vx3dShape.h>

namespace mmedia
{

/// A solid shape. There are those of float only.
template <class T>
class vx3dShapeGraphic final : public vx3dGraphicObjectBase
{
public:
    using Shape = misc::vxAutoPointer<cadcam::vx3dShape<T>>;

    /// @param tolerance how far what is drawn may lie inside the shape
    /// @throws misc::vxException "Accessing VX_NULL pointer" without a shape
    vx3dShapeGraphic(const Shape& shape, float tolerance)
        : vx3dGraphicObjectBase(shape), m_shape(shape), m_tolerance(tolerance)
    {
        static_cast<void>(*shape);
    }

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

    [[nodiscard]] const Shape& GetShape() const noexcept { return m_shape; }
    [[nodiscard]] float GetTolerance() const noexcept { return m_tolerance; }

private:
    Shape m_shape;
    float m_tolerance;
};

} // namespace mmedia
