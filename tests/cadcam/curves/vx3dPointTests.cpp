/*
 * Checks the vector arithmetic of a spatial point, its normalizing in place and its box. A point
 * serves as a curve too, but one that refuses to be reversed.
 */
#include <cadcam/curves/vx3dPoint.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

using Point = cadcam::vx3dPoint<double>;
using Coordinates = cadcam::vxTPoint3d<double>;

TEST(vx3dPoint, CalculatesLikeAVector)
{
    const Point a(1, 2, 3);
    const Point b(4, 6, 8);
    EXPECT_EQ((a + b).GetPoint(), (Coordinates{5, 8, 11}));
    EXPECT_EQ((b - a).GetPoint(), (Coordinates{3, 4, 5}));
    EXPECT_EQ((2 * a).GetPoint(), (Coordinates{2, 4, 6}));
    EXPECT_EQ(CrossProduct(Point(1, 0, 0), Point(0, 1, 0)).GetPoint(), (Coordinates{0, 0, 1}));
}

TEST(vx3dPoint, NormalizesItselfAndGivesACopy)
{
    Point axis(3, 0, 4);
    EXPECT_EQ(axis.Normalize().GetPoint(), (Coordinates{0.6, 0, 0.8}));
    EXPECT_EQ(axis.GetPoint(), (Coordinates{0.6, 0, 0.8}));

    // The square of 1e-300 is below the smallest double and becomes 0, so a length taken from
    // plain squares would make this a null vector.
    Point tiny(0, 1e-300, 0);
    EXPECT_EQ(tiny.Normalize().GetPoint(), (Coordinates{0, 1, 0}));
    EXPECT_THAT([] { Point().Normalize(); }, tests::Raises(cadcam::codes::NullVector));
}

TEST(vx3dPoint, IsDividedByTheNearestFloatToItsLength)
{
    for (int step = 1; step < 100; ++step)
    {
        const auto x = static_cast<float>(step) / 7;
        // The sum under the root is x * x + 1 + 4. Worked out in double and rounded to float at
        // the end, it gives the divisor the result must match exactly.
        const float length = static_cast<float>(std::sqrt(double{x} * x + 5));
        EXPECT_EQ(cadcam::vx3dPoint<float>(x, 1, 2).Normalize().GetPoint().x, x / length) << step;
    }
}

TEST(vx3dPoint, HasABoxThatFollowsIt)
{
    Point point(1, 2, 3);
    EXPECT_EQ(point.GetBoundingBox().max, (Coordinates{1, 2, 3}));
    point.SetPoint({-1, 0, 5});
    EXPECT_EQ(point.GetBoundingBox().min, point.GetPoint());
    EXPECT_EQ(point.GetBoundingBox().max, point.GetPoint());
}

TEST(vx3dPoint, CannotBeReversed)
{
    EXPECT_THAT([] { Point().Reverse(); }, tests::Raises(0, u"Not implemented"));
}

} // namespace
