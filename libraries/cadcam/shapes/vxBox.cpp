/*
 * Computes the corners, volume, surface and bounding box of a box turned about its centre.
 * GetCorner does the turning, and the bounding box is built from its results; volume and surface
 * need only the size.
 */
#include <cadcam/shapes/vxBox.h>

#include <cadcam/values/vectors.h>

#include <misc/numbers/fasttrigonometry.h>

#include <numbers>
#include <utility>

namespace cadcam
{

template <class T>
vxBox<T>::vxBox() : vxBox(this->MakePoint({}), 50, 50, 50, this->MakePoint({0, 0, 1}), 0)
{
}

template <class T>
vxBox<T>::vxBox(SharedPoint center, T sizeX, T sizeY, T sizeZ, SharedPoint axis, T angle)
    : m_center(std::move(center)), m_size{sizeX, sizeY, sizeZ}, m_axis(std::move(axis)), m_angle(angle)
{
}

template <class T>
vxTPoint3d<T> vxBox<T>::GetCorner(bool x, bool y, bool z) const
{
    const auto getOffset = [](bool isUpper, T size) { return (isUpper ? T(0.5) : T(-0.5)) * size; };
    const Point offset{getOffset(x, m_size.x), getOffset(y, m_size.y), getOffset(z, m_size.z)};

    const Point axis = GetNormalized(m_axis->GetPoint());
    // Only the part across the axis turns. With the axis along z, 90 degrees and an offset of (1,
    // 2, 3), (0, 0, 3) stays and (1, 2, 0) becomes (-2, 1, 0), so the corner lies at (-2, 1, 3)
    // from the centre.
    const Point alongAxis = Dot(offset, axis) * axis;
    const Point acrossAxis = offset - alongAxis;
    const auto [sine, cosine] = misc::FastSinCos(m_angle * std::numbers::pi_v<T> / 180);
    return m_center->GetPoint() + alongAxis + cosine * acrossAxis + sine * Cross(axis, acrossAxis);
}

template <class T>
T vxBox<T>::GetVolume() const
{
    return m_size.x * m_size.y * m_size.z;
}

template <class T>
T vxBox<T>::GetSurfaceArea() const
{
    return 2 * (m_size.x * m_size.y + m_size.x * m_size.z + m_size.y * m_size.z);
}

template <class T>
vx3dBoundingBox<T> vxBox<T>::ComputeBoundingBox() const
{
    vx3dBoundingBox<T> box;
    // The eight corners suffice, because no point of a box lies beyond them along any direction.
    for (const bool x : {false, true})
        for (const bool y : {false, true})
            for (const bool z : {false, true})
                box.Extend(GetCorner(x, y, z));
    return box;
}

template class vxBox<float>;
template class vxBox<double>;

} // namespace cadcam
