#include <post/toolpaths/PartExtent.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace post
{
namespace
{

using Point = PartExtent::Point;

constexpr std::array<Point, 6> Sides = {{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

/// The sides, and others that lie evenly on a ball.
std::vector<Point> MakeDirections()
{
    constexpr int Count = 120;
    std::vector<Point> directions(Sides.begin(), Sides.end());
    for (int index = 0; index < Count; ++index)
    {
        const double height = 1 - (2 * index + 1.0) / Count;
        const double angle = 2 * std::numbers::pi * index / std::numbers::phi;
        const double radius = std::sqrt(1 - height * height);
        directions.push_back({radius * std::cos(angle), radius * std::sin(angle), height});
    }
    return directions;
}

} // namespace

PartExtent::PartExtent(const PostedSteps& steps)
{
    std::vector<Point> cuts;
    for (const PostedStep& step : steps)
        if (!step.IsInserted() && !step.IsRapid())
            cuts.push_back(step.GetToolpathPoint());
    if (cuts.empty())
        return;
    for (const Point& direction : MakeDirections())
        m_outermost.push_back(
            *std::ranges::max_element(cuts, {}, [&](const Point& point) { return Dot(point, direction); }));
    // The outermost points along the sides come first.
    m_middle = 0.5 * Point{m_outermost[0].x + m_outermost[1].x,
                           m_outermost[2].y + m_outermost[3].y,
                           m_outermost[4].z + m_outermost[5].z};
}

bool PartExtent::IsOutside(const Point& tip, const Point& direction, double room) const noexcept
{
    constexpr double LeastLean = 0.5; // the cosine of 60 degrees
    const auto isOnSide = [&](const Point& side)
    { return Dot(direction, side) >= LeastLean && IsBeyond(tip, side, room); };
    const Point way = tip - m_middle;
    const double distance = GetLength(way);
    return IsBeyond(tip, direction, room) || std::ranges::any_of(Sides, isOnSide) ||
           (distance > 0 && isOnSide((1 / distance) * way));
}

bool PartExtent::IsBeyond(const Point& point, const Point& direction, double room) const noexcept
{
    return std::ranges::all_of(m_outermost, [&](const Point& cut) { return Dot(point - cut, direction) >= room; });
}

} // namespace post
