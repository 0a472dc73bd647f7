#include <engines/verifier/core/SweptTiles.h>

#include <engines/verifier/core/parallel.h>

#include <algorithm>
#include <cmath>
#include <numeric>

namespace verifier
{
namespace
{

// For one thread at a time: less takes no longer than to call another one.
constexpr std::size_t CutsInStretch = 256;
constexpr std::size_t PlacesInPart = 8192;

constexpr std::size_t MostParts = 16; ///< some have more to do than others

constexpr std::size_t MostPlaces = std::size_t{1} << 23; ///< in lists at a time: they take 64 MB

/// Puts what a tool removes and what it asks into the order in which they happen.
///
/// When a tool moves towards its tip, the upper parts follow in the wake of its edge; when it moves back, they go
/// ahead. On a level way they never meet, and it is better to ask at once, while no material is left too thin to be
/// seen.
class SweepMaker
{
public:
    /// @param folded gets outlines that the sweeps name
    /// @param firstQuestion the number of the first checked part
    SweepMaker(std::vector<Sweep>& sweeps, std::deque<ConvexOutline>& folded, std::uint32_t firstQuestion)
        : m_sweeps(sweeps), m_folded(folded), m_questionCount(firstQuestion)
    {
    }

    void Add(const Cut& cut, std::uint32_t cause)
    {
        if (cut.move.turningLine.Exists())
            AddTurned(cut, cause);
        else
            AddStraight(cut, cause);
        m_questionCount += static_cast<std::uint32_t>(cut.checkedParts.size());
    }

private:
    void AddStraight(const Cut& cut, std::uint32_t cause)
    {
        const Motion motion(cut.move.from, cut.move.to);
        const int count = motion.CountSteps();
        for (int i = 0; i < count; ++i)
        {
            const TimeSpan time = TimeSpan::GetStep(i, count);
            const Vector axis = motion.GetPose(time.start).axis + motion.GetPose(time.end).axis;
            const bool isAhead = Dot(motion.GetShift(), axis) >= -1e-6 * GetLength(motion.GetShift());
            const auto append = [&](const Bodies& bodies) { AppendSweeps(m_sweeps, bodies, motion, time, cause); };
            const auto appendPart = [&](const CheckedPart& part) { append(*part.bodies); };
            Ask(cut.checkedParts, appendPart, [&](const CheckedPart& part) { return part.isCutting || isAhead; });
            Remove(cut.move, append);
            Ask(cut.checkedParts, appendPart, [&](const CheckedPart& part) { return !part.isCutting && !isAhead; });
        }
    }

    /// The holder of an insert follows it, but for what is ahead.
    void AddTurned(const Cut& cut, std::uint32_t cause)
    {
        const Move& move = cut.move;
        const auto append = [&](const Bodies& bodies, const vxRigidFrame& from, const vxRigidFrame& to)
        { AppendTurnedSweeps(m_sweeps, bodies, from, to, move.turningLine, cause, m_folded); };
        const auto appendPart = [&](const CheckedPart& part)
        { append(*part.bodies, part.standing.value_or(move.from), part.standing.value_or(move.to)); };
        Ask(cut.checkedParts, appendPart, [&](const CheckedPart& part) { return part.isCutting; });
        for (std::uint32_t i = 0; i < cut.checkedParts.size(); ++i)
            for (const Move& leading : cut.checkedParts[i].leading)
            {
                const std::size_t first = m_sweeps.size();
                append(*leading.bodies, leading.from, leading.to);
                for (Sweep& sweep : std::span(m_sweeps).subspan(first))
                    sweep.Ask(m_questionCount + i, 0);
            }
        Remove(move, [&](const Bodies& bodies) { append(bodies, move.from, move.to); });
        Ask(cut.checkedParts, appendPart, [&](const CheckedPart& part) { return !part.isCutting; });
    }

    /// Appends the sweeps of what the move removes.
    void Remove(const Move& move, const auto& append)
    {
        if (move.isAdding)
            return;
        const std::size_t first = m_sweeps.size();
        append(*move.bodies);
        for (Sweep& sweep : std::span(m_sweeps).subspan(first))
            sweep.isBlunt = move.isBlunt;
    }

    /// Appends the sweeps of the chosen parts as questions.
    void Ask(std::span<const CheckedPart> parts, const auto& appendPart, const auto& isAskedNow)
    {
        for (std::uint32_t i = 0; i < parts.size(); ++i)
        {
            if (!isAskedNow(parts[i]))
                continue;
            const std::size_t first = m_sweeps.size();
            appendPart(parts[i]);
            for (Sweep& sweep : std::span(m_sweeps).subspan(first))
                sweep.Ask(m_questionCount + i, parts[i].distance);
        }
    }

    std::vector<Sweep>& m_sweeps;
    std::deque<ConvexOutline>& m_folded;
    std::uint32_t m_questionCount;
};

/// What the moves of the cuts add.
void AppendAddingSweeps(std::vector<Sweep>& sweeps, std::deque<ConvexOutline>& folded, const Move& move,
                        std::uint32_t cause)
{
    if (move.turningLine.Exists())
        AppendTurnedSweeps(sweeps, *move.bodies, move.from, move.to, move.turningLine, cause, folded);
    else
        AppendSweeps(sweeps, *move.bodies, Motion(move.from, move.to), cause);
}

/// Into so many parts, or as many as there are tiles: side by side along its longest side.
std::vector<TileRange> Divide(const TileRange& range, int count)
{
    const Index size = range.GetSize();
    const auto axis = static_cast<std::size_t>(std::ranges::max_element(size) - size.begin());
    count = std::clamp(count, 1, std::max(size[axis], 1));
    std::vector<TileRange> parts(static_cast<std::size_t>(count), range);
    for (int i = 0; i < count; ++i)
    {
        TileRange& part = parts[static_cast<std::size_t>(i)];
        part.first[axis] = range.first[axis] + size[axis] * i / count;
        part.last[axis] = range.first[axis] + size[axis] * (i + 1) / count - 1;
    }
    return parts;
}

} // namespace

/// Some cuts that follow each other.
struct SweptTiles::Stretch
{
    std::uint32_t firstQuestion = 0;
    std::vector<Sweep> sweeps;
    std::deque<ConvexOutline> folded; ///< that they name
    std::vector<TileRange> ranges;    ///< of the sweeps
    TileRange range;                  ///< of all

    void Make(const Lattice& lattice, std::span<const Cut> cuts, std::uint32_t cause, Purpose purpose)
    {
        sweeps.clear();
        sweeps.reserve(cuts.size());
        folded.clear();
        SweepMaker maker(sweeps, folded, firstQuestion);
        for (const Cut& cut : cuts)
            if (purpose == Purpose::Adding)
                AppendAddingSweeps(sweeps, folded, cut.move, cause++);
            else
                maker.Add(cut, cause++);

        ranges.clear();
        ranges.reserve(sweeps.size());
        range = {};
        for (const Sweep& sweep : sweeps)
        {
            ranges.push_back(TileFinder(lattice, sweep).FindRange());
            range.Extend(ranges.back());
        }
    }
};

/// A part of the lattice, for one thread.
class SweptTiles::Part
{
public:
    void Fill(const Field& field, std::span<const Stretch> stretches, const TileRange& range, Purpose purpose)
    {
        const Lattice& lattice = field.GetLattice();
        m_needs.clear();
        const auto look = [&](const Index& tile)
        {
            const std::size_t number = lattice.GetNumber(tile);
            const bool mayChange = purpose == Purpose::Adding || field.GetRegion(number) != Region::Air;
            m_needs.push_back(mayChange ? Need::Change : Need::None);
        };
        ForEachIndex(range.first, range.last, look);

        m_ends.assign(m_needs.size() + 1, 0);
        const auto count = [&](const Sweep& sweep, std::size_t place)
        {
            ++m_ends[place + 1];
            if (sweep.question != Sweep::NoQuestion)
                m_needs[place] = Need::Answer;
        };
        ForEachReached(lattice, stretches, range, count);
        FindTiles(lattice, range);
        ForEachReached(lattice,
                       stretches,
                       range,
                       [&](const Sweep& sweep, std::size_t place) { m_sweeps[m_ends[place]++] = &sweep; });
    }

    [[nodiscard]] const std::vector<TileWork>& GetTiles() const noexcept { return m_tiles; }

private:
    /// Calls the function with each sweep and the places in the range of the tiles that it may reach.
    void ForEachReached(const Lattice& lattice, std::span<const Stretch> stretches, const TileRange& range,
                        const auto& function) const
    {
        for (const Stretch& stretch : stretches)
        {
            if (range.GetCommon(stretch.range).IsEmpty())
                continue;
            for (std::size_t i = 0; i < stretch.sweeps.size(); ++i)
            {
                const TileRange common = range.GetCommon(stretch.ranges[i]);
                if (common.IsEmpty())
                    continue;
                const Sweep& sweep = stretch.sweeps[i];
                const TileFinder finder(lattice, sweep);
                const auto lookAlongRow = [&](const Index& first)
                {
                    std::size_t place = range.GetPlace(first);
                    for (Index tile = first; tile[0] <= common.last[0]; ++tile[0], ++place)
                        if (m_needs[place] != Need::None && finder.MayReach(tile))
                            function(sweep, place);
                };
                ForEachIndex(common.first, {common.first[0], common.last[1], common.last[2]}, lookAlongRow);
            }
        }
    }

    /// Makes room for their sweeps.
    void FindTiles(const Lattice& lattice, const TileRange& range)
    {
        m_tiles.clear();
        std::partial_sum(m_ends.begin(), m_ends.end(), m_ends.begin());
        m_sweeps.resize(m_ends.back());
        std::size_t place = 0;
        const auto add = [&](const Index& tile)
        {
            const bool isAsked = m_needs[place] == Need::Answer;
            const std::uint32_t first = m_ends[place];
            const std::uint32_t count = m_ends[++place] - first;
            if (count > 0)
                m_tiles.push_back({lattice.GetNumber(tile), std::span(m_sweeps).subspan(first, count), isAsked});
        };
        ForEachIndex(range.first, range.last, add);
    }

    /// Why the sweeps that reach a tile matter.
    enum class Need : std::uint8_t
    {
        None,
        Change,
        Answer
    };

    std::vector<Need> m_needs;         ///< for each tile of the range
    std::vector<std::uint32_t> m_ends; ///< of each tile in m_sweeps, as far as they are known; begins with 0
    std::vector<const Sweep*> m_sweeps;
    std::vector<TileWork> m_tiles;
};

SweptTiles::SweptTiles() = default;
SweptTiles::~SweptTiles() = default;

void SweptTiles::Take(const Lattice& lattice, std::span<const Cut> cuts, std::uint32_t firstCause, Purpose purpose,
                      unsigned threadCount)
{
    const auto getCuts = [&](std::size_t stretch)
    { return cuts.subspan(stretch * CutsInStretch, std::min(CutsInStretch, cuts.size() - stretch * CutsInStretch)); };
    m_stretches.resize((cuts.size() + CutsInStretch - 1) / CutsInStretch);
    m_purpose = purpose;
    m_questionCount = 0;
    for (std::size_t i = 0; i < m_stretches.size(); ++i)
    {
        m_stretches[i].firstQuestion = m_questionCount;
        for (const Cut& cut : getCuts(i))
            m_questionCount += static_cast<std::uint32_t>(cut.checkedParts.size());
    }
    const auto make = [&](std::size_t i)
    { m_stretches[i].Make(lattice, getCuts(i), firstCause + static_cast<std::uint32_t>(i * CutsInStretch), purpose); };
    ForEachInParallel(m_stretches.size(), threadCount, [&] { return make; });
}

void SweptTiles::ForEachTiles(const Field& field, const TileRange& room, unsigned threadCount, const Function& function)
{
    TileRange range;
    for (const Stretch& stretch : m_stretches)
        range.Extend(stretch.range.GetCommon(room));
    const std::size_t placeCount = CountPlaces(range);
    if (placeCount > MostPlaces && range.GetCount() > 1)
    {
        for (const TileRange& half : Divide(range, 2))
            ForEachTiles(field, half, threadCount, function);
        return;
    }
    SortIntoTiles(field, range, std::min(MostParts, placeCount / PlacesInPart + 1), threadCount);
    function(m_tiles);
}

/// In the lists of all tiles, or a few more.
std::size_t SweptTiles::CountPlaces(const TileRange& range) const
{
    std::size_t count = 0;
    for (const Stretch& stretch : m_stretches)
        for (const TileRange& reached : stretch.ranges)
            count += reached.GetCommon(range).GetCount();
    return count;
}

void SweptTiles::SortIntoTiles(const Field& field, const TileRange& range, std::size_t partCount, unsigned threadCount)
{
    const std::vector<TileRange> ranges = Divide(range, static_cast<int>(partCount));
    m_parts.resize(ranges.size());
    const auto fill = [&](std::size_t i) { m_parts[i].Fill(field, m_stretches, ranges[i], m_purpose); };
    ForEachInParallel(ranges.size(), threadCount, [&] { return fill; });
    m_tiles.clear();
    for (const Part& part : m_parts)
        m_tiles.insert(m_tiles.end(), part.GetTiles().begin(), part.GetTiles().end());
}

}
