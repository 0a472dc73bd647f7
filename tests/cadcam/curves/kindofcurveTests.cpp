/*
 * Checks that lines and arcs are each recognised as their own kind only, and that a contour
 * holding both counts as neither.
 */
#include <cadcam/curves/kindofcurve.h>

#include <gtest/gtest.h>

namespace
{

TEST(vxGeometryUtils, TellsArcsFromLines)
{
    using namespace cadcam::vxGeometryUtils;
    const cadcam::vx2dLine<double> line;
    const cadcam::vx2dArc<double> arc;
    cadcam::vx2dContour<double> contour;
    contour.PushBack(line);
    contour.PushBack(arc);
    EXPECT_TRUE(IsLine(line) && IsArc(arc));
    EXPECT_FALSE(IsLine(arc) || IsArc(line) || IsLine(contour) || IsArc(contour));
}

} // namespace
