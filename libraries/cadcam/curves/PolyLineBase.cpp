#include <cadcam/curves/PolyLineBase.h>

#include <cadcam/errors/vxcadcamException.h>

#include <algorithm>

namespace cadcam
{

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetStartPoint() const -> Point
{
    if (m_points.empty())
        throw vxcadcamException(2230);
    return m_points.front();
}

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetEndPoint() const -> Point
{
    if (m_points.empty())
        throw vxcadcamException(2230);
    return m_points.back();
}

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetLength() const -> Number
{
    Number length = 0;
    for (const Line& line : GetLines())
        length += line.GetLength();
    return length;
}

template <class Geometry, class Line>
void PolyLineBase<Geometry, Line>::Reverse()
{
    std::ranges::reverse(m_points);
}

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetBoxOfPoints() const noexcept -> BoundingBox<Point>
{
    BoundingBox<Point> box;
    for (const Point& point : m_points)
        box.Extend(point);
    return box;
}

template class PolyLineBase<vx2dGeometry<float>, vx2dLine<float>>;
template class PolyLineBase<vx2dGeometry<double>, vx2dLine<double>>;
template class PolyLineBase<vx3dGeometry<float>, vx3dLine<float>>;
template class PolyLineBase<vx3dGeometry<double>, vx3dLine<double>>;

} // namespace cadcam
