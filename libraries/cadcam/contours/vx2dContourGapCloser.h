#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam::vx2dContourGapCloser
{

/// The contour with every element beginning exactly where the one before it ends. Gaps up to the tolerance vanish into
/// the elements beside them, wider ones get a line. Lines and arcs no longer than the tolerance are left out, but many
/// such lines in a row become fewer, longer ones. Arcs that sweep no more degrees than the number of the tolerance
/// become lines, and points corners. Contours and polylines without points are left out, other contours inside stay
/// such.
///
/// Nothing but a warning comes of a contour in which all is too short: the result is empty.
///
/// @param adjustArcs whether arcs may change their size to meet their neighbours; otherwise they get short lines, as
/// those inside other contours always do
/// @throws misc::vxException "Contounr gap closing failed!" when coordinates are no numbers
[[nodiscard]] vx2dContour<double> CloseGaps(const vx2dContour<double>& contour, double tolerance, bool adjustArcs);

} // namespace cadcam::vx2dContourGapCloser
