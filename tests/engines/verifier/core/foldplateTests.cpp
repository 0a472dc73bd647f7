/*
 * Folds a quadrilateral whose right edge leans by one rounding step, and checks that one area
 * comes out which still has its four corners, within 1e-9 of where they were.
 */
#include <engines/verifier/core/foldplate.h>

#include <gtest/gtest.h>

#include <cmath>

/// Rounding leaves such edges, between whose ends no other place fits.
TEST(FoldPlate, TakesEdgesThatAreNearlyAcrossTheAxis)
{
    const double end = std::nextafter(10.0, 11.0);
    const std::vector<verifier::Area> folded =
        verifier::FoldPlate({{0, 5}, {10, 5}, {end, 15}, {0, 15}}, {.from = 0, .to = 0, .tolerance = 0.01F});
    ASSERT_EQ(folded.size(), 1U);
    EXPECT_EQ(folded.front().size(), 4U);
    for (const auto& corner : folded.front())
    {
        EXPECT_NEAR(corner.x, corner.x < 5 ? 0 : 10, 1e-9);
        EXPECT_NEAR(corner.y, corner.y < 10 ? 5 : 15, 1e-9);
    }
}
