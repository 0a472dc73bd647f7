#pragma once

#include <cadcam/curves/meeting/segments.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <vector>

/// Where curves in the plane meet. For two segments there is more in segments.h.
///
/// Results are neither sorted nor merged: where curves only touch, or at a joint of a contour, the same point may come
/// twice. The ends of segments that lie on one line come for the overlap. Arcs of the same circle never meet.
///
/// A line and an arc, or two arcs, that only share an end point may miss it by rounding. Contours and polylines look at
/// their joints once more for that reason; who intersects single curves compares their ends himself.
namespace cadcam::vxIsIntersect
{

/// Parameters are those of vxGeometryEvaluator; the end of a line that touches another line has exactly 0 or 1.
struct IntersectionPoint
{
    double param1; ///< on the first curve of the call
    double param2;
    Point point;
};

/// For lines, arcs and contours of them. The same two curves in the other order give the same points.
/// @throws misc::vxException "Not implemented" for polylines and points
[[nodiscard]] std::vector<IntersectionPoint> GetIntersections(const vx2dGeometry<double>& first,
                                                              const vx2dGeometry<double>& second);

[[nodiscard]] bool IsIntersect(const vx2dGeometry<double>& first, const vx2dGeometry<double>& second);
[[nodiscard]] bool IsIntersect(const vx2dContour<double>& first, const vx2dContour<double>& second);
[[nodiscard]] bool IsIntersect(const vx2dPolyLine<double>& first, const vx2dPolyLine<double>& second);

/// Parameters on the curve for all intersections with the polyline's segments, in their order.
[[nodiscard]] std::vector<double> GetIntersectionParameters(const vx2dGeometry<double>& curve,
                                                            const vx2dPolyLine<double>& polyLine);

/// One for each segment that the line meets: when they lie on one line, the middle of what they share.
[[nodiscard]] std::vector<double> GetIntersectionParameters(const vx2dLine<double>& line,
                                                            const vx2dPolyLine<double>& polyLine);
[[nodiscard]] std::vector<double> GetIntersectionParameters(const vx2dGeometry<double>& curve,
                                                            const vx2dGeometry<double>& other);

/// A single point is met only by exactly the same one.
[[nodiscard]] bool IsPointOnPolyline(const Point& point, const vx2dPolyLine<double>& polyLine);

} // namespace cadcam::vxIsIntersect
