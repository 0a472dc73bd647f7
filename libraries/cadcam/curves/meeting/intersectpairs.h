#pragma once

#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/curves/vx2dArc.h>

/// Where two simple curves meet. GetIntersections chooses among these by what the curves are.
namespace cadcam::vxIsIntersect
{

using Intersections = std::vector<IntersectionPoint>;

/// Segments on one line give each end that lies on both.
[[nodiscard]] Intersections IntersectLineLine(const vx2dLine<double>& first, const vx2dLine<double>& second);

/// A line that touches the arc without a doubt gives the point twice, one that touches it but for rounding once.
[[nodiscard]] Intersections IntersectLineArc(const vx2dLine<double>& line, const vx2dArc<double>& arc);

/// The points are the same, bit for bit, whichever arc comes first. Circles that touch give the point twice.
[[nodiscard]] Intersections IntersectArcArc(const vx2dArc<double>& first, const vx2dArc<double>& second);

/// The parameter of a point that lies on the curve; 0 on one without length.
[[nodiscard]] double GetParameter(const vx2dGeometry<double>& curve, const Point& point);

/// What another order of the curves would have given.
[[nodiscard]] Intersections SwapParameters(Intersections intersections) noexcept;

} // namespace cadcam::vxIsIntersect
