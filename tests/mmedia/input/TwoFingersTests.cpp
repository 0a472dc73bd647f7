/*
 * Feeds pairs of finger positions to TwoFingers and checks the zoom, shift and middle it reports.
 */
#include <mmedia/input/TwoFingers.h>

#include <gtest/gtest.h>

using mmedia::TwoFingers;

TEST(TwoFingers, ShiftAndZoomWhatTheyHold)
{
    TwoFingers fingers;
    EXPECT_FALSE(fingers.Move({{{0, 0}, {100, 0}}}));
    EXPECT_FALSE(fingers.Move({{{0, 0}, {100, 0}}}));
    EXPECT_FALSE(fingers.Move({{{0, 20}, {200, 20}}}));
    // The zoom is the old distance by the new, 100 / 200, and the shift leads from {50, 0} to
    // {100, 25}, the mean of the last two middles.
    const auto step = fingers.Move({{{0, 30}, {200, 30}}});
    ASSERT_TRUE(step);
    EXPECT_EQ(step->zoom, 0.5F);
    EXPECT_EQ(step->shift, (TwoFingers::Point{50, 25}));
    EXPECT_EQ(step->middle, (TwoFingers::Point{100, 30}));

    EXPECT_FALSE(fingers.Move({{{7, 7}, {7, 7}}}));
    const auto together = fingers.Move({{{7, 7}, {7, 7}}});
    ASSERT_TRUE(together);
    EXPECT_EQ(together->zoom, 1) << "fingers that meet zoom no further";
}
