#pragma once

#include <engines/collision/core/Triangle.h>
#include <engines/collision/core/twins.h>

#include <cadcam/mesh/vxTMesh.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

/// The parts of a mesh that hang together. Solids that only have corners or edges in common are parts by themselves.
struct LoosePieces
{
    /// For triangles that enclose nothing by themselves: those of open pieces, the second of two in the same place, and
    /// those of solids that were drawn from both sides.
    static constexpr std::uint32_t None = ~std::uint32_t{0};

    std::vector<std::uint32_t> enclosedBy;         ///< for each triangle the piece whose inside it bounds, or None
    std::vector<cadcam::vxTPoint3d<float>> points; ///< one of all that hangs together, be it several solids
    std::vector<bool> isClosed;                    ///< for each piece
    std::vector<bool> areTwoSided;                 ///< for each piece: drawn again from the other side
    std::vector<std::uint32_t> copies;             ///< triangles that were drawn again
    bool areUnclear = false;                       ///< solids may have been told apart wrongly
    std::vector<std::uint32_t> turned;             ///< triangles that face another way than their neighbours

    /// Of closed pieces: solids that were drawn from both sides, or walls between others. They come in two lots; the
    /// second ones were drawn again, or lie where two of the first meet.
    std::array<std::vector<TwinSheet>, 2> twinSheets;

    std::vector<std::uint32_t> open; ///< triangles of open pieces. Lone points and lines aren't among them.

    /// Whether all that there is encloses something by itself.
    [[nodiscard]] bool IsPlain() const noexcept
    {
        return std::ranges::find(isClosed, true) != isClosed.end() && open.empty() && twinSheets[0].empty() &&
               twinSheets[1].empty();
    }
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
