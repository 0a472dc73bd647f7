/*
 * Keeps what the builder found for each tile until the stock changes there, and finds the points
 * that belong to a crossed edge of the lattice. Update rebuilds in parallel those of the given
 * tiles that were cut since; UsePoints lets the surfaces share the points of a mesh.
 * FindPointBeside steps back to a cell around the edge, maybe in an earlier tile, and FindPoint
 * picks the point of the right sheet, so both need Update to have run for these tiles.
 */
#include <engines/verifier/core/TileSurfaces.h>
#include <engines/verifier/core/VerifierException.h>

#include <engines/verifier/core/parallel.h>

#include <algorithm>

namespace verifier
{
namespace
{

/// The surface ends nowhere, unless somebody has forged a file.
[[noreturn]] void ThrowTorn()
{
    throw VerifierException(codes::TornSurface);
}

} // namespace

std::size_t ChooseDiagonal(const std::array<cadcam::vxTPoint3d<float>, 4>& corners, const Vector& crossing) noexcept
{
    const auto getDistance = [&](std::size_t a, std::size_t b)
    {
        const Vector start(corners[a]);
        const Vector way = Vector(corners[b]) - start;
        // The squared distance from the crossing to the line through both corners. In a unit
        // square, (0.3, 0.4) has 0.005 for the diagonal 0-2 and 0.045 for 1-3, so 0 is chosen.
        // Where both corners are one point, the floor turns 0/0 into 0.
        return GetSquaredLength(Cross(crossing - start, way)) / std::max(GetSquaredLength(way), 1e-30);
    };
    return getDistance(0, 2) <= getDistance(1, 3) ? 0 : 1;
}

TileSurfaces::TileSurfaces(const Lattice& lattice, const SurfaceStyle& style)
    : m_lattice(lattice), m_style(style), m_entries(m_lattice.GetTileCount())
{
}

void TileSurfaces::Update(const Stock& stock, std::span<const std::size_t> tiles)
{
    std::vector<std::size_t> outdated;
    std::ranges::copy_if(tiles,
                         std::back_inserter(outdated),
                         [&](std::size_t tile)
                         {
                             const Entry& entry = m_entries[tile];
                             return !entry.isKnown ||
                                    FindLastChange(stock.GetField(), m_lattice.GetTile(tile)) > entry.change;
                         });

    const auto makeWorker = [&]
    {
        // Each worker has a builder of its own, as what Build returns lasts only until its next
        // call. The tiles must differ, or two workers could write the same entry.
        return [&, builder = TileSurfaceBuilder(stock, m_style)](std::size_t i) mutable
        {
            const Index tile = m_lattice.GetTile(outdated[i]);
            Entry& entry = m_entries[outdated[i]];
            // If Build throws, the entry stays unknown and the next Update makes it anew.
            entry.isKnown = false;
            entry.surface.reset();
            if (MayHaveSurface(stock.GetField(), tile))
            {
                const GrowingSurface& surface = builder.Build(tile);
                if (!surface.points.empty())
                    entry.surface = std::make_unique<TileSurface>(surface, *m_store, *m_pointStore);
            }
            entry.change = stock.GetChangeCount();
            entry.isKnown = true;
        };
    };
    ForEachInParallel(outdated.size(), stock.GetThreadCount(), makeWorker);
}

void TileSurfaces::UsePoints(const cadcam::MeshList<Point>& points)
{
    cadcam::MeshList<Point> kept = points;
    auto store = std::make_unique<ListStore>(); // for those to come; the old one's memory goes back to the system
    std::span<const Point> others = kept.Read();
    for (Entry& entry : m_entries) // nothing can fail from here on, or they would name points that are gone
    {
        if (!entry.surface)
            continue;
        const std::size_t count = entry.surface->points.size();
        entry.surface->UsePoints(others.first(count));
        others = others.subspan(count);
    }
    // Only now may the old points and their store go: the surfaces named them until the loop was
    // through.
    m_points = std::move(kept);
    m_pointStore = std::move(store);
}

/// Of the cell that begins so many steps before the edge along the next two axes.
TileSurfaces::PointPlace TileSurfaces::FindPointBeside(std::uint32_t entry, const Index& tile, Index cell,
                                                       std::size_t axis, const std::array<int, 2>& steps) const
{
    const Index& counts = m_lattice.GetTileCounts();
    const std::array<int, 3> strides = {1, counts[0], counts[0] * counts[1]};
    for (std::size_t i = 0; i < 2; ++i)
    {
        const std::size_t across = (axis + 1 + i) % 3;
        cell[across] -= steps[i];
        if (cell[across] >= 0)
            continue;
        if (tile[across] == 0)
            ThrowTorn();
        cell[across] += Lattice::TileSize;
        entry -= static_cast<std::uint32_t>(strides[across]);
    }
    const TileSurface& surface = Get(entry);
    if (surface.IsFlat())
        return {entry, 0};
    const std::span<const SurfaceCell> cells = surface.cells;
    if (cells.empty())
        ThrowTorn();
    const auto number = static_cast<std::size_t>((cell[2] * Lattice::TileSize + cell[1]) * Lattice::TileSize + cell[0]);
    // If the line lies before the first one kept, this wraps around to a huge number, which the
    // next test refuses.
    const std::size_t line = number / Lattice::TileSize - cells.front().number / Lattice::TileSize;
    if (line >= surface.lines.size() - 1)
        ThrowTorn();
    const std::size_t first = surface.lines[line];
    const std::size_t end = surface.lines[line + 1];
    if (first == end || number < cells[first].number)
        ThrowTorn();
    // Numbers rise by at least one from cell to cell, so the wanted one can't lie beyond this
    // guess. With 64, 65 and 70 at places 10 to 12, 70 is found at min(16, 12) = 12; for 66 the
    // loop goes back to 65, and the surface is torn.
    std::size_t found = std::min(first + number - cells[first].number, end - 1); // as it is where none is left out
    while (cells[found].number > number)
        --found;
    if (cells[found].number != number)
        ThrowTorn();
    // Seen from a cell that lies these steps back, the edge is just as many steps ahead: axis 2
    // and steps {1, 0} make edge 9.
    return FindPoint(entry, cells[found], 4 * axis + static_cast<std::size_t>(steps[0] + 2 * steps[1]));
}

/// Of the sheet that crosses the edge.
TileSurfaces::PointPlace TileSurfaces::FindPoint(std::uint32_t entry, const SurfaceCell& cell, std::size_t edge) const
{
    const TileSurface& surface = Get(entry);
    if (surface.IsFlat())
        return {entry, 0};
    const CellLoops& loops = GetCellLoops(cell.material);
    const std::uint8_t loop = loops.loopOfEdge[edge];
    if (loop == CellLoops::None)
        ThrowTorn();
    return {entry, loops.count == 1 ? cell.vertex : surface.vertices[cell.vertex + loop]};
}

}
