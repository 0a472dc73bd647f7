#pragma once

#include <cadcam/curves/vx2dArc.h>

#include <misc/core/vxAutoPointer.h>

#include <optional>

/// Lines and arcs with other end points, bit for bit. A line leaves no choice; with an arc, it is what stays that
/// counts:
///
/// - ReconstructGeometry keeps the point in its middle, wherever the ends go.
/// - MoveEnds does so, too, but keeps the centre when the ends are only off by rounding: for pieces that are joined
/// again.
/// - MoveClosingEnds is for the ends of contours that are closed. It takes more arcs for flat.
/// - MoveEnd and MoveStart keep the sweep and the other end: for chains that grow piece by piece.
///
/// All of them move the far side of an arc that comes back close to its start many times as far as its end; CanMoveEnd
/// tells whether it keeps its shape. For a piece between two points on the curve there is GetSubGeometry.
namespace cadcam
{

/// When both ends are the same, an arc becomes a full circle. When it hardly bends, or the ends pass its middle, it
/// becomes a line.
/// @throws misc::vxException "Not implemented" for other kinds than lines and arcs; so do all of these functions
[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>>
ReconstructGeometry(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start, const vxTPoint2d<double>& end);

[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>>
MoveEnds(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start, const vxTPoint2d<double>& end);

/// As CreateCurveThroughThreePoints: an arc becomes a line when its radius is a thousand times its coordinates. Null
/// when the ends pass its middle, which they can't when CanMoveEnd lets them move.
[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>>
MoveClosingEnds(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start, const vxTPoint2d<double>& end);

/// Nothing when the arc would lose its shape, as CanMoveEnd has it, or its length.
[[nodiscard]] std::optional<vx2dArc<double>> MoveEnd(const vx2dArc<double>& arc, const vxTPoint2d<double>& end,
                                                     double tolerance);
[[nodiscard]] std::optional<vx2dArc<double>> MoveStart(vx2dArc<double> arc, const vxTPoint2d<double>& start,
                                                       double tolerance);

/// Whether the arc keeps its shape when it is led to an end that lies so far from its own: whether nothing moves by
/// more than ten tolerances.
[[nodiscard]] bool CanMoveEnd(const vx2dArc<double>& arc, double distance, double tolerance) noexcept;

} // namespace cadcam
