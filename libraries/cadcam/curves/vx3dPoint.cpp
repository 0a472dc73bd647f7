/*
 * Scales a direction in space to length 1.
 */
#include <cadcam/curves/vx3dPoint.h>

#include <cadcam/values/vectors.h>

namespace cadcam
{

template <class T>
vx3dPoint<T> vx3dPoint<T>::Normalize()
{
    // If this throws, the assignment isn't reached and the old coordinates remain.
    m_point = GetNormalized(m_point);
    return *this;
}

template class vx3dPoint<float>;
template class vx3dPoint<double>;

} // namespace cadcam
