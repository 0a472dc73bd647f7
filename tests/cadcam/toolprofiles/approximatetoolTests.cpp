/*
 * Checks which tools ApproximateTool gives outlines for: it returns an empty result for some
 * kinds, raises an error for others, and treats a wire according to its flag.
 */
#include <cadcam/toolprofiles/approximatetool.h>
#include <cadcam/tools/queries/visittool.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using measures::vxUnitsFactory;

TEST(ApproximateTool, OnlyLeavesOutToolsWithoutAnOutline)
{
    EXPECT_TRUE(ApproximateTool(vxEndMill()));
    EXPECT_FALSE(ApproximateTool(vxGenericTool()));
    EXPECT_FALSE(ApproximateTool(vxChainSawTool()));
    EXPECT_FALSE(ApproximateTool(vxGenericSawingTool()));
    EXPECT_FALSE(ApproximateTool(vxGenericExtrudedTool()));

    // These kinds are not answered with an empty result but with an exception, so callers have to
    // deal with both.
    const auto refuses = tests::Raises(0, u"vxToolProfileContourExtractor: not implemented yet");
    EXPECT_THAT([] { return ApproximateTool(vxTriangleTurningTool(vxUnitsFactory::Metric)); }, refuses);
    EXPECT_THAT([] { return ApproximateTool(vxOpticDiamondTool()); }, refuses);
    EXPECT_THAT([] { return ApproximateTool(vxSpeedShapeTool()); }, refuses);
}

TEST(ApproximateTool, TakesWiresWithoutAFlagForEndMills)
{
    EXPECT_FALSE(ApproximateTool(vxWireTool(2, 10, vxUnitsFactory::Metric, true)));
    const auto outlines = ApproximateTool(vxWireTool(2, 10, vxUnitsFactory::Metric, false));
    ASSERT_TRUE(outlines);
    // The outline is one half of the section through the axis, so a diameter of 2 reaches to x =
    // 1.
    EXPECT_EQ(outlines->GetProfile(ToolParts::All).GetBoundingBox(), (vx2dBoundingBox<double>{{0, 0}, {1, 10}}));
}

} // namespace
