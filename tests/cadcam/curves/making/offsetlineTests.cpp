/*
 * Checks that the start and end of a line move sideways by separate distances, positive to the
 * left and negative to the right, and that a line without length is refused.
 */
#include <cadcam/curves/making/offsetline.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using cadcam::OffsetLine;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

TEST(OffsetLine, MovesEachEndToTheLeft)
{
    const Line moved = OffsetLine(Line({0, 0}, {2, 0}), 1, -3);
    EXPECT_EQ(moved.GetStartPoint(), (Point{0, 1}));
    EXPECT_EQ(moved.GetEndPoint(), (Point{2, -3}));
    EXPECT_THAT([] { (void)OffsetLine(Line({1, 1}, {1, 1}), 1, 1); }, tests::Raises(cadcam::codes::NullVector));
}

} // namespace
