#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Builds the profile of a revolved tool from those of its parts.
namespace cadcam::vxRevolvedProfileComposition
{

/// Joins the piece to what is there and normalizes the whole. Gaps along the axis are bridged, overlapping pieces
/// united.
/// @return false when the piece couldn't be joined, or the result isn't sound. The composite then holds both, side by
/// side.
bool AddProfile(vx2dContour<double>& composite, const vx2dContour<double>& piece, double tolerance);

/// The same for a piece whose elements join exactly, without normalizing the result.
bool AddToCompositeProfile(vx2dContour<double>& composite, vx2dContour<double> piece, double tolerance);

} // namespace cadcam::vxRevolvedProfileComposition
