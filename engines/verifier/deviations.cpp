/*
 * Finds how far the stock's surface lies from the target at the least and at the most, for each
 * move and for each tile of uncut surface. Tiles are searched on several threads, each into a
 * collection of its own, and these are merged at the end. A tile that is uncut is judged by the
 * stock's own triangles, any other by points of its surface, which are sorted by the cause they
 * carry.
 */
#include <engines/verifier/deviations.h>

#include <engines/verifier/DeviationSearch.h>
#include <engines/verifier/core/TileSurface.h>
#include <engines/verifier/core/parallel.h>

#include <limits>
#include <map>
#include <span>

namespace verifier
{
namespace
{

class AllDeviations
{
public:
    /// The one that has been found so far, or a new one. It stays where it is.
    [[nodiscard]] Deviation& Get(std::uint64_t group, std::uint32_t cause)
    {
        // Any finite distance is below the one and above the other, so the first one found
        // replaces both.
        constexpr double none = std::numeric_limits<double>::infinity();
        // For a known group nothing is inserted, and its first cause stays. A map never moves its
        // entries, so the reference outlasts later calls.
        return m_all.try_emplace(group, Deviation{cause, {none, {}}, {-none, {}}}).first->second;
    }

    void Add(const AllDeviations& others)
    {
        for (const auto& [group, deviation] : others.m_all)
        {
            Deviation& known = Get(group, deviation.cause);
            // Of equal distances the one that was added first stays.
            if (deviation.lowest.distance < known.lowest.distance)
                known.lowest = deviation.lowest;
            if (deviation.highest.distance > known.highest.distance)
                known.highest = deviation.highest;
        }
    }

    [[nodiscard]] std::vector<Deviation> GetAll() const
    {
        std::vector<Deviation> all;
        for (const auto& [group, deviation] : m_all)
            all.push_back(deviation);
        return all;
    }

private:
    std::map<std::uint64_t, Deviation> m_all;
};

/// Looks at the triangles that pass through the tile, cut off at its sides.
void LookAtUncut(const Field& field, const Index& tile, DeviationSearch& search, Deviation& deviation)
{
    const Lattice& lattice = field.GetLattice();
    constexpr int size = Lattice::TileSize;
    const Vector first = lattice.GetPlace({tile[0] * size, tile[1] * size, tile[2] * size});
    const Vector last = first + size * lattice.GetCell() * Vector{1, 1, 1};
    for (const std::uint32_t number : field.GetShape().GetNearFacets(tile))
    {
        const std::array<Vector, 3>& triangle = field.GetShape().GetFacet(number).GetCorners();
        std::vector<Vector> corners(triangle.begin(), triangle.end());
        // Two cuts for each axis, each working on what the last has left. A triangle may gain
        // corners by it or vanish, and as one that crosses several tiles is cut in each, every
        // tile answers for its own part only.
        for (const auto axis : cadcam::Axes<Vector>)
            corners = Clip(Clip(corners, axis, first.*axis, true), axis, last.*axis, false);
        search.LookAtPiece(corners, deviation);
    }
}

/// Looks at a point in every cell through which the surface passes.
void LookAtPoints(std::span<const SurfacePoint> points, std::uint64_t uncutGroup, DeviationSearch& search,
                  AllDeviations& deviations)
{
    std::uint32_t lastCause = NoCause;
    Deviation* deviation = nullptr;
    const auto look = [&](const SurfacePoint& point)
    {
        // Points in a row often share a cause, which saves looking up the group again. The null
        // check is needed because the first point may have NoCause, with which lastCause begins.
        if (deviation == nullptr || point.cause != lastCause)
        {
            const bool isUncut = (point.cause & StockCause) != 0 || point.cause == NoCause;
            // A move has one entry for the whole tile, while all stock causes and NoCause share
            // the tile's uncut group.
            deviation = &deviations.Get(isUncut ? uncutGroup : point.cause, isUncut ? StockCause : point.cause);
            lastCause = point.cause;
        }
        search.Look(point.place, *deviation);
    };
    // With some of them known from all over the tile, hardly any other is worse.
    constexpr std::size_t step = 61;
    // Of 200 points, this takes 0, 61, 122 and 183. The second loop takes all, these included.
    for (std::size_t i = 0; i < points.size(); i += step)
        look(points[i]);
    for (const SurfacePoint& point : points)
        look(point);
}

} // namespace

std::vector<Deviation> FindDeviations(const Stock& stock, const Target& target, const HarmlessDistances& harmless)
{
    const Field& field = stock.GetField();
    const Lattice& lattice = field.GetLattice();
    std::vector<std::size_t> tiles;
    for (std::size_t number = 0; number < lattice.GetTileCount(); ++number)
        if (MayHaveSurface(field, lattice.GetTile(number)))
            tiles.push_back(number);

    // One for each tile rather than each thread, so that nothing is shared while the threads run
    // and the merging follows the order of the tiles.
    std::vector<AllDeviations> found(tiles.size());
    const auto makeWorker = [&]
    {
        return [&, builder = TileSurfaceBuilder(stock, SurfaceStyle())](std::size_t i) mutable
        {
            const Index tile = lattice.GetTile(tiles[i]);
            // Holds the tile's number, so uncut surface is reported tile by tile, whereas a move's
            // group is its own number and brings its finds from all tiles together. The sum is
            // made in 64 bits to leave room for many tiles.
            const std::uint64_t uncutGroup = std::uint64_t{StockCause} + tiles[i];
            DeviationSearch search(target, harmless, lattice.GetCell());
            if (IsUncut(field, tile))
                LookAtUncut(field, tile, search, found[i].Get(uncutGroup, StockCause));
            else
                LookAtPoints(builder.FindPoints(tile), uncutGroup, search, found[i]);
        };
    };
    ForEachInParallel(tiles.size(), stock.GetThreadCount(), makeWorker);

    AllDeviations all;
    for (const AllDeviations& part : found)
        all.Add(part);
    return all.GetAll();
}

}
