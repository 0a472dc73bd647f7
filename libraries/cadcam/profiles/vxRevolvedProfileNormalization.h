#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Brings the outlines of revolved tools and holders into the form that vxRevolvedProfileValidation::IsNormedProfile
/// describes, from whatever they arrive in: with gaps, loose points, lines that fold back, parts left of the axis, open
/// or closed, in either direction. What goes wrong is written for developers; errors of the geometry still raise.
namespace cadcam::vxRevolvedProfileNormalization
{

/// What lies left of the axis is cut off, and a bore with a radius below 0.1 filled. An empty profile is fine.
/// @return false when the result crosses itself or has gaps. It is kept all the same.
bool Normalize(vx2dContour<double>& profile, double tolerance);

/// A copy, normalized as far as possible.
[[nodiscard]] vx2dContour<double> ToNormedProfile(const vx2dContour<double>& profile, double tolerance);

} // namespace cadcam::vxRevolvedProfileNormalization
