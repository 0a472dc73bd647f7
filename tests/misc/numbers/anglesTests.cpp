/*
 * Checks the angle functions, most of them in degrees, against tables of exact results and against
 * rules that must hold for random input. The random engines have fixed seeds, so a failure comes
 * back on the next run. Many cases sit on the border of a half-open range or at sizes where adding
 * or subtracting a turn is lost in rounding.
 */
#include <misc/numbers/angles.h>

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <limits>
#include <numbers>
#include <random>

namespace
{

constexpr double Infinity = std::numeric_limits<double>::infinity();

TEST(PositiveModulo, LiesOnTheSideOfTheModulus)
{
    const struct
    {
        // The result lies in [0, modulus), or in (modulus, 0] for a negative modulus, and a
        // modulus of 0 returns the value unchanged. For -1e-20 adding 360 would round to 360
        // itself, which is outside the range, so 0 is expected.
        double value, modulus, expected;
    } cases[] = {
        {-30, 360, 330},
        {720, 360, 0},
        {5, 0, 5},
        {30, -360, -330},
        {-1e-20, 360, 0},
        {1e-20, -360, 0},
        {-720, -360, 0},
    };
    for (const auto& [value, modulus, expected] : cases)
    {
        EXPECT_EQ(misc::PositiveModulo(value, modulus), expected) << value;
        EXPECT_EQ(misc::PositiveModulo(static_cast<float>(value), static_cast<float>(modulus)),
                  static_cast<float>(expected));
    }
    float angle = -90;
    misc::NormalizeAngle360(angle);
    EXPECT_EQ(angle, 270);
}

TEST(PositiveModulo, KeepsLargeValuesWithinTheModulus)
{
    // The nearest float is 7906056192, which is 21961267 * 360 + 72. The next two lines mirror
    // each other: 216 and 360 - 216 = 144.
    EXPECT_EQ(misc::PositiveModulo(7.90605619e9F, 360), 72);
    EXPECT_EQ(misc::PositiveModulo(1e299, 360), 216);
    EXPECT_EQ(misc::PositiveModulo(-1e299, 360), 144);

    std::mt19937 random(1);
    // Powers up to 38 stay below the largest float, and every other value is negative.
    std::uniform_real_distribution<float> exponents(-30, 38);
    for (int turn = 0; turn < 10'000; ++turn)
        for (const float modulus : {360.0F, 6.2831855F, -0.1F})
        {
            const float value = std::pow(10.0F, exponents(random)) * (turn % 2 == 0 ? 1.0F : -1.0F);
            const float rest = misc::PositiveModulo(value, modulus);
            ASSERT_TRUE(modulus > 0 ? rest >= 0 && rest < modulus : rest <= 0 && rest > modulus)
                << value << " by " << modulus << ": " << rest;
        }
}

/// One turn after the other, which is exact as long as the angle has no more than some million turns.
double TurnBack(double angle)
{
    // The range is (-180, 180]: 180 stays, while -180 and -540 both end at 180.
    while (angle > 180)
        angle -= 360;
    while (angle <= -180)
        angle += 360;
    return angle;
}

TEST(NormalizeAngle180, GivesTheSameBitsAsTurningBack)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> angles(-1e5, 1e5);
    std::vector<double> all = {
        540, -180, 180, -540, -360, 360, -720, 0.0, -0.0, 180.00000000000003, -180.00000000000003};
    while (all.size() < 10'000)
        all.push_back(angles(random));
    for (const double angle : all)
    {
        double normal = angle;
        misc::NormalizeAngle180(normal);
        // Comparing bits tells 0.0 from -0.0, which == does not: -360 must give 0.0, while -0.0
        // keeps its sign.
        ASSERT_EQ(std::bit_cast<std::uint64_t>(normal), std::bit_cast<std::uint64_t>(TurnBack(angle))) << angle;
    }
}

TEST(NormalizeAngle180, ComesToAnEnd)
{
    // Neighbouring doubles near 1e20 are 16384 apart, so taking away 360 changes nothing and a
    // loop like TurnBack would not end.
    double huge = 1e20;
    misc::NormalizeAngle180(huge);
    EXPECT_EQ(huge, std::remainder(1e20, 360.0));
    double infinite = -Infinity;
    misc::NormalizeAngle180(infinite);
    EXPECT_EQ(infinite, -Infinity);
}

TEST(angles, MeasureBothWaysRound)
{
    // The short way is at most 180: 10 and 200 are 190 apart one way and 170 the other. The long
    // way is the rest of the turn, 360 - 20 = 340.
    EXPECT_EQ(misc::AngleDistance(350.0, 10.0), 20);
    EXPECT_EQ(misc::AngleDistance(-10.0, 710.0), 0);
    EXPECT_EQ(misc::AngleDistance(10.0f, 200.0f), 170);
    EXPECT_EQ(misc::AngleDistanceLong(350, 10), 340);
    EXPECT_EQ(misc::AngleDistanceLong(10, 100), 270);
}

TEST(GetTurnsToNearest, TurnsTheSecondAngle)
{
    // The result is the number of full turns to add to the angle: 725 - 2 * 360 = 5 is nearest to
    // 0. An angle exactly half a turn away stays where it is. Counts too large for the type stop
    // at plus or minus 2147483647, and NaN gives 0.
    const struct
    {
        double target, angle;
        std::int32_t turns;
    } cases[] = {{0, 350, -1},
                 {0, 725, -2},
                 {0, -190, 1},
                 {10, 100, 0},
                 {0, 180, 0},
                 {0, 1e300, -2147483647},
                 {0, -Infinity, 2147483647},
                 {0, std::nan(""), 0}};
    for (const auto& [target, angle, turns] : cases)
        EXPECT_EQ(misc::GetTurnsToNearest(target, angle), turns) << angle;
}

TEST(IsAngleInRange, FollowsTheWayPastZero)
{
    // The range runs upwards from start to end, past zero if need be, and equal ends mean the full
    // circle. The tolerance widens both ends: 0 to 359.5 with 1 becomes -1 to 360.5, more than a
    // turn. Wrapping these ends to 359 and 0.5 would wrongly shut out the angle 1.
    const struct
    {
        double start, end, angle, tolerance;
        bool expected;
    } cases[] = {
        {350, 10, 0, 0, true},
        {350, 10, 20, 0, false},
        {10, 350, 0, 0, false},
        {10, 350, 180, 0, true},
        {0, 360, 123, 0, true},
        {-90, 90, 300, 0, true},
        {0, 90, 90.5, 0, false},
        {0, 90, 90.5, 1, true},
        {0, 359.5, 1, 1, true},
        {10, 90, 9.5, 1, true},
        {10, 90, 369.5, 0.1, false},
        {0, 0, 123, 0, true},
    };
    for (const auto& [start, end, angle, tolerance, expected] : cases)
        EXPECT_EQ(misc::IsAngleInRange(start, end, angle, tolerance), expected)
            << start << " to " << end << ": " << angle;
}

TEST(SafeAcos, ForgivesArgumentsBeyondTheRange)
{
    EXPECT_EQ(misc::SafeAcos(1.0000001), 0);
    EXPECT_EQ(misc::SafeAcos(-1.5), std::numbers::pi);
    EXPECT_EQ(misc::SafeAcos(-1.5f), 3.1415927f);
    // The argument is 5e-7 below 1 and within the tolerance, so the result is exactly 0, where the
    // plain arc cosine would be about 0.001.
    EXPECT_EQ(misc::SafeAcos(0.9999995, 1e-6), 0);
    EXPECT_EQ(misc::SafeAcos(-0.9999995f, 1e-6f), 3.1415927f);
    EXPECT_EQ(misc::SafeAcos(0.5), std::acos(0.5));
}
} // namespace
