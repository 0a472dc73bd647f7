#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

/// Whether points and polygons lie inside others. For boundaries with arcs see rayintersections.h.
namespace cadcam
{

enum class PointLocation
{
    Outside = 0,
    Inside = 1,
    OnBoundary = 2 ///< no further from it than the tolerance
};

/// For float and double.
/// @throws misc::vxException "...: Open polylines not supported", vxcadcamException EmptyContour for one without points
template <class T>
[[nodiscard]] PointLocation GetPointLocation(const vxTPoint2d<T>& point, const vx2dPolyLine<T>& closedPolyLine,
                                             T tolerance);

[[nodiscard]] PointLocation GetPointLocation(const vxTPoint2d<double>& point, const vx2dBoundingBox<double>& box,
                                             double tolerance);

/// Touching from inside is allowed.
/// @throws misc::vxException "...: IsPolygonInsidePolygon: ..." when the outer one is open or the inner one empty
[[nodiscard]] bool IsPolygonInsidePolygon(const vx2dPolyLine<double>& outer, const vx2dPolyLine<double>& inner);

/// Whether one lies inside the other, or their boundaries meet. One without points overlaps nothing.
/// @throws misc::vxException "...: Open polylines not supported"
[[nodiscard]] bool AreClosedPolylinesOverlapping(const vx2dPolyLine<double>& first, const vx2dPolyLine<double>& second);

namespace vxIsIntersect
{

/// Whether the polyline leaves the closed one anywhere. Its boundary counts neither as outside nor as inside.
/// @throws as GetPointLocation
[[nodiscard]] bool IsSomePartOutside(const vx2dPolyLine<double>& polyLine, const vx2dPolyLine<double>& closedPolyLine);
[[nodiscard]] bool IsSomePartInside(const vx2dPolyLine<double>& polyLine, const vx2dPolyLine<double>& closedPolyLine);

} // namespace vxIsIntersect
} // namespace cadcam
