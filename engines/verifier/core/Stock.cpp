#include <engines/verifier/core/Stock.h>

#include <engines/verifier/core/TileCarver.h>
#include <engines/verifier/core/parallel.h>

#include <cadcam/errors/raising.h>

namespace verifier
{
namespace
{

/// More at a time would only take more memory.
constexpr std::size_t MovesAtATime = 20000;

/// The sweeps that may reach a tile.
struct TileWork
{
    std::size_t tile;
    std::span<const std::uint32_t> sweeps;
};

class WorkList
{
public:
    WorkList(const Field& field, std::span<const Sweep> sweeps)
    {
        const Lattice& lattice = field.GetLattice();
        const Vector margin = Band * lattice.GetCell() * Vector{1, 1, 1};
        std::vector<Entry> entries;
        for (std::uint32_t i = 0; i < sweeps.size(); ++i)
        {
            cadcam::BoundingBox<Vector> box = sweeps[i].box;
            box.Inflate(margin);
            const auto [first, last] = lattice.FindTiles(box);
            ForEachIndex(first,
                         last,
                         [&](const Index& tile)
                         {
                             const std::size_t number = lattice.GetNumber(tile);
                             if (field.GetRegion(number) != Region::Air)
                                 entries.push_back({static_cast<std::uint32_t>(number), i});
                         });
        }
        Sort(entries, lattice.GetTileCount());
    }

    [[nodiscard]] const std::vector<TileWork>& GetTiles() const noexcept { return m_tiles; }

private:
    struct Entry
    {
        std::uint32_t tile;
        std::uint32_t sweep;
    };

    void Sort(const std::vector<Entry>& entries, std::size_t tileCount)
    {
        std::vector<std::uint32_t> starts(tileCount + 1);
        for (const Entry& entry : entries)
            ++starts[entry.tile + 1];
        for (std::size_t tile = 0; tile < tileCount; ++tile)
            starts[tile + 1] += starts[tile];
        m_sweeps.resize(entries.size());
        std::vector<std::uint32_t> next = starts;
        for (const Entry& entry : entries)
            m_sweeps[next[entry.tile]++] = entry.sweep;
        for (std::size_t tile = 0; tile < tileCount; ++tile)
            if (starts[tile + 1] > starts[tile])
                m_tiles.push_back({tile, std::span(m_sweeps).subspan(starts[tile], starts[tile + 1] - starts[tile])});
    }

    std::vector<std::uint32_t> m_sweeps;
    std::vector<TileWork> m_tiles;
};

} // namespace

Stock::Stock(const cadcam::vxTMesh<float>& mesh, const cadcam::BoundingBox<Vector>& room, double cell,
             unsigned threadCount)
    : m_field(mesh, room, cell), m_threadCount(threadCount)
{
}

bool Stock::Cut(std::span<const Move> moves)
{
    bool hasRemoved = false;
    for (; !moves.empty(); moves = moves.subspan(std::min(moves.size(), MovesAtATime)))
        hasRemoved |= CutSome(moves.first(std::min(moves.size(), MovesAtATime)));
    return hasRemoved;
}

bool Stock::CutSome(std::span<const Move> moves)
{
    if (m_moves.size() + moves.size() >= 0x7FFFFFFF)
        throw misc::vxException(0, u"The stock can't remember more moves");
    std::vector<Sweep> sweeps;
    for (const Move& move : moves)
    {
        m_moves.push_back(move);
        AppendSweeps(sweeps, *move.bodies, move.from, move.to, static_cast<std::uint32_t>(m_moves.size()));
    }

    const WorkList work(m_field, sweeps);
    const std::vector<TileWork>& tiles = work.GetTiles();
    std::atomic<bool> hasRemoved = false;
    const auto makeWorker = [&]
    {
        return [&, carver = TileCarver(m_field.GetLattice(), GetCarving())](std::size_t i) mutable
        {
            const std::size_t tile = tiles[i].tile;
            if (carver.Carve(m_field.Open(tile), m_field.GetLattice().GetTile(tile), sweeps, tiles[i].sweeps))
                hasRemoved = true;
            m_field.Close(tile);
        };
    };
    ForEachInParallel(tiles.size(), m_threadCount, makeWorker);
    return hasRemoved;
}

}
