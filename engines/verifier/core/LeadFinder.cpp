#include <engines/verifier/core/LeadFinder.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint2d<double>;

/// What lies on one side of the line through two points, seen from the first one.
/// @param side 1 for the left one, -1 for the other
Area TakeSide(const Area& area, const Point& from, const Point& to, double side)
{
    const Point way = to - from;
    const auto getDistance = [&](const Point& point)
    { return side * (way.x * (point.y - from.y) - way.y * (point.x - from.x)); };
    Area taken;
    for (std::size_t i = 0; i < area.size(); ++i)
    {
        const Point& a = area[i];
        const Point& b = area[(i + 1) % area.size()];
        const double first = getDistance(a);
        const double second = getDistance(b);
        if (first >= 0)
            taken.push_back(a);
        if ((first > 0 && second < 0) || (first < 0 && second > 0))
            taken.push_back(a + first / (first - second) * (b - a));
    }
    return taken;
}

/// @returns an area with corners on a line when there is nothing
Area GetCommon(Area area, const Area& other)
{
    for (std::size_t i = 0; i < other.size(); ++i)
        area = TakeSide(area, other[i], other[(i + 1) % other.size()], 1);
    return area;
}

bool IsWide(const Area& area, double least)
{
    double doubled = 0;
    double longest = 0;
    for (std::size_t i = 0; i < area.size(); ++i)
    {
        const Point toPoint = area[i] - area.front();
        const Point toNext = area[(i + 1) % area.size()] - area.front();
        doubled += toPoint.x * toNext.y - toPoint.y * toNext.x;
        longest = std::max(longest, std::hypot(toPoint.x, toPoint.y));
    }
    return doubled > 2 * least * longest;
}

/// Appends what is left of an area, unless it is as good as a line.
void Subtract(Area area, const Area& other, double least, std::vector<Area>& left)
{
    for (std::size_t i = 0; i < other.size(); ++i)
    {
        const Point& from = other[i];
        const Point& to = other[(i + 1) % other.size()];
        if (Area outside = TakeSide(area, from, to, -1); IsWide(outside, least))
            left.push_back(std::move(outside));
        area = TakeSide(area, from, to, 1);
    }
}

void Subtract(Area area, std::span<const Area> others, double least, std::vector<Area>& left)
{
    std::vector<Area> pieces;
    if (IsWide(area, least))
        pieces.push_back(std::move(area));
    for (const Area& other : others)
    {
        std::vector<Area> next;
        for (Area& piece : pieces)
            Subtract(std::move(piece), other, least, next);
        pieces = std::move(next);
    }
    std::ranges::move(pieces, std::back_inserter(left));
}

/// What the area passes.
Area Extend(const Area& area, const Point& way)
{
    std::vector<Point> points = area;
    for (const Point& point : area)
        points.push_back(point + way);
    return FindHull(std::move(points));
}

double GetReach(std::span<const Area> areas)
{
    double reach = 0;
    for (const Area& area : areas)
        for (const Point& point : area)
            reach = std::max(reach, std::hypot(point.x, point.y));
    return reach;
}

/// A convex area with all that is no further from it.
Area Grow(const Area& area, double distance)
{
    constexpr int directions = 8;
    constexpr double step = 2 * std::numbers::pi / directions;
    const double reach = distance / std::cos(step / 2);
    std::vector<Point> points;
    for (const Point& point : area)
        for (int i = 0; i < directions; ++i)
            points.push_back(point + reach * Point{std::cos(i * step), std::sin(i * step)});
    return FindHull(std::move(points));
}

/// Where shapes are ahead of others with which they go: these come to the same places, too, but later. They have been
/// wherever lies behind them, and will be wherever lies before them.
/// @param margin what is ahead by less is left out
std::vector<Area> FindLeading(std::span<const Area> shapes, std::span<const Area> others, const Point& way,
                              double margin)
{
    const double length = std::hypot(way.x, way.y);
    if (length == 0)
        return {};
    const Point far = 2 * (GetReach(shapes) + GetReach(others) + margin) / length * way;
    std::vector<Area> behind;
    for (const Area& other : others)
        behind.push_back(Extend(Grow(other, margin), -1 * far));
    std::vector<Area> leading;
    for (const Area& other : others)
        for (const Area& shape : shapes)
            Subtract(GetCommon(shape, Extend(other, far)), behind, margin, leading);
    return leading;
}

// In cells.
constexpr double LeadTolerance = 0.1; ///< what is ahead by less only seems to be
constexpr double FoldTolerance = 0.1;
constexpr double LeastStep = 4;

constexpr int MostSteps = 40;

} // namespace

LeadFinder::LeadFinder(const Move& move, std::span<const Plate> cutting, const Lattice& lattice)
    : m_move(move),
      m_cutting(cutting),
      m_lattice(lattice),
      m_cell(lattice.GetCell()),
      m_axes(Motion(move.from, move.to).GetAxes(0)),
      m_way(Motion(move.from, move.to).GetWay()),
      m_height(GetHeight(move.from, move.to, move.turningLine)),
      m_stepCount(static_cast<int>(std::min<double>(MostSteps, GetLength(m_way) / (LeastStep * m_cell))))
{
    const Area room = FoldRoom();
    for (Area& area : FoldCutting(1))
        if (Area common = GetCommon(std::move(area), room); IsWide(common, FoldTolerance * m_cell))
            m_passed.push_back(std::move(common));
}

std::vector<ConvexOutline> LeadFinder::FindMoving(std::span<const Plate> part, double distance) const
{
    const Point way = {Dot(m_way, m_axes[0]), Dot(m_way, m_axes[2])};
    const double height = std::clamp(-m_height, m_cutting.front().from, m_cutting.front().to);
    std::vector<Area> others;
    for (const Plate& plate : m_cutting)
        others.push_back(plate.area);
    std::vector<ConvexOutline> shapes;
    const auto add = [&](const Area& area, double nearest)
    {
        if (std::optional<ConvexOutline> shape = MakeFlatShape(area))
        {
            shape->thickness = {nearest, nearest, FoldTolerance * m_cell};
            shapes.push_back(std::move(*shape));
        }
    };
    for (const Plate& plate : part)
        for (const double side : {1.0, -1.0})
        {
            const double nearest = std::clamp(height, plate.from, plate.to);
            const Area area = TakeBeside(plate.area, side);
            std::vector<Area> leading = FindLeading(std::span(&area, 1), others, way, LeadTolerance * m_cell);
            if (leading.empty())
                continue;
            const double margin = std::max(LeadTolerance * m_cell, GetShift(leading, side, nearest));
            for (Area& ahead : leading)
                ahead = Grow(ahead, distance);
            for (const Area& ahead : FindLeading(leading, others, way, margin))
                add(ahead, nearest);
        }
    return shapes;
}

/// How far a place in the tool's plane is from the line along that plane, at the end of the way that is nearer to it.
/// @param side 1 or -1; below 0 on the other one
double LeadFinder::GetDistance(const Point& place, double side) const
{
    const Vector outwards = Cross(Cross(m_axes[2], m_axes[0]), m_move.turningLine.GetDirection());
    const Vector tip = Vector{m_move.from.x, m_move.from.y, m_move.from.z} - m_move.turningLine.GetFoot();
    return side * Dot(tip + place.x * m_axes[0] + place.y * m_axes[2], outwards) +
           std::min(0.0, side * Dot(m_way, outwards));
}

/// The part of an area that stays on one side of the line, and further from it than the edge reaches on the other one:
/// what that has removed there is gone here, too.
Area LeadFinder::TakeBeside(const Area& area, double side) const
{
    double reached = 0;
    for (const Plate& plate : m_cutting)
        for (const Point& corner : plate.area)
            reached = std::max(reached, -GetDistance(corner, side));
    const double middle = GetDistance({0, 0}, side);
    const Point outwards = {GetDistance({1, 0}, side) - middle, GetDistance({0, 1}, side) - middle};
    const Point limit = (reached - middle) * outwards;
    return TakeSide(area, limit, limit + Point{outwards.y, -outwards.x}, 1);
}

/// What passes a place of the stock at another height is further away or nearer there, by so much at most.
/// @param height of the areas, along the tool's y axis
double LeadFinder::GetShift(std::span<const Area> areas, double side, double height) const
{
    double nearest = std::numeric_limits<double>::max();
    for (const Area& area : areas)
        for (const Point& corner : area)
            nearest = std::min(nearest, GetDistance(corner, side));
    double shift = 0;
    for (const double plane : {m_height, m_height + Dot(m_way, Cross(m_axes[2], m_axes[0]))})
        for (const Plate& plate : m_cutting)
            for (const double passed : {plate.from, plate.to})
                shift = std::max(shift,
                                 std::abs(std::hypot(nearest, plane + passed) - std::hypot(nearest, plane + height)));
    return shift;
}

std::vector<Area> LeadFinder::FindFolded(std::span<const Plate> part) const
{
    const double tolerance = FoldTolerance * m_cell;
    std::vector<Area> leading;
    for (int i = 1; i < m_stepCount; ++i)
    {
        const double end = static_cast<double>(i) / m_stepCount;
        std::vector<Area> removed = FoldCutting(end);
        for (Area& area : removed)
            area = Grow(area, 2 * tolerance);
        for (const Plate& plate : part)
            for (const Area& passed : Fold(plate, end - 1.0 / m_stepCount, end))
                for (const Area& area : m_passed)
                    Subtract(GetCommon(passed, area), removed, tolerance, leading);
    }
    return leading;
}

/// What it has passed by then.
std::vector<Area> LeadFinder::FoldCutting(double end) const
{
    std::vector<Area> folded;
    for (const Plate& plate : m_cutting)
        std::ranges::move(Fold(plate, 0, end), std::back_inserter(folded));
    return folded;
}

/// Where there can be a stock.
Area LeadFinder::FoldRoom() const
{
    const cadcam::BoundingBox<Vector> box = m_lattice.GetBox();
    double furthest = 0;
    for (const double x : {box.min.x, box.max.x})
        for (const double y : {box.min.y, box.max.y})
            for (const double z : {box.min.z, box.max.z})
                furthest = std::max(furthest, verifier::Fold({x, y, z}, m_move.turningLine).y);
    const auto along = cadcam::Axes<Vector>[static_cast<std::size_t>(m_move.turningLine.axis)];
    const double first = box.min.*along;
    const double last = box.max.*along;
    return {{first, 0}, {last, 0}, {last, furthest}, {first, furthest}};
}

/// What a plate passes in a part of the way.
std::vector<Area> LeadFinder::Fold(const Plate& plate, double start, double end) const
{
    const Vector across = Cross(m_axes[2], m_axes[0]);
    const Vector along = m_move.turningLine.GetDirection();
    const Vector outwards = Cross(across, along);
    const Vector tip = Vector{m_move.from.x, m_move.from.y, m_move.from.z} - m_move.turningLine.GetFoot();
    std::vector<Point> points;
    for (const double time : {start, end})
        for (const Point& corner : plate.area)
        {
            const Vector place = tip + time * m_way + corner.x * m_axes[0] + corner.y * m_axes[2];
            points.push_back({Dot(place, along), Dot(place, outwards)});
        }
    const auto [least, most] = std::minmax({start * Dot(m_way, across), end * Dot(m_way, across)});
    return FoldPlate(FindHull(std::move(points)),
                     {m_height + plate.from + least, m_height + plate.to + most, FoldTolerance * m_cell});
}

}
