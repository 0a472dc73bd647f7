#include <cadcam/toolprofiles/approximatetool.h>
#include <cadcam/tools/base/toolkinds.h>
#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;

/// Only tells what kind it is.
template <class Kind>
class ToolOfKind final : public vxTool
{
public:
    ToolOfKind() : vxTool(Units::Metric) {}

    [[nodiscard]] misc::vxAutoPointer<vxTool> Copy() const override { return {}; }
    [[nodiscard]] const vxHolderDefinition& GetHolder() const override { throw misc::vxException(0, u"no holder"); }
    [[nodiscard]] const vxArborDefinition& GetArbor() const override { throw misc::vxException(0, u"no arbor"); }
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask) const override { return {}; }
    [[nodiscard]] std::size_t GetKindIndex() const noexcept override { return ToolKinds::IndexOf<Kind>; }
};

TEST(ApproximateTool, OnlyLeavesOutToolsWithoutAnOutline)
{
    EXPECT_TRUE(ApproximateTool(vxEndMill()));
    EXPECT_FALSE(ApproximateTool(ToolOfKind<vxGenericTool>()));
    EXPECT_FALSE(ApproximateTool(ToolOfKind<vxChainSawTool>()));
    EXPECT_FALSE(ApproximateTool(ToolOfKind<vxGenericSawingTool>()));
    EXPECT_FALSE(ApproximateTool(ToolOfKind<vxGenericExtrudedTool>()));

    const auto refuses = tests::Raises(0, u"vxToolProfileContourExtractor: not implemented yet");
    EXPECT_THAT([] { return ApproximateTool(ToolOfKind<vxContourTurningTool>()); }, refuses);
    EXPECT_THAT([] { return ApproximateTool(ToolOfKind<vxOpticDiamondTool>()); }, refuses);
    EXPECT_THAT([] { return ApproximateTool(ToolOfKind<vxSpeedShapeTool>()); }, refuses);
    EXPECT_THAT([] { return ApproximateTool(ToolOfKind<vxWireTool>()); }, tests::Raises(0, u"Not implemented"));
}

} // namespace
