#pragma once

#include <cadcam/curves/vx3dObject.h>
#include <cadcam/mesh/vxContainerMesh.h>

#include <concepts>

namespace cadcam
{

/// The triangle mesh that everything passes around, in float (what is shown and checked) or double (what is
/// calculated).
///
/// Copies are cheap: they share their lists until one of them changes. A mesh belongs to one thread at a time; several
/// may read it once its bounding box has been asked for.
template <class T>
class ROVAN_API vxTMesh : public vxContainerMesh<T>, public vx3dObject<T>
{
public:
    using typename vxContainerMesh<T>::Point;
    using typename vxContainerMesh<T>::Triangle;
    using Units = measures::vxMeasurable::Units;

    explicit vxTMesh(Units units);
    vxTMesh(std::vector<Point> points, std::vector<Triangle> triangles, Units units);
    explicit vxTMesh(const vxContainerMesh<T>& container);

    void AcceptVisitor(vx3dObjectVisitor<T>& visitor) const override;

    /// Encloses the corners of all triangles; points that no triangle uses don't count.
    [[nodiscard]] const vx3dBoundingBox<T>& GetBoundingBox() const override;

    /// Spares the search when the caller has gathered the box along the way. It is believed until the mesh changes, and
    /// not at all while somebody may write to points or triangles through a reference (see EditPoints).
    void SetBoundingBox(const vx3dBoundingBox<T>& box);

    /// Works on the points and triangles of the caller, who may change them later.
    /// @throws misc::vxException "Accessing VX_NULL pointer" for a list that isn't there
    void SetMeshData(misc::vxAutoPointer<std::vector<Point>> points,
                     misc::vxAutoPointer<std::vector<Triangle>> triangles)
    {
        this->SetPointsAndTriangles(points, triangles);
    }

    /// Moves the points, and turns the normals with them without making them unit vectors.
    /// @throws misc::vxMathException SingularMatrix for a matrix that flattens the mesh, which then stays as it is
    void Transform(const vxMatrix<T, 4, 4>& matrix);

    /// Makes the other mesh a float copy of this one; it keeps its own precision.
    void CopyInto(vxTMesh<float>& target) const
        requires std::same_as<T, double>;

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const;

    mutable vx3dBoundingBox<T> m_boundingBox;
    mutable std::uint64_t m_boxedPoints = 0; ///< stamps of the lists that the box was made from
    mutable std::uint64_t m_boxedTriangles = 0;
};

extern template class vxTMesh<float>;
extern template class vxTMesh<double>;

} // namespace cadcam
