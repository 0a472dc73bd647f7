#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>

#include <optional>
#include <vector>

namespace cadcam
{

/// What becomes of the point where a closed outline begins and ends when its neighbours could be one curve.
enum class ClosingJoint
{
    Kept,
    Dissolved ///< the outline begins elsewhere then
};

} // namespace cadcam

/// Makes one arc of neighbours that are pieces of one circle. It begins and ends where they did, bit for bit.
namespace cadcam::vx2dArcMerger
{

using Curves = std::vector<vx2dContour<double>::Element>;

/// Nothing when the arcs run in different directions, or further than the tolerance from the circle that would take
/// their place.
/// @param second must begin where the first one ends
[[nodiscard]] std::optional<vx2dArc<double>> MergeTwoArcs(const vx2dArc<double>& first, const vx2dArc<double>& second,
                                                          double tolerance);

/// However many pieces become one, none lies further than the tolerance from the arc. What isn't merged is shared with
/// the result.
[[nodiscard]] Curves MergeArcs(const Curves& curves, double tolerance);

/// Merges pieces that differ by no more than rounding.
[[nodiscard]] vx2dContour<double> MergeContourArcs(const vx2dContour<double>& contour, ClosingJoint closingJoint);

} // namespace cadcam::vx2dArcMerger
