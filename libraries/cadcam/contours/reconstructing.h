#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Lines and arcs that nearly join are made to do so exactly.
namespace cadcam
{

/// The line or arc with other end points. An arc keeps running through its middle point; when both ends are the same it
/// becomes a full circle. When it hardly bends, or the ends pass its middle, it becomes a line.
/// @throws misc::vxException "Not implemented" for other kinds
[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>>
ReconstructGeometry(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start, const vxTPoint2d<double>& end);

/// Whether the arc keeps its shape when it is led to an end that lies so far from its own. The far side of an arc that
/// comes back close to its start moves many times as far as the end; ten tolerances are the limit.
[[nodiscard]] bool CanMoveEnd(const vx2dArc<double>& arc, double distance, double tolerance) noexcept;

/// Lets the elements meet half way between the ends that they had, bit for bit. Arcs that can't move there get short
/// lines.
/// @param tolerance how far the contour's own ends may be apart for them to be joined, too
/// @throws vxcadcamException NoContourEnds for a contour without elements, and as ReconstructGeometry
[[nodiscard]] vx2dContour<double> ReconstructContour(const vx2dContour<double>& contour, double tolerance);

} // namespace cadcam
