/*
 * Places a solid and measures it through an object that copies don't share, though they share the
 * shape. New transforms and new shape placements both end in ApplyTransform, which combines the
 * two for the object, and the box is read back from there.
 */
#include <engines/collision/solids/vxCollSolidObject.h>

namespace solid
{

vxCollSolidObject::vxCollSolidObject(const vxCollSolidObject& other)
    : vxCollObject(other),
      m_object(DT_CreateObject(this, other.m_shape->GetHandle())),
      m_shape(other.m_shape),
      m_shapePlacement(other.m_shapePlacement)
{
}

vxCollSolidObject::~vxCollSolidObject()
{
    // This runs before the members go, so the object is gone before m_shape can delete the shape.
    DT_DestroyObject(m_object);
}

void vxCollSolidObject::SetShape(DT_ShapeHandle shape, DT_ObjectHandle object)
{
    m_shape = misc::MakeAutoPointer<vxCollShapeHolder>(shape);
    m_object = object;
}

void vxCollSolidObject::SetShapePlacement(const Matrix& placement)
{
    m_shapePlacement = placement;
    ApplyTransform(GetTransform());
}

void vxCollSolidObject::ApplyTransform(const Matrix& transform)
{
    Matrix place = Matrix::Multiply(transform, m_shapePlacement);
    // DT_SetMatrixd reads column by column; only this local copy is transposed.
    place.Transpose();
    DT_SetMatrixd(m_object, place.GetData());
}

vxCollSolidObject::Pointer vxCollSolidObject::Clone() const
{
    return Pointer(new vxCollSolidObject(*this));
}

cadcam::vx3dBoundingBox<double> vxCollSolidObject::GetBoundingBox() const
{
    DT_Point first;
    DT_Point second;
    DT_GetBBox(m_object, first, second);
    cadcam::vx3dBoundingBox<double> box;
    box.Extend(first);
    box.Extend(second);
    return box;
}

vxCollSolidObject::Pointer vxCollSolidComplexObject::Clone() const
{
    return Pointer(new vxCollSolidComplexObject(*this));
}

} // namespace solid
