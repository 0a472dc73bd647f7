#include <cadcam/shapes/vx3dShape.h>

namespace cadcam
{

template <class T>
const vx3dBoundingBox<T>& vx3dShape<T>::GetBoundingBox() const
{
    if (!m_boundingBox)
        m_boundingBox = ComputeBoundingBox();
    return *m_boundingBox;
}

template <class T>
void vx3dShape<T>::CheckDistance(const SharedPoint& center1, const SharedPoint& center2, T tolerance)
{
    if (!(GetLength(center1->GetPoint() - center2->GetPoint()) > tolerance)) // also when it is not a number
        throw misc::vxException(0, u"center1 and center2 should be not equal");
}

template <class T>
vx3dBoundingBox<T> vx3dShape<T>::EncloseDiscs(const Point& center1, T radius1, const Point& center2, T radius2) noexcept
{
    const Point line = center1 - center2;
    Point reach; // of a disc with radius 1: along each axis the sine of the angle between the axis and the line
    for (const auto axis : Axes<Point>)
    {
        Point across = line;
        across.*axis = 0;
        reach.*axis = GetLength(across) / GetLength(line);
    }

    vx3dBoundingBox<T> box;
    for (const Point& corner :
         {center1 + radius1 * reach, center1 - radius1 * reach, center2 + radius2 * reach, center2 - radius2 * reach})
        box.Extend(corner);
    return box;
}

template class vx3dShape<float>;
template class vx3dShape<double>;

} // namespace cadcam
