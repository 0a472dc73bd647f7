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

/// What decides whether a sweep matters to eight cubes of vertices of one size, as lengths.
struct Cubes
{
    float half;      ///< their size
    float limit;     ///< as far as which distances matter
    float covered;   ///< how deep the middle of a cube must lie in the sweep so that all of it does
    float slack = 0; ///< how much the bounds may lie too high within them
};

/// A bit for each cube.
struct Reached
{
    unsigned near;    ///< the sweep may matter there
    unsigned covered; ///< all of it lies deep in the sweep
};

/// A sweep that may matter to a cube of vertices.
struct Candidate
{
    std::uint32_t sweep; ///< its place in a list
    float value;         ///< its distance from the middle of the cube
    Plane plane;         ///< a bound of the distance, from there
};

/// Where a block lies, seen from the place from which sweeps are.
struct BlockPlace
{
    std::array<float, 3> corner;
    float cell;
    float band;   ///< as a length
    float margin; ///< more than rounding can falsify a distance
};

struct TouchDepths
{
    float values;  ///< how much the distances may lie above the true ones
    float contact; ///< from which on a body touches
};

struct Carving
{
    /// @param tolerance how much the values may lie above the true ones
    using Measure = void (*)(const LocalSweep& sweep, const Places& places, float tolerance, Bounds& bounds);

    /// @param bounds at the middles of the cubes
    using Reach = Reached (*)(const Bounds& bounds, const Cubes& cubes);

    /// Drops those whose bound lies at least as high as the heights at all eight places. The others keep their order.
    /// @param offsets of the places from the middle of the cube
    /// @param kept a sweep that stays in any case
    /// @returns how many are left
    using DropAbove = std::size_t (*)(std::span<Candidate> candidates, const Places& offsets, const Row& heights,
                                      std::uint32_t kept);

    /// Lowers the depths where the sweep comes nearer. What lies below the plane isn't looked at.
    /// @param plane as seen from the corner of the block
    /// @returns whether anything has changed
    using Cut = bool (*)(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place, float tolerance,
                         Block& block);

    /// Whether the sweep comes deeper into material than the depth, or nearer to it by as much than its reach.
    ///
    /// A ball about a vertex, as large as its depth, holds nothing but material. So a body that is nearer to the vertex
    /// than that has entered the material, be it between vertices.
    /// @param plane as for Cut, of the sweep made larger by its reach
    using Touches = bool (*)(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place,
                             const TouchDepths& depths, const Block& block);

    /// Whether the lower end of a level sweep, which is flat, is what comes nearest to all of these places.
    using IsBelowEnd = bool (*)(const LocalSweep& sweep, const Places& places);

    Measure measure;
    Reach reach;
    DropAbove dropAbove;
    Cut cut;
    Touches touches;
    IsBelowEnd isBelowEnd;
};

/// The carving that is fastest on this processor.
[[nodiscard]] const Carving& GetCarving() noexcept;
/// For any processor, with the same results.
[[nodiscard]] const Carving& GetPlainCarving() noexcept;

}
