/*
 * Finds the connected parts of the stock in two stages. PieceFinder turns changed tiles into lines
 * of 32 bits, cuts these into runs and joins runs that touch into pieces, several tiles at a time.
 * NumberChunks then joins pieces across the borders of tiles and hands out the chunk numbers.
 * Queries go from vertex to run, piece and chunk, so they need an Update after the field has
 * changed. A tile whose vertices are all alike keeps no lines: one chunk means full, none means
 * air.
 */
#include <engines/verifier/core/ChunkMap.h>

#include <engines/verifier/core/parallel.h>

#include <misc/numbers/JoinedSets.h>

#include <algorithm>
#include <bit>

namespace verifier
{
namespace
{

constexpr std::size_t Size = Lattice::TileSize;

/// A bit for the first vertex of each run.
constexpr std::uint32_t FindStarts(std::uint32_t line) noexcept
{
    // For 01101110 the shifted line is 11011100, which leaves 00100010: runs begin at bits 1 and
    // 5.
    return line & ~(line << 1);
}

/// The run that begins at the lowest of these vertices. Adding it carries through the run.
constexpr std::uint32_t GetFirstRun(std::uint32_t line) noexcept
{
    // 01101110 + 00000010 = 01110000, which leaves 00001110. A run up to bit 31 carries out of the
    // number, which is well defined without a sign, and an empty line gives 0.
    return line & ~(line + (line & -line));
}

} // namespace

/// Works out one tile after the other.
class ChunkMap::PieceFinder
{
public:
    explicit PieceFinder(const Field& field) : m_field(field) {}

    void Read(std::size_t number, TilePieces& tile)
    {
        // This clears the mark of the last change too: if something throws below, the next Update
        // finds a difference and reads the tile again.
        tile = {};
        const Region region = m_field.GetRegion(number);
        if (region == Region::Surface)
            ReadLines(number);
        else
            m_lines.fill(region == Region::Material ? All : 0);

        // A surface tile may turn out to be all material or all air as well and then gets the same
        // short form. The chunk stays None until NumberChunks sets it.
        if (std::ranges::count(m_lines, All) == std::ssize(m_lines))
            tile.chunks = {None};
        else if (std::ranges::any_of(m_lines, [](std::uint32_t line) { return line != 0; }))
            FindPieces(tile);
        tile.change = m_field.GetLastChange(number); // last, in case there was no memory for the rest
    }

private:
    static constexpr std::uint32_t All = ~std::uint32_t{0};

    void ReadLines(std::size_t number)
    {
        m_lines.fill(0);
        const Field::Reader reader(m_field, m_field.GetLattice().GetTile(number));
        const auto read = [&](const Index& place)
        {
            std::uint64_t vertices = reader.GetMaterial(place);
            for (int z = 0; z < Block::Size; ++z)
                for (int y = 0; y < Block::Size; ++y, vertices >>= Block::Size)
                {
                    // For y = 2 and z = 1 in block (1, 2, 3), the line is (3 * 4 + 1) * 32 + 2 * 4
                    // + 2 = 426, and the four vertices go to bits 4 to 7.
                    const int line = (place[2] * Block::Size + z) * int{Size} + place[1] * Block::Size + y;
                    m_lines[static_cast<std::size_t>(line)] |= static_cast<std::uint32_t>(vertices & 0xF)
                                                               << place[0] * Block::Size;
                }
        };
        constexpr int last = Lattice::TileBlocks - 1;
        ForEachIndex({0, 0, 0}, {last, last, last}, read);
    }

    void FindPieces(TilePieces& tile)
    {
        m_starts.clear();
        m_runs.clear();
        for (std::uint32_t line : m_lines)
        {
            // A line of 32 vertices has at most 16 runs, so 1024 lines have at most 16384, which
            // 16 bits hold.
            m_starts.push_back(static_cast<std::uint16_t>(m_runs.size()));
            for (; line != 0; line &= ~GetFirstRun(line))
                m_runs.push_back(GetFirstRun(line));
        }
        // One more start marks where the runs of the last line end.
        m_starts.push_back(static_cast<std::uint16_t>(m_runs.size()));

        misc::JoinedSets unions(m_runs.size());
        const auto join = [&](std::size_t a, std::size_t b)
        {
            // Runs touch when they share an x. Those of the same line can only meet by way of
            // other lines.
            for (std::uint32_t i = m_starts[a]; i < m_starts[a + 1]; ++i)
                for (std::uint32_t k = m_starts[b]; k < m_starts[b + 1]; ++k)
                    if ((m_runs[i] & m_runs[k]) != 0)
                        unions.Join(i, k);
        };
        for (std::size_t line = 0; line < LineCount; ++line)
        {
            // The line after y = 31 is y = 0 of the next z, which is no neighbour.
            if (line % Size + 1 < Size)
                join(line, line + 1);
            if (line + Size < LineCount)
                join(line, line + Size);
        }

        std::vector<std::uint16_t> pieces(m_runs.size()); // lower numbers stand for both, so each is known by then
        std::uint16_t count = 0;
        // If runs 0 and 2 hang together and 1 stands alone, the pieces are 0, 1, 0 and count is 2.
        for (std::uint32_t run = 0; run < m_runs.size(); ++run)
            pieces[run] = unions.Find(run) == run ? count++ : pieces[unions.Find(run)];
        tile.lines.assign(m_lines.begin(), m_lines.end());
        tile.chunks.assign(count, None);
        // GetPiece answers 0 for a single piece without looking at runs, so they needn't be kept.
        if (count == 1)
            return;
        tile.starts = m_starts;
        tile.runs = std::move(pieces);
    }

    const Field& m_field;
    Lines m_lines{};
    std::vector<std::uint16_t> m_starts;
    std::vector<std::uint32_t> m_runs;
};

std::size_t ChunkMap::TilePieces::GetPiece(std::size_t line, int x) const noexcept
{
    if (chunks.size() == 1)
        return 0;
    // Bits 0 to x; at x = 31 the shift gives 0 and the subtraction all bits. The starts among
    // them, less one, give the place of the run in its line. Ahead of the first run that would be
    // -1, so x must lie in the material.
    const std::uint32_t upToHere = (std::uint32_t{2} << x) - 1;
    return runs[starts[line] + static_cast<std::size_t>(std::popcount(FindStarts(lines[line]) & upToHere)) - 1];
}

ChunkMap::ChunkMap(const Field& field, unsigned threadCount)
    : m_field(field), m_lattice(field.GetLattice()), m_threadCount(threadCount), m_tiles(m_lattice.GetTileCount())
{
    Update();
}

void ChunkMap::Update()
{
    std::vector<std::size_t> changed;
    // A tile that hasn't been read has no change yet and so differs from the field, which makes
    // the first Update read them all.
    for (std::size_t tile = 0; tile < m_tiles.size(); ++tile)
        if (m_tiles[tile].change != m_field.GetLastChange(tile))
            changed.push_back(tile);
    const auto makeWorker = [&]
    {
        // Each worker has a finder with buffers of its own, and a tile occurs once in the list, so
        // no two threads write the same one.
        return [&, finder = PieceFinder(m_field)](std::size_t i) mutable
        { finder.Read(changed[i], m_tiles[changed[i]]); };
    };
    ForEachInParallel(changed.size(), m_threadCount, makeWorker);
    NumberChunks();
}

/// Joins the pieces of neighbouring tiles.
void ChunkMap::NumberChunks()
{
    // Tiles with 1, 0 and 3 pieces give 0, 1, 1, 4: where the pieces of each tile begin, and at
    // the end how many there are.
    std::vector<std::uint32_t> firstPieces = {0};
    for (const TilePieces& tile : m_tiles)
        firstPieces.push_back(firstPieces.back() + static_cast<std::uint32_t>(tile.chunks.size()));
    misc::JoinedSets unions(firstPieces.back());
    for (std::size_t number = 0; number < m_tiles.size(); ++number)
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const std::optional<std::size_t> next = FindNext(number, axis);
            if (!next || m_tiles[number].chunks.empty() || m_tiles[*next].chunks.empty())
                continue;
            ForEachContact(m_tiles[number],
                           m_tiles[*next],
                           axis,
                           [&](std::size_t piece, std::size_t nextPiece)
                           {
                               unions.Join(firstPieces[number] + static_cast<std::uint32_t>(piece),
                                           firstPieces[*next] + static_cast<std::uint32_t>(nextPiece));
                           });
        }

    m_count = 0;
    bool hasRenumbered = false;
    std::vector<std::uint32_t> chunks(firstPieces.back(), None);
    std::uint32_t piece = 0;
    for (TilePieces& tile : m_tiles)
        for (std::uint32_t& known : tile.chunks)
        {
            std::uint32_t& chunk = chunks[unions.Find(piece++)];
            if (chunk == None)
                chunk = m_count++;
            // Tiles just read hold None, so only one that was kept can show that numbers have
            // moved.
            hasRenumbered |= known != None && known != chunk;
            known = chunk;
        }
    m_numbering += hasRenumbered ? 1 : 0;
}

/// Calls for the pieces of two neighbours that touch each other, maybe several times for the same.
void ChunkMap::ForEachContact(const TilePieces& tile, const TilePieces& next, std::size_t axis, const auto& function)
{
    constexpr std::size_t last = Size - 1;
    const bool isOnlyPair = tile.chunks.size() == 1 && next.chunks.size() == 1;
    const std::size_t count = axis == 0 ? LineCount : Size;
    for (std::size_t i = 0; i < count; ++i)
    {
        const std::size_t line = axis == 0 ? i : axis == 1 ? i * Size + last : last * Size + i;
        const std::size_t nextLine = axis == 0 ? i : axis == 1 ? i * Size : i;
        const std::uint32_t vertices = axis == 0 ? tile.GetLine(line) >> last : tile.GetLine(line);
        // One vertex of each common stretch is enough, as the stretch lies within a single run on
        // both sides.
        for (std::uint32_t left = FindStarts(vertices & next.GetLine(nextLine)); left != 0; left &= left - 1)
        {
            const int x = std::countr_zero(left);
            function(tile.GetPiece(line, axis == 0 ? int{last} : x), next.GetPiece(nextLine, x));
            if (isOnlyPair)
                return;
        }
    }
}

std::optional<std::size_t> ChunkMap::FindNext(std::size_t tile, std::size_t axis) const
{
    Index next = m_lattice.GetTile(tile);
    ++next[axis];
    return m_lattice.HasTile(next) ? std::optional(m_lattice.GetNumber(next)) : std::nullopt;
}

std::uint32_t ChunkMap::Find(const Index& tile, const Index& vertex) const noexcept
{
    const auto line = static_cast<std::size_t>(vertex[2]) * Size + static_cast<std::size_t>(vertex[1]);
    const TilePieces& pieces = m_tiles[m_lattice.GetNumber(tile)];
    // GetPiece needs a vertex in the material, so the bit is tested first.
    return (pieces.GetLine(line) >> vertex[0] & 1) != 0 ? pieces.chunks[pieces.GetPiece(line, vertex[0])] : None;
}

std::optional<ChunkMap::Lines> ChunkMap::FindVertices(std::size_t tile,
                                                      const std::function<bool(std::uint32_t)>& isChosen) const
{
    const TilePieces& pieces = m_tiles[tile];
    // Each piece has vertices, so past this point at least one bit gets set.
    if (std::ranges::none_of(pieces.chunks, isChosen))
        return {};
    Lines found{};
    for (std::size_t line = 0; line < LineCount; ++line)
        for (std::uint32_t left = pieces.GetLine(line); left != 0; left &= ~GetFirstRun(left))
            if (isChosen(pieces.chunks[pieces.GetPiece(line, std::countr_zero(left))]))
                found[line] |= GetFirstRun(left);
    return found;
}

std::set<std::uint32_t> ChunkMap::FindNear(const Vector& place, double distance) const
{
    constexpr double Rounding = 1.01; // tips lie on the far side of the cell, and places come in single precision
    const double reach = std::max(distance, Rounding * m_lattice.GetCell());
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

// Sweeps the tiles in the direction of travel and remembers, for each column along the axis, where
// the chunk was seen last. If that was at 5 and another chunk follows at 9, 9 - 5 - 1 = 3 cells
// are free; the least of all columns counts.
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
        const TilePieces& pieces = m_tiles[m_lattice.GetNumber(tile)];
        if (pieces.chunks.empty())
            return;
        // Of a tile that is all material, the side counts that is nearer to the other chunk.
        const bool isWhole = pieces.lines.empty();
        const int firstStep = isWhole && pieces.chunks.front() == chunk ? size - 1 : 0;
        const int lastStep = isWhole && pieces.chunks.front() != chunk ? 0 : size - 1;
        for (int step = firstStep; step <= lastStep; ++step)
        {
            const int at = isUpwards ? step : size - 1 - step;
            // Counted in the direction of travel: downwards through 4 tiles, step 0 in tile 3 is
            // vertex 31 there, but 0 on the way.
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
        // Layers must come in the direction of travel, or a vertex beyond the other chunk could be
        // the one remembered.
        Index first{};
        Index end = {counts[0] - 1, counts[1] - 1, counts[2] - 1};
        first[axis] = isUpwards ? i : tileCount - 1 - i;
        end[axis] = first[axis];
        ForEachIndex(first, end, lookAtTile);
    }
    return least;
}

}
