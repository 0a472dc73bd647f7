/*
 * Decides whether two segments cross at one point, lie on one line or miss each other.
 * MeetSegments works from the middles, so that each distance to the crossing is simply compared
 * with half a length, and PutOnLine takes the rounding out of points on upright and level lines.
 */
#include <cadcam/curves/meeting/segments.h>

#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam::vxIsIntersect
{
namespace
{

using Line = vx2dLine<double>;

/// The middle of a line, its direction with length 1, or 0 for a line without length, and half its length.
struct Segment
{
    explicit Segment(const Line& line)
        : centre(0.5 * (line.GetStartPoint() + line.GetEndPoint())), extent(0.5 * line.GetLength())
    {
        const Point way = line.GetEndPoint() - line.GetStartPoint();
        // Dividing by a length close to 0 would magnify its rounding, so the direction stays 0,
        // and the sine with it.
        if (2 * extent > 1e-8)
            direction = {way.x / (2 * extent), way.y / (2 * extent)};
    }

    Point centre;
    Point direction;
    double extent;
};

} // namespace

SegmentMeeting MeetSegments(const Line& first, const Line& second)
{
    const Segment a(first);
    const Segment b(second);
    const Point between = b.centre - a.centre;
    const double sine = Cross(a.direction, b.direction);
    if (std::abs(sine) <= ParallelSine)
    {
        const bool isOnOneLine = std::abs(Cross(between, b.direction)) <= ParallelSine * GetLength(between);
        return {isOnOneLine ? Meeting::OnOneLine : Meeting::Nowhere};
    }
    // Both are signed distances from the middles, so an extent of 2 accepts -2 to 2.
    const double onFirst = Cross(between, b.direction) / sine;
    const double onSecond = Cross(between, a.direction) / sine;
    if (std::abs(onFirst) > a.extent || std::abs(onSecond) > b.extent)
        return {};
    return {Meeting::AtPoint, PutOnLine(a.centre + onFirst * a.direction, second)};
}

Point PutOnLine(const Point& point, const Line& line) noexcept
{
    const Point start = line.GetStartPoint();
    const Point end = line.GetEndPoint();
    // On the line from (3, 0) to (3, 9), the point (2.9999, 4) becomes (3, 4); a slanted line
    // leaves it as it is.
    return {start.x == end.x ? start.x : point.x, start.y == end.y ? start.y : point.y};
}

} // namespace cadcam::vxIsIntersect
