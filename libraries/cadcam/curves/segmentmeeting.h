#pragma once

#include <cadcam/curves/vx2dLine.h>

namespace intersect
{

enum class Meeting
{
    Nowhere,
    AtPoint,
    OnOneLine ///< both lie on one straight line, maybe apart from each other
};

struct SegmentMeeting
{
    Meeting kind = Meeting::Nowhere;
    cadcam::vxTPoint2d<double> point = {}; ///< where they meet at one
};

/// How two lines with ends lie to each other. Directions that differ by a sine of 1e-8 count as the same. End points
/// belong to the lines.
[[nodiscard]] SegmentMeeting MeetSegments(const cadcam::vx2dLine<double>& first,
                                          const cadcam::vx2dLine<double>& second);

/// Keeps rounding from moving the point off a line along an axis: profiles are cut exactly at x = 0.
[[nodiscard]] cadcam::vxTPoint2d<double> PutOnLine(const cadcam::vxTPoint2d<double>& point,
                                                   const cadcam::vx2dLine<double>& line) noexcept;

} // namespace intersect
