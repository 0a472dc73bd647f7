/*
 * Checks IsClose with chosen numbers and then against Boost's comparison. Small numbers are
 * compared by the tolerance passed in, larger ones by a fraction of their size that depends on the
 * type: 1e-4 for float and 1e-12 for double.
 */
#include <misc/numbers/comparison.h>

#include <boost/test/tools/floating_point_comparison.hpp>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

namespace
{

TEST(IsClose, ComparesSmallNumbersByTheToleranceAndLargeOnesByTheirSize)
{
    EXPECT_TRUE(misc::IsClose(1.0, 1.05, 0.1));
    EXPECT_FALSE(misc::IsClose(1.0, 1.2, 0.1));
    // A difference of 0.05 is 5e-5 of 1000: close for float, but not for double, where even a
    // tolerance of 100 does not help.
    EXPECT_TRUE(misc::IsClose(1000.0f, 1000.05f, 0));
    EXPECT_FALSE(misc::IsClose(1000.0, 1000.05, 100));
    // One number of size 3 is enough to put the tolerance out of use.
    EXPECT_FALSE(misc::IsClose(0.0, 3.0, 100));
    EXPECT_TRUE(misc::IsClose(1e300, 1e300, 0));
    EXPECT_FALSE(misc::IsClose(std::nan(""), 1.0, 100));
}

template <class T>
void CompareWithBoost(T fraction)
{
    const boost::math::fpc::close_at_tolerance<T> isClose(fraction, boost::math::fpc::FPC_STRONG);
    constexpr T Largest = std::numeric_limits<T>::max();
    constexpr T Smallest = std::numeric_limits<T>::denorm_min();
    // The second number is at least 3, so the tolerance of 1 must have no effect, even with zero,
    // the extremes and infinity.
    for (const T number : {T{0}, Smallest, T{1}, T{3}, -T{3}, Largest, -Largest, std::numeric_limits<T>::infinity()})
        for (const T large : {T{3}, Largest, std::numeric_limits<T>::infinity()})
            EXPECT_EQ(misc::IsClose(number, large, 1), isClose(number, large)) << number << " and " << large;

    std::mt19937 random(1);
    // Starts at 2^1.5, about 2.83, to stay among the numbers compared by size. Differences of up
    // to twice the fraction give pairs on both sides of the limit.
    std::uniform_real_distribution<T> exponents(T(1.5), 30);
    std::uniform_real_distribution<T> differences(-2 * fraction, 2 * fraction);
    for (int count = 0; count < 10'000; ++count)
    {
        const T left = std::exp2(exponents(random));
        const T right = left * (1 + differences(random));
        ASSERT_EQ(misc::IsClose(left, right, 0), isClose(left, right)) << left << " and " << right;
    }
}

TEST(IsClose, AgreesWithBoost)
{
    CompareWithBoost(1e-4f);
    CompareWithBoost(1e-12);
}
} // namespace
