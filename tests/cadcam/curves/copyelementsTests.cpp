/*
 * Reverses copied contour elements and checks that the contour and the neighbouring copies keep
 * their direction. Copies of several contours come as one flat list in contour order.
 */
#include <cadcam/curves/copyelements.h>

#include <gtest/gtest.h>

namespace
{

using Contour = cadcam::vx2dContour<double>;
using Point = cadcam::vxTPoint2d<double>;
using Points = std::vector<Point>;

TEST(GetElementCopies, LeavesTheContourToItself)
{
    const std::vector<Contour> contours = {
        Contour(Points{{0, 0}, {1, 0}, {2, 0}}), Contour(), Contour(Points{{3, 0}, {4, 0}})};
    const auto copies = cadcam::GetElementCopies(contours[0]);
    const auto shared = cadcam::GetSharedElementCopies(contours);
    ASSERT_EQ(copies.size(), 2);
    ASSERT_EQ(cadcam::GetSharedElementCopies(contours[0]).size(), 2);
    ASSERT_EQ(shared.size(), 3);
    copies[1]->Reverse();
    // Index 1 is the second line of the first contour; index 2 already belongs to the third, as
    // the empty one adds nothing.
    shared[1]->Reverse();
    EXPECT_EQ(copies[1]->GetStartPoint(), (Point{2, 0}));
    EXPECT_EQ(shared[2]->GetStartPoint(), (Point{3, 0}));
    EXPECT_EQ(contours[0].GetElements()[1]->GetStartPoint(), (Point{1, 0}));
}

} // namespace
