#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/fitvertex.h>

namespace verifier
{

/// A cell of the lattice through which the surface passes. A tile has those that begin at its vertices.
struct SurfaceCell
{
    std::uint16_t number;                  ///< x + 32 y + 1024 z of the first corner within the tile
    std::uint8_t material;                 ///< a bit for each corner that lies in it, as for GetCellLoops
    std::array<std::uint8_t, 3> crossings; ///< where the three edges at its first corner are crossed, in 1/255
    std::uint32_t firstLoop;               ///< place of its first vertex in TileSurface::vertices
};

/// The vertices of the stock's mesh within a tile.
///
/// Where the whole surface in a tile is flat, it has a single point. Then only those cells are kept that have
/// neighbours in the tiles before this one: all others make no triangles.
struct TileSurface
{
    static constexpr std::size_t LineCount = std::size_t{Lattice::TileSize} * Lattice::TileSize;

    std::vector<SurfaceCell> cells;      ///< in ascending order
    std::vector<std::uint16_t> lines;    ///< the first cell of each line along x, and the end
    std::vector<std::uint32_t> vertices; ///< the point for each loop of each cell
    std::vector<cadcam::vxTPoint3d<float>> points;

    [[nodiscard]] bool IsFlat() const noexcept { return points.size() == 1; }
};

/// Whether anything of the surface may lie in cells of the tile.
[[nodiscard]] bool MayHaveSurface(const Field& field, const Index& tile);

/// A point of the stock's surface, and what left it there.
struct SurfacePoint
{
    Vector place;
    std::uint32_t cause;
};

/// Finds the vertices of one tile after the other.
class TileSurfaceBuilder
{
public:
    /// @param tolerance how far the surface may run from a plane where its vertices are joined to a single one. With 0,
    /// they are joined only where it is as good as plane
    TileSurfaceBuilder(const Stock& stock, double tolerance);
    ~TileSurfaceBuilder();
    TileSurfaceBuilder(TileSurfaceBuilder&&) noexcept;

    [[nodiscard]] TileSurface Build(const Index& tile);

    /// One in each cell through which the surface passes, also where it is flat.
    [[nodiscard]] std::vector<SurfacePoint> FindPoints(const Index& tile);

private:
    class Work;
    std::unique_ptr<Work> m_work;
};

}
