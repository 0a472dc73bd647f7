#include <cadcam/curves/vx3dGeometry.h>

#include <cadcam/errors/raising.h>

namespace cadcam
{

template <class T>
const vx3dBoundingBox<T>& vx3dGeometry<T>::GetBoundingBox() const
{
    const vx3dBoundingBox<T> box = ComputeBoundingBox();
    if (m_boundingBox != box) // once it has been asked for, threads that only read don't write here
        m_boundingBox = box;
    return m_boundingBox;
}

template <class T>
void vx3dGeometry<T>::Reverse()
{
    ThrowNotImplemented();
}

template class vx3dGeometry<float>;
template class vx3dGeometry<double>;

} // namespace cadcam
