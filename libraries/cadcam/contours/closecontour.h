#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// Lets the contour end exactly where it starts. Ends less than 1e-6 apart are moved to the point between them, others
/// are joined by a line, also those of an arc that would lose its shape.
/// @throws misc::vxException "Not implemented" when ends that are to be moved belong to anything but lines and arcs;
/// vxcadcamException NoContourEnds for a contour without elements. The contour stays as it was then.
void CloseContour(vx2dContour<double>& contour);

} // namespace cadcam
