/*
 * Compares SnappingGrid with a plain calculation by remainder, which rounds a coordinate to a
 * multiple of the precision. CompareAround checks a value together with its two neighbouring
 * floats, since a wrong rounding shows first next to a border. The tests feed it random values,
 * halves of the precision and powers of two; what can't be snapped is checked apart.
 */
#include <cadcam/mesh/SnappingGrid.h>

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <limits>
#include <random>

namespace
{

/// What the grid must give, to the last bit.
float SnapWithRemainder(float coordinate, double precision)
{
    const double magnitude = std::abs(double(coordinate));
    const double remainder = std::fmod(magnitude, precision);
    // A half goes away from zero: with precision 0.25, 0.375 leaves the remainder 0.125, which is
    // not below the half, and becomes 0.5. The sign returns below, so -0.375 becomes -0.5.
    const double snapped = remainder < precision / 2 ? magnitude - remainder : magnitude - remainder + precision;
    return static_cast<float>(std::copysign(snapped, coordinate));
}

void CompareAround(float precision, float coordinate)
{
    const cadcam::SnappingGrid grid(precision);
    const float infinity = std::numeric_limits<float>::infinity();
    for (const float close : {std::nextafter(coordinate, -infinity), coordinate, std::nextafter(coordinate, infinity)})
        ASSERT_EQ(grid.Snap(close), SnapWithRemainder(close, precision))
            << std::hexfloat << close << " by " << precision;
}

/// Precisions with few bits, for which halves are exact, and with all.
constexpr float Precisions[] = {1e-6F, 1e-5F, 0.001F, 0.1F, 0.25F, 3.0F, 0x1.8p-20F, 0x1.fffffep-20F, 0x1.000002p-20F};

TEST(SnappingGrid, RoundsAsTheRemainderSays)
{
    std::mt19937 random(1); // always the same numbers
    // From a sixteenth of the precision to 2^26 times it. Beyond about 2^24 times, neighbouring
    // floats are further apart than the precision.
    std::uniform_real_distribution<float> exponent(-4, 26);
    for (const float precision : Precisions)
        for (int count = 0; count < 100'000; ++count)
        {
            const float coordinate = precision * std::exp2(exponent(random));
            // An ASSERT in a called function leaves that function only, so without this wrapper
            // the loop would go on.
            ASSERT_NO_FATAL_FAILURE(CompareAround(precision, count % 2 == 0 ? coordinate : -coordinate));
        }
}

TEST(SnappingGrid, RoundsHalvesAndBordersOfFloatsRight)
{
    for (const float precision : Precisions)
    {
        for (int halves = 0; halves < 100'000; ++halves)
            ASSERT_NO_FATAL_FAILURE(CompareAround(precision, static_cast<float>(halves * double(precision) / 2)));
        for (int exponent = -30; exponent < 30; ++exponent) // where the distance between floats changes
            ASSERT_NO_FATAL_FAILURE(CompareAround(precision, std::ldexp(1.0F, exponent)));
    }
}

TEST(SnappingGrid, LeavesWhatHasNoPlaceOnIt)
{
    const float infinity = std::numeric_limits<float>::infinity();
    const cadcam::SnappingGrid grid(1e-6F);
    EXPECT_EQ(grid.Snap(-infinity), -infinity);
    EXPECT_TRUE(std::isnan(grid.Snap(std::numeric_limits<float>::quiet_NaN())));
    // Compared by bits, because -0 == 0 holds for floats.
    EXPECT_EQ(std::bit_cast<std::uint32_t>(grid.Snap(-1e-9F)), 0U) << "zero has one writing only";

    // A precision of 0 turns the snapping off.
    const cadcam::SnappingGrid none(0);
    for (const float coordinate : {1e-30F, -0.1F, 3e38F})
        EXPECT_EQ(none.Snap(coordinate), coordinate);
}

} // namespace
