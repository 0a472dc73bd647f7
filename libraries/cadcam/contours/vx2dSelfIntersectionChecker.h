#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

/// Whether an outline crosses or touches itself anywhere but where its pieces join.
///
/// Outlines whose pieces can't be judged are refused, with misc::vxException: "...There are too big and too small
/// geometries together." when one has no length or is 1e12 times as long as another.
namespace cadcam::vx2dSelfIntersectionChecker
{

/// @throws misc::vxException also "...Only Arc and Line geometries are supported."
[[nodiscard]] bool HasSelfIntersection(const vx2dContour<double>& contour);
[[nodiscard]] bool HasSelfIntersection(const vx2dPolyLine<double>& polyLine);

} // namespace cadcam::vx2dSelfIntersectionChecker
