#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Questions about outlines that are revolved about the y axis: x is the radius, y the place along the axis.
///
/// None changes the profile. Points and other contours may be among its elements, unless it is a normed one.
namespace cadcam::vxRevolvedProfileValidation
{

/// Whether the profile has the form that those who revolve it rely on. It consists of lines and arcs that join exactly,
/// never cross and don't go straight on; nothing lies left of the axis. Together with the axis it runs
/// counter-clockwise. An open one leads from the axis up to the axis. A closed one has no line on the axis and begins
/// at the lowest of its leftmost corners. An empty one is normed, too.
[[nodiscard]] bool IsNormedProfile(const vx2dContour<double>& profile, double tolerance);

/// Whether the profile crosses or touches itself. One without area never does.
[[nodiscard]] bool IsSelfIntersecting(const vx2dContour<double>& profile);

/// Whether the triangles between the origin and the profile, closed along the axis, have any area.
[[nodiscard]] bool HasEnclosedArea(const vx2dContour<double>& profile);

/// Whether all elements join exactly, and the ends do, too, or are further apart than the tolerance.
[[nodiscard]] bool IsWellConnected(const vx2dContour<double>& profile, double tolerance);

/// Whether the profile runs clockwise, when it is closed far left of the axis.
[[nodiscard]] bool NeedsReversal(const vx2dContour<double>& profile);

/// Whether the elements join exactly and lead only up, or sideways by a single line. Such a profile can't meet itself.
/// False when there are contours or polylines among them.
[[nodiscard]] bool IsAscending(const vx2dContour<double>& profile);

/// Whether no element ends higher than it begins, or lies left of the axis.
[[nodiscard]] bool IsDescending(const vx2dContour<double>& profile);

[[nodiscard]] bool ExtendsLeftOfAxis(const vx2dContour<double>& profile, double tolerance);

/// Whether a line of the profile lies on the axis, and nothing left of it.
[[nodiscard]] bool HasAxisSegment(const vx2dContour<double>& profile, double tolerance);
[[nodiscard]] bool IsAxisLine(const vx2dGeometry<double>& curve, double tolerance);

/// These look into the contours inside, too.
[[nodiscard]] bool ContainsPoints(const vx2dContour<double>& profile);
[[nodiscard]] bool ContainsArcs(const vx2dContour<double>& profile);

/// Whether there are contours or polylines among the elements.
[[nodiscard]] bool ContainsContainers(const vx2dContour<double>& profile);

} // namespace cadcam::vxRevolvedProfileValidation
