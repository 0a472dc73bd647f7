#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/cutters/parameterintervals.h>

#include <boost/shared_ptr.hpp>

#include <vector>

/// Finds stretches of lines and arcs that lie on top of each other.
namespace cadcam::vx2dOverlapSegmentsFinder
{

/// For each curve, what is left of it when every stretch that runs along another curve is gone from both. Nothing at
/// all for fewer than two curves.
/// @param tolerance how far such a stretch may be from the other curve; curves whose boxes don't touch are never
/// compared
[[nodiscard]] std::vector<intersect::ParameterIntervals>
GetNonOverlappingIntervals(const std::vector<boost::shared_ptr<vx2dGeometry<double>>>& curves, double tolerance);

} // namespace cadcam::vx2dOverlapSegmentsFinder
