#pragma once

#include <cadcam/curves/copygeometry.h>

#include <boost/shared_ptr.hpp>

#include <vector>

/// The same points and curves in the form that somebody else takes.
namespace cadcam
{

[[nodiscard]] inline vxTPoint3d<double> ToPoint3d(const vxTPoint2d<double>& point, double z) noexcept
{
    return {point.x, point.y, z};
}

/// A line from each point to the next; none for a single point, which the constructor of vx2dContour would keep.
[[nodiscard]] inline vx2dContour<double> ToContour(const vx2dPolyLine<double>& polyLine)
{
    return polyLine.GetPoints().size() < 2 ? vx2dContour<double>() : vx2dContour<double>(polyLine);
}

[[nodiscard]] inline std::vector<misc::vxAutoPointer<vx2dGeometry<double>>>
GetElementCopies(const vx2dContour<double>& contour)
{
    return vx2dContour<double>(contour).GetElements();
}

/// Copies in the pointers that the offsetting of contours works with.
[[nodiscard]] std::vector<boost::shared_ptr<vx2dGeometry<double>>>
GetSharedElementCopies(const vx2dContour<double>& contour);
[[nodiscard]] std::vector<boost::shared_ptr<vx2dGeometry<double>>>
GetSharedElementCopies(const std::vector<vx2dContour<double>>& contours);

} // namespace cadcam
