#include <engines/verifier/core/FinerStock.h>

#include <engines/verifier/core/parallel.h>

#include <atomic>
#include <bit>
#include <cmath>
#include <numbers>
#include <set>

namespace verifier
{
namespace
{

// More would take longer than somebody who looks would like to wait, or more memory than he can spare.

constexpr std::size_t MostWork = 10000000;    ///< see Repeated
constexpr std::size_t MostMemory = 100000000; ///< bytes, for the cuts
constexpr std::size_t MostCrossings = 400000; ///< of the picture, which takes up to 600 bytes for each
constexpr std::size_t WorkAtATime = 1000000;  ///< between two looks at the memory

constexpr std::size_t WorkForBody = 5;
constexpr std::size_t WorkForSolid = 100; ///< times as much as for others

/// A move that may reach the part.
struct Repeated
{
    std::uint32_t move;
    std::size_t work; ///< mostly how many tiles its bodies may come to, in all steps in which they hardly turn
};

/// In the order of the moves.
std::vector<Repeated> FindMoves(const Stock& whole, const Lattice& lattice)
{
    constexpr std::size_t atATime = 4096;
    const std::size_t count = whole.GetMoveCount();
    std::vector<std::vector<Repeated>> parts((count + atATime - 1) / atATime);
    const std::size_t inRing = lattice.GetTileCount() / 8; // of what meets a stock that turns, roughly
    const auto countTiles = [&](const Sweep& sweep)
    {
        cadcam::BoundingBox<Vector> box = sweep.box;
        box.Inflate(2 * lattice.GetCell() * Vector{1, 1, 1});
        const auto [first, last] = lattice.FindTiles(box);
        std::size_t tiles = 1;
        for (std::size_t axis = 0; axis < 3; ++axis)
            tiles *= static_cast<std::size_t>(std::max(0, last[axis] - first[axis] + 1));
        return tiles;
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
                if (move.turningLine.Exists())
                {
                    parts[part].push_back({cause, move.bodies->outlines.size() * (WorkForBody + inRing)});
                    continue;
                }
                sweeps.clear();
                AppendSweeps(sweeps, *move.bodies, Motion(move.from, move.to), cause);
                std::size_t work = 0;
                for (const Sweep& sweep : sweeps)
                    work += countTiles(sweep) * (sweep.solid != nullptr ? WorkForSolid : 1);
                if (work > 0)
                    parts[part].push_back({cause, work + WorkForBody * sweeps.size()});
            }
        };
    };
    ForEachInParallel(parts.size(), whole.GetThreadCount(), makeWorker);
    std::vector<Repeated> moves;
    for (const std::vector<Repeated>& part : parts)
        moves.insert(moves.end(), part.begin(), part.end());
    return moves;
}

/// @returns false when there is too much to do, or to remember
bool Repeat(const Stock& whole, std::span<const Repeated> moves, Stock& finer)
{
    std::size_t allWork = 0;
    for (const Repeated& repeated : moves)
        allWork += repeated.work;
    if (allWork > MostWork)
        return false;
    std::vector<Cut> cuts;
    std::size_t work = 0;
    for (const Repeated& repeated : moves)
    {
        cuts.push_back({whole.GetMove(repeated.move), {}});
        work += repeated.work;
        if (work < WorkAtATime && &repeated != &moves.back())
            continue;
        static_cast<void>(finer.Execute(cuts));
        if (finer.GetField().GetMemorySize() > MostMemory)
            return false;
        cuts.clear();
        work = 0;
    }
    return true;
}

/// How many edges of the lattice the surface crosses within the part, but for those between blocks.
std::size_t CountCrossings(const Stock& finer, const cadcam::BoundingBox<Vector>& part)
{
    const Field& field = finer.GetField();
    const auto [first, last] = field.GetLattice().FindTiles(part);
    std::vector<std::size_t> tiles;
    ForEachIndex(first, last, [&](const Index& tile) { tiles.push_back(field.GetLattice().GetNumber(tile)); });
    std::atomic<std::size_t> count = 0;
    const auto look = [&](std::size_t i)
    {
        if (field.GetRegion(tiles[i]) != Region::Surface)
            return;
        const Field::Reader reader(field, field.GetLattice().GetTile(tiles[i]));
        std::size_t inTile = 0;
        const auto add = [&](const Index& block)
        {
            constexpr std::uint64_t hasNextX = 0x7777777777777777;
            constexpr std::uint64_t hasNextY = 0x0FFF0FFF0FFF0FFF;
            constexpr std::uint64_t hasNextZ = 0x0000FFFFFFFFFFFF;
            const std::uint64_t material = reader.GetMaterial(block);
            for (const auto& [hasNext, step] : {std::pair(hasNextX, 1), {hasNextY, 4}, {hasNextZ, 16}})
                inTile += static_cast<std::size_t>(std::popcount((material ^ material >> step) & hasNext));
        };
        constexpr int lastBlock = Lattice::TileBlocks - 1;
        ForEachIndex({0, 0, 0}, {lastBlock, lastBlock, lastBlock}, add);
        count += inTile;
    };
    ForEachInParallel(tiles.size(), finer.GetThreadCount(), [&] { return look; });
    return count;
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
    FinerStock finer;
    std::vector<Repeated> moves;
    for (bool isDone = false; !isDone; cell *= 2)
    {
        if (cell > 0.75 * whole.GetField().GetLattice().GetCell())
            return {};
        cadcam::BoundingBox<Vector> room = part;
        room.min = room.min - Lattice::TileSize * cell * Vector{1, 1, 1};
        room.max = room.max + (Lattice::TileSize + LargestPiece) * cell * Vector{1, 1, 1};
        finer.stock.reset(); // gives its memory back first
        finer.stock = whole.MakeUncut(room, cell);
        moves = FindMoves(whole, finer.stock->GetField().GetLattice());
        isDone = Repeat(whole, moves, *finer.stock) && CountCrossings(*finer.stock, part) <= MostCrossings;
    }
    finer.moves.reserve(moves.size());
    for (const Repeated& repeated : moves)
        finer.moves.push_back(repeated.move);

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
