/*
 * Checks the test for outlines that do not narrow on the way up. Whole tools go through
 * IsToolProfileMonotonic, and hand-made point lists go through IsContourMonotonic, with x as the
 * radius and y as the height.
 */
#include <cadcam/toolprofiles/istoolprofilemonotonic.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;

TEST(IsToolProfileMonotonic, TellsToolsThatUndercut)
{
    // Flutes and shoulder have the same length, so no narrower shank comes between the disc of
    // diameter 10 and the arbor of diameter 20.
    const MillBody slotMill = {.diameter = 10,
                               .fluteLength = 4,
                               .shoulderLength = 4,
                               .holder = vxHolderDefinition(Units::Metric),
                               .arbor = vxArborDefinition(20, 10, Units::Metric),
                               .units = Units::Metric};
    EXPECT_TRUE(IsToolProfileMonotonic(vxEndMill(), 0.01));
    EXPECT_TRUE(IsToolProfileMonotonic(vxSpherMill(), 0.01));
    EXPECT_TRUE(IsToolProfileMonotonic(vxDrill(), 0.01));
    EXPECT_TRUE(IsToolProfileMonotonic(vxSlotMill(slotMill, {}), 0.01)) << "an arbor that is wider than the disc";
    EXPECT_FALSE(IsToolProfileMonotonic(vxSlotMill(), 0.01)) << "a narrower one";
    EXPECT_FALSE(IsToolProfileMonotonic(vxLolMill(), 0.01));
    EXPECT_FALSE(IsToolProfileMonotonic(vxDoveMill(), 0.01));
}

TEST(IsContourMonotonic, AllowsNoWayDownAndInwardsOnlyAlongTheTop)
{
    using Points = std::vector<vxTPoint2d<double>>;
    const auto isMonotonic = [](const Points& points) { return IsContourMonotonic(vx2dContour<double>(points), 0.01); };
    EXPECT_TRUE(isMonotonic({{0, 0}, {5, 0}, {6, 3}, {6, 9}, {3, 9}, {0, 9}}));
    // Steps back by 1e-13 are rounding noise and must not count, while the 0.1 inwards and the 0.1
    // down in the next two cases must.
    EXPECT_TRUE(isMonotonic({{0, 0}, {5, 0}, {5 - 1e-13, 3}, {6, 3 - 1e-13}, {6, 9}}));
    EXPECT_FALSE(isMonotonic({{0, 0}, {5, 0}, {4.9, 3}, {6, 9}, {0, 9}}));
    EXPECT_FALSE(isMonotonic({{0, 0}, {5, 3}, {6, 2.9}, {6, 9}, {0, 9}}));
    // The way inwards is level, but at height 3 and not at the top of 9.
    EXPECT_FALSE(isMonotonic({{0, 0}, {5, 0}, {5, 3}, {4, 3}, {4, 9}, {0, 9}}));
    // A contour without elements does not count as monotonic.
    EXPECT_FALSE(IsContourMonotonic({}, 0.01));
}

} // namespace
