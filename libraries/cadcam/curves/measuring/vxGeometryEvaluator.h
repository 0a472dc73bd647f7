#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/values/tolerances.h>

#include <optional>

/// Where a curve runs, by a parameter that is 0 at its start and 1 at its end and grows in step with the way along it.
/// Exactly 0 and 1 give the end points bit for bit, and the other way round.
///
/// Unusable input raises misc::vxException with the name of the operation in front of its text.
namespace cadcam::vxGeometryEvaluator
{

using Point = vxTPoint2d<double>;

/// Parameters outside 0 to 1 prolong a line or an arc; contours and polylines refuse them.
/// @throws misc::vxException "...: Impossible to evaluate zero-length geometry."
[[nodiscard]] Point GetPointFromParameter(const vx2dGeometry<double>& curve, double parameter);

/// These take a line or an arc without length, too, as long as the parameter lies in 0 to 1.
[[nodiscard]] Point GetPointFromParameter(const vx2dLine<double>& line, double parameter);
[[nodiscard]] Point GetPointFromParameter(const vx2dArc<double>& arc, double parameter);

/// Where a contour or polyline comes to the point several times, the first time counts when it lies in the first half
/// of the way, else the last time.
/// @throws misc::vxException "...: Point is not on the given geometry.", and as GetPointFromParameter
[[nodiscard]] double GetParameterFromPoint(const vx2dGeometry<double>& curve, const Point& point);

/// A line without length has its point at 0.
[[nodiscard]] double GetParameterFromPoint(const vx2dLine<double>& line, const Point& point);
[[nodiscard]] double GetParameterFromPoint(const vx2dArc<double>& arc, const Point& point);

/// Of the nearest point on the infinite line through both points; 0 when they are the same.
[[nodiscard]] double GetProjectionPointParameter(const Point& start, const Point& end, const Point& point);
[[nodiscard]] double GetProjectionPointParameter(const vx2dLine<double>& line, const Point& point);

/// The parameter of the point's direction from the centre. Above 1 it lies on the circle behind the end of the arc.
[[nodiscard]] double GetProjectionPointParameter(const vx2dArc<double>& arc, const Point& point);

/// The nearest point on the infinite line.
[[nodiscard]] Point GetProjectionPoint(const vx2dLine<double>& line, const Point& point);

/// The tolerance grows with coordinates beyond 1.
[[nodiscard]] bool IsPointOnGeometry(const vx2dGeometry<double>& curve, const Point& point, double tolerance);

/// As near as rounding lets a point of the curve be, so that it has a parameter there.
[[nodiscard]] bool IsPointOnGeometry(const vx2dGeometry<double>& curve, const Point& point);

/// 0 for exactly the start point, 1 for exactly the end point. A closed curve answers 0.
[[nodiscard]] std::optional<double> IsStartOrEndPoint(const vx2dGeometry<double>& curve, const Point& point);

} // namespace cadcam::vxGeometryEvaluator

namespace cadcam
{

[[nodiscard]] bool IsZeroLength(const vx2dGeometry<double>& curve, double tolerance = Rounding);
[[nodiscard]] bool IsLongerThan(const vx2dContour<double>& contour, double length, double tolerance = Rounding);

/// The largest coordinate, without its sign, that the curve can reach; 0 for one without points. Tolerances of
/// calculations in the plane are fractions of it.
[[nodiscard]] double GetScale(const vx2dGeometry<double>& curve);

} // namespace cadcam
