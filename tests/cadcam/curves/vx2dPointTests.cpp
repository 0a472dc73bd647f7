/*
 * Checks scaling and normalizing of a plane point treated as a vector.
 */
#include <cadcam/curves/vx2dPoint.h>

#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using Point = cadcam::vxTPoint2d<double>;

TEST(vx2dPoint, IsScaled)
{
    const cadcam::vx2dPoint<double> point(3, 4);
    EXPECT_EQ((point / 2).GetPoint(), (Point{1.5, 2}));
    // The length is 5; a null vector has no direction and is refused.
    EXPECT_EQ(GetUnitVector(point).GetPoint(), (Point{0.6, 0.8}));
    EXPECT_THAT([] { return GetUnitVector(cadcam::vx2dPoint<double>()); }, tests::Raises(cadcam::codes::NullVector));
}

} // namespace
