#pragma once

#include <cadcam/mesh/vxContainerMeshDefines.h>

#include <misc/core/vxMeasurable.h>

namespace cadcam
{

/// Triangles with a unit of length, and what can be done to them. Meshes are passed around as vxTMesh.
///
/// The lists are the first base: only their assignment can fail, and then the units haven't changed yet.
template <class T>
class ROVAN_API vxContainerMesh : public vxContainerMeshDefines<T>, public measures::vxMeasurable
{
public:
    using Defines = vxContainerMeshDefines<T>;
    using typename Defines::Point;
    using typename Defines::Triangle;

    vxContainerMesh(Units units, T precision);
    vxContainerMesh(std::vector<Point> points, std::vector<Triangle> triangles, Units units, T precision);

    /// The same data in the same units.
    bool operator==(const vxContainerMesh& other) const = default;

    /// Empties the lists and keeps their memory for the next content.
    void Clear();

    /// Works on these very lists from now on, together with everybody who has them. The normals stay. Who changes the
    /// units of one mesh converts the numbers of all, but the others still report their old units.
    void SetPointsAndTriangles(const MeshList<Point>& points, const MeshList<Triangle>& triangles);

    /// Adds the other mesh and unites points that lie within the precision of each other. It finds them all only when
    /// both meshes are sorted, as SetWelded and Merge leave them.
    /// @throws misc::vxException DifferentMeshUnits for other units, DifferentMeshPrecision for another precision; both
    /// meshes then stay as they are
    void Merge(const vxContainerMesh& other);

    /// Adds the other mesh with points of its own, and works out the normals of its faces. A mesh without points adds
    /// nothing.
    /// @throws misc::vxException DifferentMeshUnits and DifferentMeshPrecision, as Merge
    void Append(const vxContainerMesh& other);

    /// Takes over the data with its points sorted by x, y and z, and those united that are no further apart than the
    /// distance in any coordinate. The units stay, and without triangles the precision, too.
    void SetWelded(const Defines& data, T distance = Defines::DefaultPrecision);

    /// @throws misc::vxException DifferentMeshUnits for other units, DifferentMeshPrecision for another precision
    void CheckMergeable(const vxContainerMesh& other) const;

    /// @throws misc::vxIdxRangeException for a triangle that isn't there and a corner above 2
    [[nodiscard]] const Point& GetTriangleVertex(std::size_t triangle, unsigned corner) const;

    /// @throws misc::vxIdxRangeException for a point that isn't there
    void SetPoint(std::size_t index, Point point, bool updateNormals);

    /// From the corners, without making them unit vectors.
    void ComputeTriangleNormal(std::size_t triangle);
    void ComputeTriangleNormals();
    void UpdateNormalsAroundPoint(std::size_t point);

protected:
    void Scale(Units newUnits, const double& factor) override;
};

extern template class vxContainerMesh<float>;
extern template class vxContainerMesh<double>;

} // namespace cadcam
