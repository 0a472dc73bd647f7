#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <boost/shared_ptr.hpp>

#include <vector>

namespace cadcam
{

/// Puts curves together that follow each other. Unlike ConnectContours it never turns one round, so that the area stays
/// on the same side.
///
/// Ends that fit exactly go first, then the nearest ones within the tolerance, which are moved to meet. Every chain is
/// continuous then, and closed where it comes back to its start. One that passes a point twice becomes two.
[[nodiscard]] std::vector<vx2dContour<double>>
JoinChains(const std::vector<boost::shared_ptr<vx2dGeometry<double>>>& curves, double tolerance);

} // namespace cadcam
