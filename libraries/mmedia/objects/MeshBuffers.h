#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <array>
#include <cstdint>
#include <vector>

namespace mmedia
{

/// A surface as graphics cards take it: one list of vertices, and two lists of indices into it.
struct MeshBuffers
{
    using Point = cadcam::vxTPoint3d<float>;
    using Mesh = cadcam::vxTMesh<float>;

    struct Vertex
    {
        Point position;
        Point normal; ///< of length 1, or 0 where the surface has none
    };

    std::vector<Vertex> vertices;
    std::vector<std::array<std::uint32_t, 3>> triangles;
    std::vector<std::array<std::uint32_t, 2>> lines; ///< the edges to be seen, each once

    /// From outside only fronts are seen: every triangle has neighbours at all sides, and each connected part encloses
    /// what lies behind it. False when that isn't known.
    bool isClosed = false;
};

/// A surface that looks round where triangles meet at no more than the angle, and has an edge elsewhere.
///
/// Triangles without area and those that are there twice are left out. The others are turned over where they must be
/// for neighbours to have their front on the same side; each connected part follows its first triangle. A mesh that
/// brings normals for its corners keeps them, and the order of its triangles' corners.
/// @param smoothingAngle degrees, below 90
/// @param withLines whether to look for edges: where the surface ends, or turns by 20 to 160 degrees
[[nodiscard]] MeshBuffers MakeSmoothBuffers(const MeshBuffers::Mesh& mesh, double smoothingAngle, bool withLines);

/// Every triangle is lit by its face normal alone. Without lines.
[[nodiscard]] MeshBuffers MakeFlatBuffers(const MeshBuffers::Mesh& mesh);

} // namespace mmedia
