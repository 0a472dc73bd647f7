/*
 * Checks angle arithmetic in degrees, and the place on a chord in radians, against results worked
 * out by hand.
 */
#include <post/kinematics/angles.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

TEST(anglesTest, ComeIntoTheirRange)
{
    // Whole turns are added or taken away: 725 - 720 = 5. No turn brings -10 between -5 and 5, so
    // it stays as it is.
    const struct
    {
        double angle;
        double minimum;
        double maximum;
        double expected;
    } cases[] = {{-90, 0, 360, 270}, {370, -180, 180, 10}, {725, 0, 90, 5}, {-10, -5, 5, -10}, {300, -100, 100, -60}};
    for (const auto& [angle, minimum, maximum, expected] : cases)
        EXPECT_EQ(post::BringAngleIntoRange(angle, minimum, maximum), expected) << angle;
}

TEST(anglesTest, BlendTheShorterWay)
{
    // -170 counts as 190 beside 170, so weights 0.75 and 0.25 give 185, which is returned as -175.
    const struct
    {
        double first;
        double firstWeight;
        double second;
        double expected;
    } cases[] = {{-170, 0.5, 170, 180}, {-10, 0.5, 10, 0}, {-170, 0.75, 170, -175}, {20, 0.25, 100, 80}};
    for (const auto& [first, weight, second, expected] : cases)
        EXPECT_EQ(post::BlendAngles(first, weight, second, 1 - weight), expected) << first;
}

TEST(anglesTest, FindTheWayAlongTheChord)
{
    // Between the directions at 0 and 1.2 radians, the chord is crossed at 0.3.
    const double chord = post::ChordParameterForAngleFraction(0.25, 1.2);
    const double x = 1 - chord + chord * std::cos(1.2);
    const double y = chord * std::sin(1.2);
    EXPECT_NEAR(std::atan2(y, x), 0.3, 1e-12);
}

} // namespace
