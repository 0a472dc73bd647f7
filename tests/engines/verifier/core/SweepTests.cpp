/*
 * Checks that an insert's height of 0.0004 counts as none, so that it still stays in its plane,
 * while 0.01 is kept as it is, both at the axis and 2000 along it.
 */
#include <engines/verifier/core/Sweep.h>

#include <gtest/gtest.h>

namespace
{

using verifier::TurningAxis;

/// Near the axis, too: cuts beside it take longer.
TEST(Sweep, TakesSmallHeightsOfInsertsForRounding)
{
    for (const float along : {0.0F, 2000.0F})
        for (const auto& [y, isRounding] : {std::pair(0.0004F, true), {0.01F, false}})
        {
            const vxRigidFrame beside(along, y, 0);
            EXPECT_EQ(verifier::GetHeight(beside, beside, TurningAxis::X), isRounding ? 0 : y) << y;
            EXPECT_EQ(verifier::StaysInPlane(vxRigidFrame(along, 0, 0), beside, TurningAxis::X), isRounding) << y;
        }
}

} // namespace
