#pragma once

#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/cutters/vx2dCutter.h>

namespace intersect
{

/// A rectangle for each segment with a length, then a disc for each point. Together they hold all that is no further
/// from the polyline than the half width. For contours see vx2dCutterUtils.
[[nodiscard]] Cutters BuildPolyLineCutters(const cadcam::vx2dPolyLine<double>& polyLine, double halfWidth);

/// Whether the cutters together leave nothing of the line or arc.
/// @throws misc::vxException "Not implemented" for other kinds that come near a cutter
[[nodiscard]] bool IsGeometryCoveredByCutters(const cadcam::vx2dGeometry<double>& curve, const Cutters& cutters);

/// Whether all of the line or arc lies within the tolerance of the polyline.
/// @throws as IsGeometryCoveredByCutters
[[nodiscard]] bool IsGeometryNearPolyLine(const cadcam::vx2dGeometry<double>& curve,
                                          const cadcam::vx2dPolyLine<double>& polyLine, double tolerance);

} // namespace intersect
