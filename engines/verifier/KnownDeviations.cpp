#include <engines/verifier/KnownDeviations.h>

#include <engines/collision/rigidframes.h>
#include <engines/verifier/DeviationSearch.h>
#include <engines/verifier/core/NearSweeps.h>
#include <engines/verifier/core/TileSurface.h>
#include <engines/verifier/core/parallel.h>

#include <algorithm>
#include <limits>
#include <map>
#include <span>

namespace verifier
{
namespace
{

constexpr double Nowhere = std::numeric_limits<double>::infinity();

/// One for each move and, where nothing has been cut, for each tile.
class AllDeviations
{
public:
    /// The one that has been found so far, or a new one. It stays where it is.
    [[nodiscard]] Deviation& Get(std::uint32_t cause, std::size_t tile)
    {
        const std::uint64_t group = cause == StockCause ? std::uint64_t{StockCause} + tile : cause;
        return m_all.try_emplace(group, Deviation{cause, {Nowhere, {}}, {-Nowhere, {}}}).first->second;
    }

    void Add(std::span<const Deviation> others, std::size_t tile)
    {
        for (const Deviation& deviation : others)
        {
            Deviation& known = Get(deviation.cause, tile);
            if (deviation.lowest.distance < known.lowest.distance)
                known.lowest = deviation.lowest;
            if (deviation.highest.distance > known.highest.distance)
                known.highest = deviation.highest;
        }
    }

    /// But for those that are harmless everywhere.
    [[nodiscard]] std::vector<Deviation> GetAll() const
    {
        std::vector<Deviation> all;
        for (const auto& [group, deviation] : m_all)
            if (deviation.lowest.distance != Nowhere || deviation.highest.distance != -Nowhere)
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
        for (const auto axis : cadcam::Axes<Vector>)
            corners = Clip(Clip(corners, axis, first.*axis, true), axis, last.*axis, false);
        search.LookAtPiece(corners, deviation);
    }
}

/// The tool has left the place already where its last cut ended, such as the end of a slot from which it is then
/// lifted. Both moves come equally near to it, but for rounding.
/// @returns that cut, or the one that the point names
std::uint32_t FindFirstCause(const Stock& stock, const SurfacePoint& point)
{
    constexpr std::uint32_t MostBetween = 1000; // of other tools, or pieces of the move that were taken back
    Move standing = stock.GetMove(point.cause);
    standing.to = standing.from;
    const auto endsThere = [&](const Move& move)
    {
        return move.bodies == standing.bodies && AreFramesEqual(move.to, standing.from) &&
               move.turningLine.axis == standing.turningLine.axis;
    };
    const std::uint32_t first = point.cause - std::min(point.cause, MostBetween);
    std::uint32_t before = point.cause - 1;
    while (before > first && !endsThere(stock.GetMove(before)))
        --before;
    if (before == first)
        return point.cause;
    const double cell = stock.GetField().GetLattice().GetCell();
    const double rounding = 0.02 * cell;
    NearSweeps near(point.place, cell, cell); // where the surface has an edge, the point may lie beside both
    const auto measure = [&](const Move& move) { return near.Measure(near.Find(move, point.cause), {}).value; };
    return measure(standing) <= measure(stock.GetMove(point.cause)) + rounding ? before : point.cause;
}

/// Looks at a point in every cell through which the surface passes.
void LookAtPoints(const Stock& stock, std::span<const SurfacePoint> points, std::size_t tile, DeviationSearch& search,
                  AllDeviations& deviations)
{
    std::uint32_t lastCause = NoCause;
    Deviation* deviation = nullptr;
    const auto look = [&](const SurfacePoint& point)
    {
        if (deviation == nullptr || point.cause != lastCause)
        {
            const bool isUncut = (point.cause & StockCause) != 0 || point.cause == NoCause;
            deviation = &deviations.Get(isUncut ? StockCause : point.cause, tile);
            lastCause = point.cause;
        }
        const Deviation known = *deviation;
        search.Look(point.place, *deviation);
        if (deviation->cause == StockCause || *deviation == known)
            return;
        if (const std::uint32_t cause = FindFirstCause(stock, point); cause != point.cause)
        {
            *deviation = known;
            search.Look(point.place, deviations.Get(cause, tile));
        }
    };
    // With some of them known from all over the tile, hardly any other is worse.
    constexpr std::size_t step = 61;
    for (std::size_t i = 0; i < points.size(); i += step)
        look(points[i]);
    for (const SurfacePoint& point : points)
        look(point);
}

} // namespace

const std::vector<Deviation>& KnownDeviations::Find(const HarmlessDistances& harmless)
{
    const std::uint32_t change = m_stock.GetChangeCount();
    if (m_change == change && harmless.Contains(m_harmless))
        return m_all;
    if (!m_change || harmless != m_harmless)
        m_entries.assign(m_stock.GetField().GetLattice().GetTileCount(), {});
    m_change.reset(); // until all has gone well
    m_harmless = harmless;
    Update();

    AllDeviations all;
    for (std::size_t tile = 0; tile < m_entries.size(); ++tile)
        all.Add(m_entries[tile].found, tile);
    m_all = all.GetAll();
    m_change = change;
    return m_all;
}

void KnownDeviations::Update()
{
    const Field& field = m_stock.GetField();
    const Lattice& lattice = field.GetLattice();
    std::vector<std::size_t> outdated;
    for (std::size_t number = 0; number < m_entries.size(); ++number)
        if (const Entry& entry = m_entries[number];
            !entry.change || FindLastChange(field, lattice.GetTile(number)) > *entry.change)
            outdated.push_back(number);

    const auto makeWorker = [&]
    {
        return [&, builder = TileSurfaceBuilder(m_stock, SurfaceStyle())](std::size_t i) mutable
        {
            const std::size_t number = outdated[i];
            const Index tile = lattice.GetTile(number);
            DeviationSearch search(m_target, m_harmless, lattice.GetCell());
            AllDeviations found;
            if (MayHaveSurface(field, tile) && IsUncut(field, tile))
                LookAtUncut(field, tile, search, found.Get(StockCause, number));
            else if (MayHaveSurface(field, tile))
                LookAtPoints(m_stock, builder.FindPoints(tile), number, search, found);
            m_entries[number] = {found.GetAll(), m_stock.GetChangeCount()};
        };
    };
    ForEachInParallel(outdated.size(), m_stock.GetThreadCount(), makeWorker);
}

}
