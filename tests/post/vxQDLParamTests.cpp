/*
 * Checks which posting parameters a change of units converts, and which pole angle tolerances are
 * accepted.
 */
#include <post/vxPostException.h>
#include <post/vxQDLParam.h>

#include <tests/support/Exceptions.h>

#include <limits>

namespace
{

using post::vxQDLParam;
using Units = measures::vxUnitsFactory;

TEST(vxQDLParamTest, ConvertsItsLengthsOnly)
{
    vxQDLParam parameters(Units::Inch);
    EXPECT_EQ(parameters.interpolationDist, 0.1);
    EXPECT_EQ(parameters.retractDistForLargeAngleChange, 4);

    parameters.SetUnits(Units::Metric);
    // Starts from the metric defaults and replaces the three lengths, so comparing the whole
    // objects also finds a field that was converted by mistake.
    vxQDLParam expected(Units::Metric);
    expected.interpolationDist = expected.interpolationRapidRateDist = 0.1 * 25.4;
    expected.retractDistForLargeAngleChange = 4 * 25.4;
    EXPECT_EQ(parameters, expected);
}

TEST(vxQDLParamTest, RefusesAnglesThatAreNoTolerance)
{
    vxQDLParam parameters(Units::Metric);
    // Both ends of the range are allowed.
    parameters.SetPoleAngleTolDegree(0.001);
    parameters.SetPoleAngleTolDegree(10);
    // NaN fails every comparison, so a check that only asks for too small or too large would let
    // it through.
    for (const double angle : {0.0009, 10.0001, std::numeric_limits<double>::quiet_NaN()})
        EXPECT_THAT([&] { parameters.SetPoleAngleTolDegree(angle); },
                    tests::Raises<post::vxPostException>(post::codes::PoleAngleToleranceOutOfLimits));
    // A refused angle leaves the last accepted one in place.
    EXPECT_EQ(parameters.GetPoleAngleTolDegree(), 10);
}

} // namespace
