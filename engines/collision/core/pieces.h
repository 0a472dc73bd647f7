#pragma once

#include <engines/collision/core/Triangle.h>

#include <cadcam/mesh/vxTMesh.h>

#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

/// The parts of a mesh that hang together by common corners.
struct LoosePieces
{
    /// For triangles that enclose nothing: those of open pieces, and the second of two in the same place.
    static constexpr std::uint32_t None = ~std::uint32_t{0};

    std::vector<std::uint32_t> enclosedBy;         ///< for each triangle the piece whose inside it bounds, or None
    std::vector<cadcam::vxTPoint3d<float>> points; ///< one of each piece
    std::vector<bool> isClosed;                    ///< for each piece
    std::vector<std::uint32_t> turned;             ///< triangles that face another way than their neighbours

    /// Lone points and lines are none, nor are one or two stray triangles beside closed pieces.
    bool hasOpenSurface = false;
};

/// Corners are the same when their coordinates are. A piece is closed when each edge is passed as often one way as the
/// other: then every point is either inside or outside, whatever else is wrong with the triangles. Where that only
/// fails because neighbours face different ways, some are to be turned. Cracks as narrow as rounding leaves them don't
/// count.
/// @param triangles those of the mesh in their order, whichever corner is their first
[[nodiscard]] LoosePieces FindLoosePieces(const cadcam::vxTMesh<float>& mesh, std::span<const Triangle> triangles);

/// Makes neighbours face the same way.
void Turn(std::span<Triangle> triangles, const LoosePieces& pieces);

}
