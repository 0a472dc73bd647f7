#include <cadcam/mesh/vxContainerMesh.h>

namespace cadcam
{

template <class T>
vxContainerMesh<T>::vxContainerMesh(Units units, T precision) : vxMeasurable(units), Defines(precision)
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
void vxContainerMesh<T>::SetPointsAndTriangles(const MeshList<Point>& points, const MeshList<Triangle>& triangles)
{
    MeshList<Point> sharedPoints = points.Share();
    this->m_triangles = triangles.Share();
    this->m_points = std::move(sharedPoints);
}

template <class T>
void vxContainerMesh<T>::Scale(Units, const double& factor)
{
    if (factor == 1)
        return;
    for (Point& point : this->m_points.Write())
        point = {static_cast<T>(point.x * factor), static_cast<T>(point.y * factor), static_cast<T>(point.z * factor)};
}

template class vxContainerMesh<float>;
template class vxContainerMesh<double>;

} // namespace cadcam
