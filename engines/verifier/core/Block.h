#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace verifier
{

/// What stands at 4 x 4 x 4 vertices of the lattice, x fastest: how deep they lie in the material, below 0 in the air,
/// and what came nearest to them.
///
/// Of several that come equally near, the one with the lowest number counts. So the state depends on nothing but what
/// has been cut, not on the order in which it was worked out.
struct Block
{
    static constexpr int Size = 4;
    static constexpr std::size_t VertexCount = 64;

    using Depths = std::array<float, VertexCount>;
    using Causes = std::array<std::uint32_t, VertexCount>;

    alignas(32) Depths depths;
    alignas(32) Causes causes;
};

/// Numbers from 1 on are moves, those with this bit are triangles of the uncut stock.
constexpr std::uint32_t StockCause = 0x80000000U;

/// The cause of vertices so far from any surface that it doesn't matter.
constexpr std::uint32_t NoCause = 0;

/// Depths are cut off there, in cells. A surface point on an edge of the lattice lies within a cell of both its ends.
constexpr float Band = 1.25F;

}
