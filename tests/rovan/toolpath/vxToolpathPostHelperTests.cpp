/*
 * Checks where a helper sees the tip and the centre of a tool in workpiece coordinates. Load gives
 * a one-move operation its tool and the point that it leads, puts it into the simulation and
 * returns a helper made for the tool job of the current operation. Apart from the test without
 * tools, the tests share one position, so their expected values follow from the same tip and tool
 * axis.
 */
#include <rovan/toolpath/vxToolpathPostHelper.h>

#include <rovan/operations/tooljobs/operationjobs.h>

#include <cadcam/tools/revolved/vxDoveMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>

#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

namespace
{

using tests::Simulation;
using tpgraphic::vxToolpathPostHelper;
using Point = vxToolpathPostHelper::Point;
using Operations = vxRovanOperationsProgramme::Operations;

void ExpectNear(const Point& point, const Point& expected)
{
    EXPECT_NEAR(point.x, expected.x, 1e-3);
    EXPECT_NEAR(point.y, expected.y, 1e-3);
    EXPECT_NEAR(point.z, expected.z, 1e-3);
}

/// A mill with a tilted table, at a place whose numbers are known.
struct ToolpathPostHelperTest : testing::Test
{
    vxToolpathPostHelper Load(const misc::vxAutoPointer<cadcam::vxTool>& tool, const Point& ledPoint = {})
    {
        Operations operations =
            tests::MakeOperations({"trunnion5", {u"X", u"Y", u"Z", u"A", u"C"}, {{{50, 0, -200, -30, 45}}}});
        operations.front().SetTools({cadcam::vxEnrichedTool(tool, u"tool", 7)});
        // Goes by the tool's name, so this must be the name given to the tool above. The default
        // point, the origin, leaves the tool's own tip in place.
        operations.front().SetToolsAndCustomToolPointsForToolpathRendering({{u"tool", ledPoint}});
        simulation.Load(operations);
        return {simulation.shell, GetJob()};
    }

    // Reads the operation at which the simulation stands, so a programme has to be loaded first.
    vxRovanToolAssociation::ToolJob GetJob()
    {
        return vxRovanToolAssociation::GetToolJob(*simulation.shell.GetPosition().operation,
                                                  *simulation.shell.GetProgramme(),
                                                  simulation.shell.GetMachineDefinition());
    }

    Simulation simulation{"trunnion5"};
};

constexpr Point Tip = {-67.175F, 137.886F, 261.147F};
// Has length 1, since 0.125 + 0.125 + 0.75 = 1, so a factor before it is a distance. It leans by
// the 30 degrees of A and is turned by the 45 of C: 0.5 * 0.7071 = 0.3536.
constexpr Point Axis = {-0.353553F, 0.353553F, 0.866025F};

TEST_F(ToolpathPostHelperTest, TellsTipAndCentreOnTheWorkpiece)
{
    const auto mill = misc::MakeAutoPointer<cadcam::vxSpherMill>();
    const auto radius = static_cast<float>(mill->GetRadius());
    const vxToolpathPostHelper helper = Load(mill);
    ExpectNear(helper.GetToolTipInWorkpieceCoordinates(), Tip);
    ExpectNear(helper.GetToolCenterInWorkpieceCoordinates(), Tip + radius * Axis);
}

TEST_F(ToolpathPostHelperTest, FindsTheCentreOfDovetails)
{
    constexpr auto Metric = measures::vxUnitsFactory::Metric;
    constexpr double Diameter = 20;
    // Half the diameter is 10, and the centre lies that far up for the two longer cutting lengths,
    // though half of 15 is only 7.5. With a length of 8 it lies 4 up, half the length.
    for (const auto& [cuttingLength, radius] : {std::pair(30.0, 10.0F), {15.0, 10.0F}, {8.0, 4.0F}})
    {
        const auto mill =
            misc::MakeAutoPointer<cadcam::vxDoveMill>(cadcam::MillBody{Diameter,
                                                                       cuttingLength,
                                                                       60,
                                                                       cadcam::vxHolderDefinition(50, 60, Metric),
                                                                       cadcam::vxArborDefinition(Metric),
                                                                       Metric},
                                                      cadcam::MillCorner(),
                                                      10);
        ExpectNear(Load(mill).GetToolCenterInWorkpieceCoordinates(), Tip + radius * Axis);
    }
}

TEST_F(ToolpathPostHelperTest, FollowsThePointThatTheOperationChooses)
{
    // Ten along the axis adds about -3.536, 3.536 and 8.660 to the tip.
    ExpectNear(Load(misc::MakeAutoPointer<cadcam::vxSpherMill>(), {0, 0, 10}).GetToolTipInWorkpieceCoordinates(),
               Tip + 10.0F * Axis);
}

TEST_F(ToolpathPostHelperTest, TurningInsertsHaveNoRadius)
{
    const vxToolpathPostHelper helper =
        Load(misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(measures::vxUnitsFactory::Metric));
    ExpectNear(helper.GetToolTipInWorkpieceCoordinates(), Tip);
    ExpectNear(helper.GetToolCenterInWorkpieceCoordinates(), Tip);
}

TEST_F(ToolpathPostHelperTest, StandsAtTheOriginWithoutTools)
{
    Operations operations = tests::MakeOperations(tests::sampleJobs[1]);
    operations.front().SetTools({});
    simulation.Load(operations);
    // Made directly, because Load would put a tool in. The result is the plain origin, so it can
    // be compared exactly.
    const vxToolpathPostHelper helper(simulation.shell, GetJob());
    EXPECT_EQ(helper.GetToolTipInWorkpieceCoordinates(), Point());
    EXPECT_EQ(helper.GetToolCenterInWorkpieceCoordinates(), Point());
}

} // namespace
