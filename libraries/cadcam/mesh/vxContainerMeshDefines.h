#pragma once

#include <cadcam/mesh/MeshList.h>
#include <cadcam/values/vxTPoint3d.h>

#include <array>
#include <concepts>
#include <cstdint>

namespace cadcam
{

/// Three corners of a mesh, counter-clockwise for who looks against the face normal.
template <class T>
struct ROVAN_API MeshTriangle
{
    static constexpr std::int32_t NoNormal = -1;

    std::array<std::uint32_t, 3> points{};                                ///< indices into the mesh's points
    std::array<std::int32_t, 3> normals = {NoNormal, NoNormal, NoNormal}; ///< indices into the mesh's normals
    vxTPoint3d<T> normal;                                                 ///< of the face; its length says nothing

    bool operator==(const MeshTriangle&) const = default;

    /// @throws misc::vxIdxRangeException for a corner above 2
    [[nodiscard]] std::uint32_t GetVertexIndex(unsigned corner) const;

    /// The triangle for a mesh that numbers its points otherwise and has that many normals before those of this one.
    template <std::invocable<std::uint32_t> NewIndex>
    [[nodiscard]] MeshTriangle Renumber(const NewIndex& getNewIndex, std::size_t normalsBefore) const
    {
        MeshTriangle renumbered = *this;
        for (std::uint32_t& point : renumbered.points)
            point = getNewIndex(point);
        for (std::int32_t& index : renumbered.normals)
            if (index > NoNormal)
                index += static_cast<std::int32_t>(normalsBefore);
        return renumbered;
    }
};

/// The data of a mesh in float or double: points, triangles that name them, and normals of corners, which most meshes
/// do without. On its own it collects triangles for a mesh to come.
template <class T>
class ROVAN_API vxContainerMeshDefines
{
public:
    using Point = vxTPoint3d<T>;
    using Triangle = MeshTriangle<T>;

    /// The precision of every new vxTMesh.
    static constexpr T DefaultPrecision = std::same_as<T, float> ? T(1e-6) : T(1e-12);

    /// Points closer than the precision in every coordinate count as one when triangles are added or meshes merged.
    explicit vxContainerMeshDefines(T precision) : m_precision(precision) {}
    vxContainerMeshDefines(const vxContainerMeshDefines&) = default;
    vxContainerMeshDefines(vxContainerMeshDefines&&) noexcept = default;
    vxContainerMeshDefines& operator=(const vxContainerMeshDefines& other)
    {
        if (this == &other) // which goes on working on the same lists as others
            return *this;
        return *this = vxContainerMeshDefines(other); // all or nothing
    }
    vxContainerMeshDefines& operator=(vxContainerMeshDefines&&) noexcept = default;
    ~vxContainerMeshDefines() = default;

    /// The same points, triangles, normals and precision.
    bool operator==(const vxContainerMeshDefines& other) const;

    [[nodiscard]] T GetPrecision() const noexcept { return m_precision; }
    [[nodiscard]] std::size_t GetNumberOfTriangles() const { return GetTriangles().size(); }

    [[nodiscard]] const std::vector<Point>& GetPoints() const { return m_points.Read(); }
    [[nodiscard]] const std::vector<Triangle>& GetTriangles() const { return m_triangles.Read(); }
    [[nodiscard]] const std::vector<Point>& GetNormals() const { return m_normals.Read(); }

    /// For writers, who may keep the reference until the mesh is assigned to or gets the lists of another. Since they
    /// may write at any time, every later copy of this mesh copies the list, and its bounding box is worked out at
    /// every call; the copies are free of this. Whoever has finished lists hands them over with Replace.
    [[nodiscard]] std::vector<Point>& EditPoints() { return m_points.HandOut(); }
    [[nodiscard]] std::vector<Triangle>& EditTriangles() { return m_triangles.HandOut(); }
    [[nodiscard]] std::vector<Point>& EditNormals() { return m_normals.HandOut(); }

    /// These lead from element to element: those of a const mesh can be read, those of others also written.
    [[nodiscard]] auto GetPointsBegin() const { return GetPoints().begin(); }
    [[nodiscard]] auto GetPointsBegin() { return EditPoints().begin(); }
    [[nodiscard]] auto GetPointsEnd() const { return GetPoints().end(); }
    [[nodiscard]] auto GetPointsEnd() { return EditPoints().end(); }
    [[nodiscard]] auto GetNormalsBegin() const { return GetNormals().begin(); }
    [[nodiscard]] auto GetNormalsBegin() { return EditNormals().begin(); }
    [[nodiscard]] auto GetNormalsEnd() const { return GetNormals().end(); }
    [[nodiscard]] auto GetNormalsEnd() { return EditNormals().end(); }

    /// For another mesh that is to work on the same lists, and for their stamps.
    [[nodiscard]] const MeshList<Point>& GetPointList() const noexcept { return m_points; }
    [[nodiscard]] const MeshList<Triangle>& GetTriangleList() const noexcept { return m_triangles; }
    [[nodiscard]] const MeshList<Point>& GetNormalList() const noexcept { return m_normals; }

    /// Adds the triangle with three points of its own, unless it has no area.
    /// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38
    void AddTriangle(const Point& p0, const Point& p1, const Point& p2, const Point& faceNormal);
    void AddTriangle(const Point& p0, const Point& p1, const Point& p2);

    /// False when corners coincide, lie on one line or have no place at all (not a number).
    /// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38
    [[nodiscard]] bool IsValidTriangle(const Point& p0, const Point& p1, const Point& p2) const;

    /// Adds all that the other has, and unites nothing.
    void Append(const vxContainerMeshDefines& other);

    /// Puts new content in the place of the old, also for the meshes that work on the same lists.
    void Replace(std::vector<Point> points, std::vector<Triangle> triangles, std::vector<Point> normals);

protected:
    /// @throws std::length_error for more than the indices of a triangle can name
    static void CheckSizes(std::size_t points, std::size_t normals);

    MeshList<Triangle> m_triangles;
    MeshList<Point> m_points;
    MeshList<Point> m_normals;
    T m_precision;
};

extern template struct MeshTriangle<float>;
extern template struct MeshTriangle<double>;
extern template class vxContainerMeshDefines<float>;
extern template class vxContainerMeshDefines<double>;

} // namespace cadcam
