#pragma once

#include <engines/collision/core/Triangle.h>

#include <cstdint>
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

    /// Lone points and lines are none, nor are one or two stray triangles beside closed pieces.
    bool hasOpenSurface = false;
};

/// Corners are the same when their coordinates are. A piece is closed when each edge is passed as often one way as the
/// other: then every point is either inside or outside, whatever else is wrong with the triangles. Where that only
/// fails because neighbours face different ways, they are turned. Cracks as narrow as rounding leaves them don't count.
[[nodiscard]] LoosePieces FindLoosePieces(std::vector<Triangle>& triangles);

}
