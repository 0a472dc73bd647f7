#pragma once

#include <cadcam/curves/copygeometry.h>

#include <boost/shared_ptr.hpp>

#include <vector>

/// The elements of contours as lists of their own, for algorithms that take single curves.
namespace cadcam
{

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
