#pragma once

#include <mmedia/objects/PlacedTriangles.h>

namespace mmedia
{

/// Makes the triangles of a mesh share vertices, with one normal each, wherever the surface is to look round.
class SmoothSurface
{
public:
    /// @param smoothingAngle degrees
    SmoothSurface(const MeshBuffers::Mesh& mesh, double smoothingAngle);

    [[nodiscard]] MeshBuffers MakeBuffers(bool withLines);

private:
    using Point = MeshBuffers::Point;
    using Side = PlacedTriangles::Side;

    void RemoveRepeatedTriangles();
    [[nodiscard]] bool AreNeighboursAlike() const;
    void TurnNeighboursAlike();
    [[nodiscard]] std::vector<std::array<std::uint32_t, 3>> FindNeighbours() const;
    void TakeNormals(const MeshBuffers::Mesh& mesh);

    void MakeVerticesAt(std::uint32_t place, MeshBuffers& buffers);
    void GroupTriangles(std::span<const std::uint32_t> triangles);
    [[nodiscard]] bool LooksRound(std::uint32_t left, std::uint32_t right) const noexcept
    {
        return Dot(m_normals[left], m_normals[right]) >= m_smallestCosine;
    }
    void AppendLines(const std::vector<std::uint32_t>& firstVertices, MeshBuffers& buffers) const;

    PlacedTriangles m_triangles;
    float m_smallestCosine;
    std::vector<Point> m_normals; ///< of the triangles, with length 1

    /// Tells for each triangle around a place to which of its vertices it belongs.
    std::vector<std::uint32_t> m_groups;
    std::uint32_t m_groupCount = 0;
};

} // namespace mmedia
