#include <engines/verifier/core/CrossingFinder.h>

#include <engines/collision/core/lanes.h>

#include <bit>
#include <cmath>
#include <limits>
#include <numbers>

namespace verifier
{
namespace
{

constexpr float ToleranceInCells = 1e-4F;

/// How many come before the first one inside.
std::size_t CountOutside(const Row& distances) noexcept
{
    using collision::FourFloats;
    unsigned outside = 0;
    for (std::size_t i = 0; i < RowLength; i += collision::LaneCount<FourFloats>)
        outside |= collision::GetBits(collision::Load<FourFloats>(&distances[i]) > 0.0F) << i;
    return static_cast<std::size_t>(std::countr_one(outside));
}

Vector GetGradient(const Bounds& distances, std::size_t place) noexcept
{
    return {distances.gradient[0][place], distances.gradient[1][place], distances.gradient[2][place]};
}

/// Whether the distance changes otherwise at this place than at the one before it: too much for a straight line between
/// both to be right to a few ten-thousandths of a cell.
bool BendsBefore(const Bounds& distances, std::size_t place) noexcept
{
    constexpr double largestBend = 0.02;
    return GetSquaredLength(GetGradient(distances, place) - GetGradient(distances, place - 1)) >
           largestBend * largestBend;
}

} // namespace

CrossingFinder::CrossingFinder(const Stock& stock, const Index& tile)
    : m_stock(stock),
      m_carving(GetCarving()),
      m_near(stock.GetField().GetLattice().GetTileCentre(tile),
             std::numbers::sqrt3 * (Lattice::TileSize / 2 + 2) * stock.GetField().GetLattice().GetCell(),
             stock.GetField().GetLattice().GetCell()),
      m_tolerance(ToleranceInCells * static_cast<float>(stock.GetField().GetLattice().GetCell()))
{
}

void CrossingFinder::Measure(const std::vector<LocalSweep>& sweeps, const Places& places, Bounds& nearest) const
{
    m_carving.measure(sweeps.front(), places, m_tolerance, nearest);
    for (const LocalSweep& sweep : std::span(sweeps).subspan(1))
    {
        Bounds bounds;
        m_carving.measure(sweep, places, m_tolerance, bounds);
        for (std::size_t i = 0; i < RowLength; ++i)
        {
            if (bounds.value[i] >= nearest.value[i])
                continue;
            nearest.value[i] = bounds.value[i];
            for (std::size_t axis = 0; axis < 3; ++axis)
                nearest.gradient[axis][i] = bounds.gradient[axis][i];
        }
    }
}

Crossing CrossingFinder::Find(const End& material, const End& air, std::span<const std::uint32_t> others)
{
    m_causes.clear();
    const auto add = [&](std::uint32_t cause)
    {
        if (cause != NoCause)
            m_causes.push_back(&GetCause(cause));
    };
    add(material.cause);
    if (air.cause != material.cause)
        add(air.cause);
    for (const std::uint32_t cause : others)
        add(cause);

    std::optional<Found> nearest;
    if (std::ranges::any_of(m_causes, &Cause::isAdding))
        nearest = MeetLast(material, air);
    else
        for (const Cause* const cause : m_causes)
            if (const std::optional<Found> found = Meet(*cause, material, air, nearest ? nearest->time : 1);
                found && (!nearest || found->time < nearest->time))
                nearest = found;

    if (nearest)
        return {material.place + nearest->time * (air.place - material.place), nearest->normal, nearest->cause};
    return MeetBetween(material, air);
}

/// Where the triangles of the uncut stock are narrower than cells, the edge may meet one that is nearest to no vertex.
/// It lies and faces between those of the ends. Else only rounding can bring us here: the surface grazes one of them.
Crossing CrossingFinder::MeetBetween(const End& material, const End& air) const
{
    const double time = material.depth / std::max(material.depth - air.depth, 1e-12F);
    const Vector way = air.place - material.place;
    Crossing crossing = {material.place + time * way, 1 / GetLength(way) * way, material.cause};
    Vector normal;
    const auto add = [&](const End& end, double weight)
    {
        if (end.cause != NoCause && (end.cause & StockCause) != 0)
            normal = normal + weight * m_stock.GetField().GetShape().GetFacet(end.cause).GetNormal();
    };
    add(material, 1 - time);
    add(air, time);
    if (Dot(normal, way) > 0)
        crossing.normal = 1 / GetLength(normal) * normal;
    return crossing;
}

/// Where material was added, a surface that one move has left may be gone since another. So of all places at which a
/// cause begins or ends, it is the first one with air behind it.
std::optional<CrossingFinder::Found> CrossingFinder::MeetLast(const End& material, const End& air)
{
    std::ranges::sort(
        m_causes, std::greater(), [](const Cause* cause) { return static_cast<std::int32_t>(cause->number); });
    const auto repeated = std::ranges::unique(m_causes);
    m_causes.erase(repeated.begin(), repeated.end());

    std::vector<Found> found;
    for (const Cause* const cause : m_causes)
        if (const std::optional<Found> surface = Meet(*cause, material, air, 1))
            found.push_back(*surface);
    std::ranges::sort(found, {}, &Found::time);
    constexpr double behind = 0.01;
    const auto hasAirBehind = [&](const Found& surface)
    {
        const Vector place = material.place + (surface.time + behind) * (air.place - material.place);
        bool isInUncutStock = false;
        for (const Cause* const cause : m_causes) // the last one first, triangles after all moves
        {
            if ((cause->number & StockCause) == 0)
            {
                if (m_near.Measure(cause->sweeps, place - m_near.GetCentre()).value <= 0)
                    return !cause->isAdding;
                continue;
            }
            isInUncutStock = m_stock.GetField().GetShape().GetFacet(cause->number).GetHeight(place) < 0;
            if (!isInUncutStock)
                break;
        }
        return !isInUncutStock;
    };
    const auto first = std::ranges::find_if(found, hasAirBehind);
    return first == found.end() ? std::nullopt : std::optional(*first);
}

std::optional<CrossingFinder::Found> CrossingFinder::Meet(const Cause& cause, const End& material, const End& air,
                                                          double latest)
{
    if ((cause.number & StockCause) != 0)
        return MeetTriangle(cause.number, material, air);
    const Line line = {material.place - m_near.GetCentre(), air.place - material.place};
    std::optional<Found> found = cause.isAdding   ? Leave(cause.sweeps, line)
                                 : cause.hasSolid ? MeetSolids(cause.sweeps, line)
                                                  : MeetOutlines(GetSweepsNear(cause, line.start), line, latest);
    if (found)
        found->cause = cause.number;
    return found;
}

/// Looks at eight places on the edge and, where the surface bends between the two at which the sweep begins, at eight
/// between these.
std::optional<CrossingFinder::Found> CrossingFinder::MeetOutlines(const std::vector<LocalSweep>& sweeps,
                                                                  const Line& line, double latest) const
{
    if (sweeps.empty())
        return {};
    double first = 0;
    double last = 1;
    Bounds distances;
    std::size_t inside = 0;
    for (int round = 0; round < 2; ++round)
    {
        Places places;
        const double step = (last - first) / (RowLength - 1);
        const auto fill = [&](Row& row, double start, double way)
        {
            if (way == 0) // as in all but one
                row.fill(static_cast<float>(start));
            else
                for (std::size_t i = 0; i < RowLength; ++i)
                    row[i] = static_cast<float>(start + (first + static_cast<double>(i) * step) * way);
        };
        fill(places.x, line.start.x, line.way.x);
        fill(places.y, line.start.y, line.way.y);
        fill(places.z, line.start.z, line.way.z);
        Measure(sweeps, places, distances);
        inside = CountOutside(distances.value);
        if (inside == RowLength)
            return {};
        if (inside == 0)
            break;
        last = first + static_cast<double>(inside) * step;
        first = last - step;
        if (first > latest)
            return {};
        if (round == 0 && !BendsBefore(distances, inside))
            return MeetSmooth(distances, inside, first, last);
    }

    // The direction is that outside the tool: on its edges, it changes at the surface, and can't be told from next to
    // it.
    const std::size_t outside = inside == 0 ? 0 : inside - 1;
    const double nextTo = 0.005 * GetLength(line.way);
    const std::size_t clear = outside > 0 && distances.value[outside] < nextTo ? outside - 1 : outside;
    const Vector gradient = GetGradient(distances, clear);
    const double length = GetLength(gradient);
    if (length < 1e-6)
        return {};
    const double before = distances.value[outside];
    const double part = inside == 0 ? 0 : before / (before - distances.value[inside]);
    return Found{first + part * (last - first), -1 / length * gradient, 0};
}

/// @param inside the first of the places that lies in the sweep, at the last time
std::optional<CrossingFinder::Found> CrossingFinder::MeetSmooth(const Bounds& distances, std::size_t inside,
                                                                double first, double last)
{
    const double before = distances.value[inside - 1];
    const double part = before / (before - distances.value[inside]);
    const Vector gradient = (1 - part) * GetGradient(distances, inside - 1) + part * GetGradient(distances, inside);
    const double length = GetLength(gradient);
    if (length < 1e-6)
        return {};
    return Found{first + part * (last - first), -1 / length * gradient, 0};
}

/// Goes along the edge until the surface is next to it. As far as the distance, nothing can be in the way; where it
/// shrinks more slowly, a longer step is tried.
std::optional<CrossingFinder::Found> CrossingFinder::MeetSolids(const std::vector<LocalSweep>& sweeps,
                                                                const Line& line) const
{
    const double length = GetLength(line.way);
    const double near = 1e-3 * length;
    constexpr int mostSteps = 40;
    const auto measure = [&](double time) { return m_near.Measure(sweeps, line.start + time * line.way); };
    double time = 0;
    SolidView::Distance distance = measure(0);
    for (int step = 0; step < mostSteps && distance.value > near; ++step)
    {
        const double slope = -Dot(distance.gradient, line.way) / length;
        const double sure = time + distance.value / length;
        const double hoped = time + (distance.value / std::max(slope, 0.1) - near / 2) / length;
        if (sure > 1)
            return {};
        SolidView::Distance next = measure(std::min(hoped, 1.0));
        time = std::min(hoped, 1.0);
        if (next.value <= 0 && hoped > sure)
        {
            next = measure(sure);
            time = sure;
        }
        if (time == 1 && next.value > near)
            return {};
        if (next.value <= 0)
            break; // the direction is that outside
        distance = next;
    }
    const double steepness = GetLength(distance.gradient);
    if (steepness < 1e-6)
        return {};
    return Found{time, -1 / steepness * distance.gradient, 0};
}

/// Halves the edge until it is clear where it leaves what was added.
std::optional<CrossingFinder::Found> CrossingFinder::Leave(const std::vector<LocalSweep>& sweeps,
                                                           const Line& line) const
{
    const auto measure = [&](double time) { return m_near.Measure(sweeps, line.start + time * line.way); };
    SolidView::Distance outside = measure(1);
    if (outside.value <= 0 || measure(0).value > 0)
        return {};
    double first = 0;
    double last = 1;
    constexpr int stepCount = 10;
    for (int step = 0; step < stepCount; ++step)
    {
        const double middle = (first + last) / 2;
        const SolidView::Distance distance = measure(middle);
        (distance.value > 0 ? last : first) = middle;
        if (distance.value > 0)
            outside = distance;
    }
    const double steepness = GetLength(outside.gradient);
    if (steepness < 1e-6)
        return {};
    return Found{last, 1 / steepness * outside.gradient, 0};
}

std::optional<CrossingFinder::Found> CrossingFinder::MeetTriangle(std::uint32_t cause, const End& material,
                                                                  const End& air) const
{
    const Facet& facet = m_stock.GetField().GetShape().GetFacet(cause);
    const double before = facet.GetHeight(material.place);
    const double after = facet.GetHeight(air.place);
    if (before * after > 0 || before == after)
        return {};
    const double time = before / (before - after);
    const Vector place = material.place + time * (air.place - material.place);
    if (facet.GetDistance(place) > 1e-3 * m_stock.GetField().GetLattice().GetCell())
        return {};
    return Found{time, (after < before ? -1.0 : 1.0) * facet.GetNormal(), cause};
}

const CrossingFinder::Cause& CrossingFinder::GetCause(std::uint32_t number)
{
    const auto [entry, isNew] = m_known.try_emplace(number, Cause{number});
    Cause& cause = entry->second;
    if (!isNew || (number & StockCause) != 0)
        return cause;
    const Move& move = m_stock.GetMove(number);
    cause.sweeps = m_near.Find(move, number);
    cause.isAdding = move.isAdding;
    cause.hasSolid = std::ranges::any_of(cause.sweeps, [](const LocalSweep& sweep) { return sweep.solid != nullptr; });
    return cause;
}

/// A long move of a tool that turns has dozens of sweeps in a tile. Few of them come near to a cube of some cells.
const std::vector<LocalSweep>& CrossingFinder::GetSweepsNear(const Cause& cause, const Vector& place)
{
    constexpr std::size_t few = 3;
    constexpr double cubeSize = 4; // in cells
    const std::vector<LocalSweep>& all = cause.sweeps;
    if (all.size() <= few)
        return all;
    const double size = cubeSize * m_stock.GetField().GetLattice().GetCell();
    std::uint64_t key = cause.number;
    Vector middle;
    for (const auto axis : cadcam::Axes<Vector>)
    {
        constexpr int cubesBelow = 64; // the centre of the tile, which is far more than there are
        const double cube = std::floor(place.*axis / size);
        middle.*axis = (cube + 0.5) * size;
        key = key << 8 | static_cast<std::uint64_t>(static_cast<int>(cube) + cubesBelow);
    }
    const auto [entry, isNew] = m_nearSweeps.try_emplace(key);
    if (!isNew)
        return entry->second;
    const double reach = (std::numbers::sqrt3 / 2 + 1.5 / cubeSize) * size; // to the other ends of edges, and beyond
    for (const LocalSweep& sweep : all)
        if (m_near.Measure({&sweep, 1}, middle).value <= reach + sweep.bend)
            entry->second.push_back(sweep);
    return entry->second;
}

}
