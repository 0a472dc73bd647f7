#include "CutStock.h"

#include <cadcam/posted/vxArcAttribute.h>

#include <numbers>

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

misc::vxAutoPointer<vxExtendedMoveAttribute> MakeArc(const vxArcAttribute::Point& centre,
                                                     const vxArcAttribute::Point& axis, bool isPiece = false)
{
    const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
    arc->SetCenter(centre);
    arc->SetAxis(axis);
    arc->SetSubMove(isPiece);
    return arc;
}

TEST(vxRovanVerification, CutsArcsRound)
{
    constexpr float Deep = Top - 10;
    const auto around = [](bool isPiece = false) { return MakeArc({0, 0, 0}, {0, 0, 1}, isPiece); };
    constexpr double Ring = std::numbers::pi * (25 * 25 - 15 * 15) * 10;
    constexpr double Mill = std::numbers::pi * 5 * 5 * 10;
    const struct
    {
        const char* name;
        std::vector<PostedMove> moves;
        double volume;
    } cases[] = {
        {"once round", {{{20, 0, Deep}, false, around()}}, Ring},
        {"in pieces",
         {{{0, 20, Deep}, false, around(true), true},
          {{-20, 0, Deep}, false, around(true), true},
          {{0, -20, Deep}, false, around(true), true},
          {{20, 0, Deep}, false, around()}},
         Ring},
        {"half", {{{-20, 0, Deep}, false, around()}}, Ring / 2 + Mill},
        {"three quarters", {{{0, -20, Deep}, false, around()}}, 0.75 * Ring + Mill},
    };
    for (const auto& [name, moves, volume] : cases)
    {
        SCOPED_TRACE(name);
        std::vector<PostedMove> all = {{{20, 0, Top + 10}}, {{20, 0, Deep}}};
        all.insert(all.end(), moves.begin(), moves.end());
        CutStock stock("mill3", {MakeOperation({u"X", u"Y", u"Z"}, all, MakeEndMill(10))});
        stock.Run();
        EXPECT_NEAR(stock.GetCutVolume(), volume, 0.005 * volume);
    }
}

} // namespace
