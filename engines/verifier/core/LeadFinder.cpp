#include <engines/verifier/core/LeadFinder.h>

#include <algorithm>
#include <array>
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
    taken.reserve(area.size() + 1);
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

struct AreaSize
{
    double area = 0;
    double longest = 0; ///< from the first corner to another one
};

AreaSize GetSize(const Area& area)
{
    AreaSize size;
    for (std::size_t i = 0; i < area.size(); ++i)
    {
        const Point toPoint = area[i] - area.front();
        const Point toNext = area[(i + 1) % area.size()] - area.front();
        size.area += (toPoint.x * toNext.y - toPoint.y * toNext.x) / 2;
        size.longest = std::max(size.longest, std::hypot(toPoint.x, toPoint.y));
    }
    return size;
}

bool IsWide(const Area& area, double least)
{
    const AreaSize size = GetSize(area);
    return size.area > least * size.longest;
}

/// Appends an area, or makes it one with the last.
void Append(std::vector<Area>& areas, Area area, double hair)
{
    if (areas.empty() || !Join(areas.back(), area, hair))
        areas.push_back(std::move(area));
}

/// Appends what is left of an area, unless it is as good as a line.
void Subtract(Area area, const Area& other, double least, std::vector<Area>& left)
{
    if (!IsWide(GetCommon(area, other), 0)) // else it would fall into pieces for nothing
    {
        left.push_back(std::move(area));
        return;
    }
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

/// A convex area with all that is no further from it.
Area Grow(const Area& area, double distance)
{
    if (distance == 0)
        return area;
    constexpr double step = std::numbers::pi / 4;
    static const auto directions = []
    {
        std::array<Point, 8> all;
        for (std::size_t i = 0; i < all.size(); ++i)
            all[i] = {std::cos(static_cast<double>(i) * step), std::sin(static_cast<double>(i) * step)};
        return all;
    }();
    const double reach = distance / std::cos(step / 2);
    std::vector<Point> points;
    points.reserve(area.size() * directions.size());
    for (const Point& point : area)
        for (const Point& direction : directions)
            points.push_back(point + reach * direction);
    return FindHull(std::move(points));
}

/// Where shapes are ahead of others with which they go: these come to the same places, too, but later. They have been
/// wherever lies behind them, and will be wherever lies before them.
/// @param back, ahead the way of all of them until now, and from now on
/// @param margin what is ahead by less is left out
std::vector<Area> FindLeading(std::span<const Area> shapes, std::span<const Area> others, const Point& back,
                              const Point& ahead, double margin)
{
    std::vector<Area> behind;
    for (const Area& other : others)
        behind.push_back(Extend(Grow(other, margin), -1 * back));
    std::vector<Area> leading;
    for (const Area& other : others)
    {
        const Area before = Extend(other, ahead);
        std::vector<Area> reached;
        for (const Area& shape : shapes)
            if (Area common = GetCommon(shape, before); common.size() > 2)
                Append(reached, std::move(common), margin / 10);
        for (Area& area : reached)
            Subtract(std::move(area), behind, margin, leading);
    }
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

Point Turn(const Point& way, double angle)
{
    const double across = std::sin(angle);
    const double along = std::cos(angle);
    return {along * way.x - across * way.y, across * way.x + along * way.y};
}

double GetReach(std::span<const Plate> plates)
{
    double reach = 0;
    for (const Plate& plate : plates)
        for (const Point& corner : plate.area)
            reach = std::max(reach, std::hypot(corner.x, corner.y));
    return reach;
}

// In cells.
constexpr double LeadTolerance = 0.1; ///< what is ahead by less only seems to be
constexpr double FoldTolerance = 0.1;

constexpr double LeastChange = 0.5;  ///< that matters
constexpr double ChangesInRoom = 64; ///< and no more, from the line outwards

} // namespace

bool Join(Area& area, const Area& other, double hair)
{
    std::vector<Point> points = area;
    points.insert(points.end(), other.begin(), other.end());
    Area joined = FindHull(std::move(points));
    const AreaSize size = GetSize(joined);
    const double covered = GetSize(area).area + GetSize(other).area - GetSize(GetCommon(area, other)).area;
    if (size.area - covered > hair * size.longest)
        return false;
    area = std::move(joined);
    return true;
}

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
    m_way = see(motion.GetShift());
    m_turn = Dot(motion.GetTurn(), across);
    m_height = GetHeight(move.from, move.to, move.turningLine);
    m_rise = Dot(motion.GetShift(), across);
    m_isAlong = m_turn == 0 && std::hypot(m_way.y, m_rise) <= FoldTolerance * m_cell;
    m_cuttingReach = GetReach(cutting);

    m_room = FoldRoom(lattice, move.turningLine);
    m_leastChange = std::max(LeastChange * m_cell, m_room.back().y / ChangesInRoom);
    for (Area& area : FoldCutting({}))
        Subtract(GetCommon(std::move(area), m_room), std::vector(m_passed), FoldTolerance * m_cell, m_passed);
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
    std::vector<Area> reached; // of what the move removes
    std::vector<Area> touched; // before it is gone
    for (const Area& passed : Fold(plate, side, time))
        for (const Area& area : m_passed)
            if (Area common = GetCommon(Grow(passed, distance), area); IsWide(common, tolerance))
            {
                if (touched.empty())
                    Subtract(common, GetRemoved(time.start), tolerance, touched);
                reached.push_back(std::move(common));
            }
    if (touched.empty())
        return;
    const auto divide = [&]
    {
        const double middle = (time.start + time.end) / 2;
        Find(plate, side, distance, {time.start, middle}, leading);
        Find(plate, side, distance, {middle, time.end}, leading);
    };
    if (!IsSteady(plate, time))
        return divide();

    const std::vector<Area> first = FindAhead(plate, side, distance, time.start, time);
    const std::vector<Area> last = FindAhead(plate, side, distance, time.end, time);
    const double change = std::max(GetChange(m_cutting, time), GetChange({&plate, 1}, time));
    std::vector<Area> ahead; // all the time
    for (const Area& area : last)
        for (const Area& other : first)
            if (Area common = GetCommon(Carry(area, side, time.end, time.start), other); IsWide(common, tolerance))
            {
                const Area end = Carry(common, side, time.start, time.end);
                common.insert(common.end(), end.begin(), end.end());
                ahead.push_back(FindHull(std::move(common)));
            }
    if ((!first.empty() || !last.empty()) && change > (ahead.empty() ? LeadTolerance * m_cell : m_leastChange))
        return divide();

    for (const std::vector<Area>* const areas : {&first, &last})
        for (const Area& area : *areas)
            Subtract(area, std::vector(ahead), LeastChange * m_cell, ahead);
    std::vector<Area> removed; // by what is on the other side of the line, and goes the other way there
    if (!m_isAlong)
        for (const Plate& cutting : m_cutting)
            for (const Area& area : Fold(cutting, -side, {0, time.end}))
                removed.push_back(Grow(area, 2 * tolerance));
    if (m_turn != 0)
        removed.insert(removed.end(), GetRemoved(time.start).begin(), GetRemoved(time.start).end());
    for (const Area& area : ahead)
        Subtract(GetCommon(area, m_room), removed, tolerance, leading);
    if (distance == 0) // else it has also been asked without
        for (const Area& area : reached)
            Subtract(area, GetRemoved(time.end), tolerance, leading);
}

/// Whether what is ahead at some moment of that time is so at its start or its end, too, but for what doesn't matter.
bool LeadFinder::IsSteady(const Plate& plate, const TimeSpan& time)
{
    const double length = time.end - time.start;
    const double way = length * std::hypot(m_way.x, m_way.y);
    if (length * std::abs(m_turn) * (m_cuttingReach + way) > 2 * LeastChange * m_cell)
        return false;
    const auto isOn = [&](std::span<const Plate> plates, double side)
    { return std::ranges::any_of(plates, [&](const Plate& one) { return !Fold(one, side, time).empty(); }); };
    const auto isOnBoth = [&](std::span<const Plate> plates) { return isOn(plates, 1) && isOn(plates, -1); };
    if (!m_isAlong && way > m_leastChange && isOnBoth(m_cutting))
        return false;
    return GetChange({&plate, 1}, time) <= m_leastChange || !isOnBoth({&plate, 1});
}

/// What of a plate is at a moment where the part that cuts will come, but hasn't been. That part goes on, and has come,
/// as it does in the time around.
std::vector<Area> LeadFinder::FindAhead(const Plate& plate, double side, double distance, double moment,
                                        const TimeSpan& time)
{
    const double margin =
        LeadTolerance * m_cell + (time.end - time.start) * std::abs(m_turn) * m_cuttingReach; // beside its way
    const TimeSpan now = {moment, moment};
    std::vector<Area> others;
    Point middle;
    double count = 0;
    for (const Plate& cutting : m_cutting)
    {
        std::ranges::copy(Fold(cutting, side, now), std::back_inserter(others));
        if (m_isAlong)
            std::ranges::copy(Fold(cutting, -side, now), std::back_inserter(others));
        for (const Point& corner : cutting.area)
            middle = middle + corner;
        count += static_cast<double>(cutting.area.size());
    }
    middle = 1 / count * middle;
    Point way = GetPlace(middle, time.end) - GetPlace(middle, time.start);
    way.y *= side;
    const Point ahead = 2 * way; // what is further ahead isn't reached in that time
    const double past = moment / (time.end - time.start);
    const Point back = (m_turn == 0 ? past : std::min(past, 2.0)) * way;
    std::vector<Area> leading = FindLeading(Fold(plate, side, now), others, back, ahead, margin);
    if (distance > 0)
    {
        for (Area& area : leading)
            area = Grow(area, distance);
        leading = FindLeading(leading, others, back, ahead, margin);
    }
    return leading;
}

/// How far places of the plates stray in that time from where they would be if they moved away from the line as the
/// tool does. Those above or below the line do so the less, the nearer they are to it.
double LeadFinder::GetChange(std::span<const Plate> plates, const TimeSpan& time) const
{
    double change = 0;
    for (const Plate& plate : plates)
        for (const Point& corner : plate.area)
        {
            const double start = GetPlace(corner, time.start).y;
            const double end = GetPlace(corner, time.end).y;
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
std::vector<Area> LeadFinder::FoldCutting(const TimeSpan& time)
{
    std::vector<Area> folded;
    for (const Plate& plate : m_cutting)
        for (const double side : {1.0, -1.0})
            std::ranges::copy(Fold(plate, side, time), std::back_inserter(folded));
    return folded;
}

/// Of a place in the tool, along the line and away from it.
Point LeadFinder::GetPlace(const Point& inTool, double time) const
{
    return m_tip + time * m_way + Turn(inTool.x * m_x + inTool.y * m_z, time * m_turn);
}

/// Where the tool takes an area.
/// @param side of the line on which it lies, and from which it is seen
Area LeadFinder::Carry(Area area, double side, double from, double to) const
{
    for (Point& point : area)
    {
        const Point inTool = Point{point.x, side * point.y} - m_tip - from * m_way;
        const Point place = m_tip + to * m_way + Turn(inTool, (to - from) * m_turn);
        point = {place.x, side * place.y};
    }
    return area;
}

/// What a plate passes in that time.
/// @param side 1 or -1: of the line, as seen along the tool's plane
const std::vector<Area>& LeadFinder::Fold(const Plate& plate, double side, const TimeSpan& time)
{
    const auto [found, isNew] = m_folded.try_emplace({&plate, side, time.start, time.end});
    std::vector<Area>& folded = found->second;
    if (!isNew)
        return folded;
    const double tolerance = FoldTolerance * m_cell;
    const double turn = (time.end - time.start) * std::abs(m_turn);
    const int count =
        1 + static_cast<int>(turn / std::sqrt(8 * tolerance / std::max(GetReach({&plate, 1}), tolerance)));
    for (int i = 0; i < count; ++i)
    {
        const double start = time.start + (time.end - time.start) * i / count;
        const double end = time.start + (time.end - time.start) * (i + 1) / count;
        std::vector<Point> points;
        for (const double moment : {start, end})
            for (const Point& corner : plate.area)
            {
                const Point place = GetPlace(corner, moment);
                points.push_back({place.x, side * place.y});
            }
        const auto [least, most] = std::minmax({start * m_rise, end * m_rise});
        std::ranges::move(FoldPlate(TakeSide(FindHull(std::move(points)), {0, 0}, {1, 0}, 1),
                                    {m_height + plate.from + least, m_height + plate.to + most, tolerance}),
                          std::back_inserter(folded));
    }
    return folded;
}

}
