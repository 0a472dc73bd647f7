/*
 * Checks that the tool radius is half the larger diameter of cutter and holder: 20 for a holder of
 * 40, but 5 for one of 6, as the cutter measures 10.
 */
#include <post/builders/PostingSetup.h>

#include <cadcam/tools/revolved/vxSpherMill.h>

#include <gtest/gtest.h>

namespace
{

TEST(PostingSetupTest, TakesTheRadiusOfTheThickestPart)
{
    constexpr auto Metric = measures::vxUnitsFactory::Metric;
    for (const double holder : {40, 6})
    {
        const cadcam::vxSpherMill tool(cadcam::MillBody{
            10, 30, 90, cadcam::vxHolderDefinition(holder, 60, Metric), cadcam::vxArborDefinition(Metric), Metric});
        EXPECT_NEAR(post::GetToolRadius(tool), std::max(holder, 10.0) / 2, 1e-9);
    }
}

} // namespace
