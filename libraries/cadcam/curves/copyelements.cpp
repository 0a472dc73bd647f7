/*
 * Copies the elements of contours one by one into a single list of shared pointers. A lone contour
 * is passed on as a span of length one, so both overloads share the same loop.
 */
#include <cadcam/curves/copyelements.h>

#include <span>

namespace cadcam
{
namespace
{

// The order is kept, but not where one contour ends and the next begins.
std::vector<boost::shared_ptr<vx2dGeometry<double>>> Copy(std::span<const vx2dContour<double>> contours)
{
    std::vector<boost::shared_ptr<vx2dGeometry<double>>> copies;
    for (const vx2dContour<double>& contour : contours)
        for (const auto& element : contour.GetElements())
            copies.push_back(CopyGeometry<boost::shared_ptr>(*element));
    return copies;
}

} // namespace

std::vector<boost::shared_ptr<vx2dGeometry<double>>> GetSharedElementCopies(const vx2dContour<double>& contour)
{
    return Copy({&contour, 1});
}

std::vector<boost::shared_ptr<vx2dGeometry<double>>>
GetSharedElementCopies(const std::vector<vx2dContour<double>>& contours)
{
    return Copy(contours);
}

} // namespace cadcam
