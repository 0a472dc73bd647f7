/*
 * Posts short programs of tool moves to simulated machines and checks the stock afterwards, often
 * by comparing the removed volume with one worked out by hand. MakeOperation bundles axes, moves
 * and tools, CutStock sets up machine and stock, and Run goes through the moves and returns the
 * records of the cuts; volume, mesh or reports are read after that. Places are values of the
 * machine's axes, so heights are written from Top, where the mill's tip meets the stock. Changes
 * to the machine go in through a function given to CutStock, while settings that influence cutting
 * are made between construction and Run.
 */
#include "CutStock.h"

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdWorkPiece.h>

#include <engines/verifier/core/VerifierException.h>

#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/tools/special/vxGenericSawingTool.h>
#include <cadcam/tools/turning/vxDiamondTurningTool.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>

#include <tests/rovan/shell/material/boxes.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <numbers>

using namespace tests;

namespace
{

/// The stock lies 100 by 80 by 48, its top at 108; the tool's tip stands at 420.
constexpr float Top = 108 - 420;
constexpr auto Metric = measures::vxUnitsFactory::Metric;

// The mill goes down at X -70, clear of the stock's end at -50, and leaves at 70. So the slot runs
// through the whole length, without round ends, and its volume is simply 100 * 10 * 10.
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
    // Only the third of the four moves removes material, yet there is one record for them all,
    // with the tag of the fourth.
    ASSERT_EQ(records.size(), 1U);
    EXPECT_EQ(records.front().tag, 4) << "the last cut tells that the stock has changed";
    EXPECT_EQ(records.front().contacts, 0U);

    // Nothing is waiting to be cut any more, so this call mustn't reach the verifier: the count
    // stays at the one call that Run has caused.
    stock.verification->ExecuteCuts();
    EXPECT_EQ(stock.simulation.shell.GetTimings().GetCuttingCallCount(), 1U) << "when there was something to cut";
}

// The end of an arc is not in the attribute but in the move that carries it; here are only the
// centre, the axis and whether the arc is a piece of a longer one.
misc::vxAutoPointer<vxExtendedMoveAttribute> MakeArc(const vxArcAttribute::Point& centre,
                                                     const vxArcAttribute::Point& axis, bool isPiece = false)
{
    const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
    arc->SetCenter(centre);
    arc->SetAxis(axis);
    arc->SetSubMove(isPiece);
    return arc;
}

// The tool goes down at (20, 0) and then round the origin, so a mill of 10 clears what lies
// between the radii 15 and 25. Arcs run counterclockwise about +Z: an end at (0, -20) means three
// quarters of a turn, not one.
TEST(vxRovanVerification, CutsArcsRound)
{
    constexpr float Deep = Top - 10;
    const auto around = [](bool isPiece = false) { return MakeArc({0, 0, 0}, {0, 0, 1}, isPiece); };
    // As a check, 2 * pi * 20 is the length of the path, and times 10 wide and 10 deep it gives
    // the same 12566 mm³.
    constexpr double Ring = std::numbers::pi * (25 * 25 - 15 * 15) * 10;
    // An open arc has half a disc of the mill beyond its start and another half beyond its end,
    // which make one whole mill together. A full circle has no such ends.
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
        {"half, ending further out", {{{-20.8F, 0, Deep}, false, around()}}, 1.02 * Ring / 2 + Mill},
    };
    for (const auto& [name, moves, volume] : cases)
    {
        SCOPED_TRACE(name);
        // Each case begins with the same plunge. It cuts a disc that the ring or the start of the
        // arc contains, so it adds nothing of its own to the expected volumes.
        std::vector<PostedMove> all = {{{20, 0, Top + 10}}, {{20, 0, Deep}}};
        all.insert(all.end(), moves.begin(), moves.end());
        CutStock stock("mill3", {MakeOperation({u"X", u"Y", u"Z"}, all, MakeEndMill(10))});
        stock.Run();
        EXPECT_NEAR(stock.GetCutVolume(), volume, 0.005 * volume);
    }
}

/// The table turns the part upright, and the mill goes into its side.
TEST(vxRovanVerification, CutsFromTheSide)
{
    // The mill starts 20 outside this side, goes 26 into it and returns on the same line, which
    // makes one hole of pi * 25 * 26 = 2042 mm³. The side is round, so the hole is a few mm³
    // smaller, well within the 30 allowed.
    constexpr float Side = 46 - 490; // of the round stock, from the tool's place
    const auto operation =
        MakeOperation({u"X", u"Y", u"Z", u"A", u"C"},
                      {{{0, -50, Side + 20, -90, 0}}, {{0, -50, Side - 26, -90, 0}}, {{0, -50, Side + 20, -90, 0}}},
                      MakeEndMill(10));
    CutStock stock("trunnion5", {operation});
    stock.Run();
    EXPECT_NEAR(stock.GetCutVolume(), std::numbers::pi * 5 * 5 * 26, 30);
}

/// Another mill hangs about the first one, twice as wide.
void AddSecondTool(Simulation& simulation)
{
    // The name must be "second", since the operation's tool, the lookup for Exclude and the names
    // in the records are all matched by it.
    const misc::vxAutoPointer<rovan::mkdKinematicObject> place = misc::MakeAutoPointer<rovan::mkdHeldTool>(
        u"second", MakeEndMill(20), 0.1, misc::vxstring(), rovan::mkdHeldTool::Appearances{}, Metric, true);
    rovan::vxRovanMachDef& machine = *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    const auto mount = machine.GetKinematicObject(u"tool_transform");
    // The definition and the kinematics processor are each told of the new object, with the same
    // parent. One call does not stand for the other.
    machine.AddObject(place, mount);
    simulation.shell.GetKinematicsProcessor().AddObject(place, mount);
}

// Both mills hang at the same mount and go along the same line, 30 deep. The wide one covers the
// whole path of the narrow one, so together they cut 100 * 20 * 30 = 60000 mm³ and not the sum of
// both.
TEST(vxRovanVerification, CutsWithAllToolsThatHaveAJob)
{
    constexpr double Narrow = 100 * 10 * 30;
    constexpr double Wide = 2 * Narrow;
    const struct
    {
        const char* name;
        bool isExcluded;
        vxRovanCADCAMInputOperation::ToolJobs jobs;
        double volume;
        // A tool without a job still moves with the machine. In the last case the wide mill
        // therefore runs into the stock without cutting it, which leaves the narrow slot and a
        // contact of its edge.
        std::uint32_t contacts;
    } cases[] = {{"both", false, {}, Wide, 0},
                 {"one is taken out", true, {}, Narrow, 0},
                 {"one has no job", false, {{u"tool", u"workpiece"}}, Narrow, CutRecord::Edge}};
    for (const auto& [name, isExcluded, jobs, volume, contacts] : cases)
    {
        SCOPED_TRACE(name);
        auto operation = MakeOperation(
            {u"X", u"Y", u"Z"},
            {{{-70, 0, Top - 30}}, {{70, 0, Top - 30}}},
            {cadcam::vxEnrichedTool(MakeEndMill(10), u"tool"), cadcam::vxEnrichedTool(MakeEndMill(20), u"second")});
        // An empty list lets every tool cut, as the first case shows. As soon as there is a list,
        // a tool that isn't in it has no job.
        operation.SetToolJobs(jobs);
        CutStock stock("mill3", {operation}, 0.5F, AddSecondTool);
        if (isExcluded)
            stock.GetObject<rovan::mkdHeldTool>(u"second")->Exclude();
        stock.BeginOperation();
        std::uint32_t found = 0;
        for (const CutRecord& record : stock.Run())
        {
            // Contacts are bits, gathered over all records, because a contact may be told in any
            // one of them. The line below makes sure that it is the second tool's and not that of
            // the mill which is cutting rightly.
            found |= record.contacts;
            EXPECT_TRUE(record.contacts == 0 || stock.verification->GetToolNames().at(record.tool) == u"second");
        }
        EXPECT_NEAR(stock.GetCutVolume(), volume, 0.005 * volume);
        EXPECT_EQ(found, contacts);
    }
}

/// On the stock, and as far above it as the longest tool reaches.
TEST(vxRovanVerification, AddsMaterial)
{
    // The nozzle is a mill of 10 whose edge is 4 long, so a move lays down a track 10 wide and 4
    // high.
    cadcam::vxEnrichedTool nozzle(MakeEndMill(10, 4), u"tool");
    nozzle.SetAdditive(true);
    for (const float z : {Top, Top + 40})
    {
        SCOPED_TRACE(z);
        // With its tip at 420, far above the stock, this mill cuts nothing, so the volume is that
        // of the second operation alone.
        const auto milling = MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, 0}}}, MakeEndMill(10));
        // Only the first stretch, from X -30 to 30, adds material. The two rapid moves that follow
        // must add none, although one of them starts at the same height.
        const auto adding = MakeOperation(
            {u"X", u"Y", u"Z"}, {{{-30, 0, z}}, {{30, 0, z}}, {{30, 30, z}, true}, {{-30, 30, 0}, true}}, {nozzle});
        CutStock stock("mill3", {milling, adding});
        stock.Run();
        // Added material counts as a negative cut volume: 60 * 10 for the track and a disc of the
        // nozzle for its ends, 4 high, are 2714 mm³.
        EXPECT_NEAR(-stock.GetCutVolume(), (60 * 10 + std::numbers::pi * 5 * 5) * 4, 60);
        const rovan::VerifiedStock::Box added = stock.verification->GetAdditions();
        // The track is 60 + 10 = 70 long. The box has to hold all of it but may have some margin,
        // as long as it stays below 90.
        EXPECT_GE(added.GetSizeX(), 70);
        EXPECT_LT(added.GetSizeX(), 90);
    }
}

/// The other one stands beside it in the machine.
TEST(vxRovanVerification, AddsMaterialOnlyToTheStockOfTheJob)
{
    const auto addOtherPart = [](Simulation& simulation)
    {
        rovan::vxRovanMachDef& machine = *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
        const misc::vxAutoPointer<rovan::mkdKinematicObject> place =
            misc::MakeAutoPointer<rovan::mkdCoordinateTransform>(u"other_place", Metric);
        const auto add = [&](const misc::vxAutoPointer<rovan::mkdKinematicObject>& object, const auto& parent)
        {
            machine.AddObject(object, parent);
            simulation.shell.GetKinematicsProcessor().AddObject(object, parent);
        };
        const auto block = MakeBox(-10, 10, -10, 10, 0, 10);
        // The place comes first, as the part and the stock below name it as their parent.
        add(place, machine.GetKinematicObject(u"Y"));
        add(misc::MakeAutoPointer<rovan::mkdWorkPiece>(u"other", block, misc::vxstring(), Metric), place);
        add(misc::MakeAutoPointer<rovan::mkdStockGeometry>(u"other_stock", block, misc::vxstring(), Metric), place);
    };
    cadcam::vxEnrichedTool nozzle(MakeEndMill(10, 4), u"tool");
    nozzle.SetAdditive(true);
    using Jobs = vxRovanCADCAMInputOperation::ToolJobs;
    // Without jobs, or with one on the usual part, the track goes to this stock. With a job on the
    // other part the same moves must leave this stock as it is.
    for (const auto& [jobs, isAdded] : {std::pair(Jobs{}, true),
                                        std::pair(Jobs{{u"tool", u"workpiece"}}, true),
                                        std::pair(Jobs{{u"tool", u"other"}}, false)})
    {
        auto adding = MakeOperation({u"X", u"Y", u"Z"}, {{{-30, 0, Top}}, {{30, 0, Top}}}, {nozzle});
        adding.SetToolJobs(jobs);
        CutStock stock("mill3", {adding}, 0.5F, addOtherPart);
        stock.Run();
        // A whole track would be (60 * 10 + pi * 25) * 4 = 2714 mm³, so 1000 tells clearly whether
        // it is there, whatever the cells round off.
        EXPECT_EQ(-stock.GetCutVolume() > 1000, isAdded)
            << (jobs.empty() ? "no job" : jobs.front().objectName.ToAscii());
    }
}

/// Its holder reaches 5 mm into the side of the stock, and 6 mm deep.
TEST(vxRovanVerification, RemovesWhatTheHolderOfANozzleHits)
{
    // At X -60 the nozzle itself reaches only to -55 and stays clear of the stock at -50. So all
    // that is removed is the holder's work, while the track is laid beside the stock.
    cadcam::vxEnrichedTool nozzle(MakeEndMill(10, 4), u"tool");
    nozzle.SetAdditive(true);
    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"}, {{{-60, -30, Top - 30}}, {{-60, 30, Top - 30}}}, {nozzle})});
    EXPECT_EQ(stock.Run().front().contacts, CutRecord::Holder);
    constexpr double Added = (60 * 10 + std::numbers::pi * 5 * 5) * 4;
    // The holder reaches from -60 to -45, so its radius is 15, and the stock's side is 10 from its
    // middle. What it leaves beyond the ends of its path is one segment: 225 * acos(10 / 15) - 10
    // * sqrt(125) = 77.4.
    constexpr double Removed = (60 * 5 + 77.5) * 6;
    // About 2265 mm³ removed less 2714 added gives -449: the stock has grown, even though
    // something was cut off it.
    EXPECT_NEAR(stock.GetCutVolume(), Removed - Added, 60);
}

// Forty steps of 0.05 mm, each a fifth of the wire's width, go 1 mm along X and then 1 mm along Y.
// If steps were joined into one line across the corner, its length would be 1.41 instead of 2, and
// the volume about 1.6 instead of 2.2 mm³.
TEST(vxRovanVerification, CutsCornersInShortMovesOfAWire)
{
    std::vector<PostedMove> moves = {{{-120, 0, -60}}};
    for (int i = 1; i <= 20; ++i)
        moves.push_back({{-120 + 0.05F * static_cast<float>(i), 0, -60}});
    for (int i = 1; i <= 20; ++i)
        moves.push_back({{-119, 0.05F * static_cast<float>(i), -60}});
    const Tool wire = misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 180, Metric, true);
    CutStock stock("wireedm",
                   {MakeOperation({u"X", u"Y", u"Z"}, moves, wire)},
                   0.05F,
                   WithStock(MakeBox(-125, -115, -5, 5, 0, 4)));
    stock.Run();
    // The path is 2 long and 0.25 wide, and half a wire at each end adds pi * 0.125 * 0.125, about
    // 0.05. The stock is 4 high.
    EXPECT_NEAR(stock.GetCutVolume(), (2 * 0.25 + 0.05) * 4, 0.02);
}

/// By themselves, the cells of a stock of 2 m would be 2 mm wide.
TEST(vxRovanVerification, SeesWhatThinToolsCut)
{
    constexpr const char* Warning = "warning 1500";
    constexpr double Tip = 0.2;
    // The engraver widens by this much per mm of height on either side, the tangent of 30 degrees.
    // At a depth of 5 its groove is 0.2 + 2 * 5 * 0.577 = 5.97 wide at the top.
    constexpr double Slope = 1 / std::numbers::sqrt3;
    // The radius goes from 0.1 at the tip to 2.99 at the surface, so a cone cut off at the tip
    // holds pi * 5 / 3 * (2.99² + 2.99 * 0.1 + 0.1²), about 48 mm³.
    constexpr double Ends = 48; // half a cone each
    const struct
    {
        const char* name;
        Tool tool;
        bool warns;
        // The groove's section is a trapezium, 5 high, with a mean width of Tip + 5 * Slope. The
        // mills leave a plain slot, with one disc for both ends.
        double volume;
    } cases[] = {{"thin", MakeEndMill(1), false, (40 + std::numbers::pi / 4) * 5},
                 {"too thin", MakeEndMill(0.2), true, 0},
                 {"thin only at the tip", MakeEngraver(Tip), false, 40 * 5 * (Tip + 5 * Slope) + Ends}};
    for (const auto& [name, tool, warns, volume] : cases)
    {
        SCOPED_TRACE(name);
        CutStock stock("mill3",
                       {MakeOperation({u"X", u"Y", u"Z"}, {{{-20, 0, Top - 5}}, {{20, 0, Top - 5}}}, tool)},
                       0,
                       WithStock(MakeBox(-1000, 1000, -50, 50, 60, 108)));
        // The warning has to be there once the stock is set up, before anything is cut.
        EXPECT_EQ(stock.simulation.listener.Take().find(Warning) != std::string::npos, warns);
        // A tool too thin for the cells may cut anything or nothing, so its volume of 0 in the
        // table is never compared.
        if (warns)
            continue;
        stock.Run();
        EXPECT_NEAR(stock.GetCutVolume(), volume, 0.05 * volume);
    }
}

/// Along a row of grooves. The cells would be 0.1 mm wide.
TEST(vxRovanVerification, SeesFineEngraving)
{
    constexpr double Slope = 1 / std::numbers::sqrt3;
    const struct
    {
        // Each groove is 6 long with a pointed section of Slope * depth², and its two ends make
        // one cone. Ten of them hold 38 mm³ at a depth of 1, but only 0.056 at 0.04 and 0.008 at
        // 0.015.
        float depth;
        bool isLost;
        bool hasSmallerCells;
    } cases[] = {{0.015F, true, true}, {0.04F, false, true}, {1, false, false}};
    for (const auto& [depth, isLost, hasSmallerCells] : cases)
    {
        SCOPED_TRACE(depth);
        std::vector<PostedMove> moves;
        for (int i = 0; i < 10; ++i)
        {
            // The spacing is no multiple of the cells' 0.1 mm: each groove lies 0.03 further on
            // within a cell than the one before. So the result doesn't depend on one lucky place
            // between the cells.
            const float x = 3.03F * static_cast<float>(i) - 15;
            for (const auto& [y, z, isRapid] :
                 {std::tuple(-3, 2.0F, true), {-3, -depth, false}, {3, -depth, false}, {3, 2.0F, true}})
                moves.push_back({{x, static_cast<float>(y), Top + z}, isRapid});
        }
        CutStock stock("mill3",
                       {MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEngraver())},
                       0,
                       WithStock(MakeBox(-50, 50, -5, 5, 104, 108)));
        const float usual = 0.002F; // a fiftieth of the cells
        // The factor of 0.99 keeps a tolerance that is merely rounded differently from counting as
        // a smaller one.
        EXPECT_EQ(stock.verification->GetVerifier()->GetTolerance() < 0.99F * usual, hasSmallerCells);
        stock.Run();
        EXPECT_EQ(stock.verification->HasLostCuts(), isLost);
        const double volume = 10 * Slope * depth * depth * (6 + std::numbers::pi / 3 * Slope * depth);
        // Where cuts are lost, the volume may be anything from nothing to twice the expected one;
        // elsewhere it has to be within 5 percent.
        EXPECT_NEAR(stock.GetCutVolume(), volume, (isLost ? 1 : 0.05) * volume);
    }
}

/// Half round, on its own arc or as the table turns.
TEST(vxRovanVerification, CutsRoundWithAWire)
{
    // Half a circle with a radius of 5 is pi * 5 long, the wire is 0.4 wide, and half a wire at
    // each end makes one disc. Times the height of 4 that is 25.6 mm³.
    constexpr double Slot = (std::numbers::pi * 5 * 0.4 + std::numbers::pi * 0.2 * 0.2) * 4;
    const Tool wire = misc::MakeAutoPointer<cadcam::vxWireTool>(0.4, 180, Metric, true);
    const auto arc = MakeArc({0, 0, 0}, {0, 0, 1});
    const struct
    {
        const char* machine;
        // In the first case the wire goes along the arc. In the second it stays at X 5 while C
        // turns the stock by 180 degrees, which must leave the same slot.
        vxRovanCADCAMInputOperation operation;
    } cases[] = {{"wireedm", MakeOperation({u"X", u"Y", u"Z"}, {{{5, 0, -60}}, {{-5, 0, -60}, false, arc}}, wire)},
                 {"trunnion5",
                  MakeOperation({u"X", u"Y", u"Z", u"A", u"C"}, {{{5, 0, -501, 0, 0}}, {{5, 0, -501, 0, 180}}}, wire)}};
    for (const auto& [machine, operation] : cases)
    {
        SCOPED_TRACE(machine);
        CutStock stock(machine, {operation}, 0.1F, WithStock(MakeBox(-8, 8, -8, 8, 0, 4)));
        stock.Run();
        EXPECT_NEAR(stock.GetCutVolume(), Slot, 0.01 * Slot);
    }
}

/// With an insert, from the end of the bar towards the chuck.
TEST(vxRovanVerification, TurnsABar)
{
    const auto insert = cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxDiamondTurningTool>(Metric), u"tool");
    constexpr float Radius = 25 - 290; // of the corner's centre, from the tool's place
    CutStock stock("millturn", {MakeOperation({u"X", u"Z"}, {{{Radius, -250}}, {{Radius, -310}}}, {insert})});
    stock.verification->SetTurningSpindleMode(1);
    stock.Run();
    double radius = 0;
    const auto left = stock.verification->GetMesh();
    for (const auto& point : left->GetPoints())
        if (point.z > 95 - 60)
            radius = std::max(radius, std::hypot(double{point.x}, double{point.y}));
    // The corner's centre goes along at 25 and the bar is left with 24, as the corner reaches 1
    // further in.
    EXPECT_NEAR(radius, 24, 0.05);
    EXPECT_EQ(stock.verification->GetAxis(), rovan::VerifiedStock::Axis::Z);
}

/// Through the part, which reaches from 65 to 105, and beside it.
TEST(vxRovanVerification, ReportsGougesWithTheirMoves)
{
    // The slot's floor lies at 108 - 20 = 88, which is 17 below the part's top at 105, so the mill
    // goes deep into the part.
    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"}, {{{-70, 0, Top - 20}}, {{70, 0, Top - 20}}}, MakeEndMill(10))});
    stock.Run();
    rovan::vxRovanVerification& verification = *stock.verification;
    verification.SetDeviationThreshold(1);
    EXPECT_THAT(
        [&] { verification.SetDeviationThreshold(-1); },
        Raises(0, u"Please use values equal or greater than zero as Relative Threshold for Gouge&Excess Report"));

    vxRovanDeviationReport gouges;
    verification.AppendGougeReport(gouges);
    ASSERT_EQ(gouges.items.size(), 1U);
    const vxRovanDeviation& gouge = gouges.items.front();
    // Gouges have negative sizes, so this one is more than the threshold of 1 deep.
    EXPECT_LT(gouge.size, -1);
    EXPECT_EQ(gouge.nciNumber, 2);
    EXPECT_EQ(gouge.toolNumber, 7U);
    EXPECT_EQ(gouge.chunkIndex, vxRovanDeviation::None);
    // The second move ends at X 70. There the table has carried the stock by 70 the other way, and
    // the gouge with it.
    EXPECT_NEAR(gouge.machinePosition.x - gouge.position.x, -70, 1e-3) << "the table carries the stock";

    vxRovanDeviationReport excesses;
    verification.AppendExcessReport(excesses);
    EXPECT_EQ(excesses.items.size(), 1U) << "only the walls of the slot are of a move";
    verification.SetReportToollessDeviations(true);
    // The report is appended to and keeps its item from above. With the limit of 2 for this call
    // it comes to 1 + 2 = 3.
    verification.SetMaxExcessCount(2);
    verification.AppendExcessReport(excesses);
    EXPECT_EQ(excesses.items.size(), 3U);
}

/// Gouges and excess are looked for at once, so what was asked for one mustn't tell in the other.
TEST(vxRovanVerification, ReportsTheSameGougesWhateverWasAskedBefore)
{
    const auto findWorst = [](bool hasAskedBefore)
    {
        CutStock stock(
            "mill3",
            {MakeOperation({u"X", u"Y", u"Z"}, {{{-70, -5, Top - 2.7F}}, {{70, 0, Top - 10.7F}}}, MakeEndMill(18))},
            0.7F);
        stock.Run();
        vxRovanDeviationReport excesses;
        // A threshold of 5 for the excess is much coarser than the 0.7 used for the gouges below.
        // If anything found with it were kept, the gouges would come out differently.
        stock.verification->SetDeviationThreshold(5);
        if (hasAskedBefore)
            stock.verification->AppendExcessReport(excesses);
        stock.verification->SetDeviationThreshold(0.7F);
        vxRovanDeviationReport gouges;
        stock.verification->AppendGougeReport(gouges);
        return gouges.items.at(0).size;
    };
    // Both runs do the same cuts, so the sizes have to be equal to the last bit. Without any
    // gouge, at(0) throws instead of letting two empty reports agree.
    EXPECT_EQ(findWorst(true), findWorst(false));
}

TEST(vxRovanVerification, StartsAgainWithTheUncutStock)
{
    const auto operation =
        MakeOperation({u"X", u"Y", u"Z"}, {{{-70, 0, Top - 10}}, {{70, 0, Top - 10}}}, MakeEndMill(10));
    CutStock stock("mill3", {operation});
    // Kept to compare pointers: after Release the stock must have this very mesh again, not just
    // one of the same shape.
    const rovan::TargetGroup::Mesh uncut = stock.group.stock->GetMesh();
    rovan::vxRovanVerification& verification = *stock.verification;
    stock.Run();
    const double left = GetVolume(*verification.GetMesh());
    stock.simulation.shell.GetShownStocks().ShowCutStock(*stock.group.stock, verification.GetMesh());

    // With true, the verification goes on with what has been cut so far; with false, it begins
    // with the whole stock again.
    verification.Reinitialize(true);
    EXPECT_NEAR(GetVolume(*verification.GetMesh()), left, 1e-3);
    verification.Reinitialize(false);
    EXPECT_NEAR(GetVolume(*verification.GetMesh()), GetVolume(*uncut), 1);

    // The cut stock is shown again so that Release has something to take back: the mesh, the
    // handle and the wish to cut all have to go.
    stock.simulation.shell.GetShownStocks().ShowCutStock(*stock.group.stock, verification.GetMesh());
    verification.Release();
    EXPECT_EQ(stock.group.stock->GetMesh(), uncut);
    EXPECT_EQ(stock.group.stock->GetStockHandle(), nullptr);
    EXPECT_FALSE(verification.IsCuttingWanted());
}

/// The operation begins with the tool in the stock.
TEST(vxRovanVerification, CutsNothingWhenAToolIsTakenOut)
{
    // As the mill goes out, model 1 leaves the stock whole, while model 3 takes away the space in
    // which the mill stood, pi * 25 * 10 = 785 mm³. The contact is the same for both.
    for (const auto& [model, volume] : {std::pair(1U, 0.0), std::pair(3U, std::numbers::pi * 5 * 5 * 10)})
    {
        CutStock stock(
            "mill3",
            {MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, Top - 10}}, {{0, 0, Top + 10}, true}}, MakeEndMill(10))});
        stock.verification->SetWorkpieceModel(model);
        const std::vector<CutRecord> records = stock.Run();
        EXPECT_NEAR(stock.GetCutVolume(), volume, 5) << "model " << model;
        ASSERT_EQ(records.size(), 1U);
        EXPECT_EQ(records.front().contacts, CutRecord::Edge) << "which is told all the same";
    }
}

/// Finer cells are a proposal.
TEST(vxRovanVerification, LeavesThePrecisionToWhoHearsOfTheStart)
{
    struct Chooser final : vxRovanPluginNotificationHandler
    {
        void OnVerificationStarted(vxRovanVerifier* verifier, unsigned long long /*index*/) override
        {
            // The proposal has to be read first, since the next line replaces it.
            proposed = verifier->GetPrecision();
            verifier->SetPrecision(2);
        }
        float proposed = 0;
    } chooser;
    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, Top}}, {{1, 0, Top}}}, MakeEndMill(10))},
                   1,
                   WithStock(MakeBox(-100, 100, -100, 100, 98, 108)));
    ASSERT_TRUE(stock.verification->EnsurePrecisionAdjuster(u"none.ini"));
    // The handler is only borrowed, so it must live until it is removed below. It joins after the
    // stock was set up, which is why the verification is started once more for it to hear.
    stock.simulation.shell.GetNotificationDispatcher().AddHandler(
        misc::Borrow<vxRovanPluginNotificationHandler>(&chooser));
    stock.verification->Reinitialize(false);
    // A precision of 1 was asked for and something finer was proposed, but the 2 that the handler
    // has set is what remains.
    EXPECT_LT(chooser.proposed, 1);
    EXPECT_EQ(stock.verification->GetVerifier()->GetPrecision(), 2);
    stock.simulation.shell.GetNotificationDispatcher().RemoveHandler(
        misc::Borrow<vxRovanPluginNotificationHandler>(&chooser));
}

/// Collisions are looked for with the larger stock, not with what was left of the smaller one.
TEST(vxRovanVerification, ShowsALoadedStock)
{
    const TemporaryFolder folder;
    const misc::vxstring file((folder.Path() / "stock").string().c_str());
    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"}, {{{-70, 0, Top - 10}}, {{70, 0, Top - 10}}}, MakeEndMill(10))});
    rovan::vxRovanVerification& verification = *stock.verification;
    const double uncut = GetVolume(*verification.GetMesh());
    // Saved before Run, so the file holds the whole stock, while the one shown later has a slot.
    verification.GetVerifier()->SaveWorkpieceFile(file);
    stock.Run();
    stock.simulation.shell.GetShownStocks().ShowCutStock(*stock.group.stock, verification.GetMesh());
    // A loaded stock must bring a new version with it, or whoever goes by the version would stay
    // with the cut one.
    const std::uint32_t version = stock.group.stock->GetStockHandleVersion();
    verification.LoadStock(file);
    EXPECT_NEAR(GetVolume(*stock.group.stock->GetMesh()), uncut, 1e-3);
    EXPECT_NE(stock.group.stock->GetStockHandleVersion(), version);
}

/// In cells that are too small for it.
TEST(vxRovanVerification, KeepsItsStockWhenItRefusesAnother)
{
    const TemporaryFolder folder;
    const misc::vxstring file((folder.Path() / "stock").string().c_str());
    const rovan::TargetGroup::Mesh inches = MakeBox(-2, 2, -1, 1, 2, 4);
    inches->SetUnits(measures::vxUnitsFactory::Inch, true);
    const vxRovanVerifierHandle saved;
    saved->SetPrecision(0.05F);
    saved->SetStockModel(inches, 0);
    saved->SaveWorkpieceFile(file);

    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"}, {{{-70, 0, Top - 10}}, {{70, 0, Top - 10}}}, MakeEndMill(10))});
    stock.Run();
    const double left = GetVolume(*stock.verification->GetMesh());
    // The precision is changed after the cut, so the stock in use is not touched by it; only
    // loading has to work with it, and fails.
    stock.verification->GetVerifier()->SetPrecision(1e-5F);
    EXPECT_THROW(stock.verification->LoadStock(file), misc::vxException);
    ASSERT_TRUE(stock.verification->IsActive());
    // Compared exactly, since a refused file must leave the stock as it was, not make it anew.
    EXPECT_EQ(GetVolume(*stock.verification->GetMesh()), left);
}

/// Where all cuts come from above, the edge cuts nothing on its way up.
TEST(vxRovanVerification, KeepsTheCuttingPartsThatTheHostHasChosen)
{
    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, Top - 10}}, {{0, 0, Top}, true}}, MakeEndMill(10))});
    stock.verification->SetWorkpieceModel(1);
    // The two parts are given different values, so a reset of both to the same one during Run
    // would show in the checks below.
    stock.verification->GetVerifier()->SetCutParts({.edge = true, .holder = false});
    stock.Run();
    EXPECT_TRUE(stock.verification->GetVerifier()->GetToolPartFlagsA().edge);
    EXPECT_FALSE(stock.verification->GetVerifier()->GetToolPartFlagsA().holder);
    EXPECT_NEAR(stock.GetCutVolume(), 0, 1e-3);
}

TEST(vxRovanVerification, LoadsAStockInItsOwnSize)
{
    const TemporaryFolder folder;
    const misc::vxstring file((folder.Path() / "stock").string().c_str());
    const rovan::TargetGroup::Mesh inches = MakeBox(-2, 2, -1, 1, 2, 4);
    // The numbers stay and count as inches from here on: 4 by 2 by 2 are 16 cubic inches, which
    // loading has to turn into 262193 mm³.
    inches->SetUnits(measures::vxUnitsFactory::Inch, true);
    const vxRovanVerifierHandle saved;
    saved->SetPrecision(0.05F);
    saved->SetStockModel(inches, 0);
    saved->SaveWorkpieceFile(file);

    CutStock stock("mill3", {MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, Top}}, {{1, 0, Top}}}, MakeEndMill(10))});
    stock.verification->LoadStock(file);
    EXPECT_NEAR(GetVolume(*stock.verification->GetMesh()), 16 * 25.4 * 25.4 * 25.4, 100);
    EXPECT_EQ(stock.verification->GetMesh()->GetUnits(), Metric);
}

/// As a machine has one whose stock is what an earlier job has left. That job had more moves.
TEST(vxRovanVerification, BeginsWithASavedStock)
{
    const TemporaryFolder folder;
    const auto file = [&](const char* name) { return misc::vxstring((folder.Path() / name).string().c_str()); };
    const auto operation =
        MakeOperation({u"X", u"Y", u"Z"}, {{{-70, 20, Top - 20}}, {{70, 20, Top - 20}}}, MakeEndMill(10));
    const vxRovanVerifierHandle saved;
    saved->SetPrecision(0.5F);
    saved->SetStockModel(MakeBox(-50, 50, -40, 40, 60, 108), 0);
    saved->SetTools({{MakeEndMill(10), 1}});
    // The operation below has two moves, so a tag of 500 fits none of them. A gouge in this slot
    // can't be assigned to a move and mustn't end up with a wrong one.
    saved->SetCutTag(500);
    // These are places in the stock itself, not values of axes: 88 is 20 below its top. The slot
    // lies at Y -20, and the operation cuts its twin at Y 20.
    saved->Cut({-70, -20, 88}, {70, -20, 88});
    // Cuts are collected until this call, so it has to come before the stock is saved.
    static_cast<void>(saved->ExecuteCuts());
    saved->SaveWorkpieceFile(file("part.wp"));

    CutStock stock("mill3",
                   {operation},
                   0.5F,
                   [&](Simulation& simulation)
                   {
                       const auto& objects = simulation.shell.GetKinematicsProcessor().GetObjectMap();
                       // The mesh is empty and names part.stl, which doesn't exist; beside it
                       // there is just part.wp. The shape can therefore only come from the saved
                       // stock.
                       const auto none = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Metric);
                       for (const char16_t* name : {u"stock", u"initialstock"})
                           rovan::vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(name, objects)
                               ->SetMesh(none, file("part.stl"));
                   });
    stock.Run();
    // Of 384000 mm³ each of the two jobs has taken 20000, which leaves 344000.
    EXPECT_NEAR(GetVolume(*stock.verification->GetMesh()), 100 * 80 * 48 - 2 * 100 * 10 * 20, 200);
    stock.verification->SetDeviationThreshold(1);
    vxRovanDeviationReport gouges;
    stock.verification->AppendGougeReport(gouges);
    EXPECT_EQ(gouges.items.size(), 1U) << "the other slot is of no move";
}

/// A bar with a radius of 33 mm, which its spindle turns about another line, and a round insert that goes along it.
class TurnedBar : public CutStock
{
public:
    static constexpr double Radius = 33;
    static constexpr double End = 82;
    static constexpr double InsertRadius = 3;
    static constexpr float InsertPlace = 38; ///< from the middle of the bar
    static constexpr float Last = 30;        ///< to where the insert comes along the bar

    // The insert starts at 100, which is 18 in front of the bar's end, and stops at Last.
    // changeSpindle gets the axis C1 while the machine is being set up, so the verification starts
    // with the changed spindle.
    explicit TurnedBar(const std::function<void(rovan::mkdRotationalAxis&)>& changeSpindle)
        : CutStock("millturn",
                   {MakeOperation({u"X", u"Z"},
                                  {{{InsertPlace - 290, 100 + 60 - 400}}, {{InsertPlace - 290, Last + 60 - 400}}},
                                  {MakeInsert()})},
                   0.5F,
                   [&](Simulation& simulation)
                   {
                       changeSpindle(*rovan::vxRovanMachDef::GetObject<rovan::mkdRotationalAxis>(
                           u"C1", simulation.shell.GetKinematicsProcessor().GetObjectMap()));
                   })
    {
        verification->SetTurningSpindleMode(1);
    }

private:
    static cadcam::vxEnrichedTool MakeInsert()
    {
        const cadcam::InsertBody body{cadcam::vxRoundTurningTool(Metric).GetHolder(), 3};
        return cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(body, 2 * InsertRadius),
                                      u"tool");
    }
};

/// How much of a disc lies outside another one, whose edge crosses its own.
double GetCrescent(double radius, double other, double distance)
{
    // The area that both discs share is cut in two by the line through their crossing points, and
    // each half is a segment of one disc. The edges must really cross, or acos gets a value beyond
    // 1, and the distance must not be 0. A negative height is fine and gives the larger segment:
    // with 33, 31 and 4 the line is 18 from the first middle and -14 from the second.
    const auto getSegment = [](double r, double height) // beyond a line so far from its middle
    { return r * r * std::acos(height / r) - height * std::sqrt(r * r - height * height); };
    const double toLine = (distance * distance + radius * radius - other * other) / (2 * distance);
    return std::numbers::pi * radius * radius - getSegment(radius, toLine) - getSegment(other, distance - toLine);
}

/// As when it was modelled beside the spindle's axis.
TEST(vxRovanVerification, TurnsAStockAboutItsSpindle)
{
    constexpr float Centre = 4;
    // The insert is 38 from the bar's middle but only 34 from the spindle's line, as that lies 4
    // nearer to it.
    constexpr double Gap = TurnedBar::InsertPlace - Centre;
    TurnedBar bar([](rovan::mkdRotationalAxis& spindle) { spindle.SetRotationCenter({Centre, 0, 0}); });
    bar.Run();

    // Turning leaves a disc of 34 - 3 = 31 about the spindle. What the bar has outside it is cut
    // away, over a length of 82 - 30 = 52.
    double expected =
        GetCrescent(TurnedBar::Radius, Gap - TurnedBar::InsertRadius, Centre) * (TurnedBar::End - TurnedBar::Last);
    // The insert is round and cuts up to 3 beyond its centre, less and less deep. That end is
    // summed in slices of 0.003, each taken at its middle, where the radius left grows from 31 to
    // 34.
    constexpr int Steps = 1000; // the round end
    for (int i = 0; i < Steps; ++i)
    {
        const double along = (i + 0.5) / Steps * TurnedBar::InsertRadius;
        const double left = Gap - std::sqrt(TurnedBar::InsertRadius * TurnedBar::InsertRadius - along * along);
        // From 37 on the disc would contain the whole bar: nothing is cut there, and GetCrescent
        // would have no crossing edges.
        if (left < TurnedBar::Radius + Centre)
            expected += GetCrescent(TurnedBar::Radius, left, Centre) * TurnedBar::InsertRadius / Steps;
    }
    EXPECT_NEAR(bar.GetCutVolume(), expected, 0.01 * expected);
}

/// Verifiers can't do that, and a wrong shape would look right.
TEST(vxRovanVerification, RefusesToTurnAStockAboutAnInclinedLine)
{
    // The tilt is under 6 degrees. Setting up the bar goes well all the same; it is Run that has
    // to throw and leave the verification inactive.
    TurnedBar bar([](rovan::mkdRotationalAxis& spindle) { spindle.SetDirection({0.1F, 0, 1}); });
    EXPECT_ANY_THROW(bar.Run());
    EXPECT_FALSE(bar.verification->IsActive());
}

/// A machine may have several.
TEST(vxRovanVerification, NamesAStockThatIsNotClosed)
{
    const rovan::TargetGroup::Mesh box = MakeBox(-50, 50, -40, 40, 60, 108);
    auto triangles = box->GetTriangles();
    // One triangle less leaves a hole in the box.
    triangles.pop_back();
    const auto open = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(box->GetPoints(), triangles, box->GetUnits());
    const auto operation = MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, Top}}, {{1, 0, Top}}}, MakeEndMill(10));
    // The constructor itself has to throw, and the message ends with the name of the object whose
    // mesh is open.
    EXPECT_THAT([&] { CutStock("mill3", {operation}, 0.5F, WithStock(open)); },
                Raises(verifier::codes::OpenStock, u"This stock can't be cut: stock"));
}

/// A saw of which only the thickness is known can't cut. That shows when its cuts are made, or when a piece of a move
/// follows.
TEST(vxRovanVerification, IsInactiveWhenACutIsMissing)
{
    const Tool saw = misc::MakeAutoPointer<cadcam::vxGenericSawingTool>();
    // In the first way the cuts of the whole program are made. In the second a move is cut, and
    // then a piece of it is asked for, which can't go on from a cut that has failed.
    const std::function<void(CutStock&)> ways[] = {[](CutStock& stock) { stock.Run(); },
                                                   [](CutStock& stock)
                                                   {
                                                       stock.simulation.shell.GoToNextMove();
                                                       stock.CutMove();
                                                       const auto& move = *stock.simulation.shell.GetPosition().move;
                                                       stock.verification->CutMove({.move = move, .position = 2.5});
                                                   }};
    for (const auto& go : ways)
    {
        CutStock stock("mill3",
                       {MakeOperation({u"X", u"Y", u"Z"}, {{{0, 0, Top}}, {{0, 0, Top - 1}}}, MakeEndMill(10))});
        const rovan::TargetGroup::Mesh uncut = stock.group.stock->GetMesh();
        // The stock is shown with the verifier's mesh, so the checks below can tell that its own
        // mesh is put back.
        stock.simulation.shell.GetShownStocks().ShowCutStock(*stock.group.stock, stock.verification->GetMesh());
        // BeginOperation is given a pointer to this, so it has to live until the cuts are done.
        const vxRovanToolData data(cadcam::vxEnrichedTool(saw, u"tool"));
        // The saw takes the place of the mill under the same name, so the moves already posted are
        // cut with it.
        stock.verification->BeginOperation({{u"tool", &data}}, 10, stock.simulation.shell.GetPosition());
        EXPECT_ANY_THROW(go(stock));
        EXPECT_FALSE(stock.verification->IsActive());
        EXPECT_EQ(stock.group.stock->GetMesh(), uncut);
        EXPECT_EQ(stock.group.stock->GetStockHandle(), nullptr);
        // Once inactive, the verification takes further calls quietly, so the failure is thrown
        // once and not again with each call.
        EXPECT_NO_THROW(stock.verification->ExecuteCuts());
    }
}

} // namespace
