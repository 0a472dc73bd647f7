#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/shell/motion/vxRovanRTCPProcessor.h>

#include <misc/files/vxFileName.h>

#include <tests/support/Files.h>

#include <gtest/gtest.h>

namespace
{

using rovan::vxMachineKinematicsProcessor;
using Point = cadcam::vxTPoint3d<double>;

const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z", u"A", u"C"};

struct RTCPProcessorTest : testing::Test
{
    RTCPProcessorTest()
    {
        const auto file = tests::DataFile("../samples/machines/trunnion5/trunnion5.xml");
        vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
        definition = rovan::vxV2XMLReader(stream).Read({.loadMeshes = false});
        opCollection::AxisNames::List names;
        for (const misc::vxstring& axis : axes)
            names.push_back(misc::MakeAutoPointer<misc::vxstring>(axis));
        operation.axisNames = opCollection::AxisNames(names);
        machine = std::make_unique<vxMachineKinematicsProcessor>(definition, nullptr);
    }

    static opCollection::vxRovanCoreMove MakeMove(std::initializer_list<float> values)
    {
        vxEnrichedPostedMove move(values.size());
        for (std::size_t axis = 0; const float value : values)
            move.SetAxisValue(axis++, value);
        return opCollection::vxRovanCoreMove(std::move(move));
    }

    Point GetTip(const opCollection::vxRovanCoreMove& move) const
    {
        machine->ApplyAllAxesValues(axes, move.GetAxisValues(), true);
        return static_cast<Point>(machine->GetRelativeObjectTransform(u"tool", u"workpiece").GetTranslation());
    }

    misc::vxAutoPointer<rovan::vxRovanMachDef> definition;
    std::unique_ptr<vxMachineKinematicsProcessor> machine;
    opCollection::vxRovanCoreOperation operation;
    const opCollection::vxRovanCoreMove from = MakeMove({0, 0, -200, 0, 0});
    const opCollection::vxRovanCoreMove to = MakeMove({50, 20, -250, -60, 90});
};

TEST_F(RTCPProcessorTest, TipGoesStraightWhileAxesTurn)
{
    constexpr double Tolerance = 0.01; // places come as floats
    machine->SetCoordinateTransformMatrix(
        u"tool_transform", vxMachineKinematicsProcessor::Matrix::CreateTranslation({30, 0, 450})); // by an operation
    vxRovanRTCPProcessor rtcp(definition, *machine, {u"tool", u"workpiece"}, {u"X", u"Y", u"Z"});
    const Point start = GetTip(from);
    const Point end = GetTip(to);
    for (const double completion : {0.01, 0.25, 0.5, 0.99})
    {
        const auto part = static_cast<float>(completion);
        opCollection::vxRovanCoreMove position =
            MakeMove({50 * part, 20 * part, -200 - 50 * part, -60 * part, 90 * part});
        position.SetCompletionFactor(completion);
        const Point goal = start + completion * (end - start);
        ASSERT_GT(GetLength(GetTip(position) - goal), 1);
        EXPECT_TRUE(rtcp.ComputeIntermediatePosition(operation, from, to, position, Tolerance));
        EXPECT_LT(GetLength(GetTip(position) - goal), Tolerance);
        EXPECT_EQ(position.GetAxisValue(3), -60 * part);
        EXPECT_EQ(position.GetAxisValue(4), 90 * part);
    }
}

TEST_F(RTCPProcessorTest, LeavesThePositionWhereAxesCannotDoIt)
{
    const opCollection::vxRovanCoreMove before = MakeMove({25, 10, -225, -30, 45});
    const vxRovanRTCPProcessor::LinearAxes wrongAxes[] = {
        {u"X", u"Y", u"W"}, // the operation doesn't move it
        {u"X", u"Y", u"Y"}, // they lie in one plane
    };
    for (const auto& linearAxes : wrongAxes)
    {
        vxRovanRTCPProcessor rtcp(definition, *machine, {u"tool", u"workpiece"}, linearAxes);
        opCollection::vxRovanCoreMove position = before;
        position.SetCompletionFactor(0.5);
        EXPECT_FALSE(rtcp.ComputeIntermediatePosition(operation, from, to, position, 0.01));
        EXPECT_TRUE(std::ranges::equal(position.GetAxisValues(), before.GetAxisValues()));
    }
}

} // namespace
