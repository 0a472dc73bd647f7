/*
 * Holds the fast sine, cosine and tangent to stored bit patterns, to the standard library and to
 * exact zeros in degrees. The first test notices any change of a result, even a harmless one,
 * while the second bounds the error. The float and double versions are checked separately because
 * their results differ by more than rounding at large angles.
 */
#include <misc/numbers/fasttrigonometry.h>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

namespace
{

/// Computed apart from this code. A different bit means that a compiler or a change has reordered the calculation.
TEST(fasttrigonometry, KeepsEveryBit)
{
    // Hexadecimal literals state the bits without decimal rounding. They fix what the functions
    // return, not what is mathematically right: for -1e6 the float sine is about 0.379 and the
    // double sine about 0.350.
    const struct
    {
        double angle, sine, cosine, tangent;
        float floatSine, floatCosine;
    } cases[] = {
        {0.1, 0x1.98eaecb8bcb2cp-4, 0x1.fd712f9a817c0p-1, 0x1.9af8877430b80p-4, 0x1.98eaeep-4f, 0x1.fd7130p-1f},
        {1.0, 0x1.aed548f090ceep-1, 0x1.14a280fb5068cp-1, 0x1.8eb245cbee3a5p+0, 0x1.aed548p-1f, 0x1.14a280p-1f},
        {-2.0, -0x1.d18f6ead1b446p-1, -0x1.aa22657537205p-2, 0x1.17af62e0950f8p+1, -0x1.d18f6ep-1f, -0x1.aa2264p-2f},
        {3.0, 0x1.210386db6d55bp-3, -0x1.fae04be85e5d2p-1, -0x1.23ef71254b86fp-3, 0x1.210386p-3f, -0x1.fae04cp-1f},
        {10.0, -0x1.1689ef5f34f53p-1, -0x1.ad9ac890c6b1fp-1, 0x1.4bf5f34be3783p-1, -0x1.1689eep-1f, -0x1.ad9ac8p-1f},
        {-100.5, 0x1.fb3f833470ff1p-6, 0x1.ffc12adaecec1p-1, 0x1.fb7dcab49130dp-6, 0x1.fb3f84p-6f, 0x1.ffc12ap-1f},
        {12345.678,
         -0x1.687d5890974a5p-1,
         0x1.6b94c3bbe24b8p-1,
         -0x1.fba5836323a4ep-1,
         -0x1.689610p-1f,
         0x1.6b7c40p-1f},
        {-1e6, 0x1.6664b2568d868p-2, 0x1.df9df9906d32cp-1, 0x1.7e9768ab734c1p-2, 0x1.84329cp-2f, 0x1.d9c842p-1f},
    };
    for (const auto& [angle, sine, cosine, tangent, floatSine, floatCosine] : cases)
    {
        EXPECT_EQ(misc::FastSin(angle), sine) << angle;
        EXPECT_EQ(misc::FastCos(angle), cosine) << angle;
        EXPECT_EQ(misc::FastTan(angle), tangent) << angle;
        EXPECT_EQ(misc::FastSinCos(angle).sine, sine) << angle;
        EXPECT_EQ(misc::FastSinCos(angle).cosine, cosine) << angle;

        const auto floatAngle = static_cast<float>(angle);
        EXPECT_EQ(misc::FastSin(floatAngle), floatSine) << angle;
        EXPECT_EQ(misc::FastCos(floatAngle), floatCosine) << angle;
        // The table has no column for the float tangent, because it must equal the quotient of the
        // two float results to the last bit.
        EXPECT_EQ(misc::FastTan(floatAngle), floatSine / floatCosine) << angle;
    }
}

TEST(fasttrigonometry, IsNearTheTruth)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> angles(-1e5, 1e5);
    // The float bounds hold for this smaller range. The larger angles of the table above are
    // outside it.
    std::uniform_real_distribution<float> floatAngles(-8192, 8192);
    for (int count = 0; count < 20'000; ++count)
    {
        const double angle = angles(random);
        // Selects the long double functions, which give a finer reference where that type is wider
        // than double. The difference is also taken in long double, before the cast.
        const long double exact = angle;
        ASSERT_NEAR(static_cast<double>(misc::FastSin(angle) - std::sin(exact)), 0, 2.5e-16) << angle;
        ASSERT_NEAR(static_cast<double>(misc::FastCos(angle) - std::cos(exact)), 0, 2.5e-16) << angle;
        // Compared as a ratio, since the tangent grows without limit near its poles and a fixed
        // difference would mean nothing there.
        ASSERT_NEAR(static_cast<double>(misc::FastTan(angle) / std::tan(exact)), 1, 5e-16) << angle;

        const float floatAngle = floatAngles(random);
        ASSERT_NEAR(misc::FastSin(floatAngle), std::sin(static_cast<double>(floatAngle)), 1e-7) << floatAngle;
        ASSERT_NEAR(misc::FastCos(floatAngle), std::cos(static_cast<double>(floatAngle)), 1e-7) << floatAngle;
    }
}

TEST(fasttrigonometry, TakesAnyNumber)
{
    // The calls just have to return, and their results are not looked at. 1e19 is already beyond a
    // signed 64-bit integer, which matters to any code that counts turns in one.
    for (const double angle : {1e19, -1e300, std::numeric_limits<double>::infinity(), std::nan("")})
    {
        (void)misc::FastSinCos(angle);
        (void)misc::FastTan(angle);
        (void)misc::FastSinCos(static_cast<float>(angle));
    }
    EXPECT_TRUE(std::isnan(misc::FastSin(std::numeric_limits<double>::infinity())));
    EXPECT_TRUE(std::isnan(misc::FastCos(std::nanf(""))));
}

TEST(fasttrigonometry, IsExactlyZeroInTheFirstTurnOfDegrees)
{
    // A sine of the double nearest to pi is about 1.2e-16, not 0, so these angles need exact
    // handling in degrees.
    for (const double angle : {-360.0, -180.0, 0.0, 180.0, 360.0})
    {
        EXPECT_EQ(misc::SinDeg(angle), 0);
        EXPECT_EQ(misc::SinDeg(static_cast<float>(angle)), 0);
    }
    for (const double angle : {-270.0, -90.0, 90.0, 270.0})
    {
        EXPECT_EQ(misc::CosDeg(angle), 0);
        EXPECT_EQ(misc::CosDeg(static_cast<float>(angle)), 0);
    }
    // The exact zeros end with the first turn. Whoever needs them for larger angles has to
    // normalize first.
    EXPECT_NE(misc::CosDeg(450.0), 0);
    EXPECT_NEAR(misc::CosDeg(60.0), 0.5, 1e-15);
    EXPECT_NEAR(misc::SinDeg(-30.0f), -0.5f, 1e-7);
}
} // namespace
