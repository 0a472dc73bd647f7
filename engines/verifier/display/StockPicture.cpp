#include <engines/verifier/display/StockPicture.h>

#include <engines/verifier/core/parallel.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace verifier
{
namespace
{

/// In cells, of the exact surface and of the next one.
constexpr std::array Tolerances = {0.03, 0.5};

/// Light shows the ridges that a ball mill leaves, which are no sharper than some degrees.
constexpr std::array SmoothCosines = {0.9985, 0.97};

/// Around all triangles of a tile, which may end anywhere in the tiles before it.
struct Ball
{
    Vector centre;
    double radius;

    Ball(const Lattice& lattice, std::size_t number)
        : radius(std::numbers::sqrt3 * (Lattice::TileSize + 1) * lattice.GetCell())
    {
        const Index tile = lattice.GetTile(number);
        centre =
            lattice.GetPlace({tile[0] * Lattice::TileSize, tile[1] * Lattice::TileSize, tile[2] * Lattice::TileSize});
    }
};

/// Calls for the tile and all that touch it and are there.
void ForEachNeighbour(const Lattice& lattice, std::size_t number, int first, int last, const auto& function)
{
    const Index tile = lattice.GetTile(number);
    const auto call = [&](const Index& shift)
    {
        const Index next = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        if (lattice.HasTile(next))
            function(lattice.GetNumber(next));
    };
    ForEachIndex({first, first, first}, {last, last, last}, call);
}

/// @returns all of these, as ForEachNeighbour, each once and in ascending order
std::vector<std::size_t> FindNeighbours(const Lattice& lattice, std::span<const std::size_t> numbers, int first,
                                        int last)
{
    std::vector<char> areNear(lattice.GetTileCount());
    for (const std::size_t number : numbers)
        ForEachNeighbour(lattice, number, first, last, [&](std::size_t next) { areNear[next] = 1; });
    std::vector<std::size_t> near;
    for (auto next = areNear.begin(); (next = std::find(next, areNear.end(), 1)) != areNear.end(); ++next)
        near.push_back(static_cast<std::size_t>(next - areNear.begin()));
    return near;
}

} // namespace

void StockPicture::Repaint(PictureStyle style, bool hasSameLabels)
{
    const bool hasSameSurfaces = hasSameLabels && style.largestPiece == m_style.largestPiece;
    m_style = std::move(style);
    for (Level& level : m_levels)
    {
        if (!hasSameSurfaces)
        {
            level.surfaces.reset();
            level.lines.reset();
        }
        for (const auto& piece : level.pieces)
            if (piece)
                piece->isCurrent = false;
    }
}

void StockPicture::Relabel(cadcam::BoundingBox<Vector> box)
{
    box.Inflate(Lattice::TileSize * m_lattice.GetCell() * Vector{1, 1, 1}); // cells there have crossings within it
    const auto [first, last] = m_lattice.FindTiles(box);
    const auto forget = [&](const Index& tile)
    {
        ForgetSurface(m_lattice.GetNumber(tile));
        RepaintAround(m_lattice.GetNumber(tile));
    };
    ForEachIndex(first, last, forget);
}

void StockPicture::MarkBox(const Stock& stock, cadcam::BoundingBox<Vector> box)
{
    box.Inflate(Lattice::TileSize * m_lattice.GetCell() * Vector{1, 1, 1}); // triangles lead there from outside
    const auto [first, last] = m_lattice.FindTiles(box);
    const auto mark = [&](const Index& tile)
    {
        const std::size_t number = m_lattice.GetNumber(tile);
        if (!MayHaveSurface(stock.GetField(), tile))
            return;
        if (m_marked.insert(number).second)
            ForgetSurface(number);
        RepaintAround(number);
    };
    ForEachIndex(first, last, mark);
}

void StockPicture::ForgetSurface(std::size_t tile) noexcept
{
    for (Level& level : m_levels)
    {
        if (level.surfaces)
            level.surfaces->Forget(tile);
        if (level.lines)
            level.lines->Forget(tile);
    }
}

/// Triangles of the next tiles end in this one.
void StockPicture::RepaintAround(std::size_t tile)
{
    const auto repaint = [&](std::size_t next)
    {
        for (Level& level : m_levels)
            if (PlacedPiece* const piece = level.Find(next))
                piece->isCurrent = false;
    };
    ForEachNeighbour(m_lattice, tile, 0, 1, repaint);
}

void StockPicture::SetLimit(const std::optional<PictureLimit>& limit)
{
    for (Level& level : m_levels)
        for (std::size_t tile = 0; tile < level.pieces.size(); ++tile)
            if (PlacedPiece* const piece = level.Find(tile))
                for (const std::optional<PictureLimit>& changed : {m_limit, limit})
                    piece->isCurrent &= !changed || !MayReach(tile, changed->box);
    m_limit = limit;
}

/// Triangles of a tile end in those before it, at the far side of a joined piece at most.
bool StockPicture::MayReach(std::size_t tile, const cadcam::BoundingBox<Vector>& box) const
{
    Index first = m_lattice.GetTile(tile);
    for (int& index : first)
        index *= Lattice::TileSize;
    const double cell = m_lattice.GetCell();
    const Vector start = m_lattice.GetPlace(first);
    const Vector low = start - (m_style.largestPiece + 1) * cell * Vector{1, 1, 1};
    const Vector high = start + Lattice::TileSize * cell * Vector{1, 1, 1};
    return std::ranges::all_of(cadcam::Axes<Vector>,
                               [&](auto axis) { return low.*axis <= box.max.*axis && high.*axis >= box.min.*axis; });
}

/// The surface of a tile depends on those that touch it.
void StockPicture::FollowStock(const Stock& stock)
{
    const std::uint32_t change = stock.GetChangeCount();
    if (!m_tiles.empty() && change == m_change)
        return;
    const Field& field = stock.GetField();
    std::vector<std::size_t> changed;
    for (std::size_t tile = 0; tile < m_lattice.GetTileCount(); ++tile)
        if (m_tiles.empty() || field.GetLastChange(tile) > m_change)
            changed.push_back(tile);
    if (!m_tiles.empty())
        changed = FindNeighbours(m_lattice, changed, -1, 1);

    std::vector<std::size_t> others;
    std::ranges::set_difference(m_tiles, changed, std::back_inserter(others));
    std::vector<std::size_t> wanted;
    for (const std::size_t tile : changed)
    {
        const bool isWanted = !m_limit || !m_limit->isInside || MayReach(tile, m_limit->box);
        if (isWanted && MayHaveSurface(field, m_lattice.GetTile(tile)))
            wanted.push_back(tile);
        for (Level& level : m_levels)
            if (level.Find(tile) != nullptr)
                m_memory->Remove(std::exchange(level.pieces[tile], {})->place);
    }
    m_tiles.clear();
    std::ranges::merge(others, wanted, std::back_inserter(m_tiles));
    m_change = change;
}

void StockPicture::FollowContext()
{
    if (m_memory && m_memory->IsCurrent())
        return;
    for (Level& level : m_levels)
        level.pieces.clear();
    m_memory = std::make_unique<GlPieces>();
}

SurfaceStyle StockPicture::GetSurfaceStyle(const Level& level) const
{
    const auto getLargestPiece = [this](const Index& tile)
    {
        constexpr int ofMarked = 2;
        return m_marked.contains(m_lattice.GetNumber(tile)) ? ofMarked : m_style.largestPiece;
    };
    const std::size_t number = &level == m_levels.data() ? 0 : 1;
    return {.tolerance = Tolerances[number] * m_lattice.GetCell(),
            .labels = m_style.labels,
            .smoothCosine = SmoothCosines[number],
            .isFromDepths = number > 0,
            .getLargestPiece = getLargestPiece};
}

void StockPicture::Update(const Stock& stock, Level& level, std::span<const std::size_t> tiles)
{
    const bool hasCubes = level.cubeSize > 1;
    const std::vector<std::size_t> needed = FindNeighbours(m_lattice, tiles, -1, hasCubes ? 1 : 0);
    const auto update = [&](auto& surfaces, const auto&... cubeSize)
    {
        if (!surfaces)
            surfaces.emplace(m_lattice, GetSurfaceStyle(level), cubeSize...);
        surfaces->Update(stock, needed);
    };
    if (hasCubes)
        update(level.lines, level.cubeSize);
    else
        update(level.surfaces);
}

/// @param margin around the view, in sizes of a tile
std::vector<std::size_t> StockPicture::FindShown(const PictureView& view, double margin) const
{
    std::vector<std::size_t> shown;
    for (const std::size_t tile : m_tiles)
        if (const Ball ball(m_lattice, tile); view.MayShow(ball.centre, (1 + margin) * ball.radius))
            shown.push_back(tile);
    return shown;
}

template <class Surfaces>
std::vector<Piece> StockPicture::MakePieces(std::span<const std::size_t> tiles, const auto& surfaces,
                                            unsigned threadCount) const
{
    std::vector<Piece> made(tiles.size());
    const auto makeWorker = [&]
    {
        return [&, maker = PieceMaker<Surfaces>(m_style.coloring, m_style.filter, m_style.showsEdges, surfaces)](
                   std::size_t i) mutable
        {
            made[i] = maker.Make(tiles[i]);
            if (m_limit && MayReach(tiles[i], m_limit->box))
                Clip(made[i], *m_limit);
        };
    };
    ForEachInParallel(made.size(), threadCount, makeWorker);
    return made;
}

void StockPicture::ChooseLevel(const PictureView& view, double roughest, std::span<const std::size_t> tiles)
{
    double pixels = 0; // that a cell covers
    for (const std::size_t tile : tiles)
    {
        const Ball ball(m_lattice, tile);
        pixels = std::max(pixels, m_lattice.GetCell() * view.GetPixelsPerUnit(ball.centre, ball.radius));
    }
    m_level = m_levels.data();
    constexpr double smallerCube = 2; // than a cell could be, since its point doesn't keep to edges
    for (Level& level : std::span(m_levels).subspan(1))
        if ((level.cubeSize > 1 ? smallerCube * level.cubeSize : 1) * pixels <= roughest)
            m_level = &level;
}

void StockPicture::MakeTiles(const Stock& stock, std::span<const std::size_t> tiles)
{
    m_level->pieces.resize(m_lattice.GetTileCount());
    std::vector<std::size_t> outdated;
    std::ranges::copy_if(
        tiles, std::back_inserter(outdated), [&](std::size_t tile) { return !m_level->IsCurrent(tile); });
    Update(stock, *m_level, outdated);
    std::vector<Piece> made =
        m_level->lines ? MakePieces<DistantSurface>(outdated, *m_level->lines, stock.GetThreadCount())
                       : MakePieces<const TileSurfaces&>(outdated, *m_level->surfaces, stock.GetThreadCount());
    for (std::size_t i = 0; i < made.size(); ++i)
    {
        std::unique_ptr<PlacedPiece>& piece = m_level->pieces[outdated[i]];
        if (!piece)
            piece = std::make_unique<PlacedPiece>();
        piece->made = std::move(made[i]);
        piece->isCurrent = true;
    }
}

void StockPicture::Prepare(const Stock& stock, const PictureView& view, double roughest)
{
    FollowContext();
    FollowStock(stock);
    const std::vector<std::size_t> shown = FindShown(view, 0);
    ChooseLevel(view, roughest, shown);
    MakeTiles(stock, shown);
    Show(shown);
}

void StockPicture::Show(std::span<const std::size_t> tiles)
{
    m_shown.clear();
    for (const std::size_t tile : tiles)
    {
        PlacedPiece& piece = *m_level->pieces[tile];
        if (piece.made)
        {
            m_memory->Remove(std::exchange(piece.place, {}));
            piece.place = m_memory->Add(*std::exchange(piece.made, {}));
        }
        m_shown.push_back(piece.place);
    }
}

std::optional<StockPicture::Hit> StockPicture::Meet(const Stock& stock, const Vector& from, const Vector& way,
                                                    double first)
{
    FollowStock(stock);
    struct Candidate
    {
        double nearest;
        std::size_t tile;
    };
    std::vector<Candidate> candidates;
    for (const std::size_t tile : m_tiles)
    {
        const Ball ball(m_lattice, tile);
        const Vector start = ball.centre - from;
        const double middle = Dot(start, way) / GetSquaredLength(way);
        const double reach = ball.radius / GetLength(way);
        if (GetLength(start - middle * way) <= ball.radius && middle + reach >= first && middle - reach <= 1)
            candidates.push_back({middle - reach, tile});
    }
    std::ranges::sort(candidates, {}, &Candidate::nearest);

    std::optional<Hit> hit;
    Level& exact = m_levels[0];
    for (const auto& [nearest, tile] : candidates)
    {
        if (hit && hit->distance < nearest)
            break;
        Update(stock, exact, std::span(&tile, 1));
        if (const auto next =
                MeetSurface(*exact.surfaces, tile, from, way, first, hit ? hit->distance : 1, m_style.filter))
            hit = next;
    }
    return hit;
}

}
