/*
 * Tells whether the line of a tool stays clear of the convex hull of what is cut. The constructor
 * gathers tips, points on arcs and the corners of an obstacle, and BuildBoxes then sorts them into
 * a binary tree. FindOutermost searches that tree for IsOutside and HasLeft, which look for a
 * plane between line and hull. Both add m_slack to the distance asked for, since arcs are held
 * only as chords. The points must keep their order once the boxes are built.
 */
#include <post/toolpaths/PartExtent.h>

#include <post/toolpaths/ArcWay.h>
#include <post/toolpaths/tippath.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>
#include <span>

// The points are halved again and again, across the longest side of the box around them. So most of them need no look
// when the outermost one is searched for: their box doesn't reach as far as another point.

namespace post
{
namespace
{

using Point = PartExtent::Point;

constexpr std::size_t PointsInBox = 16;
constexpr std::array<Point, 6> Sides = {{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

/// No point of the box lies further in the direction.
double GetFurthest(const cadcam::vx3dBoundingBox<double>& box, const Point& direction) noexcept
{
    return Dot({direction.x < 0 ? box.min.x : box.max.x,
                direction.y < 0 ? box.min.y : box.max.y,
                direction.z < 0 ? box.min.z : box.max.z},
               direction);
}

} // namespace

PartExtent::PartExtent(const PostedSteps& steps, const PoseSolver& solver)
    : m_front(solver.GetMachine().GetSpindleDirection()), m_slack(GetLongestDeviation(solver.GetMachine().GetUnits()))
{
    for (std::size_t index = 0; index < steps.size(); ++index)
    {
        const PostedStep& step = steps[index];
        // These steps add no tip of their own, yet a rapid one still serves as the start of the
        // cut after it.
        if (step.IsDrawnBack() || step.IsRapid())
            continue;
        if (index > 0 && !steps[index - 1].IsDrawnBack())
            AddWay(steps[index - 1], step, solver.GetParameters());
        m_points.push_back(step.GetToolpathPoint());
    }
    if (const auto& obstacle = solver.GetSetup().obstacle)
        AddCorners(*obstacle, solver.GetSetup().obstacleMotion, solver.GetMachine());
    // Comes last, since the boxes cover just the points gathered by then.
    BuildBoxes();
}

/// What a cut passes on its way, but for its ends.
void PartExtent::AddWay(const PostedStep& previous, const PostedStep& step, const vxQDLParam& parameters)
{
    const Point& from = previous.GetToolpathPoint();
    const Point& to = step.GetToolpathPoint();
    if (previous.IsRapid())
    {
        // A rapid move ends in the air, and what comes next starts there, as exactly as the toolpath tells.
        constexpr double Inexactness = 0.01; // of the room
        // IsOutside and HasLeft want a distance plus m_slack, so the end of the rapid move has to
        // keep a little more than that from the first point counted. With 0.2 of air, a cut of
        // length 5 counts from 0.2 on, and one of length 0.1 only with its end.
        const double air = (1 + Inexactness) * (m_slack + GetRoomAbovePart(parameters));
        const double length = GetLength(to - from);
        if (length > air)
            m_points.push_back(from + air / length * (to - from));
    }
    const auto& arc = step.GetHelixFitInfo();
    if (!arc || arc->place == vxHelixFitInfo::FirstMove)
        return;
    const ArcWay way(*arc, from, to);
    // Both ends are left to the constructor. A radius within the slack gives one piece and thus no
    // points, so GetPoint isn't asked to divide by a radius of 0.
    const double count = way.CountPieces(m_slack);
    for (double piece = 1; piece < count; ++piece)
        m_points.push_back(way.GetPoint(piece / count));
}

void PartExtent::AddCorners(const Box& box, const vxMachDef::Matrix& motion, const vxMachDef& machine)
{
    const auto& place = machine.GetTransforms().workpiece;
    for (const double x : {box.min.x, box.max.x})
        for (const double y : {box.min.y, box.max.y})
            for (const double z : {box.min.z, box.max.z})
            {
                // The obstacle's own motion has to come before the place of the workpiece. The
                // corners are enough, as the hull of them is the whole box.
                Point& corner = m_points.emplace_back(x, y, z);
                corner.Transform(motion);
                if (place)
                    corner.Transform(*place);
            }
}

void PartExtent::BuildBoxes()
{
    // A power of two lets box n have its halves at 2 * n and 2 * n + 1, with box 0 unused. For 100
    // points, 7 is raised to 8 leaves of 12 or 13 points each; without points, one empty leaf
    // remains.
    const std::size_t leaves = std::bit_ceil((m_points.size() + PointsInBox - 1) / PointsInBox);
    m_boxes.resize(2 * leaves);
    const auto build = [&](const auto& buildHalf, std::size_t number, std::span<Point> points) -> void
    {
        Box& box = m_boxes[number];
        for (const Point& point : points)
            box.Extend(point);
        if (number >= leaves)
            return;
        const std::array sizes = {box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()};
        const auto axis =
            cadcam::Axes<Point>[static_cast<std::size_t>(std::ranges::max_element(sizes) - sizes.begin())];
        const std::size_t half = points.size() / 2;
        // Only the split matters, not the order within a half. FindOutermost cuts its spans at the
        // same place, so both have to change together.
        std::ranges::nth_element(points, points.begin() + static_cast<std::ptrdiff_t>(half), {}, axis);
        buildHalf(buildHalf, 2 * number, points.first(half));
        buildHalf(buildHalf, 2 * number + 1, points.subspan(half));
    };
    build(build, 1, m_points);
}

Point PartExtent::FindOutermost(const Point& direction) const noexcept
{
    double furthest = -std::numeric_limits<double>::infinity();
    Point outermost;
    const auto search = [&](const auto& searchHalf, std::size_t number, std::span<const Point> points) -> void
    {
        if (number >= m_boxes.size() / 2)
        {
            for (const Point& point : points)
                if (const double way = Dot(point, direction); way > furthest)
                {
                    furthest = way;
                    outermost = point;
                }
            return;
        }
        const std::size_t half = points.size() / 2;
        const std::array halves = {points.first(half), points.subspan(half)};
        const std::array ways = {GetFurthest(m_boxes[2 * number], direction),
                                 GetFurthest(m_boxes[2 * number + 1], direction)};
        // The half that reaches further goes first, which may spare the other: if the boxes reach
        // to 10 and 7 and the first one yields a point at 8, the second is skipped.
        const std::size_t better = ways[1] > ways[0] ? 1 : 0;
        for (const std::size_t index : {better, 1 - better})
            if (ways[index] > furthest)
                searchHalf(searchHalf, 2 * number + index, halves[index]);
    };
    // Without points a default Point would come back, so the callers check for that beforehand.
    search(search, 1, m_points);
    return outermost;
}

bool PartExtent::IsOutside(const Line& line, double distance) const noexcept
{
    // From way to way between line and part, the shortest one is approached, until a plane across it separates both.
    constexpr int MostWays = 50;
    if (m_points.empty())
        return true;
    const double wanted = distance + m_slack;
    Point way = line[0] - m_points.front();
    for (int count = 0; count < MostWays; ++count)
    {
        const double length = GetLength(way);
        // The way joins a point of the hull to one of the line, so the true distance is no greater
        // than its length.
        if (length <= wanted)
            return false;
        const auto getHeight = [&way](const Point& point) { return Dot(point, way); };
        const Point next = std::ranges::min(line, {}, getHeight) - FindOutermost(way);
        // No way between hull and line reaches less far along this one than next does, so
        // Dot(next, way) / length is a lower bound of the distance. With 2 wanted, way (0, 0, 5)
        // and next (3, 0, 4) give 20 >= 10, which is enough.
        if (Dot(next, way) >= wanted * length)
            return true;
        const Point change = next - way;
        const double square = Dot(change, change);
        if (square == 0)
            return false;
        // Goes to the shortest way between the old one and next. The clamp keeps it between them,
        // so that it still joins hull and line.
        way = way + std::clamp(-Dot(way, change) / square, 0.0, 1.0) * change;
    }
    // What is undecided after the last round counts as too near.
    return false;
}

bool PartExtent::HasLeft(const Line& starts, const Point& direction, double distance) const noexcept
{
    constexpr double Rounding = 1e-6;            // axes often stand at just these angles
    constexpr double LeastLean = 0.5 - Rounding; // the cosine of 60 degrees
    constexpr double Across = -Rounding;         // where a tool lies at a right angle
    if (m_points.empty())
        return true;
    const double wanted = distance + m_slack;
    const Box& all = m_boxes[1];
    const auto getHeight = [&](const Point& side) { return std::min(Dot(starts[0], side), Dot(starts[1], side)); };
    // Along an axis the box reaches just as far as its outermost point, so these sides need no
    // search.
    const auto isBeyondBox = [&](const Point& side)
    { return Dot(direction, side) >= LeastLean && getHeight(side) - GetFurthest(all, side) >= wanted; };
    // The nearer start has to be far enough beyond the part, and a direction that doesn't point
    // back keeps the rest of the line there. A side needs length 1, or its heights would be no
    // distances.
    const auto isBeyond = [&](const Point& side, double leastLean)
    { return Dot(direction, side) >= leastLean && getHeight(side) - Dot(FindOutermost(side), side) >= wanted; };
    // From the middle of the box to the middle of the starts: starts at heights 30 and 50 over a
    // box from 0 to 20 give 40 - 10 = 30.
    const Point way = 0.5 * (starts[0] + starts[1] - all.min - all.max);
    const double length = GetLength(way);
    return std::ranges::any_of(Sides, isBeyondBox) || isBeyond(m_front, Across) || isBeyond(direction, LeastLean) ||
           (length > 0 && isBeyond((1 / length) * way, LeastLean));
}

double GetRoomAbovePart(const vxQDLParam& parameters) noexcept
{
    constexpr double Share = 0.005; // of the distance to which the tool is to be drawn back
    // A distance of 100 or -100 gives 0.5, and one of 0 still leaves Rounding.
    return std::max(Share * std::abs(parameters.retractDistForLargeAngleChange), cadcam::Rounding);
}

} // namespace post
