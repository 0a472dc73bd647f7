/*
 * Checks a tool given by eight dimensions and two ways of setting it up. The dimensions are sent
 * through the constructor and read back in the same order. Boxes then show that the body lies
 * behind x = 0, in the negative direction, and that the holder stands on top of it.
 */
#include <cadcam/tools/special/vxSpeedShapeTool.h>

#include <tests/support/ToolValues.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;

vxSpeedShapeTool MakeTool(const vxSpeedShapeTool::Dimensions& dimensions)
{
    return {vxHolderDefinition(10, 5, Units::Metric), vxArborDefinition(Units::Metric), dimensions, Units::Metric};
}

TEST(vxSpeedShapeTool, CopiesComparesAndConvertsItsDimensions)
{
    using tests::Length, tests::Number;
    tests::CheckToolValues(
        "speed shape",
        std::array{Length(10, 11),
                   Number(2, 3),
                   Length(3, 4),
                   Length(20, 21),
                   Number(5, 6),
                   Number(6, 7),
                   Length(7, 8),
                   Length(8, 9)},
        [](auto v) { return MakeTool({v[0], v[1], v[2], v[3], v[4], v[5], v[6], v[7]}); },
        [](const vxSpeedShapeTool& tool)
        {
            // The names are bound by position, so they must follow the order of the fields.
            const auto& [A, B, C, D, E, F, G, H] = tool.GetDimensions();
            return std::array{A, B, C, D, E, F, G, H};
        });
}

TEST(vxSpeedShapeTool, ReachesBackwardsFromItsFront)
{
    const vxSpeedShapeTool upright = MakeTool({.A = 10, .D = 20});
    EXPECT_EQ(upright.GetBoundingBox(ToolParts::CuttingPart), (Box{{-10, -5, 0}, {0, 5, 20}}));
    // Cutting and non-cutting part give the same box, as the body serves as both.
    EXPECT_EQ(upright.GetBoundingBox(ToolParts::NonCuttingPart), (Box{{-10, -5, 0}, {0, 5, 20}}));
    // The holder begins at 20, right where the body ends, so the default arbor adds no height
    // here.
    EXPECT_EQ(upright.GetBoundingBox(ToolParts::Holder), (Box{{-5, -5, 20}, {5, 5, 25}}));
    const Box leaning = MakeTool({.A = 10, .D = 20, .E = 45, .F = 60}).GetBoundingBox(ToolParts::CuttingPart);
    // Angles bring in rounded sines and cosines, hence the tolerance that the upright body doesn't
    // need.
    EXPECT_NEAR(leaning.min.x, -5, 1e-12);
    EXPECT_NEAR(leaning.max.y, 25, 1e-12);
}

} // namespace
