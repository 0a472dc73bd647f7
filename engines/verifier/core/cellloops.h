#pragma once

#include <array>
#include <bit>
#include <cstdint>

/// How the surface passes through a cell of the lattice, by which of its corners lie in the material.
///
/// Corners are numbered x + 2 y + 4 z. Edges are numbered by their axis first: 4 axis + u + 2 v, where u and v tell on
/// which side of the cell the edge lies along the next two axes, in the order x, y, z, x.
namespace verifier
{

constexpr std::size_t CellEdges = 12;

/// Each sheet of the surface leaves the cell along a loop of edges, and gets a vertex of its own. Where it isn't clear
/// how a side of the cell is divided, pieces of material stay apart: both cells at that side then see the same.
struct CellLoops
{
    static constexpr std::uint8_t None = 0xFF;

    std::uint8_t count = 0;
    std::array<std::uint8_t, CellEdges> loopOfEdge{}; ///< None for edges that the surface doesn't cross
    std::uint16_t crossedEdges = 0;                   ///< a bit for each of the others
};

/// @param material a bit for each corner that lies in it
[[nodiscard]] const CellLoops& GetCellLoops(std::uint8_t material) noexcept;

/// How many of the three edges at the first corner the surface crosses.
[[nodiscard]] constexpr std::size_t CountFirstCrossings(std::uint8_t material) noexcept
{
    constexpr unsigned next = 0b10110;
    return static_cast<std::size_t>(std::popcount(((material & 1) != 0 ? ~unsigned{material} : material) & next));
}

/// The corners at the ends of an edge, the lower one first.
[[nodiscard]] constexpr std::array<std::size_t, 2> GetEdgeCorners(std::size_t edge) noexcept
{
    const std::size_t axis = edge / 4;
    const std::size_t u = edge % 2;
    const std::size_t v = edge / 2 % 2;
    const std::size_t first = u << (axis + 1) % 3 | v << (axis + 2) % 3;
    return {first, first | std::size_t{1} << axis};
}

}
