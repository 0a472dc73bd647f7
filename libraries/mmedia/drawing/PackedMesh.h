#pragma once

#include <mmedia/objects/MeshBuffers.h>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace mmedia
{

/// A mesh as OpenGL gets it: in batches of so few vertices that indices of two bytes reach them all. It takes about
/// half as much memory as the MeshBuffers that it is made from.
class PackedMesh
{
public:
    struct Vertex
    {
        cadcam::vxTPoint3d<float> position;
        std::int16_t normal[4]; ///< 32767 stands for 1; the last one only fills the place
    };
    struct Range
    {
        std::size_t first = 0;
        std::size_t count = 0;
    };
    struct Batch
    {
        std::size_t firstVertex = 0; ///< from which the indices count
        Range triangles;             ///< in the list of indices, as the next
        Range edges;
    };

    explicit PackedMesh(const MeshBuffers& source);

    [[nodiscard]] const std::vector<Vertex>& GetVertices() const noexcept { return m_vertices; }
    [[nodiscard]] const std::vector<std::uint16_t>& GetIndices() const noexcept { return m_indices; }
    [[nodiscard]] const std::vector<Batch>& GetBatches() const noexcept { return m_batches; }

private:
    static constexpr std::size_t BatchVertices = 65536;

    using Triangles = std::vector<std::array<std::uint32_t, 3>>;
    using Lines = std::vector<std::array<std::uint32_t, 2>>;

    void PackTriangles(const Triangles& triangles);
    void PackEdges(const Lines& lines);
    void PackEdgesApart(const Lines& lines);

    void MakeRoom(std::size_t vertices);
    void StartBatch() { m_batches.push_back({m_vertices.size(), {m_indices.size(), 0}, {}}); }
    [[nodiscard]] std::uint16_t Place(std::uint32_t vertex);
    [[nodiscard]] std::uint16_t GetIndex(std::uint32_t vertex, const Batch& batch) const;
    [[nodiscard]] std::size_t FindBatch(std::uint32_t vertex) const;

    const MeshBuffers* m_source;         ///< only while it is packed, as the next
    std::vector<std::uint32_t> m_places; ///< where each vertex of the source was put last
    std::vector<Vertex> m_vertices;
    std::vector<std::uint16_t> m_indices;
    std::vector<Batch> m_batches;
};

} // namespace mmedia
