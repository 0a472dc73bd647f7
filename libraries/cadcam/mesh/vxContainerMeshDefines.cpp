/*
 * Holds the lists of a mesh and keeps its triangles in step with them as it grows. A new triangle
 * has to pass IsValidTriangle and then gets three points at the end of the list; whole meshes are
 * added by Append, which shifts their indices, and finished lists come in through Replace.
 * CheckSizes looks at the new counts before the lists grow.
 */
#include <cadcam/mesh/vxContainerMeshDefines.h>

#include <cadcam/mesh/checkcoordinates.h>
#include <cadcam/mesh/pointorder.h>
#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/tolerances.h>

#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace cadcam
{
namespace
{

/// A coordinate above means that something went wrong on the way.

/// The square root of the smallest normal float: a cross product below is no area.
constexpr double LeastArea = 0x1p-63;

/// Copies have the very same elements until one of them changes.
template <class Element>
bool AreEqual(const MeshList<Element>& left, const MeshList<Element>& right)
{
    // Comparing addresses first spares going through shared lists. It also makes a shared list
    // equal to itself when it holds a NaN, which a comparison of the elements would deny.
    return &left.Read() == &right.Read() || left.Read() == right.Read();
}

/// Makes room in steps that grow with the list, so that who adds again and again doesn't copy it each time.
template <class Element>
void ReserveMore(std::vector<Element>& elements, std::size_t count)
{
    // With 100 elements and a capacity of 100, one more asks for max(101, 150) = 150, while 80
    // more ask for max(180, 150) = 180.
    const std::size_t capacity = elements.capacity();
    if (count > capacity - elements.size())
        elements.reserve(std::max(elements.size() + count, capacity + capacity / 2));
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
    return m_precision == other.m_precision && AreEqual(m_points, other.m_points) &&
           AreEqual(m_triangles, other.m_triangles) && AreEqual(m_normals, other.m_normals);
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

    const std::array corners = {p0, p1, p2}; // they may lie in the list that grows
    const std::size_t count = m_points.Read().size();
    CheckSizes(count + corners.size(), 0);
    const auto first = static_cast<std::uint32_t>(count);
    const Triangle triangle{.points = {first, first + 1, first + 2}, .normal = faceNormal};

    // The triangle list makes room before the points go in: push_back then can't fail and leave
    // three points without a triangle.
    std::vector<Triangle>& triangles = m_triangles.Write();
    ReserveMore(triangles, 1);
    std::vector<Point>& points = m_points.Write();
    points.insert(points.end(), corners.begin(), corners.end());
    triangles.push_back(triangle);
}

template <class T>
bool vxContainerMeshDefines<T>::IsValidTriangle(const Point& p0, const Point& p1, const Point& p2) const
{
    // Coinciding corners are turned down before the range is checked, so they give false even far
    // out. With precision 1e-6, (0,0,0) and (5e-7,0,0) coincide.
    const double precision = m_precision;
    if (DoCoincide(p0, p1, precision) || DoCoincide(p1, p2, precision) || DoCoincide(p2, p0, precision))
        return false;

    // A NaN is only noted and doesn't end the loop, so that a coordinate out of range in a later
    // corner still throws.
    bool isPlaced = true;
    for (const Point& point : {p0, p1, p2})
        for (const auto axis : Axes<Point>)
        {
            if (std::abs(point.*axis) > LargestCoordinate<double>)
                ThrowInfiniteCoordinates();
            isPlaced = isPlaced && !std::isnan(point.*axis);
        }

    // Corners such as (0,0,0), (1,0,0), (2,0,0) are apart but give the cross product (0,0,0),
    // which fails here. One component of at least LeastArea is enough to pass.
    const Point normal = Cross(p1 - p0, p2 - p0);
    return isPlaced && std::ranges::any_of(Axes<Point>, [&](auto axis) { return std::abs(normal.*axis) >= LeastArea; });
}

template <class T>
void vxContainerMeshDefines<T>::Append(const vxContainerMeshDefines& other)
{
    const vxContainerMeshDefines added = other; // which may be this mesh, or work on the same lists
    std::vector<Point>& points = m_points.Write();
    std::vector<Point>& normals = m_normals.Write();
    std::vector<Triangle>& triangles = m_triangles.Write();
    const std::size_t pointsBefore = points.size();
    const std::size_t normalsBefore = normals.size();
    CheckSizes(pointsBefore + added.GetPoints().size(), normalsBefore + added.GetNormals().size());
    // All room is made before the first insertion. If memory runs out here, no list has grown yet,
    // and no triangle names a point that isn't there.
    ReserveMore(points, added.GetPoints().size());
    ReserveMore(normals, added.GetNormals().size());
    ReserveMore(triangles, added.GetTriangles().size());

    points.insert(points.end(), added.GetPoints().begin(), added.GetPoints().end());
    normals.insert(normals.end(), added.GetNormals().begin(), added.GetNormals().end());
    const auto getNewIndex = [&](std::uint32_t point) { return static_cast<std::uint32_t>(pointsBefore + point); };
    for (const Triangle& triangle : added.GetTriangles())
        triangles.push_back(triangle.Renumber(getNewIndex, normalsBefore));
}

template <class T>
void vxContainerMeshDefines<T>::Replace(std::vector<Point> points, std::vector<Triangle> triangles,
                                        std::vector<Point> normals)
{
    // The new lists are all made before the first one is put in place, so a failure up to here
    // leaves the old content complete.
    MeshList<Point> newPoints(std::move(points));
    MeshList<Triangle> newTriangles(std::move(triangles));
    MeshList<Point> newNormals(std::move(normals));
    m_points.Replace(std::move(newPoints));
    m_triangles.Replace(std::move(newTriangles));
    m_normals.Replace(std::move(newNormals));
}

// Points are named by unsigned 32-bit indices, normals by signed ones because NoNormal is -1:
// hence up to 4294967295 points, but only 2147483647 normals.
template <class T>
void vxContainerMeshDefines<T>::CheckSizes(std::size_t points, std::size_t normals)
{
    if (points > std::numeric_limits<std::uint32_t>::max() || normals > std::numeric_limits<std::int32_t>::max())
        throw std::length_error("vector<T> too long");
}

template struct MeshTriangle<float>;
template struct MeshTriangle<double>;
template class vxContainerMeshDefines<float>;
template class vxContainerMeshDefines<double>;

} // namespace cadcam
