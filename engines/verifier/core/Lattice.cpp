/*
 * Lays a grid of tiles around a room and converts between tile numbers, indices, places and boxes.
 * The constructor fixes origin, cell and tile counts, on which all the rest relies. Boxes are
 * first turned into ranges of vertices, clamped to the grid, and from these into ranges of tiles.
 */
#include <engines/verifier/core/Lattice.h>
#include <engines/verifier/core/VerifierException.h>

#include <cmath>

namespace verifier
{
namespace
{

constexpr double MarginInCells = 2.4421;
constexpr double MostTiles = 30e6;

} // namespace

Lattice::Lattice(const cadcam::BoundingBox<Vector>& room, double cell)
    : m_origin(room.min - MarginInCells * cell * Vector{1, 1, 1}), m_cell(cell)
{
    double tileCount = 1;
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        const double size = room.max.*cadcam::Axes<Vector>[axis] - room.min.*cadcam::Axes<Vector>[axis];
        // The 1 is there because n cells need n + 1 vertices. A size of 100 cells gives 105.8842 /
        // 32, so 4 tiles.
        const double tiles = std::ceil((size / cell + 2 * MarginInCells + 1) / TileSize);
        tileCount *= tiles;
        // Negated, so that NaN throws as well. It must come before the cast: the limit keeps
        // counts, and vertices along an axis, within int.
        if (!(cell > 0) || !(size >= 0) || !(tileCount <= MostTiles))
            throw VerifierException(codes::TooManyCells);
        m_tileCounts[axis] = static_cast<int>(tiles);
    }
}

Index Lattice::GetTile(std::size_t number) const noexcept
{
    // Undoes GetNumber: with counts 4, 3, 2, number 17 is tile (1, 1, 1).
    const int rest = static_cast<int>(number);
    return {rest % m_tileCounts[0], rest / m_tileCounts[0] % m_tileCounts[1], rest / m_tileCounts[0] / m_tileCounts[1]};
}

Vector Lattice::GetTileCentre(const Index& tile) const noexcept
{
    // Midway between vertices 0 and 31, so 15.5.
    constexpr double half = (TileSize - 1) / 2.0;
    return m_origin + m_cell * Vector{tile[0] * TileSize + half, tile[1] * TileSize + half, tile[2] * TileSize + half};
}

bool Lattice::HasPlaceFor(const cadcam::BoundingBox<Vector>& box) const noexcept
{
    const double margin = 1.5 * m_cell; // the surface needs whole cells on both sides
    bool isInside = true;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const auto axis = cadcam::Axes<Vector>[i];
        isInside &= box.min.*axis >= m_origin.*axis + margin &&
                    box.max.*axis <= m_origin.*axis + (m_tileCounts[i] * TileSize - 1) * m_cell - margin;
    }
    return isInside;
}

std::array<Index, 2> Lattice::FindVertices(const cadcam::BoundingBox<Vector>& box) const noexcept
{
    std::array<Index, 2> range{};
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        const auto coordinate = cadcam::Axes<Vector>[axis];
        const double first = std::ceil((box.min.*coordinate - m_origin.*coordinate) / m_cell);
        const double last = std::floor((box.max.*coordinate - m_origin.*coordinate) / m_cell);
        const double end = m_tileCounts[axis] * TileSize;
        // In this order, so that a box at a place that is none has no vertices.
        range[0][axis] = static_cast<int>(std::max(0.0, std::min(end, first)));
        // From 5.2 to 9.7 cells gives 6 to 9. A box wholly before the grid gives 0 and -1.
        range[1][axis] = static_cast<int>(std::max(-1.0, std::min(end - 1, last)));
    }
    return range;
}

std::array<Index, 2> Lattice::FindTiles(const cadcam::BoundingBox<Vector>& box) const noexcept
{
    auto [first, last] = FindVertices(box);
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        first[axis] /= TileSize;
        // Division rounds towards zero: -1 / 32 would be 0, the first tile.
        last[axis] = last[axis] < 0 ? -1 : last[axis] / TileSize;
    }
    return {first, last};
}

}
