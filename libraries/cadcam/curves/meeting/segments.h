#pragma once

#include <cadcam/curves/vx2dLine.h>

#include <optional>

/// How two segments lie to each other. The answers differ where rounding decides, so each has its purpose:
///
/// - IsIntersect: whether they have any point in common. Exact contacts of their ends are never missed, so it suits
///   outlines whose segments share points.
/// - AreCrossing: whether they cross, and not just at an end of either.
/// - GetCrossing: the same without any tolerance, and where.
/// - MeetSegments: where they meet, for cutting them there; it tells those on one line from others that are parallel.
/// - AreMeetingUnlessParallel: ends count within rounding, but parallel segments never meet.
/// - IntersectInfiniteLines: where they would meet if they went on.
namespace cadcam::vxIsIntersect
{

using Point = vxTPoint2d<double>;

/// Whether the segments from a to b and from c to d touch or cross.
[[nodiscard]] bool IsIntersect(const Point& a, const Point& b, const Point& c, const Point& d);

/// Where the segment from a to b meets the one from c to d; within 0 to 1 whether it does or not.
[[nodiscard]] double GetSegmentIntersectionParameter(const Point& a, const Point& b, const Point& c, const Point& d);

[[nodiscard]] bool AreCrossing(const Point& a, const Point& b, const Point& c, const Point& d);
[[nodiscard]] std::optional<Point> GetCrossing(const Point& a, const Point& b, const Point& c, const Point& d) noexcept;
[[nodiscard]] bool AreMeetingUnlessParallel(const Point& a, const Point& b, const Point& c, const Point& d);

enum class Meeting
{
    Nowhere,
    AtPoint,
    OnOneLine ///< both lie on one straight line, maybe apart from each other
};

struct SegmentMeeting
{
    Meeting kind = Meeting::Nowhere;
    Point point = {}; ///< where they meet at one
};

/// Directions that differ by no more than ParallelSine count as the same. End points belong to the segments.
[[nodiscard]] SegmentMeeting MeetSegments(const vx2dLine<double>& first, const vx2dLine<double>& second);

/// Keeps rounding from moving the point off a line along an axis: profiles are cut exactly at x = 0.
[[nodiscard]] Point PutOnLine(const Point& point, const vx2dLine<double>& line) noexcept;

struct LineCrossing
{
    double param1;
    double param2;
    Point point;
};

/// Nothing for parallel lines, the start of the first when both are one.
[[nodiscard]] std::optional<LineCrossing> IntersectInfiniteLines(const vx2dLine<double>& first,
                                                                 const vx2dLine<double>& second);

} // namespace cadcam::vxIsIntersect
