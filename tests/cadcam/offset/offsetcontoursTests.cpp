#include <cadcam/offset/offsetcontours.h>

#include <cadcam/curves/vx2dArc.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace cadcam
{
namespace
{

using Line = vx2dLine<double>;

TEST(OffsetContours, CopiesOutlinesThatDontMove)
{
    const std::vector contours = {tests::MakeContour(Line({0, 0}, {1, 0}), vx2dArc<double>({0, 0}, 1, 0, 90)),
                                  vx2dContour<double>()};
    const std::vector copies = OffsetContours(contours, -1e-13);
    ASSERT_EQ(copies.size(), 2U);
    ASSERT_EQ(copies[0].GetElements().size(), 2U);
    copies[0].GetElements()[1]->Reverse();
    EXPECT_EQ(contours[0].GetEndPoint(), (vxTPoint2d<double>{0, 1})) << "they must not share elements";
}

TEST(OffsetPolylines, MakesLinesOfWhatDoesntMove)
{
    const std::vector lines = OffsetPolylines({vx2dPolyLine<double>({{0, 0}, {1, 0}, {1, 1}})}, 0);
    ASSERT_EQ(lines.size(), 1U);
    EXPECT_EQ(lines[0].GetElements().size(), 2U);
}

} // namespace
} // namespace cadcam
