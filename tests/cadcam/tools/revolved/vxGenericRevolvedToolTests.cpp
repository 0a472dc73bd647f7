/*
 * Checks tools whose shaft is a free stack of cutters and necks, with an arbor and a holder on
 * top. The helpers build one small stack, and the tests compare its heights, its equality and its
 * conversion with numbers worked out by hand. Variants for the comparisons start from a fresh list
 * of the same parts. The last test builds only the shaft, because that is where unsuitable parts
 * are turned down.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/tools/revolved/vxGenericRevolvedTool.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;
using Codes = std::vector<std::uint32_t>;
using Parts = std::vector<vxToolPartDefinition>;

const vxHolderDefinition Holder(50, 30, Units::Metric);
const vxArborDefinition Arbor(14, 10, Units::Metric);

/// A cutter of 10 by 3, another one of 20 by 2 that begins 1 above it, and a neck of 6 by 5.
Parts MakeParts()
{
    return {vxCuttingPartDefinition(10, 3, Units::Metric),
            vxCuttingPartDefinition({{10, 1}, {10, 3}}, Units::Metric),
            vxNonCuttingPartDefinition(6, 5, Units::Metric)};
}

vxGenericRevolvedTool MakeTool(Parts parts = MakeParts())
{
    return {Holder, Arbor, vxToolShaft(std::move(parts)), Units::Metric};
}

// The parts are round about the z axis, so one radius gives both the x and the y range.
Box MakeBox(double radius, double bottom, double top)
{
    return {{-radius, -radius, bottom}, {radius, radius, top}};
}

TEST(vxGenericRevolvedTool, StandsItsPartsOnEachOther)
{
    const vxGenericRevolvedTool tool = MakeTool();
    // The first cutter fills 0 to 3. The second stands on it with its origin at 3, and its profile
    // from 1 to 3 fills 4 to 6. The neck of 5 then ends at 11, the arbor of 10 at 21 and the
    // holder of 30 at 51.
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::CuttingPart), MakeBox(10, 0, 6));
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::NonCuttingPart), MakeBox(3, 6, 11));
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::Arbor), MakeBox(7, 11, 21));
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::Holder), MakeBox(25, 21, 51));
    EXPECT_EQ(tool.GetDiameter(), 20);
    EXPECT_EQ(tool.GetShaftMinHeight(), 0);

    const auto cutting = tool.GetCuttingParts();
    ASSERT_EQ(cutting.size(), 2);
    // Equal addresses show that the list refers to the parts inside the shaft and doesn't copy
    // them, so it must not outlive the tool.
    EXPECT_EQ(&cutting[1].part, &tool.GetShaftParts()[1]);
    // The base height is where the origin of the part stands, which is 3 here, although its
    // profile begins at 4.
    EXPECT_EQ(cutting[1].baseHeight, 3);
    ASSERT_EQ(tool.GetNonCuttingParts().size(), 1);
    EXPECT_EQ(tool.GetNonCuttingParts()[0].baseHeight, 6);
}

TEST(vxGenericRevolvedTool, MayHaveNoShaft)
{
    const vxGenericRevolvedTool tool;
    EXPECT_EQ(tool.GetDiameter(), 0);
    EXPECT_EQ(tool.GetCuttingPartLength(), 0);
    EXPECT_EQ(tool.GetShaftMinHeight(), 0);
    // Without a shaft the arbor stands at height 0.
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::Arbor), MakeBox(0.5, 0, 0.5));
}

TEST(vxGenericRevolvedTool, ComparesPartsAndName)
{
    const vxGenericRevolvedTool tool = MakeTool();
    EXPECT_TRUE(*tool.Copy() == tool);
    vxGenericRevolvedTool renamed = tool;
    renamed.SetName(u"face");
    EXPECT_FALSE(renamed == tool);

    // Three ways to differ from the same stack: the order of the cutters, the role of a part whose
    // sizes stay 6 by 5, and a neck that is 0.1 wider.
    Parts otherOrder = MakeParts();
    std::swap(otherOrder[0], otherOrder[1]);
    Parts otherRole = MakeParts();
    otherRole[2] = vxCuttingPartDefinition(6, 5, Units::Metric);
    Parts otherShape = MakeParts();
    otherShape[2] = vxNonCuttingPartDefinition(6.1, 5, Units::Metric);
    for (const Parts& other : {otherOrder, otherRole, otherShape})
        EXPECT_FALSE(MakeTool(other) == tool);
}

TEST(vxGenericRevolvedTool, ConvertsOrRelabelsAllItsParts)
{
    const vxGenericRevolvedTool tool = MakeTool();
    for (const bool keepNumbers : {true, false})
    {
        vxGenericRevolvedTool converted = tool;
        converted.SetUnits(Units::Inch, keepNumbers);
        // Keeping the numbers changes only the unit they are read in, so 20 stays 20. Otherwise
        // they are divided by 25.4, and the diameter becomes about 0.787.
        const double unit = keepNumbers ? 1 : 25.4;
        EXPECT_DOUBLE_EQ(converted.GetDiameter(), 20 / unit);
        EXPECT_DOUBLE_EQ(converted.GetShaftLength(), 11 / unit);
        EXPECT_DOUBLE_EQ(converted.GetPartsLength(ToolParts::All), 51 / unit);
        EXPECT_EQ(converted.GetShaftParts()[0].GetUnits(), Units::Inch);
    }
    EXPECT_EQ(tool.GetDiameter(), 20);
}

TEST(vxToolShaft, RefusesWhatIsNoPartOfIt)
{
    // The lines from (1, 0) to (5, 10) and from (5, 0) to (1, 10) cross at (3, 5). The parts made
    // from this profile are built outside the checked call, so the refusal comes from the shaft
    // and not from the part.
    const std::vector<vxTPoint2d<double>> crossing = {{1, 0}, {5, 10}, {5, 0}, {1, 10}};
    struct Case
    {
        const char* name;
        vxToolPartDefinition part;
        Codes errorCodes;
    };
    // The arbor, the holder and the mesh give one code. A crossing profile gives two: first the
    // role of the part that failed, then the reason.
    for (const Case& tested : {Case{"arbor", Arbor, {codes::InvalidShaftArbor}},
                               Case{"holder", Holder, {codes::InvalidShaftHolder}},
                               Case{"mesh",
                                    vxCuttingPartDefinition(vxMeshSolidDefinition(tests::Cube<double>())),
                                    {codes::UnhandledMeshSolid}},
                               Case{"cutter that crosses itself",
                                    vxCuttingPartDefinition(crossing, Units::Metric),
                                    {codes::InvalidCuttingPart, codes::ProfileCrossesItself}},
                               Case{"neck that crosses itself",
                                    vxNonCuttingPartDefinition(crossing, Units::Metric),
                                    {codes::InvalidNonCuttingPart, codes::ProfileCrossesItself}}})
        EXPECT_EQ(tests::GetErrorCodes([&] { vxToolShaft({tested.part}); }), tested.errorCodes) << tested.name;
}

} // namespace
