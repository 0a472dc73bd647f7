/*
 * Checks where an end mill puts its parts along the z axis and how a copy of it behaves. One mill
 * is built with known sizes and asked for the box of one part after another. A second, default
 * mill is copied through the base class, and only the copy is converted.
 */
#include <cadcam/tools/revolved/vxEndMill.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using measures::vxUnitsFactory;

TEST(vxEndMill, StandsItsPartsOnEachOther)
{
    const vxEndMill mill({.diameter = 10,
                          .fluteLength = 20,
                          .shoulderLength = 40,
                          .holder = vxHolderDefinition(50, 30, vxUnitsFactory::Metric),
                          .arbor = vxArborDefinition(14, 10, vxUnitsFactory::Metric),
                          .units = vxUnitsFactory::Metric,
                          .shoulder = vxShoulderDefinitionExtender(12, 25, vxUnitsFactory::Metric)});
    struct Case
    {
        ToolParts::Mask parts;
        double radius, bottom, top;
    };
    // Radii are half the diameters, and a part begins where the one below it ends. The shoulder of
    // 12 has radius 6 and runs from 20 to 40, so the arbor of 10 ends at 50 and the holder of 30
    // at 80.
    for (const Case& expected : {Case{ToolParts::CuttingPart, 5, 0, 20},
                                 Case{ToolParts::NonCuttingPart, 6, 20, 40},
                                 Case{ToolParts::Arbor, 7, 40, 50},
                                 Case{ToolParts::Holder, 25, 50, 80},
                                 Case{ToolParts::All, 25, 0, 80}})
    {
        const vx3dBoundingBox<double> box{{-expected.radius, -expected.radius, expected.bottom},
                                          {expected.radius, expected.radius, expected.top}};
        EXPECT_EQ(mill.GetBoundingBox(expected.parts), box) << expected.parts;
    }
    // A mask without parts gives a box that was never filled, not a box of size zero at the
    // origin.
    EXPECT_FALSE(mill.GetBoundingBox(0).IsInitialized());
}

TEST(vxEndMill, CopiesCompareAndConvert)
{
    const vxEndMill mill;
    const misc::vxAutoPointer<vxTool> copy = mill.Copy();
    EXPECT_TRUE(*copy == mill);
    copy->SetUnits(vxUnitsFactory::Inch);
    EXPECT_FALSE(*copy == mill);
    EXPECT_DOUBLE_EQ(copy->GetPartsLength(ToolParts::All) * 25.4, mill.GetPartsLength(ToolParts::All));
    // The original still measures 80 after the copy became inches, so the two share no lengths.
    EXPECT_EQ(mill.GetPartsLength(ToolParts::All), 80);
}

} // namespace
