/*
 * Checks that the ID string of each tool part leads back to its own mask bit: cutting 1,
 * non-cutting 2, arbor 4 and holder 8.
 */
#include <engines/collision/core/pairs.h>
#include <engines/collision/vxCollisionCheckHelper.h>
#include <engines/collision/vxRovCollisionChecker.h>

#include <gtest/gtest.h>

namespace
{

TEST(vxCollisionCheckHelperTests, NamesThePartsOfTools)
{
    for (const cadcam::ToolParts::Mask part : {1, 2, 4, 8})
    {
        const misc::vxstring id = part == 1   ? vxCollisionCheckHelper::GetToolCuttingPartID()
                                  : part == 2 ? vxCollisionCheckHelper::GetToolNonCuttingPartID()
                                  : part == 4 ? vxCollisionCheckHelper::GetToolArborPartID()
                                              : vxCollisionCheckHelper::GetToolHolderPartID();
        EXPECT_EQ(vxCollisionCheckHelper::GetToolPartSelector(id), part);
    }
    // A name that belongs to no part yields 0, a mask with no bit set.
    EXPECT_EQ(vxCollisionCheckHelper::GetToolPartSelector(u"Handle"), 0);
}

} // namespace
