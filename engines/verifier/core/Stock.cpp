#include <engines/verifier/core/Stock.h>

#include <engines/verifier/core/TileCarver.h>
#include <engines/verifier/core/parallel.h>

#include <cadcam/errors/raising.h>

namespace verifier
{
namespace
{

/// More at a time would only take more memory.
constexpr std::size_t CutsAtATime = 20000;

/// Puts what a tool removes and what it asks into the order in which they happen.
///
/// When a tool moves towards its tip, the upper parts follow in the wake of its edge; when it moves back, they go
/// ahead. On a level way they never meet, and it is better to ask at once, while no material is left too thin to be
/// seen.
class SweepMaker
{
public:
    explicit SweepMaker(std::vector<Sweep>& sweeps) : m_sweeps(sweeps) {}

    [[nodiscard]] std::size_t CountQuestions() const noexcept { return m_questionCount; }

    void Add(const Cut& cut, std::uint32_t cause)
    {
        const Motion motion(cut.move.from, cut.move.to);
        const int count = motion.CountSteps();
        for (int i = 0; i < count; ++i)
        {
            const Motion::Pose start = motion.GetPose(static_cast<double>(i) / count);
            const Motion::Pose end = motion.GetPose(static_cast<double>(i + 1) / count);
            const Vector way = end.tip - start.tip;
            const bool isAhead = Dot(way, start.axis + end.axis) >= -1e-6 * GetLength(way);
            Ask(cut.checkedParts, start, end, [&](const CheckedPart& part) { return part.isCutting || isAhead; });
            for (const ConvexOutline& body : *cut.move.bodies)
                m_sweeps.push_back(MakeSweep(body, start, end, cause));
            Ask(cut.checkedParts, start, end, [&](const CheckedPart& part) { return !part.isCutting && !isAhead; });
        }
        m_questionCount += static_cast<std::uint32_t>(cut.checkedParts.size());
    }

private:
    void Ask(std::span<const CheckedPart> parts, const Motion::Pose& start, const Motion::Pose& end,
             const auto& isAskedNow)
    {
        for (std::uint32_t i = 0; i < parts.size(); ++i)
        {
            if (!isAskedNow(parts[i]))
                continue;
            for (const ConvexOutline& body : *parts[i].bodies)
            {
                Sweep sweep = MakeSweep(body, start, end, NoCause);
                sweep.question = m_questionCount + i;
                sweep.reach = parts[i].distance;
                sweep.box.Inflate(parts[i].distance * Vector{1, 1, 1});
                m_sweeps.push_back(sweep);
            }
        }
    }

    std::vector<Sweep>& m_sweeps;
    std::uint32_t m_questionCount = 0;
};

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

CutResults Stock::Execute(std::span<const Cut> cuts)
{
    CutResults results;
    results.contacts.reserve(cuts.size());
    for (; !cuts.empty(); cuts = cuts.subspan(std::min(cuts.size(), CutsAtATime)))
        ExecuteSome(cuts.first(std::min(cuts.size(), CutsAtATime)), results);
    return results;
}

void Stock::ExecuteSome(std::span<const Cut> cuts, CutResults& results)
{
    if (m_moves.size() + cuts.size() >= 0x7FFFFFFF)
        throw misc::vxException(0, u"The stock can't remember more moves");
    std::vector<Sweep> sweeps;
    SweepMaker maker(sweeps);
    for (const Cut& cut : cuts)
    {
        m_moves.push_back(cut.move);
        maker.Add(cut, static_cast<std::uint32_t>(m_moves.size()));
    }

    ++m_changeCount;
    const WorkList work(m_field, sweeps);
    const std::vector<TileWork>& tiles = work.GetTiles();
    std::atomic<bool> hasRemoved = false;
    TileCarver::Answers answers(maker.CountQuestions());
    const auto makeWorker = [&]
    {
        return [&, carver = TileCarver(m_field.GetLattice(), GetCarving(), answers)](std::size_t i) mutable
        {
            const std::size_t tile = tiles[i].tile;
            const TileCarver::Change change =
                carver.Carve(m_field.Open(tile), m_field.GetLattice().GetTile(tile), sweeps, tiles[i].sweeps);
            m_field.Close(tile, change.hasChanged ? m_changeCount : 0);
            if (change.hasRemoved)
                hasRemoved = true;
        };
    };
    ForEachInParallel(tiles.size(), m_threadCount, makeWorker);

    results.hasRemoved |= hasRemoved;
    std::size_t question = 0;
    for (const Cut& cut : cuts)
    {
        std::uint32_t contacts = 0;
        for (std::size_t part = 0; part < cut.checkedParts.size(); ++part)
            contacts |= std::uint32_t{answers[question++]} << part;
        results.contacts.push_back(contacts);
    }
}

}
