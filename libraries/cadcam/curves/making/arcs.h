#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>

#include <misc/core/vxAutoPointer.h>

#include <optional>

/// Arcs from what is known about them.
namespace cadcam
{

/// @throws misc::vxException "GetCircleCenter trough tree points failed." for points on one line
[[nodiscard]] vxTPoint2d<double> GetCircleCenter(const vxTPoint2d<double>& p1, const vxTPoint2d<double>& p2,
                                                 const vxTPoint2d<double>& p3);

/// The arc leads from the first through the second to the third point. When the first is also the third, the result is
/// the full circle with the second one opposite; it starts at angle 0, not at the point.
/// @throws misc::vxException "Impossible to create arc through three points where some points coincide." and as
/// GetCircleCenter
[[nodiscard]] vx2dArc<double> CreateArcThroughThreePoints(const vxTPoint2d<double>& p1, const vxTPoint2d<double>& p2,
                                                          const vxTPoint2d<double>& p3);

/// The same, but a line when the points hardly bend, and null when they lie on one line with the second outside.
[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>>
CreateCurveThroughThreePoints(const vxTPoint2d<double>& p1, const vxTPoint2d<double>& p2, const vxTPoint2d<double>& p3);

struct Circle
{
    vxTPoint2d<double> centre;
    double radius;
};

/// Nothing when the points lie exactly on one line. Nearly straight ones give a huge circle.
[[nodiscard]] std::optional<Circle> CalculateCircleThroughPoints(const vxTPoint2d<double>& a,
                                                                 const vxTPoint2d<double>& b,
                                                                 const vxTPoint2d<double>& c) noexcept;

/// The arc that leads from the end of the first line on to the start of the second one and touches both; none when they
/// meet. The radius is only what the caller expects.
/// @param centre where the caller knows it; else it follows from the lines
/// @param allowClockwise false turns a clockwise arc round, so that it begins at the second line
/// @throws misc::vxException "Arc creator - ..." when there is no such arc, or its radius differs by more than the
/// tolerance
[[nodiscard]] std::optional<vx2dArc<double>>
CreateTangentArc(const vx2dLine<double>& line1, const vx2dLine<double>& line2, double radius, double tolerance,
                 const std::optional<vxTPoint2d<double>>& centre, bool allowClockwise);

} // namespace cadcam
