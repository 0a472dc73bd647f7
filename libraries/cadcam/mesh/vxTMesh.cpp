/*
 * Gives a mesh its bounding box, its movement by a matrix and its copy in float. The box is worked
 * out on request and kept with the stamps of the point and triangle lists; GetBoundingBox returns
 * the kept one as long as both stamps match, and SetBoundingBox fills the same fields from
 * outside. Transform and CopyInto treat points, normals of corners and face normals in turn.
 */
#include <cadcam/mesh/vxTMesh.h>

#include <cmath>

namespace cadcam
{
namespace
{

vxTPoint3d<float> ToFloat(const vxTPoint3d<double>& point) noexcept
{
    return {static_cast<float>(point.x), static_cast<float>(point.y), static_cast<float>(point.z)};
}

/// Components so small that a float hardly holds them become 0.
vxTPoint3d<double> WithoutTraces(vxTPoint3d<double> normal) noexcept
{
    // So (1e-40, 0, 1) becomes (0, 0, 1). The smallest normal float is about 1.18e-38.
    for (const auto axis : Axes<vxTPoint3d<double>>)
        if (std::abs(normal.*axis) <= 1e-38)
            normal.*axis = 0;
    return normal;
}

} // namespace

template <class T>
vxTMesh<T>::vxTMesh(Units units) : vxContainerMesh<T>(units, vxTMesh::DefaultPrecision)
{
}

template <class T>
vxTMesh<T>::vxTMesh(std::vector<Point> points, std::vector<Triangle> triangles, Units units)
    : vxContainerMesh<T>(std::move(points), std::move(triangles), units, vxTMesh::DefaultPrecision)
{
}

template <class T>
vxTMesh<T>::vxTMesh(const vxContainerMesh<T>& container) : vxContainerMesh<T>(container)
{
}

template <class T>
void vxTMesh<T>::AcceptVisitor(vx3dObjectVisitor<T>& visitor) const
{
    visitor.Visit(*this);
}

template <class T>
const vx3dBoundingBox<T>& vxTMesh<T>::GetBoundingBox() const
{
    const std::uint64_t points = this->m_points.GetStamp();
    const std::uint64_t triangles = this->m_triangles.GetStamp();
    // A stamp of 0 doesn't count as a match, even if 0 is what was stored: the box is then worked
    // out again.
    if (points != 0 && triangles != 0 && points == m_boxedPoints && triangles == m_boxedTriangles)
        return m_boundingBox;

    // The same box is not written again, since several threads may be reading.
    const vx3dBoundingBox<T> box = ComputeBoundingBox();
    if (box != m_boundingBox || points != m_boxedPoints || triangles != m_boxedTriangles)
    {
        m_boundingBox = box;
        m_boxedPoints = points;
        m_boxedTriangles = triangles;
    }
    return m_boundingBox;
}

template <class T>
void vxTMesh<T>::SetBoundingBox(const vx3dBoundingBox<T>& box)
{
    // Takes the stamps as they are now, so the box must fit the lists in their present state; call
    // this after the last change.
    m_boxedPoints = this->m_points.GetStamp();
    m_boxedTriangles = this->m_triangles.GetStamp();
    m_boundingBox = box;
}

template <class T>
void vxTMesh<T>::Transform(const vxMatrix<T, 4, 4>& matrix)
{
    // Comes first because it throws for a singular matrix, before anything has moved. Normals
    // can't use the matrix of the points: if x is doubled, the edge (1,-1,0) becomes (2,-1,0), and
    // its normal (1,1,0) has to turn towards (0.5,1,0), not (2,1,0), to stay perpendicular.
    const vxMatrix<T, 4, 4> normalMatrix = matrix.GetNormalMatrix();
    std::vector<Point>& points = this->m_points.Write();
    std::vector<Point>& normals = this->m_normals.Write();
    std::vector<Triangle>& triangles = this->m_triangles.Write();

    for (Point& point : points)
        point.Transform(matrix);
    for (Point& normal : normals)
        normal.Transform(normalMatrix, true);
    for (Triangle& triangle : triangles)
        triangle.normal.Transform(normalMatrix, true);
}

template <class T>
void vxTMesh<T>::CopyInto(vxTMesh<float>& target) const
    requires std::same_as<T, double>
{
    std::vector<vxTPoint3d<float>> points;
    points.reserve(this->GetPoints().size());
    for (const Point& point : this->GetPoints())
        points.push_back(ToFloat(point));

    std::vector<vxTPoint3d<float>> normals;
    normals.reserve(this->GetNormals().size());
    for (const Point& normal : this->GetNormals())
        normals.push_back(ToFloat(normal));

    std::vector<MeshTriangle<float>> triangles;
    triangles.reserve(this->GetNumberOfTriangles());
    // The indices carry over because no points are united, not even where two doubles round to the
    // same float.
    for (const Triangle& triangle : this->GetTriangles())
        triangles.push_back({triangle.points, triangle.normals, ToFloat(WithoutTraces(triangle.normal))});

    target.Replace(std::move(points), std::move(triangles), std::move(normals));
    target.SetUnits(this->GetUnits(), true);
}

template <class T>
vx3dBoundingBox<T> vxTMesh<T>::ComputeBoundingBox() const
{
    const std::vector<Point>& points = this->GetPoints();
    std::vector<char> isUsed(points.size()); // six triangles use a point, which is looked at only once
    // Corners index isUsed directly, so each must be below the number of points.
    for (const Triangle& triangle : this->GetTriangles())
        for (const std::uint32_t corner : triangle.points)
            isUsed[corner] = 1;

    // With 4 points and the one triangle 0, 1, 2, point 3 is passed over. Without triangles the
    // box stays as constructed.
    vx3dBoundingBox<T> box;
    for (std::size_t index = 0; index < points.size(); ++index)
        if (isUsed[index] != 0)
            box.Extend(points[index]);
    return box;
}

template class vxTMesh<float>;
template class vxTMesh<double>;

} // namespace cadcam
