#include <engines/verifier/core/TileCarver.h>

#include <engines/verifier/core/solidcarving.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace verifier
{
namespace
{

// In cells.
constexpr float DepthTolerance = 0.0005F; ///< of depths
constexpr float NodeTolerance = 0.05F;    ///< of what only decides which sweeps matter
constexpr float DepthMargin = 4 * DepthTolerance;
constexpr float RemovedDepth = 0.03F; ///< what is less may come from how exact bodies are
constexpr float ContactDepth = 0.05F; ///< from which on bodies touch: more than their outlines may be wrong

/// The corners of a cube around its middle, x fastest, for a distance of 1 along each axis.
constexpr Places CornerPlaces = {
    {-1, 1, -1, 1, -1, 1, -1, 1}, {-1, -1, 1, 1, -1, -1, 1, 1}, {-1, -1, -1, -1, 1, 1, 1, 1}};

Places GetCorners(const std::array<float, 3>& middle, float half) noexcept
{
    Places corners;
    for (std::size_t i = 0; i < RowLength; ++i)
    {
        corners.x[i] = middle[0] + CornerPlaces.x[i] * half;
        corners.y[i] = middle[1] + CornerPlaces.y[i] * half;
        corners.z[i] = middle[2] + CornerPlaces.z[i] * half;
    }
    return corners;
}

Vector SeePlace(const Places& places, std::size_t i) noexcept
{
    return {places.x[i], places.y[i], places.z[i]};
}

/// How far the outermost vertices of a node lie from its middle along an axis, in cells.
constexpr float GetHalf(int size) noexcept
{
    return static_cast<float>(size - 1) / 2;
}

bool HasMaterial(const Block& block) noexcept
{
    return std::ranges::any_of(block.depths, [](float depth) { return depth > 0; });
}

/// Whether material has gone, be it less than lies between two vertices.
/// @param least how much nearer the surface must have come
bool HasLost(const Block& before, const Block& after, float least) noexcept
{
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
        if (before.depths[i] > 0 && before.depths[i] - after.depths[i] > least)
            return true;
    return false;
}

} // namespace

TileCarver::TileCarver(const Lattice& lattice, const Carving& carving, Answers& answers)
    : m_lattice(lattice),
      m_carving(carving),
      m_answers(answers),
      m_cell(static_cast<float>(lattice.GetCell())),
      m_band(static_cast<float>(Band * lattice.GetCell())),
      m_margin(DepthMargin * m_cell)
{
}

TileCarver::Change TileCarver::Carve(Tile& tile, const Index& place, std::span<const Sweep* const> sweeps)
{
    m_tile = &tile;
    m_change = {};
    m_sweeps.clear();
    m_solids.clear();
    m_centre = m_lattice.GetTileCentre(place);
    const double radius = std::numbers::sqrt3 * (Lattice::TileSize / 2 + Band) * m_lattice.GetCell();
    Candidates candidates;
    for (const Sweep* const sweep : sweeps)
    {
        candidates.push_back({static_cast<std::uint32_t>(m_sweeps.size()), 0, {}});
        if (sweep->solid == nullptr)
        {
            m_sweeps.emplace_back(*sweep, m_centre, radius);
            continue;
        }
        m_solids.emplace_back(*sweep, m_centre, radius, SolidView::WayTolerance * m_cell);
        m_sweeps.emplace_back(*sweep, m_solids.back());
    }
    CarveNode({{0, 0, 0}, Lattice::TileSize}, candidates, 0);
    return m_change;
}

void TileCarver::CarveNode(const Node& node, const Candidates& candidates, std::size_t depth)
{
    unsigned air = 0;
    for (std::size_t i = 0; i < 8; ++i)
    {
        const auto [first, last] = GetBlocks(GetChild(node, i));
        air |= static_cast<unsigned>(m_tile->IsAir(first, last)) << i;
    }

    Level& level = m_levels[depth];
    const unsigned cleared = SortIntoChildren(node, candidates, air, level) & ~air;
    for (std::size_t i = 0; i < 8; ++i)
    {
        const Node child = GetChild(node, i);
        const bool hasQuestion = HasQuestion(level.children[i]);
        if ((cleared >> i & 1) != 0 && !hasQuestion)
        {
            Clear(child);
            continue;
        }
        if (level.children[i].empty())
            continue;
        DropSameFloor(child, level.children[i]);
        if (!DependOnOrder(level.children[i]))
            DropCovered(child, level.children[i]);
        if (child.size == Block::Size)
            CarveBlock(child, level.children[i]);
        else
            CarveNode(child, level.children[i], depth + 1);
    }
}

/// @param reach what is further away than this needn't be told apart
/// @param air a bit for each place that doesn't matter
void TileCarver::Measure(const LocalSweep& sweep, const Places& places, float reach, unsigned air, Bounds& bounds) const
{
    if (sweep.solid == nullptr)
        m_carving.measure(sweep, places, NodeTolerance * m_cell, bounds);
    else
        MeasurePlaces(
            *sweep.solid, m_centre, places, {reach + 2 * m_margin, sweep.question != Sweep::NoQuestion, air}, bounds);
}

/// What comes after a sweep that clears a child doesn't matter to it.
/// @returns the children that are air, also those that were before
unsigned TileCarver::SortIntoChildren(const Node& node, const Candidates& candidates, unsigned air, Level& level)
{
    for (Candidates& child : level.children)
        child.clear();
    const int size = node.size / 2;
    const float half = GetHalf(size) * m_cell;
    const float diagonal = half * std::numbers::sqrt3_v<float>;
    const Places middles = GetCorners(GetMiddle(node), static_cast<float>(size) / 2 * m_cell);
    Cubes cubes = {.half = half, .limit = m_band, .covered = diagonal + m_band + m_margin};
    for (const Candidate& candidate : candidates)
    {
        if (air == 0xFF)
            break;
        const LocalSweep& sweep = m_sweeps[candidate.sweep];
        const bool isQuestion = sweep.question != Sweep::NoQuestion;
        if (isQuestion && m_answers[sweep.question])
            continue;
        Bounds bounds;
        Measure(sweep, middles, 2 * diagonal + m_band + std::abs(sweep.reach), air, bounds);
        for (std::size_t i = 0; sweep.reach != 0 && i < RowLength; ++i) // as if it were larger by that
        {
            bounds.value[i] -= sweep.reach;
            bounds.low[i] -= sweep.reach;
        }
        cubes.slack = m_margin + sweep.GetBend(GetMiddle(node), diagonal, static_cast<float>(size) / 2 * m_cell);
        const Reached reached = m_carving.reach(bounds, cubes);
        for (unsigned left = reached.near & ~air; left != 0; left &= left - 1)
        {
            const auto i = static_cast<std::size_t>(std::countr_zero(left));
            Plane plane = bounds.GetPlane(i);
            plane.low -= cubes.slack;
            level.children[i].push_back({candidate.sweep, bounds.value[i], plane});
        }
        if (isQuestion)
            continue;
        air |= reached.covered;
        if (sweep.solid == nullptr)
            continue;
        for (std::size_t i = 0; i < 8; ++i)
            if ((air >> i & 1) == 0 && bounds.value[i] <= 0 &&
                sweep.solid->Covers(m_centre + SeePlace(middles, i), cubes.covered))
                air |= 1U << i;
    }
    return air;
}

/// Compares all with one that comes near to all of the node. Inside the node, its distance is no greater than what its
/// distances at the corners give between them.
void TileCarver::DropCovered(const Node& node, Candidates& candidates) const
{
    const float half = GetHalf(node.size) * m_cell;
    const Places corners = GetCorners(GetMiddle(node), half);
    const Places offsets = GetCorners({}, half);
    const auto dropBehind = [&](const Candidate& best)
    {
        const LocalSweep& sweep = m_sweeps[best.sweep];
        if (sweep.solid != nullptr) // its distances tell nothing of those between
            return;
        Bounds bounds;
        m_carving.measure(sweep, corners, NodeTolerance * m_cell, bounds);
        const float slack = GetSlack(sweep, node) - sweep.reach;
        for (float& value : bounds.value)
            value += slack;
        candidates.resize(m_carving.dropAbove(candidates, offsets, bounds.value, best.sweep));
    };
    const auto getFurthest = [&](const Candidate& candidate)
    {
        const std::array<float, 3>& gradient = candidate.plane.gradient;
        return candidate.value + half * (std::abs(gradient[0]) + std::abs(gradient[1]) + std::abs(gradient[2]));
    };
    if (candidates.size() < 2)
        return;
    const Candidate safest = *std::ranges::min_element(candidates, {}, getFurthest);
    dropBehind(safest);
    const Candidate nearest = *std::ranges::min_element(candidates, {}, &Candidate::value);
    if (candidates.size() > 1 && nearest.sweep != safest.sweep)
        dropBehind(nearest);
}

/// Many level moves pass the same floor. Once one of them has all of the node below its end, later ones at that height
/// change nothing.
void TileCarver::DropSameFloor(const Node& node, Candidates& candidates) const
{
    constexpr int margin = 2; // in cells; more than rounding can falsify
    const Places corners = GetCorners(GetMiddle(node), GetHalf(node.size + margin) * m_cell);
    for (std::size_t i = 0; i + 1 < candidates.size(); i = 2 * i + 1) // soon one is found that passes the middle
    {
        const LocalSweep& first = m_sweeps[candidates[i].sweep];
        if (!first.Cuts() || !first.isLevel || !m_carving.isBelowEnd(first, corners))
            continue;
        const auto isRepeated = [&](const Candidate& candidate)
        {
            const LocalSweep& sweep = m_sweeps[candidate.sweep];
            return sweep.Cuts() && sweep.IsLevelWith(first);
        };
        const auto next = candidates.begin() + static_cast<std::ptrdiff_t>(i) + 1;
        candidates.erase(std::remove_if(next, candidates.end(), isRepeated), candidates.end());
    }
}

bool TileCarver::HasQuestion(const Candidates& candidates) const noexcept
{
    return std::ranges::any_of(candidates,
                               [&](const Candidate& c) { return m_sweeps[c.sweep].question != Sweep::NoQuestion; });
}

bool TileCarver::DependOnOrder(const Candidates& candidates) const noexcept
{
    return std::ranges::any_of(candidates, [&](const Candidate& c) { return !m_sweeps[c.sweep].Cuts(); });
}

void TileCarver::CarveBlock(const Node& node, Candidates& candidates)
{
    const Index number = GetBlocks(node).front();
    Block block;
    m_tile->Read(number, m_band, block);
    const BlockPlace place = GetPlace(node);
    Block before;
    if (!m_change.hasRemoved)
        before = block;

    // The nearest one first: then the others have the least to do.
    if (!DependOnOrder(candidates))
    {
        constexpr std::ptrdiff_t foremost = 3; // what comes behind mostly changes nothing, whatever its order
        const auto last = candidates.end() - std::min<std::ptrdiff_t>(1, std::ssize(candidates));
        for (auto next = candidates.begin(); next < last && next - candidates.begin() < foremost; ++next)
            std::iter_swap(next, std::ranges::min_element(next, candidates.end(), {}, &Candidate::value));
    }
    bool hasChanged = false;
    for (const Candidate& candidate : candidates)
    {
        const LocalSweep& sweep = m_sweeps[candidate.sweep];
        if (sweep.question == Sweep::NoQuestion)
            hasChanged |= sweep.isBlunt ? Push(candidate, node, place, block) : Cut(candidate, node, place, block);
        else if (std::atomic<bool>& answer = m_answers[sweep.question];
                 !answer && Touches(candidate, node, block, ContactDepth))
            answer = true;
    }
    if (!hasChanged)
        return;
    m_change.hasChanged = true;
    m_change.hasRemoved = m_change.hasRemoved || HasLost(before, block, RemovedDepth * m_cell);
    m_tile->Write(number, m_band, block);
}

bool TileCarver::Cut(const Candidate& candidate, const Node& node, const BlockPlace& place, Block& block)
{
    const LocalSweep& sweep = m_sweeps[candidate.sweep];
    if (sweep.solid != nullptr)
        return CutBlock(*sweep.solid, m_centre, place, sweep.cause, block);
    const float diagonal = GetHalf(Block::Size) * m_cell * std::numbers::sqrt3_v<float>;
    return m_carving.cut(m_near.Select(sweep, GetMiddle(node), diagonal),
                         GetPlaneFromCorner(candidate),
                         place,
                         DepthTolerance * m_cell,
                         block);
}

/// What hardly enters the material leaves it there. Else it would go on like that in small steps, and nobody would hear
/// of it.
bool TileCarver::Push(const Candidate& candidate, const Node& node, const BlockPlace& place, Block& block)
{
    if (!HasMaterial(block)) // then there is nothing to enter
        return Cut(candidate, node, place, block);
    if (!Touches(candidate, node, block, ContactDepth - DepthTolerance)) // as mostly
        return false;
    if (Touches(candidate, node, block, ContactDepth))
        return Cut(candidate, node, place, block);
    // Or rounding might tell of it when it comes the same way again. Steps that are smaller than this don't add up.
    for (float& depth : block.depths)
        depth -= depth > m_margin ? DepthTolerance * m_cell : 0;
    return true;
}

/// @param depth in cells, from which on it does
bool TileCarver::Touches(const Candidate& candidate, const Node& node, const Block& block, float depth)
{
    const LocalSweep& sweep = m_sweeps[candidate.sweep];
    const BlockPlace place = GetPlace(node);
    if (sweep.solid != nullptr)
        return TouchesBlock(*sweep.solid, m_centre, place, depth * m_cell - sweep.reach, block);
    const float diagonal = GetHalf(Block::Size) * m_cell * std::numbers::sqrt3_v<float>;
    return m_carving.touches(m_near.Select(sweep, GetMiddle(node), diagonal),
                             GetPlaneFromCorner(candidate),
                             place,
                             {.values = DepthTolerance * m_cell, .contact = depth * m_cell},
                             block);
}

/// Of a block, whose middle it is seen from.
Plane TileCarver::GetPlaneFromCorner(const Candidate& candidate) const noexcept
{
    Plane plane = candidate.plane;
    plane.low -= GetHalf(Block::Size) * m_cell * (plane.gradient[0] + plane.gradient[1] + plane.gradient[2]);
    return plane;
}

BlockPlace TileCarver::GetPlace(const Node& block) const noexcept
{
    const std::array<float, 3> middle = GetMiddle(block);
    const float half = GetHalf(Block::Size) * m_cell;
    return {{middle[0] - half, middle[1] - half, middle[2] - half}, m_cell, m_band, m_margin};
}

void TileCarver::Clear(const Node& node)
{
    m_change.hasChanged = true;
    Block air;
    air.depths.fill(-m_band);
    air.causes.fill(NoCause);
    const auto clear = [&](const Index& block)
    {
        if (!m_change.hasRemoved)
        {
            Block old;
            m_tile->Read(block, m_band, old);
            m_change.hasRemoved = HasMaterial(old);
        }
        m_tile->Write(block, m_band, air);
    };
    const auto [first, last] = GetBlocks(node);
    ForEachIndex(first, last, clear);
}

/// The first and the last along each axis.
std::array<Index, 2> TileCarver::GetBlocks(const Node& node) noexcept
{
    std::array<Index, 2> blocks{};
    for (std::size_t axis = 0; axis < 3; ++axis)
        blocks[0][axis] = node.corner[axis] / Block::Size;
    for (std::size_t axis = 0; axis < 3; ++axis)
        blocks[1][axis] = blocks[0][axis] + node.size / Block::Size - 1;
    return blocks;
}

TileCarver::Node TileCarver::GetChild(const Node& node, std::size_t child) const noexcept
{
    const int size = node.size / 2;
    const auto move = [&](std::size_t axis) { return node.corner[axis] + static_cast<int>(child >> axis & 1) * size; };
    return {{move(0), move(1), move(2)}, size};
}

/// As seen from the middle of the tile.
std::array<float, 3> TileCarver::GetMiddle(const Node& node) const noexcept
{
    const float shift = GetHalf(node.size) - GetHalf(Lattice::TileSize);
    const auto get = [&](std::size_t axis) { return (static_cast<float>(node.corner[axis]) + shift) * m_cell; };
    return {get(0), get(1), get(2)};
}

/// How much the planes of a sweep may lie too high within a node.
float TileCarver::GetSlack(const LocalSweep& sweep, const Node& node) const noexcept
{
    return m_margin + sweep.GetBend(GetMiddle(node), GetHalf(node.size) * std::numbers::sqrt3_v<float> * m_cell);
}

}
