#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/cutters/vx2dCutter.h>
#include <cadcam/values/vxBoundingBoxesTree.h>

#include <vector>

/// Cuts away the parts of an outline that come too close to others.
namespace intersect::vx2dCutterUtils
{

using CutterTree = cadcam::vxBoundingBoxesTree<vx2dCutter, misc::vxAutoPointer>;

/// One for each element, see vx2dCutterFactory. Together with the vertex cutters they hold all that is no further from
/// the contours than the half width.
[[nodiscard]] Cutters CreateCutters(const cadcam::vx2dContour<double>& contour, double halfWidth);
[[nodiscard]] Cutters CreateCutters(const std::vector<cadcam::vx2dContour<double>>& contours, double halfWidth);

/// A disc for the start of each element, and one for the end of each contour.
/// @throws vxcadcamException NoContourEnds for a contour without elements
[[nodiscard]] Cutters CreateVertexCutters(const std::vector<cadcam::vx2dContour<double>>& contours, double radius);
[[nodiscard]] Cutters CreateCircleCutters(const std::vector<cadcam::vxTPoint2d<double>>& centres, double radius);

/// The pieces that lie outside all cutters, in the order and direction of the contour. Slivers are left out.
/// @throws misc::vxException "Not implemented" when there is anything but lines and arcs
[[nodiscard]] cadcam::vx2dContour<double> TrimContourWithCutters(const cadcam::vx2dContour<double>& contour,
                                                                 const CutterTree& cutters);

} // namespace intersect::vx2dCutterUtils
