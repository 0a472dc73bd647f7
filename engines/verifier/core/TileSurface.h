#pragma once

#include <engines/verifier/core/ListStore.h>
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/fitvertex.h>

#include <functional>

namespace verifier
{

/// A cell of the lattice through which the surface passes. A tile has those that begin at its vertices.
///
/// A mesh needs millions of them, so they are as small as can be.
struct [[gnu::packed]] SurfaceCell
{
    static constexpr std::uint32_t MostNumbers = std::uint32_t{1} << 15;
    static constexpr std::uint32_t MostVertices = std::uint32_t{1} << 17; ///< of a tile: a cell has four at most

    std::uint32_t number : 15; ///< x + 32 y + 1024 z of the first corner within the tile
    std::uint32_t vertex : 17; ///< its point; of a cell with several, the first place in their list
    std::uint8_t material = 0; ///< a bit for each corner that lies in it, as for GetCellLoops

    SurfaceCell(std::size_t cell, std::uint8_t corners) noexcept
        : number(cell % MostNumbers), vertex(0), material(corners)
    {
    }
};
static_assert(sizeof(SurfaceCell) == 5);

/// How a surface is to be made.
struct SurfaceStyle
{
    /// How far the surface may run from a plane where its vertices are joined to a single one. With 0, they are joined
    /// only where it is as good as plane.
    double tolerance = 0;

    /// For pictures: each crossing is told, and vertices are only joined within the same label and where light shows no
    /// edge. One label for each move, in their order; what hasn't been cut has 0.
    const std::vector<std::uint32_t>* labels = nullptr;

    /// The cosine between normals from which on a picture shows no edge.
    double smoothCosine = 1;

    /// For pictures in which nobody could see a tenth of a cell: where the surface is smooth, its vertices follow from
    /// the depths, which takes a fraction of the time.
    bool isFromDepths = false;

    /// How many cells a joined piece of the tile may be wide; empty for all of them.
    std::function<int(const Index& tile)> getLargestPiece = {};

    [[nodiscard]] std::uint32_t GetLabel(std::uint32_t cause) const
    {
        return (cause & StockCause) != 0 || cause == NoCause ? 0 : (*labels)[cause - 1];
    }
};

/// Where the surface crosses an edge of the lattice, for pictures.
struct EdgeLook
{
    cadcam::vxTPoint3d<float> normal;
    std::uint32_t cause;
};

/// The vertices of the stock's mesh within a tile.
///
/// Where the whole surface in a tile is flat, it has a single point. Then only those cells are kept that have
/// neighbours in the tiles before this one: all others make no triangles.
template <template <class> class List>
struct SurfaceLists
{
    static constexpr std::size_t LineCount = std::size_t{Lattice::TileSize} * Lattice::TileSize;

    List<SurfaceCell> cells;      ///< in ascending order
    List<std::uint8_t> crossings; ///< where the edges at their first corners are crossed, in 1/255, by cell and axis
    List<std::uint16_t>
        lines; ///< the first cell of each line along x, between those of the first and the last cell; and the end
    List<std::uint32_t> vertices; ///< the point for each loop of the cells with several
    List<cadcam::vxTPoint3d<float>> points;

    // Only for pictures

    List<cadcam::vxTPoint3d<float>> normals; ///< for each point; none where an edge passes
    List<EdgeLook> looks;                    ///< of these crossings

    [[nodiscard]] bool IsFlat() const noexcept { return points.size() == 1; }
};

template <class T>
using GrowingList = std::vector<T>;
using GrowingSurface = SurfaceLists<GrowingList>;

template <class T>
using KeptList = std::span<const T>;

/// One that doesn't change any more.
struct TileSurface : SurfaceLists<KeptList>
{
    TileSurface() = default;
    /// @param store must outlive this, as the other one
    TileSurface(const GrowingSurface& surface, ListStore& store, ListStore& pointStore);

    /// Takes the same points from somewhere else, where they stay.
    void UsePoints(std::span<const cadcam::vxTPoint3d<float>> others) noexcept
    {
        points = others;
        m_pointMemory.reset();
    }

private:
    ListStore::Memory m_memory;
    ListStore::Memory m_pointMemory; ///< apart, since a mesh has them, too
};

/// Whether anything of the surface may lie in cells of the tile.
[[nodiscard]] bool MayHaveSurface(const Field& field, const Index& tile);

/// The number of the last change that may have moved the surface in the tile's cells; 0 when none has.
[[nodiscard]] std::uint32_t FindLastChange(const Field& field, const Index& tile);

[[nodiscard]] inline bool IsUncut(const Field& field, const Index& tile)
{
    return FindLastChange(field, tile) == 0;
}

/// A plane of the uncut stock within a tile.
struct UncutPlane
{
    Vector point;        ///< in the middle
    std::uint32_t facet; ///< one of those that lie on it
};

/// @returns nothing unless it was all of the surface that the cells of the tile had before anything was cut
[[nodiscard]] std::optional<UncutPlane> FindFormerPlane(const Field& field, const Index& tile);

/// The same where it still is.
[[nodiscard]] inline std::optional<UncutPlane> FindUncutPlane(const Field& field, const Index& tile)
{
    return IsUncut(field, tile) ? FindFormerPlane(field, tile) : std::nullopt;
}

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
    /// @param style whose labels must outlive the builder
    TileSurfaceBuilder(const Stock& stock, const SurfaceStyle& style);
    ~TileSurfaceBuilder();
    TileSurfaceBuilder(TileSurfaceBuilder&&) noexcept;

    /// @returns what lasts until the next call
    [[nodiscard]] const GrowingSurface& Build(const Index& tile);

    /// One in each cell through which the surface passes, also where it is flat.
    [[nodiscard]] std::vector<SurfacePoint> FindPoints(const Index& tile);

private:
    class Work;
    std::unique_ptr<Work> m_work;
};

}
