/*
 * Gives each new object its own appearance and matrix, and replaces either in two ways: a pointer
 * is shared with the caller, whose later changes then show here, while a value is copied into a
 * new allocation.
 */
#include <mmedia/objects/vx3dGraphicObject.h>

using namespace mmedia;

vx3dGraphicObject::vx3dGraphicObject()
    : m_appearance(misc::MakeAutoPointer<vxAppearance>()), m_transformation(misc::MakeAutoPointer<Matrix>())
{
}

void vx3dGraphicObject::SetTransformation(const misc::vxAutoPointer<Matrix>& transformation)
{
    m_transformation = transformation;
}

void vx3dGraphicObject::SetTransformation(const Matrix& transformation)
{
    m_transformation = misc::MakeAutoPointer<Matrix>(transformation);
}

void vx3dGraphicObject::SetAppearance(const misc::vxAutoPointer<vxAppearance>& appearance)
{
    m_appearance = appearance;
}

void vx3dGraphicObject::SetAppearance(const vxAppearance& appearance)
{
    m_appearance = misc::MakeAutoPointer<vxAppearance>(appearance);
}
