#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/tools/base/vxToolPartDefinition.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;

/// The simulation compares the tools of two operations whenever it goes from one to the next.
TEST(HolderPart, OfATurningToolEqualsOneMadeAlike)
{
    const auto make = [](HolderInsertType insertType)
    { return vxHolderDefinition(vxTurningSolidDefinition(Units::Metric, insertType)); };
    EXPECT_TRUE(make(HolderInsertType::Diamond) == make(HolderInsertType::Diamond));
    EXPECT_FALSE(make(HolderInsertType::Diamond) == make(HolderInsertType::Square));

    const vxHolderDefinition drawn(vxContourTurningSolidDefinition(Units::Metric));
    EXPECT_TRUE(drawn == vxHolderDefinition(drawn));
    EXPECT_FALSE(drawn == make(HolderInsertType::Diamond));
}

} // namespace
