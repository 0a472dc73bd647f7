/*
 * Cuts a block of material with the moves of tools, or adds to it, tile by tile and on several
 * threads. ExecuteRuns splits the cuts into runs, ExecuteRun picks what is carved now and what may
 * wait, and RemoveAndAsk notes the moves, carves and gathers the contacts. Moves are numbered from
 * 1, and these causes tie the field to m_moves, so moves stay in the list even when a trial is
 * taken back. Put-off work lies in m_waiting or is counted by m_oneSidedCount until Finish or a
 * later run does it. Chunks can go to another stock and back.
 */
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/VerifierException.h>

#include <engines/collision/core/Tree.h>
#include <engines/verifier/core/FoldedCuts.h>
#include <engines/verifier/core/SweptTiles.h>
#include <engines/verifier/core/TileAdder.h>
#include <engines/verifier/core/TileCarver.h>
#include <engines/verifier/core/parallel.h>

#include <cadcam/errors/raising.h>

#include <platform/largepages.h>

#include <bit>
#include <cmath>
#include <map>
#include <numbers>

namespace verifier
{
namespace
{

/// How many cuts are worked off together. With more of them, threads wait less for each other, but each takes some
/// kilobyte meanwhile. So only long jobs, which need much memory anyway, take the most.
constexpr std::size_t FewestAtATime = 20000;
constexpr std::size_t MostAtATime = 80000;

constexpr std::size_t MostWaitingEffort = 1000000; ///< a good part of a second for whoever looks at the stock next

constexpr std::size_t MostMoves = 0x7FFFFFFE; ///< whose numbers differ from those of triangles

[[noreturn]] void ThrowTooManyMoves()
{
    throw VerifierException(codes::TooManyMoves);
}

/// In files.
struct SavedMove
{
    vxRigidFrame from;
    vxRigidFrame to;
    std::uint32_t bodies;
    std::uint32_t turningAxis;
    std::uint32_t isAdding;
};

/// Of a move while the stock turns about a line that misses the origin.
struct SavedCentre
{
    std::uint32_t move; ///< from 0
    std::array<float, 2> centre;
};

constexpr float LargestNumber = 1e9F; ///< of a sound file

// The comparisons are written so that a NaN, for which they are false, fails as well. For a unit
// quaternion the squared length is 1; the range tolerates rounding but refuses 0.
void CheckFrame(const vxRigidFrame& frame)
{
    const float length = frame.qw * frame.qw + frame.qx * frame.qx + frame.qy * frame.qy + frame.qz * frame.qz;
    BinaryReader::Require(std::abs(frame.x) < LargestNumber && std::abs(frame.y) < LargestNumber &&
                          std::abs(frame.z) < LargestNumber && length > 0.5F && length < 2);
}

struct OutlineSize
{
    double bottom;
    double top;
    double radius;
};

// LoadOutline reads in this same order, so the two have to change together. The flag goes out as
// one byte, apart from the three doubles of OutlineSize.
void SaveOutline(BinaryWriter& file, const ConvexOutline& outline)
{
    file.WriteList(outline.lines);
    file.WriteList(outline.arcs);
    file.Write(OutlineSize{outline.bottom, outline.top, outline.radius});
    file.Write(outline.axis);
    file.Write(outline.thickness);
    file.Write(static_cast<std::uint8_t>(outline.hasFlatTop));
}

ConvexOutline LoadOutline(BinaryReader& file)
{
    ConvexOutline outline;
    outline.lines = file.ReadList<ConvexOutline::Line>();
    outline.arcs = file.ReadList<ConvexOutline::Arc>();
    const auto isSound = [](std::initializer_list<float> numbers)
    { return std::ranges::all_of(numbers, [](float number) { return std::abs(number) < LargestNumber; }); };
    for (const auto& [normal, offset] : outline.lines)
        BinaryReader::Require(isSound({normal.radius, normal.height, offset}));
    for (const auto& [centre, radius, first, last] : outline.arcs)
        BinaryReader::Require(
            isSound({centre.radius, centre.height, radius, first.radius, first.height, last.radius, last.height}));
    const auto size = file.Read<OutlineSize>();
    outline.bottom = size.bottom;
    outline.top = size.top;
    outline.radius = size.radius;
    outline.axis = file.Read<ConvexOutline::Axis>();
    outline.thickness = file.Read<ConvexOutline::Thickness>();
    BinaryReader::Require(std::abs(outline.thickness.from) < LargestNumber &&
                          outline.thickness.to - outline.thickness.from >= 0 && outline.thickness.to < LargestNumber);
    constexpr double finest = 1e-9; // of the size; finer ones would take forever
    // A default thickness is let through; another one needs, for a radius of 10, a tolerance of at
    // least 1e-8.
    BinaryReader::Require(outline.thickness == ConvexOutline::Thickness() ||
                          outline.thickness.tolerance >= finest * std::abs(outline.radius));
    for (const auto coordinate : cadcam::Axes<Vector>)
        BinaryReader::Require(std::abs(outline.axis.foot.*coordinate) < LargestNumber);
    BinaryReader::Require(std::abs(GetLength(outline.axis.direction) - 1) < 1e-6);
    outline.hasFlatTop = file.Read<std::uint8_t>() != 0;
    for (const double number : {outline.bottom, outline.top, outline.radius})
        BinaryReader::Require(std::abs(number) < LargestNumber);
    BinaryReader::Require(!outline.hasFlatTop || (!outline.lines.empty() && !outline.arcs.empty()));
    return outline;
}

void SaveBodies(BinaryWriter& file, const Bodies& bodies)
{
    file.Write(static_cast<std::uint32_t>(bodies.outlines.size()));
    for (const ConvexOutline& outline : bodies.outlines)
        SaveOutline(file, outline);
    file.Write(static_cast<std::uint32_t>(bodies.solids.size()));
    // The triangles are enough: LoadSolid builds the solid anew, and its grid of distances fills
    // up again on demand.
    for (const auto& solid : bodies.solids)
        file.WriteList(solid->GetTree().GetTriangles());
}

std::shared_ptr<const Solid> LoadSolid(BinaryReader& file)
{
    std::vector<cadcam::vxTPoint3d<float>> points;
    std::vector<cadcam::MeshTriangle<float>> triangles;
    for (const collision::Triangle& corners : file.ReadList<collision::Triangle>())
    {
        // Corners aren't shared: triangle k, counted from 0, takes the points 3k to 3k + 2, even
        // where neighbours have the same corner.
        const auto first = static_cast<std::uint32_t>(points.size());
        points.insert(points.end(), corners.begin(), corners.end());
        triangles.push_back({.points = {first, first + 1, first + 2}, .normal = {}});
    }
    return std::make_shared<const Solid>(
        cadcam::vxTMesh<float>(std::move(points), std::move(triangles), measures::vxUnitsFactory::Metric));
}

Bodies LoadBodies(BinaryReader& file)
{
    Bodies bodies;
    for (auto left = file.Read<std::uint32_t>(); left > 0; --left)
        bodies.outlines.push_back(LoadOutline(file));
    for (auto left = file.Read<std::uint32_t>(); left > 0; --left)
        bodies.solids.push_back(LoadSolid(file));
    return bodies;
}

/// Whether tiles of which these cuts ask nothing can be cut with later ones.
bool MayTilesWait(std::span<const Cut> cuts)
{
    // A single cut that adds or has a turning line rules waiting out for the whole run, as do
    // 20000 cuts or more.
    const auto isUrgent = [](const Cut& cut) { return cut.move.isAdding || cut.move.turningLine.Exists(); };
    return cuts.size() < FewestAtATime && std::ranges::none_of(cuts, isUrgent);
}

/// How many of the first cuts can be executed in one go. Adding and removing don't mix; nor does adding, when parts of
/// the tool may touch what the cut before has added.
std::size_t CountTogether(std::span<const Cut> cuts, std::size_t atATime)
{
    // Needs at least one cut and returns at least 1, so that ExecuteRuns gets ahead. Two removing
    // cuts followed by two adding ones give 2, then 2 again; an adding cut with checked parts goes
    // alone.
    const bool isAdding = cuts.front().move.isAdding;
    const auto isAlone = [](const Cut& cut) { return cut.move.isAdding && !cut.checkedParts.empty(); };
    const std::size_t most = std::min(cuts.size(), atATime);
    std::size_t count = 1;
    while (count < most && !isAlone(cuts.front()) && !isAlone(cuts[count]) && cuts[count].move.isAdding == isAdding)
        ++count;
    return count;
}

TileRange GetTiles(const Lattice& lattice) noexcept
{
    const Index& counts = lattice.GetTileCounts();
    return {{0, 0, 0}, {counts[0] - 1, counts[1] - 1, counts[2] - 1}};
}

/// Threads that have little to do cost more than they bring: they have to be called, and to fetch the tiles from where
/// others have cut them.
unsigned CountCutters(std::span<const TileWork> tiles, unsigned threadCount)
{
    constexpr std::size_t sweepsForEach = 400;
    constexpr std::size_t sweepsForTile = 16; ///< that take as long as to open it and look at its parts
    std::size_t sweepCount = 0;
    for (const TileWork& tile : tiles)
        sweepCount += tile.earlier.size() + tile.sweeps.size() + sweepsForTile;
    // Ten tiles with 30 sweeps each count as 10 * (30 + 16) = 460, which is enough for 2 threads,
    // if threadCount allows them.
    return static_cast<unsigned>(std::min<std::size_t>(threadCount, sweepCount / sweepsForEach + 1));
}

} // namespace

Stock::Stock(const cadcam::vxTMesh<float>& mesh, const cadcam::BoundingBox<Vector>& room, double cell,
             unsigned threadCount)
    : m_field(mesh, room, cell), m_threadCount(threadCount)
{
}

// Reads in the order in which Save writes: the field, bodies, moves, centres if the file has them,
// and the tiles. The count of changes starts at 1, because 0 tells the field on closing a tile
// that nothing has changed.
Stock::Stock(BinaryReader& file, unsigned threadCount, bool tellsCentres)
    : m_field(file), m_threadCount(threadCount), m_changeCount(1)
{
    for (auto left = file.Read<std::uint32_t>(); left > 0; --left)
        m_bodies.push_back(std::make_shared<const Bodies>(LoadBodies(file)));
    for (const SavedMove& move : file.ReadList<SavedMove>())
    {
        BinaryReader::Require(move.bodies < m_bodies.size() &&
                              move.turningAxis <= static_cast<std::uint32_t>(TurningAxis::None) && move.isAdding <= 1);
        BinaryReader::Require(move.turningAxis == static_cast<std::uint32_t>(TurningAxis::None) ||
                              m_bodies[move.bodies]->solids.empty());
        CheckFrame(move.from);
        CheckFrame(move.to);
        m_moves.push_back({move.from,
                           move.to,
                           m_bodies[move.bodies].get(),
                           static_cast<TurningAxis>(move.turningAxis),
                           move.isAdding != 0});
    }
    BinaryReader::Require(m_moves.size() < StockCause);
    if (tellsCentres)
        for (const auto& [move, centre] : file.ReadList<SavedCentre>())
        {
            BinaryReader::Require(move < m_moves.size() && m_moves[move].turningLine.Exists() &&
                                  std::abs(centre[0]) < LargestNumber && std::abs(centre[1]) < LargestNumber);
            m_moves[move].turningLine.centre = centre;
        }
    // The tiles come last because their causes refer to moves, whose number has to be known by
    // now.
    m_field.LoadTiles(file, static_cast<std::uint32_t>(m_moves.size()));
}

Stock::~Stock() = default;

void Stock::Save(BinaryWriter& file) const
{
    m_field.Save(file);
    std::map<const Bodies*, std::uint32_t> numbers;
    std::vector<const Bodies*> bodies;
    std::vector<SavedMove> moves;
    std::vector<SavedCentre> centres;
    for (const Move& move : m_moves.GetAll())
    {
        // Bodies get numbers in the order in which moves first use them: moves with A, B, A store
        // 0, 1, 0. Bodies that no move uses are left out of the file.
        const auto [entry, isNew] = numbers.try_emplace(move.bodies, static_cast<std::uint32_t>(bodies.size()));
        if (isNew)
            bodies.push_back(move.bodies);
        // A centre at 0 is left out, and the reader sets centres just for the moves listed.
        // moves.size() is the index of the move that is appended right after.
        if (move.turningLine.centre != std::array<float, 2>())
            centres.push_back({static_cast<std::uint32_t>(moves.size()), move.turningLine.centre});
        moves.push_back(
            {move.from, move.to, entry->second, static_cast<std::uint32_t>(move.turningLine.axis), move.isAdding});
    }
    file.Write(static_cast<std::uint32_t>(bodies.size()));
    for (const Bodies* const saved : bodies)
        SaveBodies(file, *saved);
    file.WriteList(moves);
    file.WriteList(centres);
    m_field.SaveTiles(file);
}

// Shares the bodies with the origin but takes none of its moves; TakeChunks appends those that it
// needs.
Stock::Stock(const Stock& origin, Field field)
    : m_field(std::move(field)), m_threadCount(origin.m_threadCount), m_bodies(origin.m_bodies), m_changeCount(1)
{
}

std::unique_ptr<Stock> Stock::MakeUncut(const cadcam::BoundingBox<Vector>& room, double cell) const
{
    return std::unique_ptr<Stock>(new Stock(*this, m_field.MakeUncut(room, cell)));
}

// Moves hold plain pointers to bodies, so the stock has to own the bodies as long as it has the
// moves. The search keeps the same bodies from being listed twice.
void Stock::Keep(const std::shared_ptr<const Bodies>& bodies)
{
    if (std::ranges::find(m_bodies, bodies) == m_bodies.end())
        m_bodies.push_back(bodies);
}

CutResults Stock::ExecuteRuns(std::span<const Cut> cuts, bool mayWait)
{
    CutResults results;
    results.contacts.reserve(cuts.size());
    if (!m_swept)
        m_swept = std::make_unique<SweptTiles>();
    m_moves.MakeRoom(cuts.size(), m_threadCount);
    // An eighth of the job, within the limits: 100000 cuts go 20000 at a time, 400000 go 50000 and
    // a million go 80000.
    const std::size_t atATime = std::clamp(cuts.size() / 8, FewestAtATime, MostAtATime);
    while (!cuts.empty())
    {
        const std::size_t count = CountTogether(cuts, atATime);
        const FoldedCuts run(cuts.first(count), m_field.GetLattice(), m_threadCount);
        // The moves outlive run, which ends with this round, so the bodies it gives are kept
        // before its cuts are noted.
        m_bodies.insert(m_bodies.end(), run.GetMoved().begin(), run.GetMoved().end());
        ExecuteRun(run.GetCuts(), mayWait, results);
        cuts = cuts.subspan(count);
    }
    return results;
}

/// Decides what is cut now, and what waits for Finish: the other sides of a round stock, or tiles that nobody needs.
void Stock::ExecuteRun(std::span<const Cut> cuts, bool mayWait, CutResults& results)
{
    const TileRange all = GetTiles(m_field.GetLattice());
    const std::optional<TileRange> side = mayWait ? m_roundSide.Find(m_field, m_moves, cuts) : std::nullopt;
    if (side)
    {
        // Tiles that wait hold earlier cuts, which have to be carved before these.
        FinishTiles();
        RemoveAndAsk(cuts, *side, &Stock::Carve, results);
        m_oneSidedCount += cuts.size();
    }
    else if (mayWait && MayTilesWait(cuts))
    {
        // Must come before new moves are noted: FinishSides takes the last m_oneSidedCount moves
        // of the list, and moves appended after them would be taken instead.
        FinishSides();
        if (m_waiting.GetEffort() > MostWaitingEffort)
            FinishTiles();
        RemoveAndAsk(cuts, all, &Stock::CarveNeeded, results);
    }
    else
    {
        Finish();
        // For adding cuts, too, this notes the moves and answers what the checked parts touch; Add
        // then relies on them being the last moves of the list.
        RemoveAndAsk(cuts, all, &Stock::Carve, results);
        if (cuts.front().move.isAdding)
            Add(cuts, results);
    }
}

void Stock::Finish()
{
    FinishSides();
    FinishTiles();
}

/// The moves pass the first side once more, which changes nothing.
void Stock::FinishSides()
{
    SweptTiles swept;
    TileCarver::Answers none;
    std::vector<Cut> cuts;
    while (m_oneSidedCount > 0)
    {
        // With 100 moves of which the last 30 are one-sided, the first cause is 71. The oldest go
        // first, and 200000 of them go in portions of 80000, 80000 and 40000.
        const auto firstCause = static_cast<std::uint32_t>(m_moves.size() - m_oneSidedCount + 1);
        const std::size_t count = std::min(m_oneSidedCount, MostAtATime);
        cuts.clear();
        for (std::uint32_t i = 0; i < count; ++i)
            cuts.push_back({GetMove(firstCause + i), {}});
        swept.Take(m_field.GetLattice(), cuts, firstCause, SweptTiles::Purpose::Cutting, m_threadCount);
        const auto carve = [&](std::span<TileWork> tiles) { Carve(tiles, none); };
        swept.ForEachTiles(m_field, GetTiles(m_field.GetLattice()), m_threadCount, carve);
        // Lowered only after the portion is carved, so that an exception leaves these moves still
        // to be done.
        m_oneSidedCount -= count;
    }
}

void Stock::FinishTiles()
{
    if (m_waiting.GetEffort() == 0)
        return;
    std::vector<TileWork> tiles = m_waiting.GetAll();
    TileCarver::Answers none;
    Carve(tiles, none);
    m_waiting.Clear();
}

void Stock::BeginTrial()
{
    // Whatever waits belongs to the time before the trial; carved later, it would be taken back
    // with it.
    Finish();
    m_field.BeginTrial();
    m_firstOnTrial = m_moves.size();
}

void Stock::TakeBackTrial()
{
    // The moves stay in the list, so that later causes count on: after a trial with the moves at
    // 50 to 52, the next cause is 54.
    for (std::size_t i = m_firstOnTrial; i < m_moves.size(); ++i)
        m_moves[i].from = m_moves[i].to; // else whoever adds up ways would have them twice
    m_field.TakeBackTrial(++m_changeCount);
}

/// @returns the number of the first one
std::uint32_t Stock::NoteMoves(std::span<const Cut> cuts)
{
    // Checked before anything is appended, so that a refusal leaves the list as it was. The move
    // at index i has the cause i + 1.
    if (m_moves.size() + cuts.size() > MostMoves)
        ThrowTooManyMoves();
    const auto firstCause = static_cast<std::uint32_t>(m_moves.size() + 1);
    m_moves.Append(std::views::transform(cuts, &Cut::move));
    return firstCause;
}

void Stock::RemoveAndAsk(std::span<const Cut> cuts, const TileRange& range, CarveTiles carve, CutResults& results)
{
    const std::uint32_t firstCause = NoteMoves(cuts);
    ++m_changeCount;
    m_swept->Take(m_field.GetLattice(), cuts, firstCause, SweptTiles::Purpose::Cutting, m_threadCount);
    TileCarver::Answers answers(m_swept->CountQuestions());
    const auto carveSome = [&](std::span<TileWork> tiles) { results.hasChanged |= (this->*carve)(tiles, answers); };
    m_swept->ForEachTiles(m_field, range, m_threadCount, carveSome);
    if (answers.empty())
        return results.contacts.resize(results.contacts.size() + cuts.size());
    std::size_t question = 0;
    for (const Cut& cut : cuts)
    {
        std::uint32_t contacts = 0;
        // Answers lie in the order of the cuts and of their parts. A cut whose three parts gave
        // yes, no, yes gets 1 + 4 = 5, and the next cut goes on with the fourth answer. The word
        // has bits for 32 parts.
        for (std::size_t part = 0; part < cut.checkedParts.size(); ++part)
            contacts |= std::uint32_t{answers[question++]} << part;
        results.contacts.push_back(contacts);
    }
}

/// Calls a worker for each of the tiles.
/// @param makeWorker as for ForEachInParallel
void Stock::ForEachTile(std::span<const TileWork> tiles, const auto& makeWorker)
{
    const auto makeIndexed = [&] { return [&, worker = makeWorker()](std::size_t i) mutable { worker(tiles[i]); }; };
    ForEachInParallel(tiles.size(), CountCutters(tiles, m_threadCount), makeIndexed);
}

/// @returns whether material has gone
bool Stock::Carve(std::span<TileWork> tiles, TileCarver::Answers& answers)
{
    std::atomic<bool> hasRemoved = false;
    const auto makeWorker = [&]
    {
        // Each worker has a carver of its own, which may change between tiles; the answers are
        // shared, hence atomic.
        return [&, carver = TileCarver(m_field.GetLattice(), GetCarving(), answers)](const TileWork& work) mutable
        {
            const auto carve = [&](std::span<const Sweep* const> sweeps)
            {
                Tile& tile = m_field.Open(work.tile);
                try
                {
                    const TileCarver::Change carved =
                        carver.Carve(tile, m_field.GetLattice().GetTile(work.tile), sweeps);
                    m_field.Close(work.tile, carved.hasChanged ? m_changeCount : 0);
                    return carved.hasRemoved;
                }
                catch (...)
                {
                    m_field.Close(work.tile, m_changeCount); // the same sweeps may change nothing more when they return
                    throw;
                }
            };
            // Sweeps that have waited go first, to keep the order of the cuts. What they remove
            // isn't reported again: CarveNeeded puts tiles off only once its result is true.
            if (!work.earlier.empty())
                carve(work.earlier);
            if (carve(work.sweeps))
                hasRemoved = true;
        };
    };
    ForEachTile(tiles, makeWorker);
    return hasRemoved;
}

/// The same, but leaves what nobody asks about for later, as soon as it is known that material goes.
bool Stock::CarveNeeded(std::span<TileWork> tiles, TileCarver::Answers& answers)
{
    m_waiting.Join(tiles);
    std::size_t sweepCount = 0;
    for (const TileWork& work : tiles)
        sweepCount += work.sweeps.size();
    const bool areMany = sweepCount > MostWaitingEffort / 4; // then it would bring nothing
    const auto isNeeded = [&](const TileWork& work) { return areMany || work.isAsked; };
    // The needed tiles stand in front, so left is the tail of tiles, and what comes before it is
    // carved or about to be. More than 250000 sweeps make all tiles needed.
    std::span<TileWork> left(std::ranges::partition(tiles, isNeeded));
    std::ranges::partition(left, [](const TileWork& work) { return work.earlier.empty(); }); // takes less time
    bool hasRemoved = Carve(tiles.first(tiles.size() - left.size()), answers);
    // Tries 1, 2, 4 and more tiles until one loses material: 7 tiles take three rounds at most. If
    // something is left afterwards, hasRemoved is true, so the caller's answer doesn't depend on
    // what waits.
    for (std::size_t most = 1; !hasRemoved && !left.empty(); most *= 2)
    {
        const std::size_t count = std::min(left.size(), most);
        hasRemoved = Carve(left.first(count), answers);
        left = left.subspan(count);
    }
    // Carved tiles leave the waiting ones only now, so that an exception on the way doesn't lose
    // their earlier sweeps.
    m_waiting.Drop(tiles.first(tiles.size() - left.size()));
    m_waiting.Add(left);
    return hasRemoved;
}

/// On one thread: mostly, the first tile has the answer.
bool Stock::IsTouched(const Solid& solid, std::span<const Cut> cuts) const
{
    SweptTiles swept;
    swept.Take(m_field.GetLattice(), cuts, 1, SweptTiles::Purpose::Cutting, 1);
    TileCarver::Answers answers(swept.CountQuestions());
    TileCarver carver(m_field.GetLattice(), GetCarving(), answers);
    bool isTouched = false;
    const auto ask = [&](std::vector<TileWork>& tiles)
    {
        // Puts the tile of the last contact first, if it is among these. After a hit, the check of
        // isTouched ends this list and the ones that follow.
        std::ranges::partition(tiles, [&](const TileWork& work) { return work.tile == solid.touchedTile; });
        for (const TileWork& work : tiles)
        {
            if (isTouched)
                return;
            Tile* const opened = m_field.Find(work.tile);
            const auto tile = opened != nullptr ? misc::Borrow(opened) : m_field.MakeUnopened(work.tile);
            carver.Carve(*tile, m_field.GetLattice().GetTile(work.tile), work.sweeps);
            isTouched = std::ranges::any_of(answers, [](const std::atomic<bool>& answer) { return answer.load(); });
            if (isTouched)
                solid.touchedTile = work.tile;
        }
    };
    swept.ForEachTiles(m_field, GetTiles(m_field.GetLattice()), 1, ask);
    return isTouched;
}

void Stock::Add(std::span<const Cut> cuts, CutResults& results)
{
    // RemoveAndAsk has noted these moves last: of 10 moves with 3 cuts here, the first cause is 8.
    const auto firstCause = static_cast<std::uint32_t>(m_moves.size() - cuts.size() + 1);
    ++m_changeCount;
    m_swept->Take(m_field.GetLattice(), cuts, firstCause, SweptTiles::Purpose::Adding, m_threadCount);
    std::atomic<bool> hasAdded = false;
    const auto makeWorker = [&]
    {
        return [&, adder = TileAdder(m_field.GetLattice(), GetCarving())](const TileWork& work) mutable
        {
            const bool hasChanged =
                adder.Add(m_field.Open(work.tile), m_field.GetLattice().GetTile(work.tile), work.sweeps);
            m_field.Close(work.tile, hasChanged ? m_changeCount : 0);
            if (hasChanged)
                hasAdded = true;
        };
    };
    const auto add = [&](std::span<const TileWork> tiles) { ForEachTile(tiles, makeWorker); };
    m_swept->ForEachTiles(m_field, GetTiles(m_field.GetLattice()), m_threadCount, add);
    results.hasChanged |= hasAdded;
}

void Stock::RemoveChunks(const ChunkMap& chunks, const ChunkChoice& isRemoved)
{
    KeepTrial();
    ++m_changeCount;
    const Lattice& lattice = m_field.GetLattice();
    const float band = m_field.GetBand();
    const auto clean = [&](std::size_t number)
    {
        const std::optional<ChunkMap::Lines> removed = chunks.FindVertices(number, isRemoved);
        if (!removed)
            return;
        Tile& opened = m_field.Open(number);
        bool hasChanged = false;
        const auto cleanBlock = [&](const Index& place)
        {
            const auto isGone = [&](const Index& at)
            {
                // A line of bits runs along x, and lines are numbered along y first: a vertex is
                // bit x of line z * TileSize + y, counted from the corner of the tile.
                const int line = (place[2] * Block::Size + at[2]) * Lattice::TileSize + place[1] * Block::Size + at[1];
                return ((*removed)[static_cast<std::size_t>(line)] >> (place[0] * Block::Size + at[0]) & 1) != 0;
            };
            std::uint64_t gone = 0;
            std::size_t i = 0;
            constexpr int lastVertex = Block::Size - 1;
            // The bits follow the order of ForEachIndex, which has to be that of GetMaterial and
            // of the vertices in a block, as the three are combined below.
            ForEachIndex({0, 0, 0},
                         {lastVertex, lastVertex, lastVertex},
                         [&](const Index& at) { gone |= std::uint64_t{isGone(at)} << i++; });
            gone &= opened.GetMaterial(place); // chunks that another stock has are still in the map
            if (gone == 0)
                return;
            Block block;
            opened.Read(place, band, block);
            // Each round clears the lowest bit, so 0b1100 visits the vertices 2 and 3.
            for (; gone != 0; gone &= gone - 1)
            {
                const auto vertex = static_cast<std::size_t>(std::countr_zero(gone));
                block.depths[vertex] = -band;
                block.causes[vertex] = NoCause;
            }
            opened.Write(place, band, block);
            hasChanged = true;
        };
        constexpr int last = Lattice::TileBlocks - 1;
        ForEachIndex({0, 0, 0}, {last, last, last}, cleanBlock);
        m_field.Close(number, hasChanged ? m_changeCount : 0);
    };
    const auto makeWorker = [&] { return clean; };
    ForEachInParallel(lattice.GetTileCount(), m_threadCount, makeWorker);
}

Stock::TakenChunks Stock::TakeChunks(const ChunkMap& chunks, const ChunkChoice& isTaken)
{
    // First a 1 marks the causes that occur, then it gives way to the new number: of 5 moves with
    // the causes 2 and 5 in use, taken.moves gets 2 and 5, numbers[2] becomes 1 and numbers[5]
    // becomes 2. The order of the moves is kept.
    std::vector<std::uint32_t> numbers(m_moves.size() + 1); // by which the taken stock will know the moves
    for (const std::uint32_t cause : m_field.FindCauses())
        numbers[cause] = 1;
    TakenChunks taken;
    for (std::uint32_t cause = 1; cause < numbers.size(); ++cause)
        if (numbers[cause] != 0)
        {
            taken.moves.push_back(cause);
            numbers[cause] = static_cast<std::uint32_t>(taken.moves.size());
        }

    // Both stocks begin with the whole field and then drop opposite chunks, so that a chunk ends
    // up in one of them.
    taken.stock.reset(new Stock(*this, m_field.Copy(numbers)));
    for (const std::uint32_t cause : taken.moves)
        taken.stock->m_moves.push_back(GetMove(cause));
    taken.stock->m_hasAllMoves = false;
    // The counts of moves on both sides let IsAsTakenFrom notice cuts that come later;
    // RemoveChunks adds no moves.
    taken.stock->m_taking = {m_moves.size(), taken.moves.size()};
    taken.stock->RemoveChunks(chunks, [&](std::uint32_t chunk) { return !isTaken(chunk); });
    RemoveChunks(chunks, isTaken);
    return taken;
}

/// Nothing has been cut since, here or there. Repeating its moves would add material once more, though.
bool Stock::IsAsTakenFrom(const Stock& other) const
{
    // A further cut on either side appends a move: 100 there and 12 here at the taking become 101
    // or 13, and the counts no longer match.
    return m_taking.inOther == other.m_moves.size() && m_taking.here == m_moves.size() &&
           std::ranges::none_of(m_moves.GetAll(), &Move::isAdding);
}

void Stock::PutBack(const Stock& taken)
{
    // Both checks precede the first change, so a refusal leaves this stock as it was.
    if (!m_field.IsSimilar(taken.m_field))
        throw VerifierException(codes::ForeignChunks);
    if (m_moves.size() + taken.m_moves.size() > MostMoves)
        ThrowTooManyMoves();
    KeepTrial();
    for (const auto& bodies : taken.m_bodies)
        Keep(bodies);
    // Must be asked before the moves are appended, or the count would no longer match the one from
    // the taking.
    m_hasAllMoves &= taken.IsAsTakenFrom(*this);
    // The taken moves follow the own ones: with 100 here, cause 3 of the taken stock belongs to
    // move 103.
    const auto firstMove = static_cast<std::uint32_t>(m_moves.size());
    m_moves.Append(taken.m_moves.GetAll());
    m_field.AddMaterial(taken.m_field, firstMove, ++m_changeCount);
}

}
