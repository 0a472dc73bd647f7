#include <cadcam/curves/vx3dPoint.h>

#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

template <class T>
vx3dPoint<T> vx3dPoint<T>::Normalize()
{
    if (m_point == Point())
        throw vxcadcamException(2189);
    const T length = std::hypot(m_point.x, m_point.y, m_point.z);
    m_point = {m_point.x / length, m_point.y / length, m_point.z / length};
    return *this;
}

template class vx3dPoint<float>;
template class vx3dPoint<double>;

} // namespace cadcam
