#include <engines/verifier/core/ChunkMap.h>

#include <engines/verifier/core/parallel.h>

#include <bit>

namespace verifier
{
namespace
{

constexpr std::size_t Size = Lattice::TileSize;

/// Numbers of which some mean the same.
class Unions
{
public:
    explicit Unions(std::size_t count) : m_parents(count)
    {
        for (std::uint32_t i = 0; i < count; ++i)
            m_parents[i] = i;
    }

    [[nodiscard]] std::uint32_t Find(std::uint32_t i) noexcept
    {
        while (m_parents[i] != i)
        {
            m_parents[i] = m_parents[m_parents[i]];
            i = m_parents[i];
        }
        return i;
    }

    /// The lower one stands for both.
    void Join(std::uint32_t a, std::uint32_t b) noexcept
    {
        const std::uint32_t first = Find(a);
        const std::uint32_t second = Find(b);
        m_parents[std::max(first, second)] = std::min(first, second);
    }

private:
    std::vector<std::uint32_t> m_parents;
};

} // namespace

ChunkMap::ChunkMap(const Field& field, unsigned threadCount)
    : m_lattice(field.GetLattice()), m_tiles(m_lattice.GetTileCount())
{
    const auto makeWorker = [&] { return [&](std::size_t number) { m_tiles[number] = ReadRuns(field, number); }; };
    ForEachInParallel(m_tiles.size(), threadCount, makeWorker);

    std::uint32_t runCount = 0;
    for (TileRuns& tile : m_tiles)
        for (Run& run : tile.runs)
            run.chunk = runCount++;
    Unions unions(runCount);
    const auto join = [&](std::span<const Run> line, std::span<const Run> next)
    {
        for (const Run& run : line)
            for (const Run& other : next)
                if ((run.vertices & other.vertices) != 0)
                    unions.Join(run.chunk, other.chunk);
    };
    constexpr std::size_t last = Size - 1;
    for (std::size_t number = 0; number < m_tiles.size(); ++number)
    {
        const TileRuns& tile = m_tiles[number];
        if (tile.runs.empty())
            continue;
        const Index place = m_lattice.GetTile(number);
        const auto getNext = [&](std::size_t axis) -> const TileRuns*
        {
            Index next = place;
            ++next[axis];
            return m_lattice.HasTile(next) ? &m_tiles[m_lattice.GetNumber(next)] : nullptr;
        };
        const TileRuns* nextX = getNext(0);
        const TileRuns* nextY = getNext(1);
        const TileRuns* nextZ = getNext(2);
        if (tile.lines.empty())
        {
            // All of its lines are the same run, and so may be those of its neighbours.
            const auto joinWhole = [&](const TileRuns*& next)
            {
                if (next == nullptr || !next->lines.empty())
                    return;
                join(tile.runs, next->runs);
                next = nullptr;
            };
            joinWhole(nextX);
            joinWhole(nextY);
            joinWhole(nextZ);
            if (nextX == nullptr && nextY == nullptr && nextZ == nullptr)
                continue;
        }
        for (std::size_t z = 0; z < Size; ++z)
            for (std::size_t y = 0; y < Size; ++y)
            {
                const std::span<const Run> line = tile.GetLine(z * Size + y);
                if (y < last)
                    join(line, tile.GetLine(z * Size + y + 1));
                else if (nextY != nullptr)
                    join(line, nextY->GetLine(z * Size));
                if (z < last)
                    join(line, tile.GetLine((z + 1) * Size + y));
                else if (nextZ != nullptr)
                    join(line, nextZ->GetLine(y));
                if (nextX == nullptr || line.empty() || (line.back().vertices >> last & 1) == 0)
                    continue;
                const std::span<const Run> beside = nextX->GetLine(z * Size + y);
                if (!beside.empty() && (beside.front().vertices & 1) != 0)
                    unions.Join(line.back().chunk, beside.front().chunk);
            }
    }

    std::vector<std::uint32_t> chunks(runCount, None);
    for (TileRuns& tile : m_tiles)
        for (Run& run : tile.runs)
        {
            std::uint32_t& chunk = chunks[unions.Find(run.chunk)];
            if (chunk == None)
                chunk = m_count++;
            run.chunk = chunk;
        }
}

std::uint32_t ChunkMap::Find(const Index& tile, const Index& vertex) const noexcept
{
    const auto line = static_cast<std::size_t>(vertex[2]) * Size + static_cast<std::size_t>(vertex[1]);
    for (const Run& run : m_tiles[m_lattice.GetNumber(tile)].GetLine(line))
        if ((run.vertices >> vertex[0] & 1) != 0)
            return run.chunk;
    return None;
}

std::set<std::uint32_t> ChunkMap::FindNear(const Vector& place, double distance) const
{
    const double reach = std::max(distance, m_lattice.GetCell());
    const auto [first, last] =
        m_lattice.FindVertices({place - reach * Vector{1, 1, 1}, place + reach * Vector{1, 1, 1}});
    std::set<std::uint32_t> chunks;
    const auto look = [&](const Index& vertex)
    {
        constexpr int size = Lattice::TileSize;
        const std::uint32_t chunk = Find({vertex[0] / size, vertex[1] / size, vertex[2] / size},
                                         {vertex[0] % size, vertex[1] % size, vertex[2] % size});
        if (chunk != None)
            chunks.insert(chunk);
    };
    ForEachIndex(first, last, look);
    return chunks;
}

std::optional<int> ChunkMap::CountFreeSteps(std::uint32_t chunk, std::size_t axis, bool isUpwards) const
{
    constexpr int size = Lattice::TileSize;
    const Index& counts = m_lattice.GetTileCounts();
    const std::size_t u = (axis + 1) % 3;
    const std::size_t v = (axis + 2) % 3;
    constexpr int never = -1;
    std::vector<int> last(static_cast<std::size_t>(counts[u] * counts[v]) * LineCount,
                          never); // of the chunk's vertices
    std::optional<int> least;
    const int tileCount = counts[axis];
    const auto lookAtTile = [&](const Index& tile)
    {
        if (m_tiles[m_lattice.GetNumber(tile)].runs.empty())
            return;
        for (int step = 0; step < size; ++step)
        {
            const int at = isUpwards ? step : size - 1 - step;
            const int way = (isUpwards ? tile[axis] : tileCount - 1 - tile[axis]) * size + step;
            const auto look = [&](const Index& across)
            {
                Index vertex{};
                vertex[axis] = at;
                vertex[u] = across[0];
                vertex[v] = across[1];
                const std::uint32_t found = Find(tile, vertex);
                if (found == None)
                    return;
                int& before = last[static_cast<std::size_t>((tile[v] * size + across[1]) * counts[u] * size +
                                                            tile[u] * size + across[0])];
                if (found == chunk)
                    before = way;
                else if (before != never && (!least || way - before - 1 < *least))
                    least = way - before - 1;
            };
            ForEachIndex({0, 0, 0}, {size - 1, size - 1, 0}, look);
        }
    };
    for (int i = 0; i < tileCount; ++i)
    {
        Index first{};
        Index end = {counts[0] - 1, counts[1] - 1, counts[2] - 1};
        first[axis] = isUpwards ? i : tileCount - 1 - i;
        end[axis] = first[axis];
        ForEachIndex(first, end, lookAtTile);
    }
    return least;
}

ChunkMap::TileRuns ChunkMap::ReadRuns(const Field& field, std::size_t number)
{
    TileRuns tile;
    if (field.GetRegion(number) == Region::Air)
        return tile;
    if (field.GetRegion(number) == Region::Material)
    {
        tile.runs.push_back({~std::uint32_t{0}, 0});
        return tile;
    }

    std::array<std::uint32_t, LineCount> lines{};
    const Field::Reader reader(field, field.GetLattice().GetTile(number));
    const auto read = [&](const Index& place)
    {
        Block block;
        reader.ReadSides(place, block);
        for (std::size_t i = 0; i < Block::VertexCount; i += Block::Size)
        {
            std::uint32_t vertices = 0;
            for (std::size_t x = 0; x < Block::Size; ++x)
                vertices |= std::uint32_t{block.depths[i + x] > 0} << x;
            const std::size_t y = static_cast<std::size_t>(place[1]) * Block::Size + i / Block::Size % Block::Size;
            const std::size_t z = static_cast<std::size_t>(place[2]) * Block::Size + i / Block::Size / Block::Size;
            lines[z * Size + y] |= vertices << (place[0] * Block::Size);
        }
    };
    constexpr int last = Lattice::TileBlocks - 1;
    ForEachIndex({0, 0, 0}, {last, last, last}, read);

    std::size_t runCount = 0;
    for (const std::uint32_t line : lines)
        runCount += static_cast<std::size_t>(std::popcount(line & ~(line << 1)));
    tile.runs.reserve(runCount);
    tile.lines.reserve(LineCount + 1);
    for (std::uint32_t line : lines)
    {
        tile.lines.push_back(static_cast<std::uint32_t>(tile.runs.size()));
        while (line != 0)
        {
            // Adding the lowest bit carries through the run.
            const std::uint32_t run = line & ~(line + (line & -line));
            tile.runs.push_back({run, 0});
            line &= ~run;
        }
    }
    tile.lines.push_back(static_cast<std::uint32_t>(tile.runs.size()));
    return tile;
}

}
