#pragma once

#include <engines/verifier/core/Block.h>
#include <engines/verifier/core/Sweep.h>

/// The work that is done for every cut, for eight places at a time.
namespace verifier
{

constexpr std::size_t RowLength = 8;
using Row = std::array<float, RowLength>;

struct Places
{
    alignas(32) Row x;
    alignas(32) Row y;
    alignas(32) Row z;
};

/// Bounds of the distance around some place, as in Nearest.
struct Plane
{
    float low;
    std::array<float, 3> gradient;
};

/// The same for eight places.
struct Bounds
{
    alignas(32) Row value;
    alignas(32) Row low;
    alignas(32) std::array<Row, 3> gradient;

    [[nodiscard]] Plane GetPlane(std::size_t i) const noexcept
    {
        return {low[i], {gradient[0][i], gradient[1][i], gradient[2][i]}};
    }
};

/// Where a block lies, seen from the place from which sweeps are.
struct BlockPlace
{
    std::array<float, 3> corner;
    float cell;
    float band;   ///< as a length
    float margin; ///< more than rounding can falsify a distance
};

struct Carving
{
    /// @param tolerance how much the values may lie above the true ones
    using Measure = void (*)(const LocalSweep& sweep, const Places& places, float tolerance, Bounds& bounds);

    /// Whether all eight places lie at least as high above the plane as the heights tell.
    /// @param offsets of the places from that of the plane
    using IsAbove = bool (*)(const Plane& plane, const Places& offsets, const Row& heights);

    /// Lowers the depths where the sweep comes nearer. What lies below the plane isn't looked at.
    /// @param plane as seen from the corner of the block
    /// @returns whether anything has changed
    using Cut = bool (*)(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place, float tolerance,
                         Block& block);

    /// Whether the sweep comes deeper into material than the depth, or nearer to it by as much than its reach.
    ///
    /// A ball about a vertex, as large as its depth, holds nothing but material. So a body that is nearer to the vertex
    /// than that has entered the material, be it between vertices.
    using Touches = bool (*)(const LocalSweep& sweep, const BlockPlace& place, float tolerance, float depth,
                             const Block& block);

    Measure measure;
    IsAbove isAbove;
    Cut cut;
    Touches touches;
};

/// As fast as this processor can.
[[nodiscard]] const Carving& GetCarving() noexcept;
/// For any processor, with the same results.
[[nodiscard]] const Carving& GetPlainCarving() noexcept;

}
