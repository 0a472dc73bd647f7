/*
 * Checks a diamond tool whose body is bounded by several faces that depend on each other. Many
 * shapes are therefore refused not for one bad value but because their faces don't meet as they
 * should. The cases start from the default shape, which is valid, and change a few fields. The
 * other tests send the nine values through the tool and back, and measure the default body with
 * its arbor.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/tools/special/vxOpticDiamondTool.h>

#include <tests/support/Exceptions.h>
#include <tests/support/ToolValues.h>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Shape = vxOpticDiamondTool::Shape;
using Box = vx3dBoundingBox<double>;

vxOpticDiamondTool MakeTool(const Shape& shape)
{
    return {vxHolderDefinition(Units::Metric), vxArborDefinition(1, 5, Units::Metric), shape, Units::Metric};
}

TEST(vxOpticDiamondTool, RefusesFacesThatDontMakeUpABody)
{
    struct Case
    {
        const char* name;
        Shape shape;
        std::vector<std::uint32_t> errorCodes;
    };
    // Fields that aren't named keep their defaults. The first four shapes must pass, the next
    // eight break the range of a single value, and the rest have values that are fine alone but
    // don't fit together.
    const Case cases[] = {
        {"default", {}, {}},
        {"cylinder", {.clearanceType = 1}, {}},
        {"no clearance", {.clearanceAngle = 0}, {}},
        {"tilted", {.clearanceAngle = 10, .tiltMode = 1}, {}},
        {"no radius", {.radius = 0}, {codes::NoseRadiusNotPositive}},
        {"no included angle", {.includedAngle = 0.5e-12}, {codes::IncludedAngleOutOfRange}},
        {"right included angle", {.includedAngle = 90}, {codes::IncludedAngleOutOfRange}},
        {"rake angle", {.rakeAngle = -90}, {codes::RakeAngleOutOfRange}},
        {"clearance angle", {.clearanceAngle = -1e-15}, {codes::ClearanceAngleOutOfRange}},
        {"no thickness", {.thickness = 0}, {codes::OpticDiamondSizeNotPositive}},
        {"endless", {.length = std::numeric_limits<double>::infinity()}, {codes::OpticDiamondSizeNotPositive}},
        {"width that is no number", {.width = std::nan("")}, {codes::OpticDiamondSizeNotPositive}},
        {"no wedge on a cylinder",
         {.clearanceType = 1, .clearanceAngle = 60, .rakeAngle = 30, .length = 17, .width = 13},
         {codes::RakePlaneTooWide}},
        {"less than none",
         {.clearanceType = 1, .clearanceAngle = 16, .rakeAngle = 89, .length = 17, .width = 13},
         {codes::RakePlaneTooWide}},
        {"narrow", {.width = 0.5}, {codes::RakePlaneTooWide}},
        {"wide edge", {.radius = 3}, {codes::RakePlaneTooWide}},
        {"short", {.length = 0.3}, {codes::SlantPlaneMeetsTop}},
        {"thick", {.length = 40, .thickness = 2}, {codes::BackCurveDegenerated}},
        {"tilted too far", {.tiltMode = 1}, {codes::BackCurveFlattened}}};
    for (const Case& tested : cases)
        EXPECT_EQ(tests::GetErrorCodes([&] { MakeTool(tested.shape); }), tested.errorCodes) << tested.name;
}

TEST(vxOpticDiamondTool, CopiesComparesAndConvertsItsShape)
{
    using tests::Length, tests::Number;
    tests::CheckToolValues(
        "optic diamond",
        std::array{Length(0.5, 0.4),
                   Number(60, 50),
                   Number(0, 1),
                   Number(10, 5),
                   Number(-15, -10),
                   Number(0, 1),
                   Length(4, 5),
                   Length(2, 2.1),
                   Length(1, 0.9)},
        [](auto v)
        {
            // The order is that of the fields of the shape. The two integer fields need casts,
            // since braces refuse to narrow a double.
            return MakeTool({v[0],
                             v[1],
                             static_cast<std::uint32_t>(v[2]),
                             v[3],
                             v[4],
                             static_cast<std::uint32_t>(v[5]),
                             v[6],
                             v[7],
                             v[8]});
        },
        [](const vxOpticDiamondTool& tool)
        {
            // The binding must name every field, so a field added to the shape stops this from
            // compiling until the test covers it.
            const auto& [radius, included, clearanceType, clearance, rake, tilt, length, width, thickness] =
                tool.GetShape();
            return std::array<double, 9>{
                radius, included, double(clearanceType), clearance, rake, double(tilt), length, width, thickness};
        });
}

TEST(vxOpticDiamondTool, CountsItsBodyAsAnyPartOfTheShaft)
{
    const vxOpticDiamondTool tool = MakeTool({});
    // The default body is 2 wide, 1 thick and 4 long. It lies on one side of the plane y = 0,
    // whereas the arbor is centred on the axis and runs from 4 to 9.
    const Box body = {{-1, 0, 0}, {1, 1, 4}};
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::CuttingPart), body);
    // The body isn't divided, so both roles give the same box, and their lengths must not be added
    // up.
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::NonCuttingPart), body);
    EXPECT_EQ(tool.GetBoundingBox(ToolParts::Arbor), (Box{{-0.5, -0.5, 4}, {0.5, 0.5, 9}}));
    EXPECT_EQ(tool.GetBoundingBox(0), Box());
}

} // namespace
