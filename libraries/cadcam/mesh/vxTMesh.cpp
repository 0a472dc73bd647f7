#include <cadcam/mesh/vxTMesh.h>

namespace cadcam
{

template <class T>
vxTMesh<T>::vxTMesh(Units units) : vxContainerMesh<T>(units, DefaultPrecision)
{
}

template <class T>
vxTMesh<T>::vxTMesh(std::vector<Point> points, std::vector<Triangle> triangles, Units units)
    : vxContainerMesh<T>(std::move(points), std::move(triangles), units, DefaultPrecision)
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
    if (points != m_boxedPoints || triangles != m_boxedTriangles)
    {
        m_boundingBox = ComputeBoundingBox();
        m_boxedPoints = points;
        m_boxedTriangles = triangles;
    }
    return m_boundingBox;
}

template <class T>
void vxTMesh<T>::SetBoundingBox(const vx3dBoundingBox<T>& box)
{
    m_boxedPoints = this->m_points.GetStamp();
    m_boxedTriangles = this->m_triangles.GetStamp();
    m_boundingBox = box;
}

template <class T>
vx3dBoundingBox<T> vxTMesh<T>::ComputeBoundingBox() const
{
    const std::vector<Point>& points = this->GetPoints();
    vx3dBoundingBox<T> box;
    for (const Triangle& triangle : this->GetTriangles())
        for (const std::uint32_t corner : triangle.points)
            box.Extend(points[corner]);
    return box;
}

template class vxTMesh<float>;
template class vxTMesh<double>;

} // namespace cadcam
