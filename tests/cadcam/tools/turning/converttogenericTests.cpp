/*
 * Checks the conversion of turning tools into extruded tools with free outlines. Inserts are
 * judged by the area and depth they keep, holders by their boxes, and awkward outlines by whether
 * the result still crosses itself. In the converted tool the outlines lie in the x-z plane and the
 * thickness goes into negative y. The helpers build holders from defaults and read the polygons or
 * outlines back from the converted solids.
 */
#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/tools/turning/converttogeneric.h>
#include <cadcam/tools/turning/vxContourTurningTool.h>
#include <cadcam/tools/turning/vxDiamondTurningTool.h>
#include <cadcam/tools/turning/vxGrooveTurningTool.h>
#include <cadcam/tools/turning/vxHexagonalTurningTool.h>
#include <cadcam/tools/turning/vxOctagonalTurningTool.h>
#include <cadcam/tools/turning/vxParallelogramTurningTool.h>
#include <cadcam/tools/turning/vxPentagonalTurningTool.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/tools/turning/vxSquareTurningTool.h>
#include <cadcam/tools/turning/vxTriangleTurningTool.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;

InsertBody Body(HolderInsertType insertType, HolderHand hand = HolderHand::Right)
{
    vxTurningSolidDefinitionParameters parameters{.insertType = insertType};
    parameters.SetDefaults();
    // The hand is set after the defaults, so that they can't replace it.
    parameters.hand = hand;
    return {vxHolderDefinition(vxTurningSolidDefinition(parameters)), 3};
}

// Signed areas are added before the sign is dropped, so that an outline running the other way,
// such as a hole, is taken away. The cast isn't checked: the part must hold an extruded solid.
double GetArea(const vxToolPartDefinition& part)
{
    double area = 0;
    for (const auto& polygon : static_cast<const vxExtrudedSolidDefinition&>(part.GetSolid()).GetPolygons().elements)
        area += GetSignedArea(polygon);
    return std::abs(area);
}

TEST(ConvertToGenericExtrudedTool, KeepsTheSizeOfEveryInsert)
{
    using enum HolderInsertType;
    constexpr double Radius = 0.001; // so that corners take nothing away
    const vxRegularTurningTool::Sizes regular = {Radius, 10};
    // The area of a regular polygon round a circle of radius 5, which is half the size of 10. Four
    // corners give 4 * 25 * tan(45°) = 100, the square of side 10.
    const auto areaOfPolygon = [](int corners) { return corners * 25 * std::tan(std::numbers::pi / corners); };
    const auto expectArea = [](const vxTypedExtrudedTool& insert, double area)
    {
        const vxGenericExtrudedTool converted = ConvertToGenericExtrudedTool(insert, 1e-6);
        EXPECT_NEAR(GetArea(converted.GetCuttingPart()), area, 0.001 * area);
        const Box box = converted.GetBoundingBox(ToolParts::CuttingPart);
        // The front face lies exactly at y = 0, and the thickness of 3 from the body reaches back
        // from there.
        EXPECT_EQ(box.max.y, 0);
        EXPECT_EQ(box.min.y, -3);
    };
    expectArea(vxTriangleTurningTool(Body(Triangle), regular), areaOfPolygon(3));
    expectArea(vxSquareTurningTool(Body(Square), regular), 100);
    expectArea(vxPentagonalTurningTool(Body(Pentagonal), regular), areaOfPolygon(5));
    expectArea(vxHexagonalTurningTool(Body(Hexagonal), regular), areaOfPolygon(6));
    expectArea(vxOctagonalTurningTool(Body(Octagonal), regular), areaOfPolygon(8));
    // A rhombus round a circle of diameter 10 has the area 10² / sin(30°) = 200.
    expectArea(vxDiamondTurningTool(Body(Diamond), {Radius, 10, 30}), 200);
    // The area is 10 * 12 whatever the angle, so one of the two is measured square to the other
    // side.
    expectArea(vxParallelogramTurningTool(Body(Parallelogram), {Radius, 30, 10, 12}), 120);
    expectArea(vxRoundTurningTool(Body(Round), 10), 25 * std::numbers::pi);
    // The front is 4 wide and 5 long. What remains of the length of 8 is 3, at a width of 6, which
    // makes 38 in all.
    expectArea(vxGrooveTurningTool(Body(Groove), {0, Radius, 8, 4, 5, 6, 0}), 6 * 3 + 4 * 5);
}

TEST(ConvertToGenericExtrudedTool, SetsTheInsertBeforeAnUprightHolder)
{
    const auto convert = [](HolderHand hand)
    { return ConvertToGenericExtrudedTool(vxSquareTurningTool(Body(HolderInsertType::Square, hand), {1, 10}), 0.001); };
    const vxGenericExtrudedTool right = convert(HolderHand::Right);
    const Box holder = right.GetBoundingBox(ToolParts::Holder);
    // The holder starts 0.005 behind the front face of the insert, so the two faces don't
    // coincide.
    EXPECT_EQ(holder.min.y, -10.005);
    EXPECT_EQ(holder.max.y, -0.005);
    EXPECT_NEAR(holder.min.z, 0, 1e-12); // the shank begins at the arc of the tip, and is 100 long
    EXPECT_NEAR(holder.max.z, 100, 1e-12);
    EXPECT_NEAR(holder.min.x, 0, 1e-12);
    EXPECT_NEAR(holder.max.x, 30, 1e-12);
    // The origin is the centre of the arc at the tip, so the insert reaches below it by the corner
    // radius of 1.
    EXPECT_NEAR(right.GetBoundingBox(ToolParts::CuttingPart).min.z, -1, 1e-12);

    // The left hand mirrors the holder in x: 0 to 30 becomes -30 to 0.
    const Box mirrored = convert(HolderHand::Left).GetBoundingBox(ToolParts::Holder);
    EXPECT_NEAR(mirrored.min.x, -30, 1e-12);
    EXPECT_NEAR(mirrored.max.x, 0, 1e-12);
}

TEST(ConvertToGenericExtrudedTool, GivesAHolderThatCrossesItselfSoundOutlines)
{
    // The end of the usual holder of this style reaches past the tip of an insert of this size.
    vxTurningSolidDefinitionParameters parameters{.insertType = HolderInsertType::Square, .holderType = 8};
    parameters.SetDefaults();
    const InsertBody body = {vxHolderDefinition(vxTurningSolidDefinition(parameters)), 3};
    const vxGenericExtrudedTool tool = ConvertToGenericExtrudedTool(vxSquareTurningTool(body, {1, 20}), 0.001);

    const auto& holder = static_cast<const vxExtrudedSolidDefinition&>(tool.GetHolder().GetSolid());
    for (const vx2dContour<double>& outline : holder.GetProfile().elements)
        EXPECT_FALSE(vx2dSelfIntersectionChecker::HasSelfIntersection(outline));
    // The loop above would also pass with no outlines at all. The box makes sure that the holder
    // kept its full extent when it was untangled.
    const Box box = holder.GetBoundingBox();
    EXPECT_NEAR(box.min.x, -9, 1e-9);
    EXPECT_NEAR(box.max.x, 17, 1e-9);
    EXPECT_NEAR(box.min.z, -std::sqrt(3), 1e-9);
    EXPECT_NEAR(box.max.z, 100, 1e-9);
}

// Gives the outlines themselves, which may hold arcs, unlike the polygons that the area is taken
// from.
std::vector<vx2dContour<double>> GetOutlines(const vxToolPartDefinition& part)
{
    return static_cast<const vxExtrudedSolidDefinition&>(part.GetSolid()).GetProfile().elements;
}

TEST(ConvertToGenericExtrudedTool, UntanglesOutlinesThatRunBackAlongThemselves)
{
    vxTurningSolidDefinitionParameters parameters{.insertType = HolderInsertType::Diamond, .holderType = 2};
    parameters.SetDefaults();
    const InsertBody diamond = {vxHolderDefinition(vxTurningSolidDefinition(parameters)), 3};
    // A plain shank of 9 by 90, closed by repeating its first point. It keeps the holder simple,
    // so that the drawn inserts are what is tested.
    const vx2dContour<double> shank(vx2dPolyLine<double>({{0, 0}, {9, 0}, {9, 90}, {0, 90}, {0, 0}}));
    const vxContourTurningSolidDefinition holder(shank, 8, HolderHand::Left, ShankType::Rectangular, Units::Metric);
    const auto draw = [&](const std::vector<vxTPoint2d<double>>& points)
    { return vxContourTurningTool({vxHolderDefinition(holder), 2}, vx2dContour<double>(points)); };

    // The conversions run while this array is built, so an exception in one of them ends the test
    // before the loop. The tools stay in the array, which keeps the pointers to their parts valid.
    const struct
    {
        const char* name;
        vxGenericExtrudedTool tool;
        double area; ///< of the insert
    } cases[] = {
        {"last side a little too long",
         ConvertToGenericExtrudedTool(draw({{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, -0.001}}), 0.01),
         100},
        {"there and back",
         ConvertToGenericExtrudedTool(draw({{0, 0}, {10, 0}, {15, 0}, {10, 0}, {10, 10}, {0, 10}}), 0.01),
         100},
        {"touches its own side",
         ConvertToGenericExtrudedTool(draw({{0, 0}, {10, 0}, {10, 10}, {5, 0}, {0, 10}}), 0.01),
         50},
        {"large diamond", ConvertToGenericExtrudedTool(vxDiamondTurningTool(diamond, {0.4, 31.75, 60}), 0.01), 1164}};
    for (const auto& [name, tool, area] : cases)
    {
        EXPECT_NEAR(GetArea(tool.GetCuttingPart()), area, 0.001 * area + 0.01) << name;
        const vxToolPartDefinition* const parts[] = {&tool.GetCuttingPart(), &tool.GetHolder()};
        for (const vxToolPartDefinition* part : parts)
            for (const vx2dContour<double>& outline : GetOutlines(*part))
                EXPECT_FALSE(vx2dSelfIntersectionChecker::HasSelfIntersection(outline)) << name;
    }
}

TEST(ConvertToGenericExtrudedTool, TakesOwnOutlinesAsTheyAre)
{
    // The sides are separate lines here, and the triangle lies below the x axis, between y = -size
    // and 0.
    const auto draw = [](double size)
    {
        vx2dContour<double> triangle;
        triangle.PushBack(vx2dLine<double>({0, 0}, {size, -size}));
        triangle.PushBack(vx2dLine<double>({size, -size}, {0, -size}));
        triangle.PushBack(vx2dLine<double>({0, -size}, {0, 0}));
        return triangle;
    };
    const vxContourTurningSolidDefinition holder(draw(50), 8, HolderHand::Right, ShankType::Rectangular, Units::Metric);
    const vxContourTurningTool tool({vxHolderDefinition(holder), 2}, draw(4));
    const vxGenericExtrudedTool converted = ConvertToGenericExtrudedTool(tool, 0.001);
    // The y of the drawing becomes z with its sign changed, so -4 to 0 turns into 0 to 4. Nothing
    // is moved to a tip, as the outline starts at the origin already.
    EXPECT_EQ(converted.GetBoundingBox(ToolParts::CuttingPart), (Box{{0, -2, 0}, {4, 0, 4}}));
    EXPECT_EQ(converted.GetBoundingBox(ToolParts::Holder), (Box{{0, -8.005, 0}, {50, -0.005, 50}}));
}

TEST(ConvertToGenericExtrudedTool, NeedsAToleranceAndAHolder)
{
    const vxRoundTurningTool insert(Units::Metric);
    // A tolerance of 1e-12 is above zero but counts as zero.
    EXPECT_THAT([&] { (void)ConvertToGenericExtrudedTool(insert, 1e-12); },
                tests::Raises(0,
                              u"cadcam::vxTypedExtrudedToGenericExtrudedConverter::Convert: Profile tolerance must "
                              u"be greater than zero."));
    // A contour tool made from units alone has a holder without a solid, which leaves nothing to
    // convert.
    EXPECT_THAT([] { (void)ConvertToGenericExtrudedTool(vxContourTurningTool(Units::Metric), 0.001); },
                tests::Raises(0,
                              u"`anonymous-namespace'::TypedExtrudedToolHolderConverter::Visit: Solid can't be "
                              u"empty!"));
}

} // namespace
