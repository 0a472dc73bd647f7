#include <engines/verifier/core/ArrivalMap.h>

#include <engines/verifier/core/Stock.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint2d<double>;

constexpr double FieldSize = 0.5;         ///< in cells
constexpr int FieldsAtATime = 1'000'000;  ///< so that eight threads do with some 100 MB
constexpr double QuickFields = 2e6;       ///< when there are more, they are larger: up to a cell
constexpr double MostTurnedSteps = 200;   ///< since it takes long to follow a tool that turns; else fields are larger
constexpr double LineTolerance = 0.1;     ///< in fields
constexpr std::size_t LinesLookedAt = 16; ///< neighbours mostly come soon one after the other

constexpr int Never = std::numeric_limits<int>::max();

/// From the line.
struct Distances
{
    double low;
    double high;
};

bool Touch(const Distances& a, const Distances& b) noexcept
{
    return a.low <= b.high && b.low <= a.high;
}

/// Where a plane across the line meets a face. The body lies on its left.
struct Line
{
    Point from;
    Point to;
    double stray = 0; ///< how far those may run from it that it has taken the place of
};
using Section = std::vector<Line>;

/// Appends a line, or makes it one with those that it continues.
/// @param tolerance how far these may run from it
void Add(Line added, double tolerance, Section& section)
{
    const auto join = [&](const Line& first, const Line& second)
    {
        const Point way = second.to - first.from;
        const Point toMiddle = first.to - first.from;
        const double aside = std::abs(way.x * toMiddle.y - way.y * toMiddle.x);
        const double left = tolerance - std::max(first.stray, second.stray);
        const double squaredLength = way.x * way.x + way.y * way.y;
        if (left < 0 || aside * aside > left * left * squaredLength || squaredLength == 0)
            return false;
        added = {first.from, second.to, tolerance - left + aside / std::sqrt(squaredLength)};
        return true;
    };
    for (std::size_t back = 1; back <= std::min(section.size(), LinesLookedAt);)
    {
        Line& line = section[section.size() - back];
        if ((line.to == added.from && join(line, added)) || (line.from == added.to && join(added, line)))
        {
            line = section.back();
            section.pop_back();
            back = 1;
        }
        else
            ++back;
    }
    section.push_back(added);
}

/// Fields of a column; the last isn't one of them.
struct Rows
{
    int from = 0;
    int to = 0;
};

/// Columns in which a body has the same section. Tools along the line have few of them.
struct Slab
{
    int first;
    int last;
    Section section = {};
    std::vector<Rows> rows = {}; ///< that it meets there; none until somebody needs them

    // Around the section
    Point middle = {};
    Point size = {};   ///< half of a box
    double radius = 0; ///< of a circle
};

void MeasureSection(Slab& slab)
{
    Point min = slab.section.front().from;
    Point max = min;
    for (const Line& line : slab.section)
        for (const Point& end : {line.from, line.to})
        {
            min = {std::min(min.x, end.x), std::min(min.y, end.y)};
            max = {std::max(max.x, end.x), std::max(max.y, end.y)};
        }
    slab.middle = 0.5 * (min + max);
    slab.size = 0.5 * (max - min);
    for (const Line& line : slab.section)
        for (const Point& end : {line.from, line.to})
            slab.radius = std::max(slab.radius, GetLength(end - slab.middle));
}

/// A face whose corners follow each other along the line.
struct CutFace
{
    std::array<const Vector*, 3> corners;
    Vector outwards;
    int first; ///< of the columns in whose middle it is cut
    int end;

    [[nodiscard]] Line CutAt(double place) const
    {
        const auto& [a, b, c] = corners;
        const auto cut = [&](const Vector& from, const Vector& to) -> Point
        {
            const double length = to.x - from.x; // 0 where an edge stands across the line, just at this place
            const double part = length > 0 ? std::clamp((place - from.x) / length, 0.0, 1.0) : 0;
            return {from.y + part * (to.y - from.y), from.z + part * (to.z - from.z)};
        };
        Line line = {cut(*a, *c), place < b->x ? cut(*a, *b) : cut(*b, *c)};
        if (const Point way = line.to - line.from; way.y * outwards.y < way.x * outwards.z)
            std::swap(line.from, line.to);
        return line;
    }
};

/// @param points by their place along the line
/// @param first, last columns, in the middle of which the faces are cut
std::vector<Slab> CutAcross(const std::vector<Vector>& points, const std::vector<Skin::Face>& faces, double size,
                            int first, int last)
{
    const auto getColumn = [&](double place) // the first whose middle isn't before
    { return static_cast<int>(std::ceil(std::clamp(place / size - 0.5, first - 1.0, last + 1.0))); };
    const auto getNumber = [&](int column) { return static_cast<std::size_t>(column - first); };
    std::vector<CutFace> cutFaces;
    std::vector<bool> isOther(getNumber(std::max(last + 2, first))); // than the section before
    for (const Skin::Face& face : faces)
    {
        std::array<const Vector*, 3> corners;
        for (std::size_t i = 0; i < 3; ++i)
            corners[i] = &points[face.corners[i]];
        const Vector outwards = face.outwards * Cross(*corners[1] - *corners[0], *corners[2] - *corners[0]);
        std::ranges::sort(corners, {}, [](const Vector* corner) { return corner->x; });
        const int start = std::max(getColumn(corners[0]->x), first);
        const int end = std::min(getColumn(corners[2]->x), last + 1);
        if (start >= end)
            continue;
        cutFaces.push_back({corners, outwards, start, end});
        const double slant = std::abs(outwards.x) * (corners[2]->x - corners[0]->x);
        const bool isAlong = slant <= LineTolerance * size * GetLength(Point{outwards.y, outwards.z});
        for (int column = start; column <= end; column += isAlong ? end - start : 1)
            isOther[getNumber(column)] = true;
    }

    std::vector<Slab> slabs;
    std::vector<std::size_t> slabNumbers; // by column
    for (int column = first; column <= last; ++column)
    {
        if (slabs.empty() || isOther[getNumber(column)])
            slabs.push_back({column, column});
        slabs.back().last = column;
        slabNumbers.push_back(slabs.size() - 1);
    }
    for (const CutFace& face : cutFaces)
        for (int column = face.first; column < face.end;)
        {
            Slab& slab = slabs[slabNumbers[getNumber(column)]];
            Add(face.CutAt((column + 0.5) * size), LineTolerance * size, slab.section);
            column = slab.last + 1;
        }
    std::erase_if(slabs, [](const Slab& slab) { return slab.section.empty(); });
    std::ranges::for_each(slabs, MeasureSection);
    return slabs;
}

/// The section is no nearer to the line and no further from it.
Distances FindLimits(const Slab& slab, const Point& shift)
{
    const Point middle = slab.middle + shift;
    const Point aside = {std::abs(middle.x), std::abs(middle.y)};
    const Point gap = {std::max(aside.x - slab.size.x, 0.0), std::max(aside.y - slab.size.y, 0.0)};
    const double distance = GetLength(middle);
    return {std::max(GetLength(gap), distance - slab.radius),
            std::min(GetLength(aside + slab.size), distance + slab.radius)};
}

/// How far from the line a body is that has this section. A circle that doesn't meet its skin lies inside or outside
/// with any of its points.
std::vector<Distances> FindDistances(const Section& section, const Point& shift)
{
    std::vector<Distances> ranges;
    for (const Line& line : section)
    {
        const Point from = line.from + shift;
        const Point to = line.to + shift;
        const Point way = to - from;
        const double length = way.x * way.x + way.y * way.y;
        const double part = length > 0 ? std::clamp(-(from.x * way.x + from.y * way.y) / length, 0.0, 1.0) : 0.0;
        const Point nearest = from + part * way;
        const Distances met = {nearest.x * nearest.x + nearest.y * nearest.y,
                               std::max(from.x * from.x + from.y * from.y, to.x * to.x + to.y * to.y)};
        if (!ranges.empty() && Touch(met, ranges.back())) // mostly: they hang together
            ranges.back() = {std::min(met.low, ranges.back().low), std::max(met.high, ranges.back().high)};
        else
            ranges.push_back(met);
    }
    for (Distances& range : ranges)
        range = {std::sqrt(range.low), std::sqrt(range.high)};
    const auto isInside = [&](double distance)
    {
        int turns = 0;
        for (const Line& line : section)
        {
            const Point from = line.from + shift;
            const Point to = line.to + shift;
            if ((from.x < 0) != (to.x < 0) && from.y - from.x / (to.x - from.x) * (to.y - from.y) > distance)
                turns += from.x < 0 ? 1 : -1;
        }
        return turns != 0;
    };
    std::ranges::sort(ranges, {}, &Distances::low);
    std::vector<Distances> joined;
    double reached = 0;
    for (Distances range : ranges)
    {
        if (range.low > reached && isInside((reached + range.low) / 2))
            range.low = reached;
        if (joined.empty() || range.low > reached)
            joined.push_back(range);
        reached = std::max(reached, range.high);
        joined.back().high = reached;
    }
    return joined;
}

/// @param column its steps
/// @param known where the body has been in that column: what hangs together, but not all
void Mark(std::span<const Rows> met, int step, int* column, Rows& known)
{
    const auto mark = [&](int from, int to)
    {
        for (int row = from; row < to; ++row)
            column[row] = std::min(column[row], step);
    };
    for (const Rows& rows : met)
    {
        if (rows.from > known.to || rows.to < known.from)
        {
            mark(rows.from, rows.to);
            known = rows;
            continue;
        }
        mark(rows.from, known.from);
        mark(known.to, rows.to);
        known = {std::min(rows.from, known.from), std::max(rows.to, known.to)};
    }
}

/// The fields of a column, one after the other, that are ahead.
struct Run
{
    double place; ///< along the line
    Distances range;
};

/// What a convex area has above a place.
Distances GetSpan(const Area& area, double place)
{
    Distances span = {std::numeric_limits<double>::max(), std::numeric_limits<double>::lowest()};
    for (std::size_t i = 0; i < area.size(); ++i)
    {
        const Point& a = area[i];
        const Point& b = area[(i + 1) % area.size()];
        if (std::min(a.x, b.x) > place || std::max(a.x, b.x) < place)
            continue;
        const double part = a.x == b.x ? 0 : (place - a.x) / (b.x - a.x);
        const double height = a.y + part * (b.y - a.y);
        span = {std::min(span.low, height), std::max(span.high, height)};
    }
    return span;
}

/// Appends convex areas that fill the runs and what lies between them.
void Cover(std::span<const Run> runs, double tolerance, std::vector<Area>& areas)
{
    if (runs.size() < 2)
        return;
    std::vector<Point> corners;
    for (const Run& run : runs)
        for (const double height : {run.range.low, run.range.high})
            corners.push_back({run.place, height});
    Area area = FindHull(std::move(corners));
    if (area.size() < 3)
        return;
    const auto isFilled = [&](const Run& run)
    {
        const auto [low, high] = GetSpan(area, run.place);
        return run.range.low - low <= tolerance && high - run.range.high <= tolerance;
    };
    if (runs.size() == 2 || std::ranges::all_of(runs, isFilled))
    {
        areas.push_back(std::move(area));
        return;
    }
    const std::size_t middle = runs.size() / 2;
    Cover(runs.first(middle + 1), tolerance, areas);
    Cover(runs.subspan(middle), tolerance, areas);
}

} // namespace

ArrivalMap::ArrivalMap(const Skin& cutting, const Move& move, const Lattice& lattice)
    : m_cuttingSkin(cutting),
      m_motion(move.from, move.to),
      m_line(move.turningLine),
      m_field(FieldSize * lattice.GetCell())
{
    const cadcam::BoundingBox<Vector> room = lattice.GetBox();
    const auto along = cadcam::Axes<Vector>[static_cast<std::size_t>(m_line.axis)];
    double furthest = 0;
    for (const double x : {room.min.x, room.max.x})
        for (const double y : {room.min.y, room.max.y})
            for (const double z : {room.min.z, room.max.z})
                furthest = std::max(furthest, Fold({x, y, z}, m_line).y);
    const Box passed = FindPassed(cutting);
    const double first = std::max(passed.min.x, room.min.*along);
    const double last = std::min(passed.max.x, room.max.*along);
    if (first >= last)
        return;
    const double height =
        std::min(furthest, std::hypot(std::max(-passed.min.y, passed.max.y), std::max(-passed.min.z, passed.max.z)));
    const double turn = GetLength(m_motion.GetTurn()) * cutting.GetReach();
    const double way = GetLength(m_motion.GetShift()) + turn;
    m_field = std::max(std::clamp(std::sqrt((last - first) * height / QuickFields), m_field, lattice.GetCell()),
                       turn / MostTurnedSteps);
    m_stepCount = 1 + static_cast<int>(way / m_field);
    m_window = {static_cast<int>(std::floor(first / m_field)),
                static_cast<int>(std::floor(last / m_field)),
                1 + static_cast<int>(height / m_field)};
}

std::vector<Area> ArrivalMap::FindLeading(const Skin& part, double distance)
{
    const double reach = distance > 0 ? distance / m_field + 0.5 : 0; // the skin lies between two fields
    const int margin = static_cast<int>(reach);
    const Box passed = FindPassed(part);
    std::vector<Area> areas;
    const int width = std::max(FieldsAtATime / std::max(m_window.height, 1), 2);
    for (int first = m_window.first; first < m_window.last; first += width - 1) // areas end in a column's middle
    {
        const Window window = {first, std::min(first + width - 1, m_window.last), m_window.height};
        const Window wider = {window.first - margin, window.last + margin, window.height + margin};
        if (!IsNear(passed, wider))
            continue;
        Arrivals arrivals = Follow(part, wider);
        if (std::ranges::all_of(arrivals, [](int step) { return step == Never; }))
            continue;
        if (margin > 0)
            arrivals = Spread(arrivals, wider, window, reach);
        if (m_cuttingWindow != window)
        {
            m_cutting = Follow(m_cuttingSkin, window);
            m_cuttingWindow = window;
        }
        std::ranges::move(FindLeading(arrivals), std::back_inserter(areas));
    }
    return areas;
}

/// @param arrivals of the part, where those of the mill are known
std::vector<Area> ArrivalMap::FindLeading(const Arrivals& arrivals) const
{
    const Window& window = m_cuttingWindow;
    std::vector<Area> areas;
    std::vector<std::vector<Run>> open; // up to the last column
    const auto close = [&](const std::vector<Run>& runs) { Cover(runs, m_field, areas); };
    for (int column = window.first; column <= window.last; ++column)
    {
        const auto isAhead = [&](int row)
        {
            const std::size_t field = window.GetNumber(column, row);
            return m_cutting[field] != Never && arrivals[field] < m_cutting[field];
        };
        std::vector<std::vector<Run>> next;
        for (int row = 0; row < window.height; ++row)
        {
            if (!isAhead(row))
                continue;
            const int first = row;
            while (row + 1 < window.height && isAhead(row + 1))
                ++row;
            const Run run = {(column + 0.5) * m_field,
                             {first == 0 ? 0 : (first + 0.5) * m_field, (row + 0.5) * m_field}};
            const auto goesOn = [&](const std::vector<Run>& runs)
            { return !runs.empty() && Touch(runs.back().range, run.range); };
            const auto before = std::ranges::find_if(open, goesOn);
            next.push_back(before == open.end() ? std::vector<Run>() : std::exchange(*before, {}));
            next.back().push_back(run);
        }
        std::ranges::for_each(open, close);
        open = std::move(next);
    }
    std::ranges::for_each(open, close);
    return areas;
}

/// @returns x along the line, y and z across it
Vector ArrivalMap::See(const Vector& vector) const
{
    const auto axis = static_cast<std::size_t>(m_line.axis);
    return {vector.*cadcam::Axes<Vector>[axis],
            vector.*cadcam::Axes<Vector>[(axis + 1) % 3],
            vector.*cadcam::Axes<Vector>[(axis + 2) % 3]};
}

/// As See tells them, from the line.
std::vector<Vector> ArrivalMap::Place(const Skin& skin, double time) const
{
    std::vector<Vector> points = skin.Place(m_motion, time);
    for (Vector& point : points)
        point = See(point - m_line.GetFoot());
    return points;
}

/// Around all that a body passes, as Place sees it.
ArrivalMap::Box ArrivalMap::FindPassed(const Skin& skin) const
{
    Box passed;
    for (const double time : {0.0, 1.0})
        for (const Vector& point : Place(skin, time))
            passed.Extend(point);
    passed.Inflate(GetLength(m_motion.GetTurn()) * skin.GetReach() * Vector{1, 1, 1});
    return passed;
}

bool ArrivalMap::IsNear(const Box& box, const Window& window) const
{
    const double nearest = std::hypot(std::clamp(0.0, box.min.y, box.max.y), std::clamp(0.0, box.min.z, box.max.z));
    return box.min.x <= (window.last + 1) * m_field && box.max.x >= window.first * m_field &&
           nearest <= window.height * m_field;
}

/// Sections stay as they are until the tool has turned by so much that it matters.
ArrivalMap::Arrivals ArrivalMap::Follow(const Skin& skin, const Window& window) const
{
    Arrivals arrivals(window.Count(), Never);
    std::vector<Rows> reached(static_cast<std::size_t>(window.last - window.first + 1)); // before, and all of them
    const Vector way = See(m_motion.GetShift());
    const bool isMovingAcross = way.y != 0 || way.z != 0;
    const double turn = GetLength(m_motion.GetTurn()) * skin.GetReach();
    const auto getColumn = [&](double place) { return static_cast<int>(std::floor(place / m_field)); };

    const auto getRow = [&](double distance) // the first whose middle isn't nearer
    {
        const double place = std::clamp(distance / m_field - 0.5, 0.0, static_cast<double>(window.height));
        const int before = static_cast<int>(place);
        return before < place ? before + 1 : before;
    };
    const auto getRows = [&](const Distances& range) { return Rows{getRow(range.low), getRow(range.high)}; };

    std::vector<Vector> points;
    Box box;
    std::vector<Slab> slabs; // none while the body is far away
    int lastShift = 0;       // of the slabs, in columns
    double cutTime = 0;
    double nextTime = 0;
    for (int step = 0; step <= m_stepCount; ++step)
    {
        const double time = static_cast<double>(step) / m_stepCount;
        if (time >= nextTime)
        {
            cutTime = time;
            nextTime = time + m_field / 2 / std::max(turn, m_field / 4);
            points = Place(skin, time);
            box = {};
            for (const Vector& point : points)
                box.Extend(point);
            slabs.clear();
        }
        const Vector gone = (time - cutTime) * way;
        if (!IsNear({box.min + gone, box.max + gone}, window))
            continue;
        const bool isCut = slabs.empty();
        if (isCut)
        {
            const double end = (std::min(nextTime, 1.0) - cutTime) * way.x;
            const int first = std::max(getColumn(box.min.x), window.first - 1 - getColumn(std::max(end, 0.0)));
            const int last = std::min(getColumn(box.max.x), window.last + 1 - getColumn(std::min(end, 0.0)));
            slabs = CutAcross(points, skin.GetFaces(), m_field, first, last);
        }
        const auto shift = static_cast<int>(std::lround(gone.x / m_field));
        const Point across = {gone.y, gone.z};
        for (Slab& slab : slabs)
        {
            int first = slab.first + shift;
            int last = slab.last + shift;
            if (isCut || isMovingAcross)
                slab.rows.clear();
            else if (shift > lastShift) // it has been in the others
                first = slab.last + lastShift + 1;
            else
                last = slab.first + lastShift - 1;
            const Rows most = getRows(FindLimits(slab, across));
            for (int column = std::max(first, window.first); column <= std::min(last, window.last); ++column)
            {
                Rows& known = reached[static_cast<std::size_t>(column - window.first)];
                if (known.from <= most.from && most.to <= known.to)
                    continue;
                if (slab.rows.empty())
                    std::ranges::transform(FindDistances(slab.section, across), std::back_inserter(slab.rows), getRows);
                Mark(slab.rows, step, &arrivals[window.GetNumber(column, 0)], known);
            }
        }
        lastShift = shift;
    }
    return arrivals;
}

/// When a body comes as near as that.
/// @param arrivals of the body itself, in a wider window
/// @param reach in fields
ArrivalMap::Arrivals ArrivalMap::Spread(const Arrivals& arrivals, const Window& wider, const Window& window,
                                        double reach)
{
    Arrivals spread(window.Count(), Never);
    const int margin = static_cast<int>(reach);
    Arrivals earliest; // in so many rows to both sides, too; begins beyond the line, where nothing is
    Arrivals next(static_cast<std::size_t>(margin + wider.height));
    for (int column = wider.first; column <= wider.last; ++column)
    {
        const int* const start = &arrivals[wider.GetNumber(column, 0)];
        if (std::all_of(start, start + wider.height, [](int step) { return step == Never; }))
            continue;
        earliest.assign(static_cast<std::size_t>(margin), Never);
        earliest.insert(earliest.end(), start, start + wider.height);
        int rows = 0;
        for (int aside = margin; aside >= 0; --aside)
        {
            for (const int wanted = static_cast<int>(std::sqrt(reach * reach - aside * aside)); rows < wanted;)
            {
                const int more = std::min(2 * rows + 1, wanted - rows);
                const int* const from = earliest.data();
                int* const to = next.data();
                for (int row = more; row < margin + wider.height - more; ++row) // those at the ends aren't needed
                    to[row] = std::min(std::min(from[row - more], from[row + more]), from[row]);
                earliest.swap(next);
                rows += more;
            }
            for (const int target : {column - aside, column + aside})
            {
                if (target < window.first || target > window.last)
                    continue;
                int* const met = &spread[window.GetNumber(target, 0)];
                for (int row = 0; row < window.height; ++row)
                    met[row] = std::min(met[row], earliest[static_cast<std::size_t>(margin + row)]);
            }
        }
    }
    return spread;
}

}
