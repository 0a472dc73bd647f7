#include <engines/verifier/core/FinerStock.h>

#include <engines/verifier/core/parallel.h>

#include <cmath>
#include <numbers>
#include <numeric>

namespace verifier
{
namespace
{

/// More bodies that move would take longer than somebody who looks would like to wait. Solids take far longer than
/// others.
constexpr std::size_t MostWork = 300000;
constexpr std::size_t WorkForSolid = 100;

/// The numbers of all moves that may reach the lattice, in their order.
std::vector<std::uint32_t> FindMoves(const Stock& whole, const Lattice& lattice)
{
    constexpr std::size_t atATime = 4096;
    const std::size_t count = whole.GetMoveCount();
    std::vector<std::vector<std::uint32_t>> parts((count + atATime - 1) / atATime);
    const auto reaches = [&](const Sweep& sweep)
    {
        cadcam::BoundingBox<Vector> box = sweep.box;
        box.Inflate(2 * lattice.GetCell() * Vector{1, 1, 1});
        const auto [first, last] = lattice.FindTiles(box);
        return first[0] <= last[0] && first[1] <= last[1] && first[2] <= last[2];
    };
    const auto makeWorker = [&]
    {
        return [&, sweeps = std::vector<Sweep>()](std::size_t part) mutable
        {
            const std::size_t end = std::min(count, (part + 1) * atATime);
            for (std::size_t i = part * atATime; i < end; ++i)
            {
                const auto cause = static_cast<std::uint32_t>(i + 1);
                const Move& move = whole.GetMove(cause);
                sweeps.clear();
                if (!move.turningLine.Exists())
                    AppendSweeps(sweeps, *move.bodies, Motion(move.from, move.to), cause);
                if (move.turningLine.Exists() || std::ranges::any_of(sweeps, reaches))
                    parts[part].push_back(cause);
            }
        };
    };
    ForEachInParallel(parts.size(), whole.GetThreadCount(), makeWorker);
    std::vector<std::uint32_t> moves;
    for (const std::vector<std::uint32_t>& part : parts)
        moves.insert(moves.end(), part.begin(), part.end());
    return moves;
}

bool IsTooMuch(std::span<const Cut> cuts)
{
    std::size_t work = 0;
    for (const Cut& cut : cuts)
        work += cut.move.bodies->outlines.size() + WorkForSolid * cut.move.bodies->solids.size();
    return work > MostWork;
}

/// Reads vertices one by one, fastest when the next one lies nearby.
class DepthReader
{
public:
    explicit DepthReader(const Field& field) : m_field(field) {}

    [[nodiscard]] float Get(const Index& vertex)
    {
        Index tile{};
        Index place{};
        std::size_t inBlock = 0;
        for (const std::size_t axis : {2, 1, 0})
        {
            tile[axis] = vertex[axis] / Lattice::TileSize;
            place[axis] = vertex[axis] % Lattice::TileSize / Block::Size;
            inBlock = Block::Size * inBlock + static_cast<std::size_t>(vertex[axis] % Block::Size);
        }
        if (!m_reader || tile != m_tile)
        {
            m_reader.emplace(m_field, m_tile = tile);
            m_place = {-1, -1, -1};
        }
        if (place != m_place)
            m_reader->Read(m_place = place, m_block);
        return m_block.depths[inBlock];
    }

private:
    const Field& m_field;
    std::optional<Field::Reader> m_reader;
    Index m_tile{};
    Index m_place{};
    Block m_block;
};

/// A vertex of the finer stock that can't be what it is, when the whole one is right.
struct Contradiction
{
    Index tile;
    Index vertex;    ///< within the tile
    bool isMaterial; ///< where there must be air
};

/// Around each vertex of the whole stock there is a ball, as large as its depth, that holds nothing but material or
/// air.
std::vector<Contradiction> Compare(const Stock& whole, const Stock& finer, const cadcam::BoundingBox<Vector>& part)
{
    const Lattice& coarse = whole.GetField().GetLattice();
    const Lattice& fine = finer.GetField().GetLattice();
    const double uncertainty = 0.1 * coarse.GetCell() + std::numbers::sqrt3 / 2 * fine.GetCell();
    const Vector origin = fine.GetPlace({0, 0, 0});
    const auto getNearest = [&](const Vector& place)
    {
        Index vertex{};
        for (std::size_t axis = 0; axis < 3; ++axis)
            vertex[axis] = static_cast<int>(std::lround((place - origin).*cadcam::Axes<Vector>[axis] / fine.GetCell()));
        return vertex;
    };

    const auto [first, last] = coarse.FindVertices(part);
    const int layers = last[2] - first[2] + 1;
    std::vector<std::vector<Contradiction>> found(static_cast<std::size_t>(std::max(layers, 0)));
    const auto makeWorker = [&, first = first, last = last]
    {
        return [&, first, last, expected = DepthReader(whole.GetField()), made = DepthReader(finer.GetField())](
                   std::size_t layer) mutable
        {
            const int z = first[2] + static_cast<int>(layer);
            const auto compare = [&](const Index& vertex)
            {
                const float depth = expected.Get(vertex);
                if (std::abs(depth) <= uncertainty)
                    return;
                const Index nearest = getNearest(coarse.GetPlace(vertex));
                const bool isMaterial = made.Get(nearest) > 0;
                if (isMaterial == (depth > 0))
                    return;
                Contradiction& contradiction = found[layer].emplace_back();
                contradiction.isMaterial = isMaterial;
                for (std::size_t axis = 0; axis < 3; ++axis)
                {
                    contradiction.tile[axis] = nearest[axis] / Lattice::TileSize;
                    contradiction.vertex[axis] = nearest[axis] % Lattice::TileSize;
                }
            };
            ForEachIndex({first[0], first[1], z}, {last[0], last[1], z}, compare);
        };
    };
    ForEachInParallel(found.size(), whole.GetThreadCount(), makeWorker);
    std::vector<Contradiction> all;
    for (const std::vector<Contradiction>& layer : found)
        all.insert(all.end(), layer.begin(), layer.end());
    return all;
}

} // namespace

std::optional<FinerStock> FinerStock::Make(const Stock& whole, const cadcam::BoundingBox<Vector>& part, double cell)
{
    if (!whole.HasAllMoves())
        return {};
    cadcam::BoundingBox<Vector> room = part;
    room.min = room.min - Lattice::TileSize * cell * Vector{1, 1, 1};
    room.max = room.max + (Lattice::TileSize + LargestPiece) * cell * Vector{1, 1, 1};
    FinerStock finer = {whole.MakeUncut(room, cell), {}};
    finer.moves = FindMoves(whole, finer.stock->GetField().GetLattice());
    std::vector<Cut> cuts;
    cuts.reserve(finer.moves.size());
    for (const std::uint32_t move : finer.moves)
        cuts.push_back({whole.GetMove(move), {}});
    if (IsTooMuch(cuts))
        return {};
    static_cast<void>(finer.stock->Execute(cuts));

    // What has been taken off as a whole is still there.
    std::vector<Contradiction> contradictions = Compare(whole, *finer.stock, part);
    if (contradictions.empty())
        return finer;
    const ChunkMap chunks(finer.stock->GetField(), finer.stock->GetThreadCount());
    std::set<std::uint32_t> removed;
    for (const Contradiction& contradiction : contradictions)
        if (contradiction.isMaterial)
            removed.insert(chunks.Find(contradiction.tile, contradiction.vertex));
    finer.stock->RemoveChunks(chunks, [&](std::uint32_t chunk) { return removed.contains(chunk); });
    if (!Compare(whole, *finer.stock, part).empty())
        return {};
    return finer;
}

}
