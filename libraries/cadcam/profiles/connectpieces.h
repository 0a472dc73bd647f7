#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Leads from one piece of a profile on to the next. The pieces may be open, or closed loops that then begin where the
/// way is shortest.
namespace cadcam::vxRevolvedProfileComposition
{

/// The elements of both, whether they join or not.
[[nodiscard]] vx2dContour<double> Concatenate(vx2dContour<double> first, vx2dContour<double> second);

/// Connects the pieces if they have an end in common. Two closed ones are left as they are: one may lie in the other.
bool ConnectSharedEnds(vx2dContour<double>& composite, vx2dContour<double>& piece);

/// Joins pieces with a gap between them. When one is hollow and the other is not, the hollow one gets a face that leads
/// to the axis.
[[nodiscard]] vx2dContour<double> Stack(vx2dContour<double> lower, vx2dContour<double> upper, double tolerance);

/// Joins pieces that stand on each other.
[[nodiscard]] vx2dContour<double> Join(vx2dContour<double> lower, vx2dContour<double> upper, double tolerance);

} // namespace cadcam::vxRevolvedProfileComposition
