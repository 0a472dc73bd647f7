#pragma once

#include <engines/collision/solids/shapes.h>
#include <engines/collision/solids/vxCollObject.h>

#include <vector>

namespace solid
{

/// Deletes its shape when the last owner goes.
class vxCollShapeHolder
{
public:
    explicit vxCollShapeHolder(DT_ShapeHandle shape) noexcept : m_shape(shape) {}
    vxCollShapeHolder(const vxCollShapeHolder&) = delete;
    vxCollShapeHolder& operator=(const vxCollShapeHolder&) = delete;
    ~vxCollShapeHolder() { DT_DeleteShape(m_shape); }

    [[nodiscard]] DT_ShapeHandle GetHandle() const noexcept { return m_shape; }

private:
    DT_ShapeHandle m_shape;
};

/// A body with a shape, which copies share.
class vxCollSolidObject : public collision::vxCollObject<double>
{
public:
    using Shape = misc::vxAutoPointer<vxCollShapeHolder>;

    vxCollSolidObject() = default;
    vxCollSolidObject& operator=(const vxCollSolidObject&) = delete;
    ~vxCollSolidObject() override;

    /// Once, for a new solid. The solid becomes the owner of both.
    void SetShape(DT_ShapeHandle shape, DT_ObjectHandle object);
    /// Empty until it is set.
    [[nodiscard]] const Shape& GetShape() const noexcept { return m_shape; }

    /// Where the shape sits within the solid.
    void SetShapePlacement(const Matrix& placement);

    /// The copy takes its place when it is next placed.
    /// @throws misc::vxException "Accessing VX_NULL pointer" without a shape
    [[nodiscard]] Pointer Clone() const override;
    void AcceptVisitor(collision::vxCollObjectVisitor<double>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(collision::vxCollObjectVisitor<double>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] cadcam::vx3dBoundingBox<double> GetBoundingBox() const override;

protected:
    /// The copy has an object of its own for the same shape.
    vxCollSolidObject(const vxCollSolidObject& other);

    void ApplyTransform(const Matrix& transform) override;

private:
    DT_ObjectHandle m_object = nullptr;
    Shape m_shape;
    Matrix m_shapePlacement;
};

/// A solid whose shape was combined from others, which live as long as it does.
class vxCollSolidComplexObject final : public vxCollSolidObject
{
public:
    [[nodiscard]] Pointer Clone() const override;

    void SetComponentShapes(std::vector<Shape> shapes) { m_componentShapes = std::move(shapes); }

private:
    std::vector<Shape> m_componentShapes;
};

} // namespace solid
