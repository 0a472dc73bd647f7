#include <cadcam/offset/offsetplainoutlines.h>

#include <cadcam/contours/splitatextremumpoints.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/BoxTree.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <span>
#include <utility>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

/// A line, or an arc of less than half a turn.
struct Side
{
    Point start;
    Point end;
    std::size_t next = 0; ///< the side that begins where this one ends
    Point centre = {};
    double turn = 0;  ///< of an arc, counter-clockwise and in radians
    double bulge = 0; ///< how far an arc leads away from the line between its ends
};

/// Closed loops, one after the other.
class Sides
{
public:
    explicit Sides(std::size_t count) { m_sides.reserve(count); }

    void Add(const Side& side)
    {
        m_sides.push_back(side);
        m_sides.back().next = m_sides.size();
    }
    void CloseLoop()
    {
        m_sides.back().next = m_firsts.back();
        m_firsts.push_back(m_sides.size());
    }

    [[nodiscard]] std::size_t GetLoopCount() const noexcept { return m_firsts.size() - 1; }
    [[nodiscard]] std::span<const Side> GetLoop(std::size_t loop) const
    {
        return std::span(m_sides).subspan(m_firsts[loop], m_firsts[loop + 1] - m_firsts[loop]);
    }
    [[nodiscard]] const Side& operator[](std::size_t index) const { return m_sides[index]; }

    [[nodiscard]] BoxTree MakeTree() const
    {
        std::vector<BoxTree::Box> boxes;
        boxes.reserve(m_sides.size());
        for (const Side& side : m_sides)
            boxes.push_back(GetBox(side, 0));
        return BoxTree::FromCurve(boxes);
    }

    /// Whether all sides are further apart than the margin, except for those that follow each other.
    [[nodiscard]] bool MeetOnlyAtCorners(const BoxTree& tree, double margin) const
    {
        for (std::size_t index = 0; index < m_sides.size(); ++index)
        {
            const Side& side = m_sides[index];
            const auto isNear = [&](std::size_t other)
            {
                return other > index && side.next != other && m_sides[other].next != index &&
                       !AreApart(side, m_sides[other], margin);
            };
            if (tree.AnyMeeting(GetBox(side, margin), isNear))
                return false;
        }
        return true;
    }

private:
    static BoxTree::Box GetBox(const Side& side, double margin)
    {
        BoxTree::Box box = GetSegmentBoundingBox(side.start, side.end);
        const double reach = side.bulge + margin;
        box.min = box.min - Point{reach, reach};
        box.max = box.max + Point{reach, reach};
        return box;
    }

    /// Of two segments that don't meet, at least one lies on one side of the line through the other.
    static bool AreApart(const Side& a, const Side& b, double margin)
    {
        const double reach = a.bulge + b.bulge + margin;
        const auto isBeside = [reach](const Side& side, const Side& line)
        {
            const Point way = line.end - line.start;
            const auto [low, high] =
                std::minmax({Cross(way, side.start - line.start), Cross(way, side.end - line.start)});
            return std::max(low, -high) > reach * GetLength(way);
        };
        return isBeside(a, b) || isBeside(b, a);
    }

    std::vector<Side> m_sides;
    std::vector<std::size_t> m_firsts = {0}; ///< of each loop, and of the one to come
};

/// Nothing for a contour that has other sides than lines, or short ones.
bool AddOutline(Sides& sides, const Contour& contour, double shortest)
{
    for (const Contour::Element& element : contour.GetElements())
    {
        const Line* const line = VisitGeometry(
            *element,
            [](const Line& known) { return &known; },
            [](const vx2dGeometry<double>&) { return static_cast<const Line*>(nullptr); });
        if (line == nullptr || !(line->GetLength() > shortest))
            return false;
        sides.Add({line->GetStartPoint(), line->GetEndPoint()});
    }
    sides.CloseLoop();
    return true;
}

/// By a ray to the right from the middle of the loop's steepest line.
bool IsRegionOnLeft(const Sides& sides, std::size_t loop, const BoxTree& tree)
{
    const auto getHeight = [](const Side& side) { return std::abs(side.end.y - side.start.y); };
    const Side& side = *std::ranges::max_element(sides.GetLoop(loop), {}, getHeight);
    const Point from = 0.5 * (side.start + side.end);
    std::size_t crossings = 0;
    const auto count = [&](std::size_t index)
    {
        const Side& other = sides[index];
        const bool runsUp = other.start.y < other.end.y;
        const auto [low, high] = std::minmax({other.start.y, other.end.y});
        const bool isPassed = &other != &side && low < from.y && from.y <= high;
        const bool isLeftOfOther = (Cross(other.end - other.start, from - other.start) > 0) == runsUp;
        crossings += isPassed && isLeftOfOther ? 1 : 0;
        return false;
    };
    static_cast<void>(tree.AnyMeeting({from, {BoxTree::Box::Nowhere, from.y}}, count));
    return (crossings % 2 == 1) == (side.end.y < side.start.y);
}

/// What becomes of a corner: the end of the side before it and the start of the one behind it, with an arc between them
/// unless both are the same.
struct MovedCorner
{
    Point before;
    Point after;
    double cutOff = 0; ///< by how much both sides are shorter there
    double turn = 0;   ///< of the arc, as Side has it
};

class OutlineMover
{
public:
    /// @param corners with the region on the left
    /// @param margin above 0: what is shorter may be nothing but rounding
    OutlineMover(std::span<const Point> corners, double distance, double margin)
        : m_corners(corners), m_distance(distance), m_margin(margin)
    {
        m_directions.reserve(corners.size());
        m_lengths.reserve(corners.size());
        for (std::size_t i = 0; i < corners.size(); ++i)
        {
            const Point way = corners[GetNext(i)] - corners[i];
            m_lengths.push_back(GetLength(way));
            m_directions.push_back((1 / m_lengths.back()) * way);
        }
    }

    /// False when a side vanishes, or nearly so.
    [[nodiscard]] bool AddTo(Sides& moved) const
    {
        const std::optional<MovedCorner> first = MoveCorner(0);
        std::optional<MovedCorner> start = first;
        for (std::size_t i = 0; i < m_corners.size(); ++i)
        {
            const std::size_t next = GetNext(i);
            const std::optional<MovedCorner> end = next == 0 ? first : MoveCorner(next);
            if (!start || !end || !(m_lengths[i] - start->cutOff - end->cutOff > 2 * m_margin))
                return false;
            moved.Add({start->after, end->before});
            if (end->turn != 0)
                moved.Add({.start = end->before,
                           .end = end->after,
                           .centre = m_corners[next],
                           .turn = end->turn,
                           .bulge = std::abs(m_distance) * (1 - std::cos(end->turn / 2))});
            start = end;
        }
        moved.CloseLoop();
        return true;
    }

private:
    [[nodiscard]] std::size_t GetNext(std::size_t index) const noexcept
    {
        return index + 1 == m_corners.size() ? 0 : index + 1;
    }

    /// Nothing where the sides come back on each other, or the copies don't cross.
    [[nodiscard]] std::optional<MovedCorner> MoveCorner(std::size_t index) const
    {
        const std::size_t previous = index == 0 ? m_corners.size() - 1 : index - 1;
        const Point& before = m_directions[previous];
        const Point& after = m_directions[index];
        const double shorter = std::min(m_lengths[previous], m_lengths[index]);
        const double sine = Cross(before, after);
        const double cosine = Dot(before, after);
        if (cosine < 0 && std::abs(sine) * shorter <= 2 * m_margin)
            return std::nullopt;

        const auto move = [&](const Point& direction)
        { return m_corners[index] + m_distance * Point{direction.y, -direction.x}; };
        const double gap = std::abs(m_distance * sine);
        const bool opens = sine * m_distance > 0;
        if (opens && (cosine < 0 || gap > 2 * m_margin))
            return MovedCorner{.before = move(before), .after = move(after), .turn = GetSignedAngle(before, after)};
        if (opens && gap > m_margin / 8)
            return std::nullopt;
        const double cutOff = opens ? 0 : gap / (1 + cosine);
        if (!(cutOff < shorter))
            return std::nullopt;
        const Point corner = move((1 / (1 + cosine)) * (before + after));
        return MovedCorner{.before = corner, .after = corner, .cutOff = cutOff};
    }

    std::span<const Point> m_corners;
    double m_distance;
    double m_margin;
    std::vector<Point> m_directions; ///< of the side behind each corner
    std::vector<double> m_lengths;
};

/// Beginning with the first side, with the region on the left.
std::vector<Point> GetCorners(std::span<const Side> loop, bool isRegionOnLeft)
{
    std::vector<Point> corners;
    corners.reserve(loop.size());
    for (const Side& side : loop)
        corners.push_back(side.start);
    if (!isRegionOnLeft)
    {
        std::ranges::reverse(corners);
        std::ranges::rotate(corners, corners.end() - 2);
    }
    return corners;
}

/// Whether a loop has a part of the old boundary nearer than the distance. Then it lies there as a whole.
bool IsTooClose(std::span<const Side> loop, const Sides& sides, const BoxTree& tree, double distance)
{
    const Point probe = 0.5 * (loop.front().start + loop.front().end);
    return tree.AnyNear(probe,
                        distance,
                        [&](std::size_t index)
                        {
                            const Side& side = sides[index];
                            return vxMinSquaredDistance::Calculate(probe, side.start, side.end).squaredDistance <
                                   distance * distance;
                        });
}

Contour MakeContour(std::span<const Side> loop, double radius, double tolerance)
{
    std::vector<Contour::Element> elements;
    elements.reserve(loop.size() + 4);
    for (const Side& side : loop)
    {
        if (side.turn == 0)
        {
            elements.push_back(misc::MakeAutoPointer<Line>(side.start, side.end));
            continue;
        }
        const double startAngle = GetAngleDeg(side.start - side.centre);
        const Arc arc(side.centre, radius, startAngle, side.turn * misc::DegreesPerRadian, side.start, side.end);
        for (const Arc& piece : SplitArcAtExtremumPoints(arc, tolerance))
            elements.push_back(misc::MakeAutoPointer<Arc>(piece));
    }
    return Contour(std::move(elements));
}

} // namespace

std::optional<std::vector<Contour>> OffsetPlainOutlines(const std::vector<Contour>& contours, double distance,
                                                        const OffsetTolerances& tolerances)
{
    const double margin = 4 * tolerances.vertex;
    if (std::abs(distance) < 2 * margin)
        return std::nullopt;
    std::size_t count = 0;
    for (const Contour& contour : contours)
        count += contour.GetElements().size();

    Sides sides(count);
    for (const Contour& contour : contours)
        if (contour.GetElements().size() < 3 || !AddOutline(sides, contour, 2 * margin))
            return std::nullopt;
    const BoxTree tree = sides.MakeTree();
    if (!sides.MeetOnlyAtCorners(tree, margin))
        return std::nullopt;

    Sides moved(2 * count);
    for (std::size_t loop = 0; loop < sides.GetLoopCount(); ++loop)
    {
        const std::vector<Point> corners = GetCorners(sides.GetLoop(loop), IsRegionOnLeft(sides, loop, tree));
        if (!OutlineMover(corners, distance, margin).AddTo(moved) ||
            IsTooClose(moved.GetLoop(loop), sides, tree, std::abs(distance) - margin))
            return std::nullopt;
    }
    if (!moved.MeetOnlyAtCorners(moved.MakeTree(), margin))
        return std::nullopt;

    std::vector<Contour> result;
    result.reserve(moved.GetLoopCount());
    for (std::size_t loop = 0; loop < moved.GetLoopCount(); ++loop)
        result.push_back(MakeContour(moved.GetLoop(loop), std::abs(distance), tolerances.vertex));
    return result;
}

} // namespace cadcam
