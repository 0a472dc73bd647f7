/*
 * Checks a tool made of freely placed parts, which carry their own matrices and aren't stacked.
 * The same four parts serve most tests: two holders that overlap, a cutter laid on its side and an
 * arbor below the origin. They are sorted by role when read back, while comparison also looks at
 * their order and exact placement. Placements that distort a part are refused on construction.
 */
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/values/matrices.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;
using Matrix = vxMatrix<double, 4, 4>;
using Point = vxTPoint3d<double>;

Matrix At(double z)
{
    return Matrix::CreateTranslation({0, 0, z});
}

vxHolderDefinition MakeHolder(double height)
{
    return {10, height, Units::Metric};
}

std::vector<PlacedToolPart> MakeParts()
{
    // A quarter turn about y takes the z axis to the x axis, so the cutter of length 30 points
    // along x.
    const Matrix alongX = RotationMatrixAroundAxis<double>({0, 1, 0}, 90);
    return {{MakeHolder(10), At(0)},
            {vxCuttingPartDefinition(2, 30, Units::Metric), alongX},
            {MakeHolder(20), At(5)},
            {vxArborDefinition(4, 6, Units::Metric), At(-6)}};
}

TEST(vxGenericTool, LeavesItsPartsWhereTheyArePlaced)
{
    const vxGenericTool tool(MakeParts(), Units::Metric);
    ASSERT_EQ(tool.GetHolders().size(), 2);
    // The second holder is the third part of the list: parts of one role keep their order.
    EXPECT_EQ(tool.GetHolders()[1].placement, At(5));
    EXPECT_EQ(tool.GetCuttingParts().size(), 1);
    EXPECT_TRUE(tool.GetNonCuttingParts().empty());
    // The length is the extent along z and not a sum. The holders cover 0 to 10 and 5 to 25, which
    // gives 25, not 30.
    EXPECT_EQ(tool.GetHoldersLength(), 25);
    EXPECT_EQ(tool.GetArborsLength(), 6);
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::Holder), (Box{{-5, -5, 0}, {5, 5, 25}}));
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::Arbor), (Box{{-2, -2, -6}, {2, 2, 0}}));
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::NonCuttingPart), Box());
    const Box cutting = tool.GetBoundingBox(ToolParts::CuttingPart);
    // The rotation leaves rounding errors, so these corners can't be compared exactly.
    EXPECT_NEAR(GetLength(cutting.min - Point{0, -1, -1}), 0, 1e-12);
    EXPECT_NEAR(GetLength(cutting.max - Point{30, 1, 1}), 0, 1e-12);
    EXPECT_EQ(vxGenericTool().GetHoldersLength(), 0);
}

TEST(vxGenericTool, ComparesPartsAndPlaces)
{
    const vxGenericTool tool(MakeParts(), Units::Metric);
    EXPECT_TRUE(*tool.Copy() == tool);
    std::vector<PlacedToolPart> moved = MakeParts();
    // Placements are compared without a tolerance: even 1e-15 makes the tools differ.
    moved[1].placement[3] = 1e-15;
    std::vector<PlacedToolPart> swapped = MakeParts();
    std::swap(swapped[0], swapped[2]);
    std::vector<PlacedToolPart> otherPart = MakeParts();
    otherPart[1].part = vxCuttingPartDefinition(2.1, 30, Units::Metric);
    std::vector<PlacedToolPart> otherRole = MakeParts();
    otherRole[1].part = vxNonCuttingPartDefinition(2, 30, Units::Metric);
    for (const auto& other : {moved, swapped, otherPart, otherRole})
        EXPECT_FALSE(vxGenericTool(other, Units::Metric) == tool);
}

TEST(vxGenericTool, ConvertsItsPartsWithoutThoseOfACopy)
{
    const vxGenericTool tool(MakeParts(), Units::Metric);
    for (const bool keepNumbers : {true, false})
    {
        vxGenericTool converted = tool;
        converted.SetUnits(Units::Inch, keepNumbers);
        const double unit = keepNumbers ? 1 : 25.4;
        EXPECT_DOUBLE_EQ(converted.GetHoldersLength(), 25 / unit);
        // The offset of a placement is a length and is converted along with the part. Left out,
        // the second holder would stand at 5 inches instead of 5 mm.
        EXPECT_DOUBLE_EQ(converted.GetHolders()[1].placement.GetTranslation().z, 5 / unit);
        // The rotation alone can be compared with the whole original placement because this part
        // isn't shifted.
        EXPECT_EQ(converted.GetCuttingParts()[0].placement.GetRotation(), tool.GetCuttingParts()[0].placement);
        EXPECT_EQ(converted.GetHolders()[0].part.GetUnits(), Units::Inch);
    }
    EXPECT_TRUE(tool == vxGenericTool(MakeParts(), Units::Metric));
}

TEST(vxGenericTool, RefusesDistortedParts)
{
    const auto make = [](std::size_t element, double value)
    {
        Matrix placement;
        placement[element] = value;
        return [=] { vxGenericTool({{MakeHolder(10), placement}}, Units::Metric); };
    };
    // Index 5 lies on the diagonal, so 1.001 stretches one axis by a thousandth, which is already
    // too much. The element at index 15 may differ from 1.
    EXPECT_THAT(make(5, 1.001), tests::Raises(0, u"Non isometric matrix passed to vxGenericTool"));
    EXPECT_THAT(make(12, 0.1), tests::Raises(0, u"Non isometric matrix passed to vxGenericTool"));
    EXPECT_NO_THROW(make(15, 5)());
}

TEST(vxGenericTool, HasNoSingleHolderOrArbor)
{
    EXPECT_THAT([] { (void)vxGenericTool().GetHolder(); },
                tests::Raises(0, u"GetHolder's result is undefined for a GenericTool."));
    EXPECT_THAT([] { (void)vxGenericTool().GetArbor(); },
                tests::Raises(0, u"GetArbor's result is undefined for a GenericTool."));
}

} // namespace
