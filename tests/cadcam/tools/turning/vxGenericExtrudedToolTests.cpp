/*
 * Checks a turning tool built from a cutting part and a holder by the boxes, the length and the
 * copies it gives. MakeBlock draws a rectangle in x and z and extrudes it along y, and MakeTool
 * joins two solids into a metric tool. The tests vary the solids and compare with numbers that
 * follow from the corners and sizes passed in.
 */
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;
using Point = vxTPoint2d<double>;

/// A block from the corner (x, z) on, 3 thick.
vxExtrudedSolidDefinition MakeBlock(const Point& corner, const Point& size, double direction = -1)
{
    // The outline's own y becomes z in space, and the default direction of -1 puts the block
    // between y = -3 and y = 0.
    vx2dContour<double> outline;
    const Point corners[] = {{0, 0}, {size.x, 0}, size, {0, size.y}, {0, 0}};
    // Five corners make four edges; the last corner repeats the first, so the contour is closed.
    for (std::size_t i = 0; i < 4; ++i)
        outline.PushBack(vx2dLine<double>(corner + corners[i], corner + corners[i + 1]));
    return {{.elements = {outline}, .planeOffset = 0, .planeAxis = {0, 1, 0}}, {0, 0, 3 * direction}, Units::Metric};
}

vxGenericExtrudedTool MakeTool(const vxSolidDefinition& cuttingPart, const vxSolidDefinition& holder)
{
    return {vxCuttingPartDefinition(cuttingPart), vxHolderDefinition(holder), Units::Metric};
}

TEST(vxGenericExtrudedTool, LeavesItsPartsWhereTheyAreDrawn)
{
    const vxGenericExtrudedTool tool = MakeTool(MakeBlock({0, -2}, {4, 4}), MakeBlock({1, 0}, {10, 50}));
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::CuttingPart), (Box{{0, -3, -2}, {4, 0, 2}}));
    // The union runs from the insert's z = -2 to the holder's z = 50, and in x to 1 + 10 = 11.
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::CuttingPart | ToolParts::Holder), (Box{{0, -3, -2}, {11, 0, 50}}));
    // The tool has neither of these parts, so the box stays uninitialized.
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::NonCuttingPart | ToolParts::Arbor), Box());
}

TEST(vxGenericExtrudedTool, TellsItsLengthFromTheHolderOrTheCuttingPart)
{
    const vxExtrudedSolidDefinition insert = MakeBlock({0, -2}, {4, 5});
    const vxRevolvedSolidDefinition nothing(Units::Metric);
    const vxRevolvedSolidDefinition cylinder(10, 20, Units::Metric);
    EXPECT_EQ(MakeTool(insert, MakeBlock({}, {10, 50})).GetShaftAndArborLength(), 53);
    // Turning the holder's extrusion round changes the length from 53 to 47, which is 3 to either
    // side of its height of 50.
    EXPECT_EQ(MakeTool(insert, MakeBlock({}, {10, 50}, 1)).GetShaftAndArborLength(), 47);
    // Without a holder shape the insert's own height counts, from -2 to 3.
    EXPECT_EQ(MakeTool(insert, nothing).GetShaftAndArborLength(), 5);
    // A holder of revolution gives 0 and does not fall back on the insert.
    EXPECT_EQ(MakeTool(insert, cylinder).GetShaftAndArborLength(), 0);
    EXPECT_EQ(MakeTool(cylinder, nothing).GetShaftAndArborLength(), 0);
}

TEST(vxGenericExtrudedTool, CopiesComparesAndConvertsItsCuttingPart)
{
    const vxExtrudedSolidDefinition holder = MakeBlock({}, {10, 50});
    const vxGenericExtrudedTool tool = MakeTool(MakeBlock({}, {4, 4}), holder);
    const misc::vxAutoPointer<vxTool> copy = tool.Copy();
    EXPECT_TRUE(*copy == tool);
    EXPECT_FALSE(tool == MakeTool(MakeBlock({}, {4.1, 4}), holder));
    // Changing the units converts the geometry, so 4 mm become 4 / 25.4 inches. The original must
    // keep its 4, which shows that the copy shares no geometry with it.
    copy->SetUnits(Units::Inch);
    EXPECT_DOUBLE_EQ(copy->GetBoundingBox(ToolParts::CuttingPart).max.x, 4 / 25.4);
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::CuttingPart).max.x, 4);
}

} // namespace
