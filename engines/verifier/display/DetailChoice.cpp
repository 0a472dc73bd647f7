/*
 * Gathers the areas that ask for more than level 1 into one box, then tries ever coarser tiles
 * until their number is bearable. The box is fixed before the first try, so that just the tile
 * size changes from one to the next. The answer is empty when no area asks for detail, when the
 * box has nothing in common with the lattice, or when even the last try has too many tiles.
 */
#include <engines/verifier/display/DetailChoice.h>

#include <algorithm>
#include <cmath>
#include <vector>

namespace verifier
{
namespace
{

/// How many tiles may have a surface that is seen, and how many there may be in all.
constexpr std::size_t MostShownTiles = 600;
constexpr double MostTiles = 20000;

using Areas = std::span<const VerifierUtil::RefineRegion>;

/// Within the box.
/// @param size of a tile
std::size_t CountTiles(const Areas& areas, const cadcam::BoundingBox<Vector>& box, double size)
{
    std::vector<Index> tiles;
    for (const VerifierUtil::RefineRegion& area : areas)
    {
        std::array<Index, 2> range{};
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto axis = cadcam::Axes<Vector>[i];
            const auto getTile = [&](const cadcam::vxTPoint3d<float>& place)
            {
                // Areas may reach beyond the box, which ends with the lattice. Clamping puts such
                // ends into its outermost tiles: with tiles of 4 and a box from 10 to 30, a place
                // at 5 gets tile 0, and one at 19 gets tile 2.
                const double inBox = std::clamp(Vector(place).*axis, box.min.*axis, box.max.*axis) - box.min.*axis;
                return static_cast<int>(inBox / size);
            };
            range[0][i] = getTile(area.box.min);
            range[1][i] = getTile(area.box.max);
        }
        ForEachIndex(range[0], range[1], [&](const Index& tile) { tiles.push_back(tile); });
    }
    // Areas that overlap list the same tile repeatedly, and it must count once.
    std::ranges::sort(tiles);
    const auto repeated = std::ranges::unique(tiles);
    return tiles.size() - repeated.size();
}

} // namespace

std::optional<DetailChoice> ChooseDetail(const Lattice& lattice, Areas all)
{
    std::vector<VerifierUtil::RefineRegion> areas;
    cadcam::BoundingBox<Vector> box;
    int finest = 1;
    for (const VerifierUtil::RefineRegion& area : all)
    {
        if (area.level <= 1 || !area.box.IsInitialized())
            continue;
        for (const auto& corner : {area.box.min, area.box.max})
            box.Extend(Vector(corner));
        finest = std::max(finest, area.level);
        areas.push_back(area);
    }
    if (finest == 1)
        return {};
    box.Inflate(lattice.GetCell() * Vector{1, 1, 1});
    const auto& [x, y, z] = lattice.GetTileCounts();
    const Vector end = lattice.GetPlace({x * Lattice::TileSize, y * Lattice::TileSize, z * Lattice::TileSize});
    for (const auto axis : cadcam::Axes<Vector>)
    {
        box.min.*axis = std::max(box.min.*axis, lattice.GetPlace({0, 0, 0}).*axis);
        box.max.*axis = std::min(box.max.*axis, end.*axis);
        if (!(box.min.*axis < box.max.*axis))
            return {};
    }

    // Halving rounds down: after 5 comes 2, and then the end.
    for (int fineness = finest; fineness > 1; fineness /= 2)
    {
        const double size = Lattice::TileSize * lattice.GetCell() / fineness;
        // Two more along each axis make up for the fraction and for tiles at the ends. This
        // product is checked first, as it is cheap and keeps CountTiles from listing huge numbers
        // of tiles.
        const Vector counts = 1 / size * (box.max - box.min) + Vector{2, 2, 2};
        if (counts.x * counts.y * counts.z <= MostTiles && CountTiles(areas, box, size) <= MostShownTiles)
            return DetailChoice{box, fineness};
    }
    return {};
}

}
