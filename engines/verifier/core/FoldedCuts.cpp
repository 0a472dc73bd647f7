#include <engines/verifier/core/FoldedCuts.h>

#include <engines/verifier/core/ArrivalMap.h>
#include <engines/verifier/core/foldskin.h>
#include <engines/verifier/core/parallel.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

// In cells
constexpr double ChordTolerance = 0.0025;
constexpr double SectionTolerance = 0.01;
constexpr double RoundingTolerance = 0.05; ///< of corners: what is ahead by no more than twice that doesn't matter

constexpr int SliceCount = 8; ///< of a solid with slanting walls

bool AreAlike(const Plate& a, const Plate& b, double tolerance)
{
    const auto isNear = [&](const auto& one, const auto& other)
    { return std::hypot(one.x - other.x, one.y - other.y) <= tolerance; };
    return std::ranges::equal(a.area, b.area, isNear);
}

/// Appends a piece of a tool, or makes it one with the last: outlines come in triangles, and each piece is compared
/// with all others.
void Append(std::vector<Plate>& plates, const ConvexOutline& shape, double cell)
{
    Plate plate = {FindHull(GetCorners(shape, RoundingTolerance * cell)), shape.thickness.from, shape.thickness.to};
    if (plates.empty() || plates.back().from != plate.from || plates.back().to != plate.to ||
        !Join(plates.back().area, plate.area, SectionTolerance * cell))
        plates.push_back(std::move(plate));
}

/// On the line, and beside the tool. Its x axis lies along the line.
vxRigidFrame GetFrame(const vxRigidFrame& tool, const TurningLine& line) noexcept
{
    const auto [first, second] = line.centre;
    switch (line.axis)
    {
    case TurningAxis::Y:
        return {second, tool.y, first, 0.5F, 0.5F, 0.5F, 0.5F};
    case TurningAxis::Z:
        return {first, second, tool.z, 0.5F, -0.5F, -0.5F, -0.5F};
    default:
        return {tool.x, first, second};
    }
}

/// Of which it is known what is inside.
bool AreClosedSolids(const Bodies& bodies)
{
    return bodies.outlines.empty() && !bodies.solids.empty() &&
           std::ranges::none_of(bodies.solids, [](const auto& solid) { return solid->HasOpenPieces(); });
}

/// Flat shapes that stand on the line, beside the start of the move.
Bodies MakeShapes(const std::vector<Area>& areas, const Move& move)
{
    const vxRigidFrame frame = GetFrame(move.from, move.turningLine);
    const double origin = Fold({frame.x, frame.y, frame.z}, move.turningLine).x;
    Bodies shapes;
    for (Area area : areas)
    {
        for (auto& corner : area)
            corner.x -= origin;
        if (std::optional<ConvexOutline> shape = MakeFlatShape(area))
            shapes.outlines.push_back(std::move(*shape));
    }
    return shapes;
}

} // namespace

/// Bodies that make one way.
struct FoldedCuts::Task
{
    std::size_t cut;
    std::size_t part; ///< of the checked ones, or the first number beyond for what cuts
    const Bodies* bodies;
    vxRigidFrame frame; ///< in which the result stands
    std::shared_ptr<const Bodies> folded;
};

FoldedCuts::FoldedCuts(std::span<const Cut> cuts, const Lattice& lattice, unsigned threadCount)
    : m_given(cuts), m_lattice(lattice), m_cell(lattice.GetCell()), m_cuts(cuts)
{
    if (std::ranges::none_of(cuts, [](const Cut& cut) { return cut.move.turningLine.Exists(); }))
        return;
    if (std::vector<Task> tasks = FindTasks(); !tasks.empty())
        Fold(tasks, threadCount);
    FindLeadingParts(threadCount);
    if (!m_changed.empty())
        m_cuts = m_changed;
}

std::vector<FoldedCuts::Task> FoldedCuts::FindTasks() const
{
    std::vector<Task> tasks;
    for (std::size_t i = 0; i < m_given.size(); ++i)
    {
        const auto& [move, parts] = m_given[i];
        if (!move.turningLine.Exists())
            continue;
        // What cuts then stands, and the other parts can't follow it.
        const bool areAllFolded = !move.bodies->solids.empty() || !StaysInPlane(move.from, move.to, move.turningLine);
        const auto add = [&](std::size_t part, const Bodies& bodies)
        {
            if (!bodies.solids.empty() || (areAllFolded && !bodies.outlines.empty()))
                tasks.push_back({i, part, &bodies, GetFrame(move.from, move.turningLine), {}});
        };
        for (std::size_t part = 0; part < parts.size(); ++part)
            add(part, *parts[part].bodies);
        add(parts.size(), *move.bodies);
    }
    return tasks;
}

void FoldedCuts::Fold(std::vector<Task>& tasks, unsigned threadCount)
{
    for (const Task& task : tasks)
        static_cast<void>(GetSkin(*task.bodies));
    const auto fold = [&](std::size_t i)
    {
        Task& task = tasks[i];
        const Move& move = m_given[task.cut].move;
        const double origin = verifier::Fold({task.frame.x, task.frame.y, task.frame.z}, move.turningLine).x;
        task.folded = std::make_shared<const Bodies>(Bodies{
            FoldSkin(m_skins.at(task.bodies), Motion(move.from, move.to), move.turningLine, origin, m_cell), {}});
    };
    ForEachInParallel(tasks.size(), threadCount, [&] { return fold; });

    for (const Task& task : tasks)
        if (task.part == m_given[task.cut].checkedParts.size())
        {
            Move& move = Change(task.cut).move;
            move.from = move.to = task.frame;
            move.bodies = task.folded.get();
            m_moved.push_back(task.folded);
        }
        else
        {
            CheckedPart& part = Change(task.cut, task.part);
            part.bodies = task.folded.get();
            part.standing = task.frame;
            m_checked.push_back(task.folded);
        }
}

/// A holder that is drawn back through material touches what its insert removes soon after.
void FoldedCuts::FindLeadingParts(unsigned threadCount)
{
    std::vector<std::vector<Bodies>> leading(m_given.size()); // of the checked parts
    const auto find = [&](std::size_t i)
    {
        const auto& [move, parts] = m_given[i];
        if (!move.turningLine.Exists() || move.isAdding || parts.empty())
            return;
        std::optional<ArrivalMap> arrivals;
        if (AreClosedSolids(*move.bodies))
            arrivals.emplace(m_skins.at(move.bodies), move, m_lattice);
        const auto findAreas = [&](const CheckedPart& part) -> std::vector<Area>
        {
            if (part.isCutting)
                return {};
            if (arrivals && AreClosedSolids(*part.bodies))
                return arrivals->FindLeading(m_skins.at(part.bodies), part.distance);
            return FindLeading(move, part);
        };
        for (const CheckedPart& part : parts)
            leading[i].push_back(MakeShapes(findAreas(part), move));
    };
    ForEachInParallel(m_given.size(), threadCount, [&] { return find; });

    for (std::size_t i = 0; i < leading.size(); ++i)
        for (std::size_t part = 0; part < leading[i].size(); ++part)
        {
            if (leading[i][part].IsEmpty())
                continue;
            const TurningLine& line = m_given[i].move.turningLine;
            const vxRigidFrame frame = GetFrame(m_given[i].move.from, line);
            const Bodies& bodies = m_leadingBodies.emplace_back(std::move(leading[i][part]));
            Change(i, part).leading = std::span(&m_leading.emplace_back(Move{frame, frame, &bodies, line}), 1);
        }
}

/// @returns areas along the line and away from it, which nothing may touch before the move
std::vector<Area> FoldedCuts::FindLeading(const Move& move, const CheckedPart& part)
{
    const TurningLine& line = move.turningLine;
    if (!TurnsInPlane(move.from, move.to, line))
        return {};
    const double nearest = -GetHeight(move.from, move.to, line);
    const std::vector<Plate>& cutting = GetPlates(*move.bodies, nearest, Slices::One);
    if (cutting.empty())
        return {};
    LeadFinder finder(move, cutting, m_lattice);
    if (!finder.MayCut())
        return {};
    const double height = std::clamp(nearest, cutting.front().from, cutting.front().to);
    return finder.Find(GetPlates(*part.bodies, height, Slices::Many), part.distance);
}

/// What cuts may seem thicker than it is, but no other part.
/// @param height at which a slice of a solid is to lie
const std::vector<Plate>& FoldedCuts::GetPlates(const Bodies& bodies, double height, Slices slices)
{
    const std::scoped_lock lock(m_mutex);
    const auto [found, isNew] = m_plates.try_emplace({&bodies, height, slices});
    std::vector<Plate>& plates = found->second;
    if (!isNew)
        return plates;
    for (const ConvexOutline& shape : bodies.outlines)
        Append(plates, shape, m_cell);
    if (bodies.solids.empty())
        return plates;
    const Skin& skin = GetSkin(bodies);
    std::vector<Plate> cut = CutAt(skin, height);
    if (slices == Slices::One)
        for (Plate& plate : cut)
            plate = {std::move(plate.area), skin.GetBox().min.y, skin.GetBox().max.y};
    if (slices == Slices::Many)
        AppendLayers(skin, cut);
    std::ranges::move(cut, std::back_inserter(plates));
    return plates;
}

std::vector<Plate> FoldedCuts::CutAt(const Skin& skin, double height) const
{
    std::vector<Plate> plates;
    for (const ConvexOutline& shape : skin.Cut(height, SectionTolerance * m_cell))
        Append(plates, shape, m_cell);
    return plates;
}

/// Between two levels that have corners, a solid mostly has upright walls, and is a plate there. Else it is cut into
/// thin slices.
void FoldedCuts::AppendLayers(const Skin& skin, std::vector<Plate>& plates) const
{
    constexpr std::size_t mostLevels = 12;
    constexpr std::size_t mostPlates = 100; // else it takes too long
    const double margin = 2 * SectionTolerance * m_cell;
    const double low = skin.GetBox().min.y;
    const double high = skin.GetBox().max.y;
    std::vector<double> levels = skin.FindLevels(2 * margin);
    const bool areAllKnown = levels.size() <= mostLevels;
    if (!areAllKnown)
        levels = {low, high};
    for (std::size_t i = 1; i < levels.size(); ++i)
    {
        const double from = levels[i - 1];
        const double to = levels[i];
        std::vector<Plate> first = CutAt(skin, from + margin);
        std::vector<Plate> last = CutAt(skin, to - margin);
        if (areAllKnown &&
            std::ranges::equal(first, last, [&](const Plate& a, const Plate& b) { return AreAlike(a, b, margin); }))
        {
            for (Plate& plate : first)
                plate = {std::move(plate.area), from, to};
            std::ranges::move(first, std::back_inserter(plates));
            continue;
        }
        std::ranges::move(first, std::back_inserter(plates));
        std::ranges::move(last, std::back_inserter(plates));
        const double step = (high - low) / SliceCount;
        for (double height = from + step; height < to - margin && plates.size() < mostPlates; height += step)
            std::ranges::move(CutAt(skin, height), std::back_inserter(plates));
    }
}

const Skin& FoldedCuts::GetSkin(const Bodies& bodies)
{
    return m_skins.try_emplace(&bodies, bodies, ChordTolerance * m_cell).first->second;
}

Cut& FoldedCuts::Change(std::size_t cut)
{
    if (m_changed.empty())
        m_changed.assign(m_given.begin(), m_given.end());
    return m_changed[cut];
}

CheckedPart& FoldedCuts::Change(std::size_t cut, std::size_t part)
{
    const auto [found, isNew] = m_parts.try_emplace(cut);
    if (isNew)
    {
        found->second.assign(m_given[cut].checkedParts.begin(), m_given[cut].checkedParts.end());
        Change(cut).checkedParts = found->second;
    }
    return found->second[part];
}

}
