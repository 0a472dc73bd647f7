#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// Turns finely segmented stretches of an outline back into arcs.
///
/// Every new arc or line begins and ends at points that were there, bit for bit, and stays within the tolerance of the
/// points and lines that it replaces.
struct vxPolyLineArcFitter
{
    double maxRadius;        ///< of the arcs to find
    bool mergeLines = false; ///< lines that hardly bend become one

    /// Arcs of the contour are copied. With a tolerance of 0 everything is.
    /// @throws misc::vxException "...: Can't process anything other than arc or line"
    [[nodiscard]] vx2dContour<double> Fit2dPolyline(const vx2dContour<double>& contour, double tolerance) const;

    /// Up to four points become lines as they are.
    /// @throws vxcadcamException NullVector where a piece would begin with two equal points
    [[nodiscard]] vx2dContour<double> FitPolyLine(const vx2dPolyLine<double>& polyLine, double tolerance) const;
};

} // namespace cadcam
