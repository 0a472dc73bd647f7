#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <vector>

/// Puts lines and arcs that lie in any order and direction together again.
///
/// What the contour holds isn't changed. Loops whose elements already follow each other exactly come first, as they
/// are; then chains of all other elements, each led on to the nearest free end within the tolerance. In these the
/// elements meet half way, see ReconstructContour, and chains no longer than the tolerance are left out.
namespace cadcam
{

/// A closed contour comes back as a copy.
/// @throws misc::vxException as ReconstructContour
[[nodiscard]] std::vector<vx2dContour<double>> ConnectContours(const vx2dContour<double>& contour, double tolerance);

/// The same as polylines, the last chain first. Those whose box is no larger than the tolerance are left out.
/// @param polygonizingTolerance how far a line may run from its arc
[[nodiscard]] std::vector<vx2dPolyLine<double>>
ConnectContoursToPolyLines(const vx2dContour<double>& contour, double polygonizingTolerance, double tolerance);

/// The elements must all belong to one chain.
/// @throws vxcadcamException CantConnectContours when there are more, or none
[[nodiscard]] vx2dPolyLine<double> ConnectContoursToPolyLine(const vx2dContour<double>& contour,
                                                             double polygonizingTolerance, double tolerance);

} // namespace cadcam
