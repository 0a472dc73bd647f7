/*
 * Checks that the setters of a colour refuse components outside 0 to 1 and leave the colour as it
 * was, and that comparison allows a small tolerance.
 */
#include <misc/core/vxColor.h>

#include <misc/core/vxRangeException.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using misc::vxColor;

TEST(vxColor, RefusesComponentsOutOfRange)
{
    vxColor colour(0.25f, 0.5f, 0.75f);
    // NaN fails every ordered comparison, so a test for "below 0 or above 1" alone would let it
    // through.
    for (const float value : {-0.01f, 1.01f, std::numeric_limits<float>::quiet_NaN()})
    {
        EXPECT_THROW(colour.SetRed(value), misc::vxRangeException<float>);
        EXPECT_THROW(colour.SetGreen(value), misc::vxRangeException<float>);
        EXPECT_THROW(colour.SetBlue(value), misc::vxRangeException<float>);
    }
    EXPECT_EQ(colour, vxColor(0.25f, 0.5f, 0.75f));
    colour.SetRed(1);
    colour.SetGreen(0);
    colour.SetBlue(0.5f);
    EXPECT_EQ(colour, vxColor(1, 0, 0.5f));
}

TEST(vxColor, EqualsWhatLooksTheSame)
{
    const vxColor colour(0.5f, 0.5f, 0.5f);
    // Differences of about 0.0000005 count as equal, those of about 0.000002 do not.
    EXPECT_EQ(colour, vxColor(0.5000005f, 0.4999995f, 0.5f));
    EXPECT_NE(colour, vxColor(0.500002f, 0.5f, 0.5f));
    EXPECT_NE(colour, vxColor(0.5f, 0.499998f, 0.5f));
    EXPECT_NE(colour, vxColor(0.5f, 0.5f, 0.500002f));
}
} // namespace
