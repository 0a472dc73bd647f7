#include "CutStock.h"

using namespace tests;

namespace
{

/// The stock lies 100 by 80 by 48, its top at 108; the tool's tip stands at 420.
constexpr float Top = 108 - 420;

TEST(vxRovanVerification, CutsASlot)
{
    const auto operation =
        MakeOperation({u"X", u"Y", u"Z"},
                      {{{-70, 0, Top + 10}}, {{-70, 0, Top - 10}}, {{70, 0, Top - 10}}, {{70, 0, Top + 10}}},
                      MakeEndMill(10));
    CutStock stock("mill3", {operation});
    const std::vector<CutRecord> records = stock.Run();
    EXPECT_NEAR(stock.GetCutVolume(), 100 * 10 * 10, 20);
    EXPECT_TRUE(IsClosed(*stock.verification->GetMesh()));
    ASSERT_EQ(records.size(), 1U);
    EXPECT_EQ(records.front().tag, 3);
    EXPECT_EQ(records.front().contacts, 0U);
}

} // namespace
