#include <cadcam/offset/offsetcontours.h>

#include <cadcam/curves/vx2dArc.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <numbers>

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

TEST(OffsetPolylines, MovesOutlinesWithoutNeedlessCorners)
{
    const vx2dPolyLine<double> square({{5, 0}, {10, 0}, {10, 10}, {4, 10}, {0, 10}, {0, 0}, {5, 0}});
    const std::vector larger = OffsetPolylines({square}, 1);
    ASSERT_EQ(larger.size(), 1U);
    EXPECT_EQ(larger[0].GetElements().size(), 8U);
    EXPECT_NEAR(larger[0].GetLength(), 40 + 2 * std::numbers::pi, 1e-9);
    EXPECT_TRUE(OffsetPolylines({square}, -5.1).empty());

    EXPECT_THAT([] { (void)OffsetPolylines({vx2dPolyLine<double>({{0, 0}, {1, 0}, {1, 1}})}, 1); },
                tests::Raises(0, u"cadcam::vx2dContourOffsetterImpl::ValidateInput: Doesn't support open contours."));
}

} // namespace
} // namespace cadcam
