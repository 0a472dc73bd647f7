#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/mesh/vxTMesh.h>

namespace cadcam
{

/// The solid that a half profile encloses when it turns about the Z axis, as a closed mesh that faces outwards, in
/// float or double:
///
///     const vxTMesh<float> tool = CreateRevolvedMesh<float>(outline, 0.01, Units::Metric);
///
/// The x of the profile is the distance from the axis, its y the height. It may run up or down. An open one, be it a
/// polyline or a contour, goes on straight to the axis at both ends; one that ends where it starts makes a ring when it
/// keeps away from the axis. Each point of the profile becomes a ring of points, or a single one on the axis, whose x
/// and y are exactly 0. A profile of less than two points gives an empty mesh.
/// @param tolerance how far the mesh may run from the true surface, also for the arcs of the profile. A ring has no
/// more than 360 points, so that beyond a radius of 26,000 tolerances the mesh is coarser.
/// @throws misc::vxException "Profile could not be revolved. ..." when it lies on the axis, or the tolerance is 0;
/// InfiniteCoordinates for coordinates beyond 3e38 or that are no numbers; as PolygonizeGeometry
template <class T>
[[nodiscard]] vxTMesh<T> CreateRevolvedMesh(const vx2dGeometry<double>& profile, double tolerance,
                                            measures::vxMeasurable::Units units);

} // namespace cadcam
