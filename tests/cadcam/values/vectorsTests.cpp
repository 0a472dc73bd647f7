/*
 * Checks normalizing, comparing directions, measuring angles and projecting onto a plane. Much of
 * it is about the limits of the number types: vectors whose squared length underflows or
 * overflows, cosines a little above 1 and angles that round to a full turn. Null vectors raise in
 * some functions and give an angle of 0 in others.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/values/vectors.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using cadcam::vxTPoint2d;
using cadcam::vxTPoint3d;

constexpr double Pi = std::numbers::pi;

TEST(vectors, AreNormalizedWhateverTheirLength)
{
    const vxTPoint3d<double> expected{0.6, 0, 0.8};
    EXPECT_EQ(cadcam::GetNormalized(vxTPoint3d<double>{3, 0, 4}), expected);
    // The squares of such lengths leave the range of double, to 0 or to infinity, so the root of a
    // plain sum of squares would not do.
    for (const double scale : {1e-250, 1e250})
    {
        const vxTPoint3d<double> normalized = cadcam::GetNormalized(scale * vxTPoint3d<double>{3, 0, 4});
        EXPECT_NEAR(GetLength(normalized - expected), 0, 1e-15) << scale;
    }
    EXPECT_EQ(cadcam::GetNormalized(vxTPoint2d<float>{0, -1e-30F}), (vxTPoint2d<float>{0, -1}));
}

TEST(vectors, WithoutLengthHaveNoDirection)
{
    const auto raisesNull = tests::Raises(cadcam::codes::NullVector, u"Can't normalize null vector.");
    EXPECT_THAT([] { (void)cadcam::GetNormalized(vxTPoint2d<double>()); }, raisesNull);
    EXPECT_THAT([] { (void)cadcam::IsSameDirection({1, 0, 0}, {}, 0); }, raisesNull);
    EXPECT_THAT([] { (void)cadcam::GetVectorAngleAcos({}, {1, 0, 0}); }, raisesNull);
    // These two answer 0 for a null vector, whereas GetVectorAngleAcos raises.
    EXPECT_EQ(cadcam::GetVectorAngle({}, {-1, -1, -1}), 0);
    EXPECT_EQ(cadcam::GetSignedAngle({}, {-1, -1}), 0);
}

TEST(vectors, MayBeRoundingErrors)
{
    EXPECT_EQ(cadcam::Normalized2d({3, 4}), (vxTPoint2d<double>{0.6, 0.8}));
    // A length of 2e-12 still gives a direction, but 1e-13 is taken for a rounding error and gives
    // the null vector instead of raising.
    EXPECT_EQ(cadcam::Normalized2d({0, -2e-12}), (vxTPoint2d<double>{0, -1}));
    EXPECT_EQ(cadcam::Normalized2d({1e-13, 0}), vxTPoint2d<double>());
}

TEST(vectors, AreComparedByDirection)
{
    const vxTPoint3d<double> x{1, 0, 0};
    EXPECT_TRUE(cadcam::AreParallel(x, {1, 0.5, 0}, 0.25));
    EXPECT_FALSE(cadcam::AreParallel(x, {1, 0.5, 0}, 0.2));
    // At 45 degrees the cosine of 0.707 passes a limit of 0.7, while equal directions with a
    // cosine of 1 fail a limit of 1: the limit must be exceeded.
    EXPECT_TRUE(cadcam::IsSameDirection(x, {2, 2, 0}, 0.7));
    EXPECT_FALSE(cadcam::IsSameDirection(x, {2, 0, 0}, 1));
    EXPECT_FALSE(cadcam::IsSameDirection(x, {-2, 0, 0}, 0.7));
}

TEST(vectors, EncloseAnAngle)
{
    // The signed angle lies above -Pi and up to Pi, so opposite vectors give Pi in either order.
    // The clockwise one is its negative brought into the range from 0 to below 360: Pi / 2 becomes
    // 270. For 1e-30 that would round to 360, which has to come out as 0.
    const struct
    {
        vxTPoint2d<double> from, to;
        double counterClockwise = 0, clockwiseDegrees = 0;
    } cases[] = {
        {{1, 0}, {1, 0}, 0, 0},
        {{1, 0}, {0, 1}, Pi / 2, 270},
        {{0, 1}, {1, 0}, -Pi / 2, 90},
        {{-1, 0}, {1, 0}, Pi, 180},
        {{1, 0}, {-1, 0}, Pi, 180},
        {{2, 0}, {1, 1e-30}, 1e-30, 0},
        {{1, 1}, {-3, 3}, Pi / 2, 270},
        {{0, -1}, {-1, 0}, -Pi / 2, 90},
    };
    for (const auto& [from, to, counterClockwise, clockwiseDegrees] : cases)
    {
        SCOPED_TRACE(::testing::Message() << from.x << "," << from.y << " to " << to.x << "," << to.y);
        EXPECT_DOUBLE_EQ(cadcam::GetSignedAngle(from, to), counterClockwise);
        EXPECT_DOUBLE_EQ(cadcam::GetClockwiseAngleDeg(from, to), clockwiseDegrees);
    }

    EXPECT_EQ(cadcam::GetAngleDeg({1, 0}), 0);
    EXPECT_EQ(cadcam::GetAngleDeg({-1, 0}), 180);
    // Measured counterclockwise from the x axis, a direction straight down is 270 and not -90.
    EXPECT_EQ(cadcam::GetAngleDeg({0, -1}), 270);
}

TEST(vectors, EncloseAnAngleInSpace)
{
    constexpr float FloatPi = std::numbers::pi_v<float>;
    const vxTPoint3d<float> a{1, 1, 4}; // the square of its unit vector is a little above 1
    using GetAngle = float (*)(const vxTPoint3d<float>&, const vxTPoint3d<float>&);
    // The conversion to the pointer type picks the float version of each function, so both go
    // through the same checks.
    for (const GetAngle getAngle : {GetAngle(cadcam::GetVectorAngle), GetAngle(cadcam::GetVectorAngleAcos)})
    {
        // Rounding can lift the cosine above 1 here, and an arc cosine taken without limiting it
        // would be NaN.
        EXPECT_EQ(getAngle(a, a), 0);
        EXPECT_EQ(getAngle(a, -a), FloatPi);
        EXPECT_FLOAT_EQ(getAngle({0, 0, 2}, {3, 0, 3}), FloatPi / 4);
        // In float the squares of 1e-30 and 1e30 underflow and overflow, but the angle must not
        // depend on the scale.
        for (const float scale : {1e-30F, 1e-12F, 1e10F, 1e30F})
            EXPECT_FLOAT_EQ(getAngle({scale, 0, 0}, {scale, scale, 0}), FloatPi / 4) << scale;
    }
}

TEST(vectors, FindTheNearestPointOfAPlane)
{
    // The plane is z = 1, given by its normal and its offset along it, so only z changes.
    EXPECT_EQ(cadcam::ProjectPointToPlane(vxTPoint3d<float>{1, 2, 3}, {0, 0, 1}, 1), (vxTPoint3d<float>{1, 2, 1}));
}

} // namespace
