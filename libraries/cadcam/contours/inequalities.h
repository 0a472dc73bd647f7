#pragma once

#include <cadcam/contours/IntervalSet.h>
#include <cadcam/values/vxTPoint2d.h>

/// For which numbers a condition holds. Beyond 5e307 nobody looks.
namespace cadcam
{

/// a x^2 + b x + c >= 0
[[nodiscard]] IntervalSet SolveSquareInequality(double a, double b, double c);

/// k x + m >= 0. A slope of 1e-12 or less counts as level.
[[nodiscard]] IntervalSet SolveLinearInequality(double k, double m);

/// The t for which start + t * direction is no further than the distance from the centre. The start must be so.
[[nodiscard]] Interval RadiusLimitParameters(const vxTPoint2d<double>& centre, const vxTPoint2d<double>& start,
                                             const vxTPoint2d<double>& direction, double distance);

} // namespace cadcam
