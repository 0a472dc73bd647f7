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

/// The sides first, and then others that lie evenly on a ball.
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

void AddCorners(std::vector<Point>& points, const cadcam::vx3dBoundingBox<double>& box, const vxMachDef& machine)
{
    const auto& place = machine.GetTransforms().workpiece;
    for (const double x : {box.min.x, box.max.x})
        for (const double y : {box.min.y, box.max.y})
            for (const double z : {box.min.z, box.max.z})
            {
                Point& corner = points.emplace_back(x, y, z);
                if (place)
                    corner.Transform(*place);
            }
}

} // namespace

PartExtent::PartExtent(const PostedSteps& steps, const PoseSolver& solver)
{
    std::vector<Point> points;
    for (const PostedStep& step : steps)
        if (!step.IsDrawnBack() && !step.IsRapid())
            points.push_back(step.GetToolpathPoint());
    if (const auto& obstacle = solver.GetSetup().obstacle)
        AddCorners(points, *obstacle, solver.GetMachine());
    if (points.empty())
        return;
    for (const Point& direction : MakeDirections())
        m_outermost.push_back(
            *std::ranges::max_element(points, {}, [&](const Point& point) { return Dot(point, direction); }));
    // The outermost points along the sides come first.
    m_middle = 0.5 * Point{m_outermost[0].x + m_outermost[1].x,
                           m_outermost[2].y + m_outermost[3].y,
                           m_outermost[4].z + m_outermost[5].z};
    constexpr double Bulge = 0.02; // of a ball between so many points on it
    for (const Point& point : m_outermost)
        m_bulge = std::max(m_bulge, Bulge * GetLength(point - m_middle));
}

bool PartExtent::IsOutside(const Line& line, double distance) const noexcept
{
    // From way to way between line and part, the shortest one is approached, until a plane across it separates both.
    constexpr int MostWays = 50;
    if (m_outermost.empty())
        return true;
    const double wanted = distance + m_bulge;
    Point way = line[0] - m_middle;
    for (int count = 0; count < MostWays; ++count)
    {
        const double length = GetLength(way);
        if (length <= wanted)
            return false;
        const auto getHeight = [&way](const Point& point) { return Dot(point, way); };
        const Point next = std::ranges::min(line, {}, getHeight) - std::ranges::max(m_outermost, {}, getHeight);
        if (Dot(next, way) >= wanted * length)
            return true;
        const Point change = next - way;
        const double square = Dot(change, change);
        if (square == 0)
            return false;
        way = way + std::clamp(-Dot(way, change) / square, 0.0, 1.0) * change;
    }
    return false;
}

bool PartExtent::HasLeft(const Point& start, const Point& direction, double distance) const noexcept
{
    constexpr double LeastLean = 0.5; // the cosine of 60 degrees
    const double wanted = distance + m_bulge;
    const auto isBeyond = [&](const Point& side)
    {
        return Dot(direction, side) >= LeastLean &&
               std::ranges::all_of(m_outermost, [&](const Point& cut) { return Dot(start - cut, side) >= wanted; });
    };
    const Point way = start - m_middle;
    const double length = GetLength(way);
    return isBeyond(direction) || std::ranges::any_of(Sides, isBeyond) || (length > 0 && isBeyond((1 / length) * way));
}

} // namespace post
