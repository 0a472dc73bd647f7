#pragma once

#include <cadcam/curves/vx2dGeometry.h>

#include <boost/shared_ptr.hpp>

#include <vector>

/// Cuts lines and arcs wherever they meet, so that their pieces can be put together in other ways.
///
/// Afterwards pieces touch only at their ends, or lie on each other from end to end. Ends that were within the
/// tolerance are exactly the same. Every piece lies within the box of its end points.
namespace cadcam::vxSplitGeometries
{

using Curves = std::vector<boost::shared_ptr<vx2dGeometry<double>>>;

struct Pieces
{
    /// New ones, in the order of the curves. Those of one curve run in its direction, but come from its smaller to its
    /// larger end, by x and then by y.
    Curves curves;
    std::vector<vxTPoint2d<double>> points; ///< all ends and crossings, by y and then by x; also single points given
};

/// @param tolerance above 0; a closed curve that is no longer leaves nothing but its point
/// @throws misc::vxException "Not implemented" for contours and polylines; "...: Failed to calculate subgeometry.",
/// "...: FitArcInBoundingBoxOfEndpoints failed."
[[nodiscard]] Pieces Split(const Curves& curves, double tolerance);

} // namespace cadcam::vxSplitGeometries
