#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/curves/vx3dPolyLine.h>

#include <cstdint>
#include <vector>

/// Turns arcs into short lines.
namespace cadcam
{

/// The ends of every line and arc are kept bit for bit. Points closer than 1e-12 to the one before are left out.
/// What ends exactly where it starts becomes a closed polyline.
/// @param tolerance how far a line may run from its arc
/// @throws misc::vxException "...: Polygonized arc size exceeded 1Gb memory.Polygonization tolerance is too small"
[[nodiscard]] vx2dPolyLine<double> PolygonizeGeometry(const vx2dGeometry<double>& curve, double tolerance);

/// Leaves out those that become a single point.
[[nodiscard]] std::vector<vx2dPolyLine<double>> PolygonizeContours(const std::vector<vx2dContour<double>>& contours,
                                                                   double tolerance);

/// The same for a curve in space. A line or an arc without length becomes a single point.
/// @throws misc::vxException "Not implemented" for a point; vxcadcamException NullVector for an arc whose normal has no
/// length
[[nodiscard]] vx3dPolyLine<float> Polygonize3dGeometry(const vx3dGeometry<float>& curve, float tolerance);

/// The largest angle, in radians, of a line that stays within the tolerance of its arc. For float and double.
template <class T>
[[nodiscard]] T GetArcSegmentAngle(T tolerance, T radius) noexcept;

/// How many lines an arc needs; at least 1. The sweep is in degrees.
template <class T>
[[nodiscard]] std::uint64_t GetArcSegmentCount(T tolerance, T radius, T sweep) noexcept;

} // namespace cadcam
