#include <engines/collision/core/holes.h>

#include <engines/collision/core/Triangle.h>

#include <algorithm>
#include <set>
#include <utility>

namespace collision
{
namespace
{

using Loop = std::vector<std::uint32_t>; ///< points round a hole

/// Where several gaps lead on, the way turns back as sharply as it can: so it runs round a crack, and not along it.
std::uint32_t TakeNext(Gaps& gaps, const Loop& way, const Points& points)
{
    const Vector here(points[way.back()]);
    const Vector back = way.size() < 2 ? Vector() : Vector(points[way[way.size() - 2]]) - here;
    const auto getSharpness = [&](const Gaps::value_type& gap)
    {
        const Vector on = Vector(points[gap.second]) - here;
        return Dot(on, back) / GetLength(on);
    };
    const auto [first, last] = gaps.equal_range(way.back());
    const auto next = std::ranges::max_element(first, last, {}, getSharpness);
    const std::uint32_t point = next->second;
    gaps.erase(next);
    return point;
}

/// As many gaps begin at each point as end there, so every way comes back to itself.
std::vector<Loop> FindLoops(Gaps gaps, const Points& points)
{
    std::vector<Loop> loops;
    Loop way;
    std::map<std::uint32_t, std::size_t> places; // of the points on the way
    while (!gaps.empty())
    {
        if (way.size() < 2)
        {
            way.assign(1, gaps.begin()->first);
            places = {{way[0], 0}};
        }
        const std::uint32_t next = TakeNext(gaps, way, points);
        const auto [place, isNew] = places.emplace(next, way.size());
        if (isNew)
        {
            way.push_back(next);
            continue;
        }
        const auto start = way.begin() + static_cast<std::ptrdiff_t>(place->second);
        loops.emplace_back(start, way.end());
        std::for_each(start + 1, way.end(), [&](std::uint32_t point) { places.erase(point); });
        way.erase(start + 1, way.end());
    }
    return loops;
}

/// Cuts off the smallest corner first: that joins both sides of a long crack by narrow triangles.
void Cover(const Loop& loop, const Points& points, std::vector<Corners>& cover)
{
    std::vector<std::size_t> before(loop.size());
    std::vector<std::size_t> after(loop.size());
    std::vector<double> areas(loop.size());
    std::set<std::pair<double, std::size_t>> byArea;
    const auto getCorner = [&](std::size_t place)
    { return Corners{loop[before[place]], loop[place], loop[after[place]]}; };
    const auto measure = [&](std::size_t place)
    {
        byArea.erase({areas[place], place});
        areas[place] = GetArea(getCorner(place), points);
        byArea.emplace(areas[place], place);
    };
    for (std::size_t place = 0; place < loop.size(); ++place)
    {
        before[place] = (place + loop.size() - 1) % loop.size();
        after[place] = (place + 1) % loop.size();
        measure(place);
    }
    while (byArea.size() > 2)
    {
        const std::size_t place = byArea.begin()->second;
        byArea.erase(byArea.begin());
        cover.push_back(getCorner(place));
        after[before[place]] = after[place];
        before[after[place]] = before[place];
        measure(before[place]);
        measure(after[place]);
    }
}

} // namespace

std::vector<Corners> CoverHoles(Gaps gaps, const Points& points)
{
    std::vector<Corners> cover;
    for (const Loop& loop : FindLoops(std::move(gaps), points))
        Cover(loop, points, cover);
    return cover;
}

double GetArea(const Corners& triangle, const Points& points) noexcept
{
    return GetLength(GetNormal({points[triangle[0]], points[triangle[1]], points[triangle[2]]})) / 2;
}

} // namespace collision
