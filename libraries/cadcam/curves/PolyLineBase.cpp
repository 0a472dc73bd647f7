/*
 * Works on one list of points for polylines in the plane and in space; lines aren't stored but
 * come from neighbouring points while GetLines is walked. Whether a polyline is closed thus
 * depends on its first and last point alone. IsClosed compares them exactly, while Close searches
 * with the tolerance of IsSamePlace and then appends an exact copy.
 */
#include <cadcam/curves/PolyLineBase.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/errors/raising.h>
#include <cadcam/errors/vxcadcamException.h>

#include <algorithm>

namespace cadcam
{
namespace
{

template <class Geometry>
constexpr std::u16string_view NothingToRemove = u"PolyLine::RemovePoint(). Bad Argument.";
template <>
constexpr std::u16string_view NothingToRemove<vx2dGeometry<float>> =
    u"cadcam::vx2dPolyLine<float>::RemovePoint: End point can't be removed";
template <>
constexpr std::u16string_view NothingToRemove<vx2dGeometry<double>> =
    u"cadcam::vx2dPolyLine<double>::RemovePoint: End point can't be removed";

} // namespace

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetStartPoint() const -> Point
{
    if (m_points.empty())
        throw vxcadcamException(codes::NoPolyLineEnds);
    return m_points.front();
}

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetEndPoint() const -> Point
{
    if (m_points.empty())
        throw vxcadcamException(codes::NoPolyLineEnds);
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
bool PolyLineBase<Geometry, Line>::IsClosed() const
{
    if (m_points.empty())
        throw vxcadcamException(codes::EmptyContour);
    return m_points.front() == m_points.back();
}

template <class Geometry, class Line>
void PolyLineBase<Geometry, Line>::Close()
{
    // The size is tested first because IsClosed throws for no points and is true for a single one.
    // Both cases must go on to the search, which finds nothing and ends in CantClosePolyLine.
    if (m_points.size() >= 2 && IsClosed())
        return;
    const auto isElsewhere = [this](const Point& point) { return !IsSamePlace(m_points.front(), point); };
    const auto last = std::find_if(m_points.rbegin(), m_points.rend(), isElsewhere);
    if (last == m_points.rend())
        throw vxcadcamException(codes::CantClosePolyLine);
    // base() is the place after the last point that lies elsewhere. For A, B, A' with A' nearly at
    // A, A' is erased and A appended; for A, B, C nothing is erased.
    m_points.erase(last.base(), m_points.end());
    m_points.push_back(m_points.front());
}

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::RemovePoint(typename std::vector<Point>::const_iterator point) ->
    typename std::vector<Point>::iterator
{
    // Only the iterator past the last point is refused, since erasing there is undefined; the last
    // point itself can go.
    if (point == m_points.end())
        throw misc::vxException(0, NothingToRemove<Geometry>);
    return m_points.erase(point);
}

template <class Geometry, class Line>
auto PolyLineBase<Geometry, Line>::GetBoxOfPoints() const noexcept -> BoundingBox<Point>
{
    BoundingBox<Point> box;
    for (const Point& point : m_points)
        box.Extend(point);
    return box;
}

// The member bodies are in this source file, so other files can link against these four
// combinations only.
template class PolyLineBase<vx2dGeometry<float>, vx2dLine<float>>;
template class PolyLineBase<vx2dGeometry<double>, vx2dLine<double>>;
template class PolyLineBase<vx3dGeometry<float>, vx3dLine<float>>;
template class PolyLineBase<vx3dGeometry<double>, vx3dLine<double>>;

} // namespace cadcam
