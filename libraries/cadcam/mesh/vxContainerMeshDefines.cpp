#include <cadcam/mesh/vxContainerMeshDefines.h>

#include <cadcam/values/BoundingBox.h>

#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace cadcam
{
namespace
{

/// Coordinates from here on mean that something went wrong on the way.
constexpr double Infinity = 3e38;

/// The square root of the smallest normal float: cross products below are rounding.
constexpr double LeastArea = 0x1p-63;

template <class T>
bool DoCoincide(const vxTPoint3d<T>& a, const vxTPoint3d<T>& b, double precision)
{
    return std::ranges::all_of(Axes<vxTPoint3d<T>>,
                               [&](auto axis) { return std::abs(double(a.*axis) - double(b.*axis)) <= precision; });
}

/// Copies of one content have the same elements.
template <class Element>
bool AreEqual(const std::vector<Element>& left, const std::vector<Element>& right)
{
    return &left == &right || left == right;
}

} // namespace

template <class T>
std::uint32_t MeshTriangle<T>::GetVertexIndex(unsigned corner) const
{
    if (corner >= points.size())
        throw misc::vxIdxRangeException<std::uint64_t>(points.size() - 1, corner);
    return points[corner];
}

template <class T>
bool vxContainerMeshDefines<T>::operator==(const vxContainerMeshDefines& other) const
{
    return m_precision == other.m_precision && AreEqual(m_points.Read(), other.m_points.Read()) &&
           AreEqual(m_triangles.Read(), other.m_triangles.Read()) && AreEqual(m_normals.Read(), other.m_normals.Read());
}

template <class T>
void vxContainerMeshDefines<T>::AddTriangle(const Point& p0, const Point& p1, const Point& p2)
{
    AddTriangle(p0, p1, p2, Cross(p1 - p0, p2 - p0));
}

template <class T>
void vxContainerMeshDefines<T>::AddTriangle(const Point& p0, const Point& p1, const Point& p2, const Point& faceNormal)
{
    if (!IsValidTriangle(p0, p1, p2))
        return;

    const std::array corners = {p0, p1, p2}; // which may lie in the very list that grows
    const std::size_t first = m_points.Read().size();
    if (first > std::numeric_limits<std::uint32_t>::max() - corners.size())
        throw std::length_error("vector<T> too long");
    const auto index = static_cast<std::uint32_t>(first);
    const Triangle triangle{.points = {index, index + 1, index + 2}, .normal = faceNormal};

    std::vector<Point>& points = m_points.Write();
    points.insert(points.end(), corners.begin(), corners.end());
    m_triangles.Write().push_back(triangle);
}

template <class T>
bool vxContainerMeshDefines<T>::IsValidTriangle(const Point& p0, const Point& p1, const Point& p2) const
{
    const double precision = m_precision;
    if (DoCoincide(p0, p1, precision) || DoCoincide(p1, p2, precision) || DoCoincide(p2, p0, precision))
        return false;

    bool isNumber = true;
    for (const Point& point : {p0, p1, p2})
        for (const auto axis : Axes<Point>)
        {
            if (std::abs(point.*axis) > Infinity)
                throw misc::vxException(3514, u"Operation failed because meshes have infinity points");
            isNumber = isNumber && !std::isnan(point.*axis);
        }

    const Point normal = Cross(p1 - p0, p2 - p0);
    return isNumber && std::ranges::any_of(Axes<Point>, [&](auto axis) { return std::abs(normal.*axis) >= LeastArea; });
}

template struct MeshTriangle<float>;
template struct MeshTriangle<double>;
template class vxContainerMeshDefines<float>;
template class vxContainerMeshDefines<double>;

} // namespace cadcam
