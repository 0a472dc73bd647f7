/*
 * Checks when stock passes from one spindle to the other and which piece goes. Tests say who holds
 * the bar, through clamp holders or through mountings, then set how far it has been cut and call
 * Run(), often several times with a change in between. The outcome is read from the pieces of both
 * bars, from the holders and from the placement of the parts.
 */
#include "TwoSpindles.h"

#include <rovan/toolpath/ShownToolpaths.h>

namespace
{

// Notes whether it has been told that parts have moved; nothing else has an effect.
struct ToolpathsBesideParts final : tpgraphic::ShownToolpaths
{
    void TakeProgramme() override {}
    void Forget() override {}
    void SetHostGraphic(const HostGraphic& /*graphic*/) override {}
    [[nodiscard]] HostGraphic GetHostGraphic() const override { return {}; }
    void OnPartsChanged() override {}
    void OnPartsMoved() override { haveMoved = true; }
    void Renew() override {}
    [[nodiscard]] Follower GetFollower() const override { return {}; }

    bool haveMoved = false;
};

using tests::CutBar;
using tests::TwoSpindles;
using Pieces = std::vector<CutBar::Piece>;

// Run() asks for a handover once, as things stand in the core at that moment. It does not move the
// simulation on.
struct HandOver : TwoSpindles
{
    void Run() { HandOverStock(core, material.equipment, material.clamping, material.pieces); }
};

/// The sub spindle has gripped the part before it was cut off.
TEST_F(HandOver, FollowsTheJaws)
{
    material.clamping.AddClampHolder(u"stock", u"main_spindle");
    material.clamping.AddClampHolder(u"stock", u"sub_spindle");
    ToolpathsBesideParts toolpaths;
    core.toolpaths = &toolpaths;
    Run();
    // The toolpaths are local to this test while the core lives on in the fixture, so the pointer
    // must not stay.
    core.toolpaths = nullptr;
    EXPECT_TRUE(toolpaths.haveMoved);
    EXPECT_EQ(GetPieces(u"stock"), (Pieces{{-50, 60}}));
    EXPECT_EQ(GetPieces(u"sub_stock"), (Pieces{{62, 100}}));
    // Each spindle ends up holding its own piece: the sub spindle is no longer a holder of the bar
    // but of the stock it took over.
    EXPECT_EQ(material.clamping.GetHolders(),
              (std::map<misc::vxstring, std::vector<misc::vxstring>>{{u"stock", {u"main_spindle"}},
                                                                     {u"sub_stock", {u"sub_spindle"}}}));
    const auto place = GetPart(u"stock").GetTransform();
    // The piece must not jump when it changes its owner: after the transforms are applied, it
    // stands where the bar stood.
    material.equipment.ApplyTransforms();
    EXPECT_EQ(GetPart(u"sub_stock").GetPlacement(), place);
}

/// The operation has the moves 3 and 4. When the simulation comes again, nothing is handed over again.
TEST_F(HandOver, WaitsUntilAllHasBeenCut)
{
    material.clamping.AddClampHolder(u"stock", u"main_spindle");
    material.clamping.AddClampHolder(u"stock", u"sub_spindle");
    // Only 2 fits, when the operation before is cut completely and this one not at all. It comes
    // last, because the sub stock stays filled from then on.
    for (const std::uint32_t lastVerified : {1U, 3U, 5U, 2U})
    {
        verification.lastNciNr = lastVerified;
        Run();
        EXPECT_EQ(GetPieces(u"sub_stock").empty(), lastVerified != 2) << lastVerified;
    }
}

TEST_F(HandOver, CutsOffWhatNobodyTakesOver)
{
    material.clamping.AddClampHolder(u"stock", u"main_spindle");
    // The bar keeps its two pieces while the state is 1. Raising it to 2 below is what lets the
    // cut take place.
    verification.bars.at(u"stock").state = 1;
    Run();
    EXPECT_EQ(GetPieces(u"stock").size(), 2U); // it isn't cut yet
    verification.bars.at(u"stock").state = 2;
    Run();
    EXPECT_EQ(GetPieces(u"stock"), (Pieces{{-50, 60}})) << "the chuck holds the bar";
    // With no second holder, the piece cut off is dropped rather than given to the other stock.
    EXPECT_EQ(GetPieces(u"sub_stock"), Pieces());
}

/// Both spindles hold the bar, of which loose pieces have come off.
TEST_F(HandOver, WaitsUntilTheBarIsCutThrough)
{
    material.clamping.AddClampHolder(u"stock", u"main_spindle");
    material.clamping.AddClampHolder(u"stock", u"sub_spindle");
    // The long piece reaches from one spindle to the other, so the bar still connects them
    // although there is a second piece.
    verification.bars.at(u"stock") = CutBar(2, {{-50, 1000}, {1010, 1020}});
    Run();
    EXPECT_EQ(GetPieces(u"sub_stock"), Pieces());
    // Now the two spindles hold different pieces. The one from 62 to 64 is held by neither and
    // must not go along.
    verification.bars.at(u"stock") = CutBar(3, {{-50, 60}, {62, 64}, {66, 1000}});
    Run();
    EXPECT_EQ(GetPieces(u"sub_stock"), (Pieces{{66, 1000}}));
}

/// Both spindles hold the bar when one of them goes away.
TEST_F(HandOver, GoesWithTheSpindleOnlyWhatIsCutOff)
{
    struct Case
    {
        const char* name;
        Pieces bar;
        std::vector<double> way; ///< of the sub spindle
        const char* told;
        bool goes;
    };
    const Pieces whole = {{-50, 1000}};
    const Pieces parted = {{-50, 60}, {62, 1000}};
    // Half a millimetre either way leaves both holders and gives no warning. Going on to 50 with a
    // whole bar gives the warning and costs one holder, while a parted bar lets its piece go
    // along.
    const Case cases[] = {
        {"a bar under tension", whole, {0, -0.5, 0.5, 0}, "", false},
        {"a bar that isn't cut off", whole, {0, 0.6, 1.2, 1.8, 50}, "warning 1500", false},
        {"a part", parted, {0, 0.6, 1.2, 1.8, 50}, "", true},
    };
    const auto place = GetPart(u"stock").GetTransform();
    for (const auto& [name, bar, way, told, goes] : cases)
    {
        SCOPED_TRACE(name);
        material.clamping.Rewind();
        material.clamping.AddClampHolder(u"stock", u"main_spindle");
        material.clamping.AddClampHolder(u"stock", u"sub_spindle");
        // The state equals the number of pieces: 1 for the whole bar and 2 for the parted one.
        verification.bars.at(u"stock") = CutBar(static_cast<std::uint32_t>(bar.size()), bar);
        static_cast<void>(host.simulation.listener.Take());
        // The spindle moves during the first operation; the handover is asked for only after the
        // second has been entered.
        Enter(0);
        for (const double value : way)
        {
            motion.ApplyAxisValue(u"Z2", value, true);
            EXPECT_TRUE(shell::WatchHeldParts(core, material.clamping, material.pieces, [] {}));
        }
        // The whole text is compared, so the warning has to come once, although the spindle goes
        // on moving after it.
        EXPECT_EQ(host.simulation.listener.Take(), told);
        EXPECT_EQ(material.clamping.GetHolders().at(u"stock").size(), *told == 0 ? 2U : 1U);
        Enter(1);
        Run();
        EXPECT_EQ(GetPieces(u"sub_stock"), (goes ? Pieces{{62, 1000}} : Pieces()));
        if (!goes)
            continue;
        material.equipment.ApplyTransforms();
        // The way ends at 50, so the piece has to stand 50 further along z than the bar did at the
        // start.
        EXPECT_EQ(GetPart(u"sub_stock").GetPlacement().GetTranslation(),
                  place.GetTranslation() + cadcam::vxTPoint3d<float>(0, 0, 50));
    }
}

/// Without jaws, mountings say what comes from where.
TEST_F(HandOver, FollowsTheMountings)
{
    auto& before = core.programme->operations->GetOperationAt(0)->mountings;
    auto& now = core.position.operation->mountings;
    before = {{u"workpiece_transform", u"first_part", false}};
    now = {{u"sub_workpiece_transform", u"second_part", false}};
    verification.bars.emplace(u"first_stock", CutBar(2, {{0, 10}, {20, 30}}));
    verification.bars.emplace(u"second_stock", CutBar(1, {}));
    // Comes after the mountings have been changed, so that the equipment takes them in.
    material.equipment.TakeProgramme();
    core.machine.GetMachineDefinition()->SetObjectsToClear({u"workpiece_transform", u"sub_workpiece_transform"});
    material.equipment.UpdateMountings(*core.position.operation, nullptr);
    Run();
    EXPECT_EQ(GetPieces(u"second_stock"), Pieces());
    // Without a source, nothing was handed over above. Now the stock comes from the part that the
    // operation before has mounted on this transform, and the piece from 20 to 30 goes.
    now.front().stockSource = u"workpiece_transform";
    // The source has to be sought in the operation before in the programme, not in the one from
    // which the simulation came.
    core.previousOperation = core.programme->operations->GetOperationAt(2); // from which the simulation has jumped back
    Run();
    EXPECT_EQ(GetPieces(u"second_stock"), (Pieces{{20, 30}}));
}

/// The sub spindle has taken over the part itself, with all that has been cut of it.
TEST_F(HandOver, LeavesAPartItsStock)
{
    core.programme->operations->GetOperationAt(0)->mountings = {{u"workpiece_transform", u"first_part", false}};
    auto& now = core.position.operation->mountings;
    // Both operations mount the same part, so source and destination have the same stock. It has
    // to keep both pieces, though a source is named.
    now = {{u"sub_workpiece_transform", u"first_part", true}};
    now.front().stockSource = u"workpiece_transform";
    verification.bars.emplace(u"first_stock", CutBar(2, {{0, 10}, {20, 30}}));
    material.equipment.TakeProgramme();
    core.machine.GetMachineDefinition()->SetObjectsToClear({u"workpiece_transform", u"sub_workpiece_transform"});
    material.equipment.UpdateMountings(*core.position.operation, nullptr);
    Run();
    EXPECT_EQ(GetPieces(u"first_stock"), (Pieces{{0, 10}, {20, 30}}));
}

} // namespace
