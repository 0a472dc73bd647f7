/*
 * Checks that collision detection modes outside the known ones are refused and that unusable
 * limits for interpolated checking give way to defaults.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <misc/messages/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using Parameters = vxRovanCollisionDetectionParameters;
using Interpolation = Parameters::InterpolatedCheckingParameters;

TEST(vxRovanCollisionDetectionParameters, AcceptsOnlyModesThatThereAre)
{
    Parameters parameters;
    EXPECT_EQ(parameters.GetMode(), Parameters::Discrete);
    parameters.SetMode(Parameters::Interpolated);
    // Each refused number throws and leaves the mode alone, so Interpolated is still there
    // afterwards.
    for (const int number : {0, 4, -1})
        EXPECT_THAT([&] { parameters.SetMode(static_cast<Parameters::CollisionDetectionMode>(number)); },
                    tests::Raises<exceptions::vxRovanException>(codes::UnknownCollisionDetectionMode));
    EXPECT_EQ(parameters.GetMode(), Parameters::Interpolated);
}

TEST(vxRovanCollisionDetectionParameters, ReplacesLimitsThatWouldNeverEnd)
{
    const double nothing = std::numeric_limits<double>::quiet_NaN();
    // Each limit is judged on its own: 0 becomes 1 while the 10 beside it stays, and 0.0000009
    // becomes 3; 0.000001 is just large enough.
    EXPECT_EQ(Interpolation(0, 10), Interpolation(1, 10));
    EXPECT_EQ(Interpolation(-5, 0.0000009), Interpolation(1, 3));
    EXPECT_EQ(Interpolation(nothing, nothing), Interpolation());
    EXPECT_EQ(Interpolation(0.000001, 0.000001).GetMaxDistance(), 0.000001);
}

} // namespace
