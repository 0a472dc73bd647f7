/*
 * Checks how a gradient spreads its two colours over the four corners of a window, and what is
 * left when their mean can't be formed.
 */
#include <mmedia/values/vxColorGradient.h>

#include <misc/core/vxRangeException.h>

#include <gtest/gtest.h>

namespace
{

using mmedia::vxColorGradient;
using Color = misc::vxColor;

TEST(vxColorGradientTest, DerivesTheCornersOfTheWindow)
{
    const Color start(1, 0, 0);
    const Color end(0, 0, 1);
    const Color mean(0.5f, 0, 0.5f);
    // The corners run anticlockwise from the lower left. A falling diagonal has the start colour
    // there and the end colour opposite, with the mean {0.5, 0, 0.5} in both others. An unknown
    // type such as 7 looks like the horizontal one.
    const struct
    {
        std::uint32_t type;
        Color bottomLeft;
        Color bottomRight;
        Color topRight;
        Color topLeft;
    } cases[] = {
        {vxColorGradient::Horizontal, end, end, start, start},
        {vxColorGradient::Vertical, start, end, end, start},
        {vxColorGradient::DiagonalFalling, start, mean, end, mean},
        {vxColorGradient::DiagonalAscending, mean, end, mean, start},
        {vxColorGradient::TwoThirdsOfStartColor, end, end, start, start},
        {vxColorGradient::HalfOfStartColor, end, end, start, start},
        {7, end, end, start, start}, // as before
    };
    // One gradient serves all cases, so each change of type has to derive all corners anew.
    vxColorGradient gradient(vxColorGradient::Horizontal, start, end);
    for (const auto& one : cases)
    {
        gradient.SetType(one.type);
        EXPECT_EQ(gradient.GetBottomLeftColor(), one.bottomLeft) << one.type;
        EXPECT_EQ(gradient.GetBottomRightColor(), one.bottomRight) << one.type;
        EXPECT_EQ(gradient.GetTopRightColor(), one.topRight) << one.type;
        EXPECT_EQ(gradient.GetTopLeftColor(), one.topLeft) << one.type;
    }
}

TEST(vxColorGradientTest, HasNoMeanOfWhatIsNoColor)
{
    vxColorGradient gradient(vxColorGradient::DiagonalFalling, {1, 0, 0}, {});
    // The mean of 1 and 2 is 1.5, which is no colour. By then the end colour is already stored, so
    // the top right corner shows it while the top left keeps the earlier mean, 0.5.
    EXPECT_THROW(gradient.SetEndColor({2, 0, 0}), misc::vxRangeException<float>);
    EXPECT_EQ(gradient.GetTopRightColor(), Color(2, 0, 0));
    EXPECT_EQ(gradient.GetTopLeftColor(), Color(0.5f, 0, 0));
}

} // namespace
