/*
 * Checks the parameter ranges that solve inequalities of the form "at least 0", up to the second
 * degree, and the stretch of a line within a radius. Expected sets are written out by hand.
 */
#include <cadcam/contours/inequalities.h>

#include <gtest/gtest.h>

namespace cadcam
{
namespace
{

// Stands for infinity in the solutions. Even the distance between both ends, 1e308, is still a
// finite double.
constexpr double Far = 5e307;

IntervalSet MakeSet(std::initializer_list<Interval> intervals)
{
    IntervalSet set;
    for (const Interval& interval : intervals)
        set.Add(interval);
    return set;
}

TEST(SolveSquareInequality, CoversEveryKindOfEquation)
{
    struct Case
    {
        double a, b, c;
        IntervalSet expected;
    };
    const Case cases[] = {
        {1, 0, -1, MakeSet({{-Far, -1}, {1, Far}})},
        {-1, 0, 1, MakeSet({{-1, 1}})},
        {1, 0, 1, WholeLine},
        {-1, 0, -1, {}},
        {-1, 2, -1, MakeSet({{1, 1}})},
        {1, -2, 1, WholeLine},
        {0, 2, -4, MakeSet({{2, Far}})},
        {0, -2, -4, MakeSet({{-Far, -2}})},
        {0, 0, 1, WholeLine},
        {0, 0, 0, WholeLine},
        {0, 0, -1, {}},
    };
    for (const auto& [a, b, c, expected] : cases)
        EXPECT_EQ(SolveSquareInequality(a, b, c), expected) << a << " x^2 + " << b << " x + " << c;
}

// The exact bound for 1e-13 x - 1 would be 1e13, but the slope counts as zero and the constant's
// sign decides: nothing or the whole line.
TEST(SolveLinearInequality, TakesATinySlopeForLevel)
{
    EXPECT_EQ(SolveLinearInequality(2, -4), MakeSet({{2, Far}}));
    EXPECT_EQ(SolveLinearInequality(-2, -4), MakeSet({{-Far, -2}}));
    EXPECT_EQ(SolveLinearInequality(1e-13, -1), IntervalSet());
    EXPECT_EQ(SolveLinearInequality(-1e-13, 1), WholeLine);
}

// A radius of 5 at a distance of 3 leaves 4 to each side; in steps of length 2 that is -2 to 2.
TEST(RadiusLimitParameters, CountsInLengthsOfTheDirection)
{
    EXPECT_EQ(RadiusLimitParameters({0, 3}, {0, 0}, {2, 0}, 5), (Interval{-2, 2}));
}

} // namespace
} // namespace cadcam
