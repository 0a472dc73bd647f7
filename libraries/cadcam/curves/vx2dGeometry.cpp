/*
 * Supplies the Reverse that raises "Not implemented" for curves that don't override it.
 */
#include <cadcam/curves/vx2dGeometry.h>

#include <cadcam/errors/raising.h>

namespace cadcam
{

template <class T>
void vx2dGeometry<T>::Reverse()
{
    ThrowNotImplemented();
}

template class vx2dGeometry<float>;
template class vx2dGeometry<double>;

} // namespace cadcam
