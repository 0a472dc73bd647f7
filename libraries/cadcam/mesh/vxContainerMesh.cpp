/*
 * Merges, appends, welds and rescales triangle meshes that have a unit of length. Where points
 * change places, the functions of pointorder.h return tables of new indices, which AddRenumbered
 * applies to the triangles. Merge and SetWelded build complete lists aside and hand them over with
 * Replace at the end, and Merge relies on the order that SetWelded sets up. Append keeps the
 * points apart and works out the face normals of what it added.
 */
#include <cadcam/mesh/vxContainerMesh.h>

#include <cadcam/errors/codes.h>
#include <cadcam/mesh/pointorder.h>

#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

// For an empty list the highest index is reported as 0, since 0 - 1 would wrap round to the
// largest std::size_t.
void CheckIndex(std::size_t index, std::size_t count)
{
    if (index >= count)
        throw misc::vxIdxRangeException<std::uint64_t>(std::max<std::size_t>(count, 1) - 1, index);
}

// Both edges start at the second corner. For (0,0,0), (1,0,0), (0,1,0) they are (-1,1,0) and
// (-1,0,0), whose cross product is (0,0,1): it points to the viewer who sees the corners
// counter-clockwise. Its length is twice the area of the triangle.
template <class T>
void ComputeNormal(MeshTriangle<T>& triangle, const std::vector<vxTPoint3d<T>>& points)
{
    const auto& [p0, p1, p2] = triangle.points;
    triangle.normal = Cross(points[p2] - points[p1], points[p0] - points[p1]);
}

/// Adds triangles whose points now have other numbers, and whose normals come after others.
template <class T>
void AddRenumbered(std::vector<MeshTriangle<T>>& triangles, const std::vector<MeshTriangle<T>>& added,
                   const std::vector<std::uint32_t>& newIndices, std::size_t normalsBefore)
{
    const auto getNewIndex = [&newIndices](std::uint32_t point) { return newIndices[point]; };
    for (const MeshTriangle<T>& triangle : added)
        triangles.push_back(triangle.Renumber(getNewIndex, normalsBefore));
}

} // namespace

template <class T>
vxContainerMesh<T>::vxContainerMesh(Units units, T precision) : Defines(precision), vxMeasurable(units)
{
}

template <class T>
vxContainerMesh<T>::vxContainerMesh(std::vector<Point> points, std::vector<Triangle> triangles, Units units,
                                    T precision)
    : vxContainerMesh(units, precision)
{
    this->m_points = MeshList<Point>(std::move(points));
    this->m_triangles = MeshList<Triangle>(std::move(triangles));
}

template <class T>
void vxContainerMesh<T>::Clear()
{
    this->m_triangles.Clear(); // before the points that they name
    this->m_points.Clear();
    this->m_normals.Clear();
}

template <class T>
void vxContainerMesh<T>::SetPointsAndTriangles(const MeshList<Point>& points, const MeshList<Triangle>& triangles)
{
    MeshList<Point> sharedPoints = points.Share();
    this->m_triangles = triangles.Share();
    this->m_points = std::move(sharedPoints);
}

template <class T>
void vxContainerMesh<T>::Merge(const vxContainerMesh& other)
{
    CheckMergeable(other);
    if (this->m_points.Read().empty())
    {
        this->Replace(other.GetPoints(), other.GetTriangles(), other.GetNormals());
        this->m_precision = other.m_precision;
        return;
    }

    // Normals are joined without uniting any, so ours keep their indices and theirs move up by
    // normalsBefore: with 2 normals here, their index 0 becomes 2, while NoNormal stays -1.
    std::vector<Point> normals = this->m_normals.Read();
    const std::size_t normalsBefore = normals.size();
    normals.insert(normals.end(), other.GetNormals().begin(), other.GetNormals().end());
    this->CheckSizes(this->m_points.Read().size() + other.GetPoints().size(), normals.size());

    MergedPoints<T> merged = MergeSorted(this->m_points.Read(), other.GetPoints(), this->m_precision);
    std::vector<Triangle> triangles;
    triangles.reserve(this->GetNumberOfTriangles() + other.GetNumberOfTriangles());
    AddRenumbered(triangles, this->m_triangles.Read(), merged.ourIndices, 0);
    AddRenumbered(triangles, other.GetTriangles(), merged.theirIndices, normalsBefore);
    this->Replace(std::move(merged.points), std::move(triangles), std::move(normals));
}

template <class T>
void vxContainerMesh<T>::Append(const vxContainerMesh& other)
{
    CheckMergeable(other);
    if (other.GetPoints().empty())
        return;
    if (this->m_points.Read().empty())
    {
        // Merge takes over the lists and the precision as they are; the face normals that came
        // along are then worked out anew.
        Merge(other);
        ComputeTriangleNormals();
        return;
    }

    // The base class puts the new triangles at the end, so the old count tells where they start,
    // and the normals before it stay untouched.
    const std::size_t trianglesBefore = this->GetNumberOfTriangles();
    Defines::Append(other);
    for (std::size_t triangle = trianglesBefore; triangle < this->GetNumberOfTriangles(); ++triangle)
        ComputeTriangleNormal(triangle);
}

template <class T>
void vxContainerMesh<T>::SetWelded(const Defines& data, T distance)
{
    if (data.GetPoints().empty() || data.GetTriangles().empty())
    {
        Clear();
        return;
    }

    this->CheckSizes(data.GetPoints().size(), 0);
    // Points are ordered by the precision of the data but united by the distance. Each triangle
    // stays, even one whose corners now share a point, and takes its face normal along unchanged.
    UnitedPoints<T> united = SortAndUnite(data.GetPoints(), data.GetPrecision(), distance);
    std::vector<Triangle> triangles;
    triangles.reserve(data.GetNumberOfTriangles());
    AddRenumbered(triangles, data.GetTriangles(), united.newIndices, 0);
    this->Replace(std::move(united.points), std::move(triangles), data.GetNormals());
    this->m_precision = data.GetPrecision();
}

template <class T>
void vxContainerMesh<T>::CheckMergeable(const vxContainerMesh& other) const
{
    if (GetUnits() != other.GetUnits())
        throw misc::vxException(codes::DifferentMeshUnits, u"Could not merge two meshes with different units type");
    // Float meshes with precisions 1e-6 and 3e-6 differ by 2e-6, more than the default of 1e-6,
    // and are refused; 1e-6 and 1.5e-6 pass. Merge then compares points with the precision of this
    // mesh.
    if (!(std::abs(this->m_precision - other.m_precision) <= Defines::DefaultPrecision)) // also for what is no number
        throw misc::vxException(codes::DifferentMeshPrecision,
                                u"Could not merge two meshes with different point coordinates precision");
}

template <class T>
const typename vxContainerMesh<T>::Point& vxContainerMesh<T>::GetTriangleVertex(std::size_t triangle,
                                                                                unsigned corner) const
{
    const std::vector<Triangle>& triangles = this->m_triangles.Read();
    CheckIndex(triangle, triangles.size());
    return this->m_points.Read()[triangles[triangle].GetVertexIndex(corner)];
}

template <class T>
void vxContainerMesh<T>::SetPoint(std::size_t index, Point point, bool updateNormals)
{
    CheckIndex(index, this->m_points.Read().size());
    if (updateNormals)
        (void)this->m_triangles.Write(); // copies what is shared, and may fail, before the point has moved
    this->m_points.Write()[index] = point;
    if (updateNormals)
        UpdateNormalsAroundPoint(index);
}

template <class T>
void vxContainerMesh<T>::ComputeTriangleNormal(std::size_t triangle)
{
    ComputeNormal(this->m_triangles.Write()[triangle], this->m_points.Read());
}

template <class T>
void vxContainerMesh<T>::ComputeTriangleNormals()
{
    for (Triangle& triangle : this->m_triangles.Write())
        ComputeNormal(triangle, this->m_points.Read());
}

// Goes through all triangles, as nothing records which of them use a point. After moving many
// points, a single ComputeTriangleNormals is cheaper.
template <class T>
void vxContainerMesh<T>::UpdateNormalsAroundPoint(std::size_t point)
{
    for (Triangle& triangle : this->m_triangles.Write())
        if (std::ranges::count(triangle.points, point) != 0)
            ComputeNormal(triangle, this->m_points.Read());
}

// Only points are multiplied: the same positive factor on every axis leaves the directions of
// normals as they are. A factor of 1 returns before Write, which would copy lists that are shared.
template <class T>
void vxContainerMesh<T>::Scale(Units, const double& factor)
{
    if (factor == 1)
        return;
    for (Point& point : this->m_points.Write())
        point = static_cast<T>(factor) * point;
}

template class vxContainerMesh<float>;
template class vxContainerMesh<double>;

} // namespace cadcam
