#include <engines/verifier/core/LeadFinder.h>

#include <algorithm>
#include <cmath>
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
    if (distance == 0)
        return area;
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

/// Where there can be a stock.
Area FoldRoom(const Lattice& lattice, const TurningLine& line)
{
    const cadcam::BoundingBox<Vector> box = lattice.GetBox();
    double furthest = 0;
    for (const double x : {box.min.x, box.max.x})
        for (const double y : {box.min.y, box.max.y})
            for (const double z : {box.min.z, box.max.z})
                furthest = std::max(furthest, Fold({x, y, z}, line).y);
    const auto along = cadcam::Axes<Vector>[static_cast<std::size_t>(line.axis)];
    const double first = box.min.*along;
    const double last = box.max.*along;
    return {{first, 0}, {last, 0}, {last, furthest}, {first, furthest}};
}

// In cells.
constexpr double LeadTolerance = 0.1; ///< what is ahead by less only seems to be
constexpr double FoldTolerance = 0.1;
constexpr double WayToSlice = 8;

constexpr double LeastChange = 0.5;  ///< that matters
constexpr double ChangesInRoom = 64; ///< and no more, from the line outwards

} // namespace

LeadFinder::LeadFinder(const Move& move, std::span<const Plate> cutting, const Lattice& lattice)
    : m_cutting(cutting), m_cell(lattice.GetCell())
{
    const Motion motion(move.from, move.to);
    const std::array<Vector, 3> axes = motion.GetAxes(0);
    const Vector across = Cross(axes[2], axes[0]);
    const Vector along = move.turningLine.GetDirection();
    const Vector outwards = Cross(across, along);
    const Vector tip = Vector{move.from.x, move.from.y, move.from.z} - move.turningLine.GetFoot();
    const auto see = [&](const Vector& vector) { return Point{Dot(vector, along), Dot(vector, outwards)}; };
    m_tip = see(tip);
    m_x = see(axes[0]);
    m_z = see(axes[2]);
    m_way = see(motion.GetWay());
    m_height = GetHeight(move.from, move.to, move.turningLine);
    m_rise = Dot(motion.GetWay(), across);

    const Area room = FoldRoom(lattice, move.turningLine);
    m_leastChange = std::max(LeastChange * m_cell, room.back().y / ChangesInRoom);
    for (Area& area : FoldCutting({}))
        Subtract(GetCommon(std::move(area), room), std::vector(m_passed), FoldTolerance * m_cell, m_passed);
}

bool LeadFinder::IsLong() const noexcept
{
    return std::hypot(m_way.x, m_way.y) >= WayToSlice * m_cell;
}

std::vector<Area> LeadFinder::Find(std::span<const Plate> part, double distance)
{
    std::vector<Area> leading;
    for (const Plate& plate : part)
        for (const double side : {1.0, -1.0})
            Find(plate, side, distance, {}, leading);
    return leading;
}

void LeadFinder::Find(const Plate& plate, double side, double distance, const TimeSpan& time,
                      std::vector<Area>& leading)
{
    const double tolerance = FoldTolerance * m_cell;
    const bool isEven = IsEven(plate, time);
    std::vector<Area> touched; // and not removed before
    for (const Area& passed : Fold(plate, side, time))
        for (const Area& area : m_passed)
            if (isEven || touched.empty())
                Subtract(GetCommon(Grow(passed, distance), area), GetRemoved(time.start), tolerance, touched);
    if (touched.empty())
        return;
    if (!isEven)
    {
        const double middle = (time.start + time.end) / 2;
        Find(plate, side, distance, {time.start, middle}, leading);
        Find(plate, side, distance, {middle, time.end}, leading);
        return;
    }
    const std::vector<Area> ahead = FindAhead(plate, side, distance, time);
    for (const Area& area : touched)
    {
        if (distance == 0) // else it has also been asked without
            Subtract(area, GetRemoved(time.end), tolerance, leading);
        for (const Area& passed : ahead)
            if (Area common = GetCommon(passed, area); IsWide(common, tolerance))
                leading.push_back(std::move(common));
    }
}

/// Whether folded areas go nearly alike in that time, as far as they are on one side of the line.
bool LeadFinder::IsEven(const Plate& plate, const TimeSpan& time) const
{
    const auto isOn = [&](double side)
    {
        return std::ranges::any_of(m_cutting, [&](const Plate& cutting) { return !Fold(cutting, side, time).empty(); });
    };
    return std::max(GetChange(m_cutting, time), GetChange({&plate, 1}, time)) <= m_leastChange &&
           ((time.end - time.start) * std::abs(m_way.y) <= 2 * m_leastChange || !isOn(1) || !isOn(-1));
}

/// What a plate passes in that time before the part that cuts comes there.
std::vector<Area> LeadFinder::FindAhead(const Plate& plate, double side, double distance, const TimeSpan& time) const
{
    double margin = LeadTolerance * m_cell + std::max(GetChange(m_cutting, time), GetChange({&plate, 1}, time));
    const TimeSpan atStart = {time.start, time.start};
    const Point way = (time.end - time.start) * Point{m_way.x, side * m_way.y};
    std::vector<Area> others;
    for (const Plate& cutting : m_cutting)
    {
        std::ranges::move(Fold(cutting, side, atStart), std::back_inserter(others));
        const std::vector<Area> beyond = Fold(cutting, -side, atStart);
        if (!beyond.empty())
            margin += 2 * std::abs(way.y); // there, it goes the other way
        others.insert(others.end(), beyond.begin(), beyond.end());
    }
    std::vector<Area> ahead = FindLeading(Fold(plate, side, atStart), others, way, margin);
    if (distance > 0)
    {
        for (Area& area : ahead)
            area = Grow(area, distance);
        ahead = FindLeading(ahead, others, way, margin);
    }
    for (Area& area : ahead)
        area = Extend(area, way);
    return ahead;
}

/// How far places of the plates stray in that time from where they would be if they moved away from the line as the
/// tool does. Those above or below the line do so the less, the nearer they are to it.
double LeadFinder::GetChange(std::span<const Plate> plates, const TimeSpan& time) const
{
    double change = 0;
    for (const Plate& plate : plates)
        for (const Point& corner : plate.area)
        {
            const double start = m_tip.y + corner.x * m_x.y + corner.y * m_z.y + time.start * m_way.y;
            const double end = start + (time.end - time.start) * m_way.y;
            const bool isAcross = (start < 0) != (end < 0);
            for (const double height : {plate.from, plate.to})
            {
                const double first = std::hypot(isAcross ? 0 : start, m_height + height + time.start * m_rise);
                const double last = std::hypot(end, m_height + height + time.end * m_rise);
                const double way = std::abs(end) - (isAcross ? 0 : std::abs(start));
                change = std::max(change, std::abs(last - first - way));
            }
        }
    return change;
}

/// What the part that cuts has passed by then, and a little more.
const std::vector<Area>& LeadFinder::GetRemoved(double time)
{
    const auto [found, isNew] = m_removed.try_emplace(time);
    if (isNew)
        for (const Area& area : FoldCutting({0, time}))
            found->second.push_back(Grow(area, 2 * FoldTolerance * m_cell));
    return found->second;
}

/// What it passes in that time.
std::vector<Area> LeadFinder::FoldCutting(const TimeSpan& time) const
{
    std::vector<Area> folded;
    for (const Plate& plate : m_cutting)
        for (const double side : {1.0, -1.0})
            std::ranges::move(Fold(plate, side, time), std::back_inserter(folded));
    return folded;
}

/// What a plate passes in that time.
/// @param side 1 or -1: of the line, as seen along the tool's plane
std::vector<Area> LeadFinder::Fold(const Plate& plate, double side, const TimeSpan& time) const
{
    std::vector<Point> points;
    for (const double moment : {time.start, time.end})
        for (const Point& corner : plate.area)
        {
            const Point place = m_tip + moment * m_way + corner.x * m_x + corner.y * m_z;
            points.push_back({place.x, side * place.y});
        }
    const auto [least, most] = std::minmax({time.start * m_rise, time.end * m_rise});
    return FoldPlate(TakeSide(FindHull(std::move(points)), {0, 0}, {1, 0}, 1),
                     {m_height + plate.from + least, m_height + plate.to + most, FoldTolerance * m_cell});
}

}
