/*
 * Checks a wire, which has a diameter and a length but neither holder nor arbor. Asking for its
 * box without the cutting part gives an empty one, while asking for the missing parts themselves
 * throws. The values are then sent through the constructor and read back.
 */
#include <cadcam/tools/special/vxWireTool.h>

#include <tests/support/Exceptions.h>
#include <tests/support/ToolValues.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;

TEST(vxWireTool, IsNothingButACuttingPart)
{
    const vxWireTool wire(0.25, 100, Units::Metric, true);
    EXPECT_EQ(wire.GetBoundingBox(ToolParts::All), (Box{{-0.125, -0.125, 0}, {0.125, 0.125, 100}}));
    EXPECT_EQ(wire.GetBoundingBox(ToolParts::All & ~ToolParts::CuttingPart), Box());
    EXPECT_EQ(wire.GetShaftAndArborLength(), 100);
    EXPECT_THAT([&] { (void)wire.GetHolder(); }, tests::Raises(0, u"WireTool has no holder!"));
    EXPECT_THAT([&] { (void)wire.GetArbor(); }, tests::Raises(0, u"WireTool has no arbor!"));
}

TEST(vxWireTool, CopiesComparesAndConvertsItsLengths)
{
    tests::CheckToolValues(
        "wire",
        std::array{tests::Length(0.25, 0.25 + 1e-15), tests::Length(100, 101)},
        [](auto v) { return vxWireTool(v[0], v[1], Units::Metric, true); },
        [](const vxWireTool& wire) { return std::array{wire.GetDiameter(), wire.GetLength()}; });
    // The last argument takes no part in the comparison.
    EXPECT_TRUE(vxWireTool(1, 2, Units::Metric, true) == vxWireTool(1, 2, Units::Metric, false));
}

} // namespace
