/*
 * Passes a new matrix on to the children and, when units change, scales the translation of the
 * initial matrix, its only length.
 */
#include <rovan/machine/model/mkdCoordinateTransform.h>

#include <cadcam/values/vxTPoint3d.h>

namespace rovan
{

void mkdCoordinateTransform::SetCurrentMatrix(const Matrix& matrix)
{
    m_current = matrix;
    PlaceChildren();
}

void mkdCoordinateTransform::Scale(Units, const double& factor)
{
    m_initial.SetTranslation(static_cast<float>(factor) * m_initial.GetTranslation());
}

} // namespace rovan
