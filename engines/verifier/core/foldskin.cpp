/*
 * Finds the area of the half-plane that a moving skin covers when it is turned about an axis, as
 * convex outlines. SkinSlicer turns the swept triangles into coordinates along and across the
 * axis, sorts them into bins once, and then gives the covered distances at any place. StripFinder
 * follows these intervals along the axis and links them into strips without gaps. Divider cuts
 * each strip into convex polygons, and FoldSkin moves them to the origin and makes outlines of
 * them. All tolerances are fractions of the cell, so the result scales with it.
 */
#include <engines/verifier/core/foldskin.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <span>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint2d<double>;

// In cells.
constexpr double SkinTolerance = 0.0025; ///< of each step on the way from triangles to shapes
// Goes into the sweep of the skin only, and is four times as coarse as the later steps.
constexpr double WayTolerance = 0.01;
constexpr double Hair = 0.001; ///< so far from flat ends slices are taken, and so much shapes overlap

/// The distances from the axis that a body has somewhere on a circle about it.
struct Interval
{
    // Within a finished slice the intervals ascend and do not touch. A low of 0 means that the
    // axis itself is covered.
    double low;
    double high;

    bool operator==(const Interval&) const = default;
};
using SkinSlice = std::vector<Interval>;

/// Cuts a moving skin across the axis.
class SkinSlicer
{
public:
    // Keeps references to the skin and the motion, since Join still asks them about gaps; both
    // must outlive the slicer. The member pointers take the axis first and then the other two in
    // cyclic order, so the code below can treat x as the place along the axis, whichever one it
    // is.
    SkinSlicer(const Skin& skin, const Motion& motion, const TurningLine& line, double cell)
        : m_skin(skin),
          m_motion(motion),
          m_axes{cadcam::Axes<Vector>[static_cast<std::size_t>(line.axis)],
                 cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + 1) % 3],
                 cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + 2) % 3]},
          m_foot(line.GetFoot()),
          m_slack(SkinTolerance * cell)
    {
        const Vector foot = m_foot;
        for (const Skin::Triangle& triangle : skin.Sweep(motion, WayTolerance * cell))
        {
            Turned& turned = m_triangles.emplace_back();
            for (std::size_t i = 0; i < 3; ++i)
            {
                const Vector corner = triangle[i] - foot;
                turned[i] = {corner.*m_axes[0], corner.*m_axes[1], corner.*m_axes[2]};
                m_first = std::min(m_first, turned[i].x);
                m_last = std::max(m_last, turned[i].x);
            }
        }
        // Must come after the loop, because the bins divide the range from m_first to m_last.
        SortIntoBins();
    }

    [[nodiscard]] double GetFirst() const noexcept { return m_first; }
    [[nodiscard]] double GetLast() const noexcept { return m_last; }

    /// The ends of the area, and where it changes at once, since faces stand across the axis there.
    [[nodiscard]] std::vector<double> FindBreaks(double cell) const
    {
        std::vector<double> breaks = {m_first, m_last};
        for (const Turned& triangle : m_triangles)
        {
            // Only triangles that stand across the axis and whose cross product exceeds a cell
            // squared, thus with more than half a cell square of area, count as faces here.
            // StripFinder finds smaller jumps by halving.
            const auto [first, last] = GetSpan(triangle);
            if (last - first < Hair * cell &&
                GetLength(Cross(triangle[1] - triangle[0], triangle[2] - triangle[0])) > cell * cell)
                breaks.push_back((first + last) / 2);
        }
        std::ranges::sort(breaks);
        // Slices are taken a hair inside both ends of a stretch, so the breaks must be further
        // apart than two hairs. With a cell of 1, those less than 0.004 apart become one.
        const auto isSame = [&](double a, double b) { return b - a < 4 * Hair * cell; };
        const auto repeated = std::ranges::unique(breaks, isSame);
        breaks.erase(repeated.begin(), repeated.end());
        const auto isSteady = [&](double x)
        {
            const auto isAlike = [&](const Interval& a, const Interval& b)
            {
                return std::abs(a.low - b.low) <= SkinTolerance * cell &&
                       std::abs(a.high - b.high) <= SkinTolerance * cell;
            };
            // A break inside the area is dropped when the slices a hair before and behind it
            // agree, as where a face lies hidden within the body. The first and the last break
            // always stay.
            return x > breaks.front() && x < breaks.back() &&
                   std::ranges::equal(Cut(x - Hair * cell), Cut(x + Hair * cell), isAlike);
        };
        std::vector<double> kept;
        std::ranges::remove_copy_if(breaks, std::back_inserter(kept), isSteady);
        return kept;
    }

    [[nodiscard]] SkinSlice Cut(double x) const
    {
        SkinSlice found;
        // One bin is enough: each triangle is listed in every bin that its span touches.
        const std::size_t bin = GetBin(x);
        for (std::size_t i = m_starts[bin]; i < m_starts[bin + 1]; ++i)
            if (const std::optional<Interval> interval = Cut(m_triangles[m_inBins[i]], x))
                Add(*interval, found);
        return Join(found, x);
    }

    /// Whether all slices between two places are alike: there, no triangle has a corner or slants. Most of what a tool
    /// along the axis consists of is like that.
    [[nodiscard]] bool IsSteady(double from, double to) const
    {
        // The flags hold for whole bins, so a change nearby may also deny steadiness; that costs a
        // cut but loses nothing. from must not exceed to, or the count of bins would wrap around.
        const std::size_t first = GetBin(from);
        return std::ranges::none_of(std::span(m_hasChanges).subspan(first, GetBin(to) - first + 1), std::identity());
    }

private:
    /// Coordinates along the axis and across it.
    using Turned = std::array<Vector, 3>;

    static constexpr std::size_t BinCount = 512;

    [[nodiscard]] static Interval GetSpan(const Turned& triangle) noexcept
    {
        const auto [first, last] = std::minmax({triangle[0].x, triangle[1].x, triangle[2].x});
        return {first, last};
    }

    [[nodiscard]] std::size_t GetBin(double x) const noexcept
    {
        // The floor of 1e-12 prevents a division by 0 for a skin without length. Places beyond the
        // ends fall into the outermost bins, and a larger x never gets a smaller bin, on which the
        // loops from first to last rely.
        const double part = (x - m_first) / std::max(m_last - m_first, 1e-12);
        return static_cast<std::size_t>(std::clamp(part, 0.0, 1.0) * (BinCount - 1));
    }

    // A counting sort in two passes. The first counts the triangles per bin, shifted by one, so
    // that the running sums become the starts: counts of 2, 0 and 3 give 0, 2, 2, 5. The second
    // puts the indices in place, moving a copy of the starts forward. The triangles of a bin then
    // lie from m_starts[bin] up to m_starts[bin + 1].
    void SortIntoBins()
    {
        const auto forEachBin = [&](const Turned& triangle, const auto& function)
        {
            const auto [first, last] = GetSpan(triangle);
            for (std::size_t bin = GetBin(first); bin <= GetBin(last); ++bin)
                function(bin);
        };
        const bool isOpen = // then edges matter, too, and may slant in planes along the axis
            std::ranges::any_of(m_skin.GetFaces(), [](const Skin::Face& face) { return face.outwards == 0; });
        for (const Turned& triangle : m_triangles)
        {
            const auto [first, last] = GetSpan(triangle);
            const Vector normal = Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);
            // Divided by the length of the normal's part across the axis, this is how far the
            // triangle's plane shifts sideways over its span. The division is moved to the other
            // side of the comparison, since that part is 0 for faces across the axis.
            const double drift = std::abs(normal.x) * (last - first);
            const bool isSlanting = isOpen || drift > m_slack / 10 * std::hypot(normal.y, normal.z);
            const auto count = [&](std::size_t bin)
            {
                ++m_starts[bin + 1];
                m_hasChanges[bin] |= isSlanting;
            };
            forEachBin(triangle, count);
            // The bins with the outermost corners count as changed even if the triangle runs
            // parallel to the axis, because it begins or ends there.
            m_hasChanges[GetBin(first)] = m_hasChanges[GetBin(last)] = true;
        }
        for (std::size_t bin = 0; bin < BinCount; ++bin)
            m_starts[bin + 1] += m_starts[bin];
        m_inBins.resize(m_starts.back());
        std::array<std::size_t, BinCount + 1> next = m_starts;
        for (std::uint32_t i = 0; i < m_triangles.size(); ++i)
            forEachBin(m_triangles[i], [&](std::size_t bin) { m_inBins[next[bin]++] = i; });
    }

    [[nodiscard]] static std::optional<Interval> Cut(const Turned& triangle, double x) noexcept
    {
        std::array<Point, 2> ends;
        std::size_t count = 0;
        for (std::size_t i = 0; i < 3; ++i)
        {
            const Vector& a = triangle[i];
            const Vector& b = triangle[(i + 1) % 3];
            // A corner exactly at x counts as behind it, so a triangle is crossed at two edges or
            // at none, and b.x - a.x is not 0 below. A triangle lying flat in the plane of the cut
            // gives nothing.
            if ((a.x < x) == (b.x < x))
                continue;
            const double part = (x - a.x) / (b.x - a.x);
            ends[count++] = {a.y + part * (b.y - a.y), a.z + part * (b.z - a.z)};
        }
        if (count != 2)
            return {};
        const Point way = ends[1] - ends[0];
        const double squaredLength = way.x * way.x + way.y * way.y;
        // The foot of the perpendicular from the axis, held within the segment. From (3, -4) to
        // (3, 4) it lies at 0.5, so the interval runs from 3 to 5 although both ends are 5 away.
        // The furthest point is always an end. The floor covers segments that shrink to a point.
        const double part = -(ends[0].x * way.x + ends[0].y * way.y) / std::max(squaredLength, 1e-30);
        const Point nearest = ends[0] + std::clamp(part, 0.0, 1.0) * way;
        const auto square = [](const Point& point) { return point.x * point.x + point.y * point.y; };
        return Interval{std::sqrt(square(nearest)), std::sqrt(std::max(square(ends[0]), square(ends[1])))};
    }

    /// Mostly there is one interval, which grows.
    void Add(const Interval& added, SkinSlice& slice) const
    {
        const auto touches = [&](const Interval& other)
        { return added.low <= other.high + m_slack && other.low <= added.high + m_slack; };
        const auto first = std::ranges::find_if(slice, touches);
        if (first == slice.end())
        {
            slice.push_back(added);
            return;
        }
        if (first->low <= added.low && added.high <= first->high)
            return;
        // The grown interval may now touch others, so it is taken out and added again. With 1 to 2
        // and 4 to 5 present, adding 2 to 4 first gives 1 to 4 and then 1 to 5. Each round removes
        // an interval, so this ends.
        const Interval joined = {std::min(first->low, added.low), std::max(first->high, added.high)};
        slice.erase(first);
        Add(joined, slice);
    }

    /// Closes gaps that a body fills or passes.
    [[nodiscard]] SkinSlice Join(SkinSlice& found, double x) const
    {
        // The triangles show only the surface. A solid cylinder of radius 5 about the axis gives
        // an interval near 5; the middle of the gap, at 2.5, is passed, so the result begins at 0.
        // For a thin pipe it is not, and the gap stays. Gaps within the slack are closed without
        // asking.
        std::ranges::sort(found, {}, &Interval::low);
        SkinSlice joined;
        double reached = 0;
        for (const Interval& interval : found)
        {
            if (interval.low > reached + m_slack && !IsPassed(x, (reached + interval.low) / 2))
                joined.push_back(interval);
            else if (joined.empty())
                joined.push_back({0, interval.high});
            reached = joined.back().high = interval.high;
        }
        return joined;
    }

    [[nodiscard]] bool IsPassed(double along, double distance) const
    {
        // A single point answers for the whole circle: no triangle meets the gap at this place, so
        // the skin cannot change sides within it.
        Vector place = m_foot;
        place.*m_axes[0] = along;
        place.*m_axes[1] += distance;
        return m_skin.Passes(m_motion, place);
    }

    const Skin& m_skin;
    const Motion& m_motion;
    std::array<double Vector::*, 3> m_axes;
    Vector m_foot;
    double m_slack;
    std::vector<Turned> m_triangles;
    // Without triangles these stay crossed over, by which FoldSkin knows that there is nothing to
    // do.
    double m_first = std::numeric_limits<double>::max();
    double m_last = -std::numeric_limits<double>::max();
    std::array<std::size_t, BinCount + 1> m_starts{};
    std::array<bool, BinCount> m_hasChanges{}; ///< of slices, in these bins
    std::vector<std::uint32_t> m_inBins;
};

/// A piece of the area without gaps, at ascending places along the axis.
struct Strip
{
    struct Place
    {
        double x;
        Interval interval;

        bool operator==(const Place&) const = default;
    };
    std::vector<Place> places;
};

/// Follows the area along the axis.
class StripFinder
{
public:
    StripFinder(const SkinSlicer& slicer, double cell) : m_slicer(slicer), m_tolerance(SkinTolerance * cell)
    {
        const double hair = Hair * cell;
        const std::vector<double> breaks = slicer.FindBreaks(cell);
        for (std::size_t i = 1; i < breaks.size(); ++i)
        {
            // Steps are at most a cell long, so that a short bulge is not missed between distant
            // slices. Breaks at 0 and 2.5 with a cell of 1 give three steps.
            const int count = static_cast<int>(std::ceil((breaks[i] - breaks[i - 1]) / cell));
            // The slice comes from a hair behind the break but is recorded at the break itself:
            // exactly there the area jumps, and a cut would be ambiguous. The last step does the
            // same from the other side.
            Cut from = {breaks[i - 1], slicer.Cut(breaks[i - 1] + hair)};
            for (int step = 1; step <= count; ++step)
            {
                const bool isLast = step == count;
                const double x = isLast ? breaks[i] : breaks[i - 1] + (breaks[i] - breaks[i - 1]) * step / count;
                Cut to = {x, slicer.IsSteady(from.x, x) ? from.slice : slicer.Cut(isLast ? x - hair : x)};
                Follow(from, to);
                from = std::move(to);
            }
        }
        // Strips that reach the last place are still open and would otherwise be lost.
        std::ranges::move(m_open, std::back_inserter(m_strips));
    }

    // Empties the finder, so it is good for one call.
    [[nodiscard]] std::vector<Strip> Take() { return std::move(m_strips); }

private:
    struct Cut
    {
        double x;
        SkinSlice slice;
    };

    // Appends the stretch between two cuts, halving it until the middle slice lies on the straight
    // line between the ends. Slices are alike when they have equally many intervals, which are
    // then matched by their order. From a whole cell, nine halvings get below the tolerance of
    // 0.0025 cells, so the recursion is bounded.
    void Follow(const Cut& from, const Cut& to)
    {
        const bool isAlike = from.slice.size() == to.slice.size();
        if (to.x - from.x <= m_tolerance)
        {
            // Where the number of intervals changes, the old ones run on to the end of this short
            // stretch and the new ones begin at its start, so they overlap instead of leaving a
            // gap.
            if (!isAlike) // one of both ends within this hair's breadth
                Append(from, {to.x, from.slice});
            Append({from.x, isAlike ? from.slice : to.slice}, to);
            return;
        }
        if (m_slicer.IsSteady(from.x, to.x))
        {
            Append(from, to);
            return;
        }
        const double x = (from.x + to.x) / 2;
        const Cut middle = {x, m_slicer.Cut(x)};
        if (isAlike && IsStraight(from, middle, to))
        {
            Append(from, middle);
            Append(middle, to);
            return;
        }
        Follow(from, middle);
        Follow(middle, to);
    }

    [[nodiscard]] bool IsStraight(const Cut& from, const Cut& middle, const Cut& to) const
    {
        if (middle.slice.size() != from.slice.size())
            return false;
        // The offset of the middle times length / hypot is its distance at right angles to the
        // line, so steep flanks are not judged too strictly. With a length of 3, a rise of 4 and
        // an offset of 0.5, it is 0.3.
        const double length = to.x - from.x;
        const auto isBent = [&](double first, double between, double last)
        { return std::abs(between - (first + last) / 2) * length > m_tolerance * std::hypot(length, last - first); };
        for (std::size_t i = 0; i < from.slice.size(); ++i)
            if (isBent(from.slice[i].low, middle.slice[i].low, to.slice[i].low) ||
                isBent(from.slice[i].high, middle.slice[i].high, to.slice[i].high))
                return false;
        return true;
    }

    // Both cuts must have the same number of intervals. An open strip is continued only if its
    // last place equals the start exactly, which works because Follow hands the same cut on from
    // one stretch to the next. Strips that find no continuation are finished.
    void Append(const Cut& from, const Cut& to)
    {
        std::vector<Strip> open;
        for (std::size_t i = 0; i < from.slice.size(); ++i)
        {
            const Strip::Place start = {from.x, from.slice[i]};
            const auto before =
                std::ranges::find_if(m_open, [&](const Strip& strip) { return strip.places.back() == start; });
            if (before == m_open.end())
                open.push_back({{start}});
            else
            {
                open.push_back(std::move(*before));
                m_open.erase(before);
            }
            open.back().places.push_back({to.x, to.slice[i]});
        }
        std::ranges::move(m_open, std::back_inserter(m_strips));
        m_open = std::move(open);
    }

    const SkinSlicer& m_slicer;
    double m_tolerance;
    std::vector<Strip> m_open;
    std::vector<Strip> m_strips;
};

double GetDistance(const Point& point, const Point& start, const Point& end)
{
    const Point way = end - start;
    const Point toPoint = point - start;
    // Measured to the endless line, not to the segment. If start and end coincide, the result is 0
    // for any point.
    return std::abs(way.x * toPoint.y - way.y * toPoint.x) / std::max(std::hypot(way.x, way.y), 1e-30);
}

/// The points without those that lie within the tolerance of what is left.
std::vector<Point> Thin(const std::vector<Point>& points, double tolerance)
{
    // Needs at least one point. Each kept point is the furthest one reached before a skipped point
    // would stray from the line; the first and the last always stay.
    std::vector<Point> kept = {points.front()};
    std::size_t last = 0;
    for (std::size_t i = 2; i < points.size(); ++i)
    {
        const auto isNear = [&](const Point& point) { return GetDistance(point, kept.back(), points[i]) <= tolerance; };
        if (std::all_of(points.begin() + static_cast<std::ptrdiff_t>(last) + 1,
                        points.begin() + static_cast<std::ptrdiff_t>(i),
                        isNear))
            continue;
        last = i - 1;
        kept.push_back(points[last]);
    }
    kept.push_back(points.back());
    return kept;
}

/// Divides strips where they are hollow.
class Divider
{
public:
    explicit Divider(double cell) : m_tolerance(SkinTolerance * cell), m_hair(Hair * cell) {}

    /// @param first, last places at which the whole area ends
    void Divide(const Strip& strip, double first, double last, std::vector<std::vector<Point>>& shapes) const
    {
        const std::span places(strip.places);
        for (std::size_t start = 0; start + 1 < places.size();)
        {
            // Doubles the step while the piece stays convex, then halves it to find the end with
            // few tests. If six places beyond the first two fit, steps of 1 and 2 succeed, 4
            // fails, and then 2 and 1 reach the sixth. Each accepted step was tested, so the piece
            // is convex within the tolerance.
            std::size_t end = start + 1;
            std::size_t step = 1;
            while (end + step < places.size() && IsConvex(places.subspan(start, end + step - start + 1)))
            {
                end += step;
                step *= 2;
            }
            for (; step > 0; step /= 2)
                if (end + step < places.size() && IsConvex(places.subspan(start, end + step - start + 1)))
                    end += step;

            std::vector<Point> corners = Thin(FindSide(places.subspan(start, end - start + 1), false), m_tolerance);
            std::vector<Point> upper = Thin(FindSide(places.subspan(start, end - start + 1), true), m_tolerance);
            if (corners.front().x > first) // something may begin where this ends
                corners.front().x = upper.front().x -= m_hair;
            if (corners.back().x < last)
                corners.back().x = upper.back().x += m_hair;
            // The lower side forwards and the upper one backwards make one counter-clockwise
            // outline.
            corners.insert(corners.end(), upper.rbegin(), upper.rend());
            shapes.push_back(std::move(corners));
            start = end;
        }
    }

private:
    /// The convex line around one side.
    [[nodiscard]] static std::vector<Point> FindSide(std::span<const Strip::Place> places, bool isUpper)
    {
        std::vector<Point> side;
        for (const Strip::Place& place : places)
        {
            const Point point = {place.x, isUpper ? place.interval.high : place.interval.low};
            const auto isHollow = [&]
            {
                // The upper side may only turn right and the lower one only left. Points on a
                // straight line are dropped, too.
                const Point way = side.back() - side[side.size() - 2];
                const Point next = point - side.back();
                const double turn = way.x * next.y - way.y * next.x;
                return isUpper ? turn >= 0 : turn <= 0;
            };
            while (side.size() > 1 && isHollow())
                side.pop_back();
            side.push_back(point);
        }
        return side;
    }

    [[nodiscard]] bool IsConvex(std::span<const Strip::Place> places) const
    {
        for (const bool isUpper : {false, true})
        {
            const std::vector<Point> side = FindSide(places, isUpper);
            // Compares each place with the edge of the convex line above or below it. Both ascend
            // along the axis, so next never has to go back.
            std::size_t next = 1;
            for (const Strip::Place& place : places)
            {
                while (next + 1 < side.size() && place.x > side[next].x)
                    ++next;
                const Point point = {place.x, isUpper ? place.interval.high : place.interval.low};
                if (GetDistance(point, side[next - 1], side[next]) > m_tolerance)
                    return false;
            }
        }
        return true;
    }

    double m_tolerance;
    double m_hair;
};

} // namespace

std::vector<ConvexOutline> FoldSkin(const Skin& skin, const Motion& motion, const TurningLine& line, double origin,
                                    double cell)
{
    const SkinSlicer slicer(skin, motion, line, cell);
    // Also true for a skin that lies flat across the axis, which covers no area.
    if (slicer.GetFirst() >= slicer.GetLast())
        return {};
    std::vector<std::vector<Point>> areas;
    for (const Strip& strip : StripFinder(slicer, cell).Take())
        Divider(cell).Divide(strip, slicer.GetFirst(), slicer.GetLast(), areas);

    std::vector<ConvexOutline> shapes;
    for (std::vector<Point>& corners : areas)
    {
        for (Point& corner : corners)
            corner.x -= origin;
        // Polygons of which no outline can be made are left out.
        if (std::optional<ConvexOutline> shape = MakeHalfShape(corners))
            shapes.push_back(std::move(*shape));
    }
    return shapes;
}

}
