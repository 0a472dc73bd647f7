#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/mesh/vxTMesh.h>

namespace cadcam
{

/// What a point (x, y) of a profile becomes as it turns by the angle a.
enum class RevolutionAxis
{
    X, ///< (x, y * cos a, y * sin a)
    Y, ///< (x * cos a, y, x * sin a)
    Z  ///< (x * cos a, x * sin a, y)
};

struct Revolution
{
    RevolutionAxis axis = RevolutionAxis::Z;
    vxTPoint2d<double> place = {}; ///< of the axis: its two fixed coordinates, in the order of x, y and z
    bool isInsideOut = false;      ///< else the mesh faces outwards
};

/// The solid that a half profile encloses when it turns about an axis, mostly Z, as a closed mesh in float or double:
///
///     const vxTMesh<float> tool = CreateRevolvedMesh<float>(outline, 0.01, Units::Metric);
///
/// About Z, the x of the profile is the distance from the axis, its y the height. It may run up or down. An open one,
/// be it a polyline or a contour, goes on straight to the axis at both ends; one that ends where it starts makes a ring
/// when it keeps away from the axis. Each point of the profile becomes a ring of points, or a single one exactly on the
/// axis. A profile of less than two points gives an empty mesh.
/// @param tolerance how far the mesh may run from the true surface, also for the arcs of the profile. A ring has no
/// more than 360 points, so that beyond a radius of 26,000 tolerances the mesh is coarser.
/// @throws misc::vxException "Profile could not be revolved. ..." when it lies on the axis, or the tolerance is 0;
/// InfiniteCoordinates for coordinates beyond 3e38 or that are no numbers; as PolygonizeGeometry
template <class T>
[[nodiscard]] vxTMesh<T> CreateRevolvedMesh(const vx2dGeometry<double>& profile, double tolerance,
                                            measures::vxMeasurable::Units units, const Revolution& revolution = {});

} // namespace cadcam
