/*
 * Chains ranges of successive columns that touch into strips and covers finished strips with
 * convex areas. A strip ends when no range of the next column continues it; Cover then takes its
 * hull, or halves the strip until the hull fits. Finish must come last, since it closes what is
 * still open.
 */
#include <engines/verifier/core/ColumnCover.h>

#include <algorithm>
#include <limits>
#include <utility>

namespace verifier
{
namespace
{

/// What a convex area has above a place.
Distances GetDistances(const Area& area, double place)
{
    Distances distances = {std::numeric_limits<double>::max(), std::numeric_limits<double>::lowest()};
    for (std::size_t i = 0; i < area.size(); ++i)
    {
        const auto& a = area[i];
        const auto& b = area[(i + 1) % area.size()];
        if (std::min(a.x, b.x) > place || std::max(a.x, b.x) < place)
            continue;
        // For an upright side this gives the height of a; that of b follows with the next side.
        const double part = a.x == b.x ? 0 : (place - a.x) / (b.x - a.x);
        const double height = a.y + part * (b.y - a.y);
        distances = {std::min(distances.low, height), std::max(distances.high, height)};
    }
    return distances;
}

} // namespace

void ColumnCover::Add(double place, std::span<const Distances> ranges)
{
    std::vector<Strip> next;
    for (const Distances& range : ranges)
    {
        const auto goesOn = [&](const Strip& strip) { return !strip.empty() && strip.back().distances.Touch(range); };
        const auto before = std::ranges::find_if(m_open, goesOn);
        // Taking a strip leaves an empty one behind, which no second range can continue. Where
        // material forks, the other branch starts anew.
        next.push_back(before == m_open.end() ? Strip() : std::exchange(*before, {}));
        next.back().push_back({place, range});
    }
    for (const Strip& strip : std::exchange(m_open, std::move(next)))
        Cover(strip);
}

std::vector<Area> ColumnCover::Finish()
{
    Add(0, {});
    return std::exchange(m_areas, {});
}

/// Where one area would reach too far, each half gets its own.
void ColumnCover::Cover(std::span<const Range> strip)
{
    if (strip.size() < 2)
        return;
    Area corners;
    for (const auto& [place, distances] : strip)
        for (const double height : {distances.low, distances.high})
            corners.push_back({place, height});
    Area area = FindHull(std::move(corners));
    if (area.size() < 3)
        return;
    const auto isFilled = [&](const Range& range)
    {
        const auto [low, high] = GetDistances(area, range.place);
        return range.distances.low - low <= m_tolerance && high - range.distances.high <= m_tolerance;
    };
    // Two columns can't be split: middle would be 1 and the first half the same strip again,
    // without end.
    if (strip.size() == 2 || std::ranges::all_of(strip, isFilled))
    {
        m_areas.push_back(std::move(area));
        return;
    }
    // Five columns become 0 to 2 and 2 to 4; the shared one leaves no gap.
    const std::size_t middle = strip.size() / 2;
    Cover(strip.first(middle + 1));
    Cover(strip.subspan(middle));
}

}
