/*
 * Drives the verification plugin through a simulated host and checks what is cut, which contacts
 * are told, and what jumps, restarts, reports and failed cuts leave behind. Many tests take a
 * reference from RunPlainly, send a fresh CuttingHost another way through the same programme, and
 * compare meshes, volumes or contacts. A contact is a string of three numbers: the move, the
 * fraction of its way, and bits for the parts of the tool that touch. The hooks react and
 * reactToStart must be set before the step that is to call them. Expected volumes are worked out
 * from the tool's diameter, the depth and the length of the path inside the stock.
 */
#include "CuttingHost.h"

#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxIProgressProcess.h>
#include <rovan/messages/vxIProgressProcessRunner.h>
#include <rovan/report/vxRovanSimulationReport.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/verification/settings/vxRovanVerificationParams.h>

#include <gmock/gmock.h>

#include <tests/rovan/multistream/merge/StreamProgramme.h>
#include <tests/rovan/shell/material/boxes.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxKeepPartsAttribute.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <limits>
#include <numbers>
#include <set>
#include <sstream>

using namespace tests;

namespace
{

// Sets the axes one after the other in manual mode, so the machine gets to a place that belongs to
// no move of the programme. Values stand for X, Y and Z in this order. Fewer than three leave the
// other axes alone, and a fourth one makes at() throw.
void MoveByHand(CuttingHost& host, const std::vector<float>& values)
{
    host.host.facade.SetManualMode(true);
    for (std::size_t axis = 0; axis < values.size(); ++axis)
        host.host.facade.SetAxisValue(values[axis], std::array{u"X", u"Y", u"Z"}.at(axis), false);
    host.host.facade.SetManualMode(false);
}

// Gives the host's own move to the simulation, outside the programme. The move has as many axes as
// there are values, and they are set by index, not by name as in MoveByHand. An attribute, such as
// the arc from MakeArc, is optional; without one the move carries the bare axis values.
void ApplyMove(CuttingHost& host, const std::vector<float>& values,
               const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute = {})
{
    vxEnrichedPostedMove move(values.size());
    if (attribute)
        move.AddAttribute(attribute);
    for (std::size_t axis = 0; axis < values.size(); ++axis)
        move.SetAxisValue(axis, values[axis]);
    host.host.facade.ApplyMove(move);
}

/// Of the programme above, run from start to end.
struct Expected
{
    Mesh mesh;
    std::vector<std::string> contacts;
};

// The reference for other ways through the programme: a new host runs it once with nothing in
// between. Tests that compare with it must end at the last move, or their stock lacks cuts that
// this one has.
Expected RunPlainly()
{
    CuttingHost host;
    host.Run();
    return {host.GetMesh(), host.contacts};
}

// The three slots are 100 long and 10 wide, with depths of 10, 8 and 8, so 26,000 must be gone,
// give or take 100. The only contact is that of move 9, told at the end of its way (1) and with
// bit 1 for the part of the tool.
TEST(vxRovanVerificationPlugin, CutsWhatTheToolsPass)
{
    CuttingHost host;
    const double uncut = GetVolume(*host.GetMesh());
    host.Run();
    EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), 100 * 10 * (10 + 8 + 8), 100);
    EXPECT_EQ(host.contacts, std::vector<std::string>({"9 1 1"})) << "at rapid, through the material";
}

/// Whatever way the simulation has taken to the end of the programme.
TEST(vxRovanVerificationPlugin, CutsEveryMoveOnce)
{
    // Each way starts with a new host and must end at move 9, since its mesh is compared with that
    // of the plain run. A move that is cut twice does no harm to the mesh, but one left out, or a
    // cut kept from a place that the simulation has gone back from, would show.
    const Expected expected = RunPlainly();
    const struct
    {
        const char* name;
        std::function<void(CuttingHost&)> go;
    } ways[] = {
        {"single steps",
         [](CuttingHost& host)
         {
             while (host.host.facade.IsNextMoveAvailable())
                 host.host.facade.GoToNextMove();
         }},
        {"one jump", [](CuttingHost& host) { host.GoTo(9); }},
        {"back and forth",
         [](CuttingHost& host)
         {
             // The jumps go back four times, for example from 6 to 2, and the last one has to lead
             // to 9, where the reference ends.
             for (const std::uint32_t number : {3U, 1U, 6U, 2U, 5U, 8U, 4U, 9U})
                 host.GoTo(number);
         }},
        {"steps of three, and back by two",
         [](CuttingHost& host)
         {
             while (host.host.facade.IsNextMoveAvailable())
             {
                 host.host.facade.GoNStepsFw(3);
                 // Each round gains one move, three forward and two back. The step back is left
                 // out once the end is reached; otherwise the loop would leave the end again each
                 // time and go on for ever.
                 if (host.host.facade.IsNextMoveAvailable())
                     host.host.facade.GoNStepsBk(2);
             }
         }},
        {"started again",
         [](CuttingHost& host)
         {
             host.GoTo(7);
             host.host.facade.RestartSimulation();
             host.Run();
         }},
        {"switched off on the way",
         [](CuttingHost& host)
         {
             host.GoTo(3);
             host.host.facade.EnableVerification(false);
             host.GoTo(8);
             host.host.facade.EnableVerification(true);
             host.Run();
         }},
        {"switched on in the middle",
         [](CuttingHost& host)
         {
             // Verification is off before the job is loaded, so nothing has been cut when it is
             // switched on at move 7. The cuts of the moves before have to be made up for then.
             host.host.facade.EnableVerification(false);
             host.Load(MakeSlots());
             host.GoTo(7);
             host.host.facade.EnableVerification(true);
             host.GoTo(9);
         }},
        {"switched on while the machine is moved by hand",
         [](CuttingHost& host)
         {
             host.host.facade.EnableVerification(false);
             host.Load(MakeSlots());
             // The hand puts the tool at the depth of the slots, over a place in the middle. As
             // the mesh must equal the plain one, neither this place nor the way to it may leave a
             // mark in the stock.
             MoveByHand(host, {0, 0, Deep});
             host.host.facade.EnableVerification(true);
             host.Run();
         }},
        {"other material in the middle",
         [](CuttingHost& host)
         {
             host.GoTo(7);
             // Empty lists name no new shapes, yet the stock may be prepared anew. The cuts of the
             // first seven moves must be in it when the programme goes on to move 9.
             host.host.facade.UpdateCuttingMaterial({}, {}, {});
             host.GoTo(9);
         }},
        {"another job before",
         [](CuttingHost& host)
         {
             host.Run();
             host.Load(MakeSlots());
             host.Run();
         }},
    };
    for (const auto& [name, go] : ways)
    {
        SCOPED_TRACE(name);
        CuttingHost host;
        go(host);
        EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    }
}

/// Parts of moves are cut as they come, and whole moves as if there had been none.
TEST(vxRovanVerificationPlugin, CutsPartsOfMoves)
{
    const Expected expected = RunPlainly();
    CuttingHost host;
    // With this metric SetCurrentMove takes a time instead of a move, so most of these values end
    // within a move. From 1.75 it goes back to 0.25, which means that parts already cut have to
    // come back.
    host.host.facade.SetSimulationMetrics(vxRovanFacade::Metrics::TimeBased);
    for (const float time : {0.5F, 1.25F, 1.75F, 0.25F, 2.5F, 4.5F, 6.75F})
        host.host.facade.SetCurrentMove(time);
    const double half = GetVolume(*host.GetMesh());
    // A time of 100 lies beyond the end and finishes the programme. At 6.75 there must still be
    // more than 100 left to cut; otherwise the comparison would say nothing about parts of moves.
    host.host.facade.SetCurrentMove(100);
    EXPECT_GT(half, GetVolume(*host.GetMesh()) + 100);
    EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
}

/// Who halts a run, or asks for the stock while it goes on, finds it cut up to there.
TEST(vxRovanVerificationPlugin, CutsUpToWhereARunHasCome)
{
    const Expected expected = RunPlainly();
    for (const bool halts : {true, false})
    {
        SCOPED_TRACE(halts);
        CuttingHost host;
        vxRovanFacade& facade = host.host.facade;
        const double uncut = GetVolume(*host.GetMesh());
        // Going by length at a low speed divides move 3 into many steps, so that the loop finds it
        // under way more than five times. The run goes on while messages are handled, which is why
        // the loop has to do that in each round.
        facade.SetSimulationMetrics(vxRovanFacade::Metrics::LengthBased);
        facade.SetSimulationSpeed(-2);
        facade.RunSimulation(false);
        int looks = 0;
        while (facade.GetSimulationStatus() == vxRovanSimulationStatus::Running)
        {
            platform::HandleMessages();
            double fraction = 1;
            const std::uint32_t move = facade.GetCurrentMove(fraction)->GetNciNr();
            // Move 3 is 70 long and its tool's axis enters the stock after 20. Halfway the axis is
            // 35 - 20 = 15 inside. Gone by then are 10 deep times the slot of 10 * 15 and the half
            // circle ahead of the axis, 39.3, which makes about 1,893. Looks before 5, or at the
            // end of the move, are skipped.
            const double way = 70 * fraction - 20; // of the tool's axis, into the stock
            if (move != 3 || fraction == 1 || way < 5)
                continue;
            if (halts)
                facade.PauseSimulation();
            EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), 10 * (10 * way + std::numbers::pi * 5 * 5 / 2), 100) << way;
            ++looks;
            if (halts)
                facade.RunSimulation(false);
        }
        EXPECT_GT(looks, 5);
        EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
        EXPECT_EQ(host.contacts.size(), expected.contacts.size());
    }
}

/// They begin where the machine stands. The programme goes on from where it had come.
TEST(vxRovanVerificationPlugin, CutsMovesOfTheHost)
{
    // The host's path from -70 to 70 crosses the whole stock and takes 100 * 10 * 10. In the end
    // 28,000 are gone and not 10,000 + 26,000, because one of the programme's slots of depth 8
    // lies within the host's slot at Y 20 and finds nothing left there.
    CuttingHost host;
    const double uncut = GetVolume(*host.GetMesh());
    MoveByHand(host, {-70, 20, Deep});
    ApplyMove(host, {70, 20, Deep});
    EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), 100 * 10 * 10, 50);
    host.GoTo(1);
    host.Run();
    EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), 100 * 10 * (10 + 10 + 8), 100);
}

// The host takes over when the programme stands in the middle of a move, and goes to a place above
// the stock. When the programme is then sent to its end, it must still cut what was left of that
// move, so the remaining volume may differ from the plain run by no more than 1.
TEST(vxRovanVerificationPlugin, LeavesTheRestOfAMoveToTheProgramme)
{
    const Expected expected = RunPlainly();
    CuttingHost host;
    host.host.facade.SetSimulationMetrics(vxRovanFacade::Metrics::TimeBased);
    host.host.facade.SetCurrentMove(1.25F);
    ApplyMove(host, {-52.5F, -20, Above});
    host.host.facade.SetCurrentMove(100);
    EXPECT_NEAR(GetVolume(*host.GetMesh()), GetVolume(*expected.mesh), 1);
}

/// The mill stands still, and the table turns half round, as in a programme.
TEST(vxRovanVerificationPlugin, CutsMovesOfTheHostRound)
{
    // Bottom is -450 here. The mill goes down 30 at X 25, and then only C changes, from 0 to 180,
    // so the cut comes from the table's turn alone.
    constexpr float Bottom = 40 - 490; // from the tool's place
    const std::vector<PostedMove> moves = {
        {{25, 0, Bottom + 30, 0, 0}}, {{25, 0, Bottom, 0, 0}}, {{25, 0, Bottom, 0, 180}}};
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z", u"A", u"C"};
    const auto getProgrammedVolume = [&]
    {
        CuttingHost host({MakeOperation(axes, moves, MakeEndMill(10))}, "trunnion5");
        host.Run();
        return GetVolume(*host.GetMesh());
    };
    const double expected = getProgrammedVolume();
    // This programme has the first place twice and nothing else, so what is cut comes from the
    // moves that the host applies. The last check asks for at least 5,000 less than the uncut
    // stock, since two stocks without any cut would be equal as well.
    CuttingHost host({MakeOperation(axes, {moves.front(), moves.front()}, MakeEndMill(10))}, "trunnion5");
    const double uncut = GetVolume(*host.GetMesh());
    for (const PostedMove& move : moves)
        ApplyMove(host, move.values);
    EXPECT_NEAR(GetVolume(*host.GetMesh()), expected, 1);
    EXPECT_LT(GetVolume(*host.GetMesh()), uncut - 5000);
}

// An arc about an axis along Z, of which only the centre is given; its ends are those of the move.
// A move that ends where it starts is therefore a full circle, as that from {35, 0} to {35, 0}
// about {25, 0}, with a radius of 10. The flag isPiece marks an arc that the next move continues,
// so the last piece must not have it.
misc::vxAutoPointer<vxExtendedMoveAttribute> MakeArc(const vxArcAttribute::Point& centre, bool isPiece = false)
{
    const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
    arc->SetCenter(centre);
    arc->SetAxis({0, 0, 1});
    arc->SetSubMove(isPiece);
    return arc;
}

/// The programme mills a ring in four pieces, and the host another one beside it: before, in between, and after.
TEST(vxRovanVerificationPlugin, CutsFullCirclesOfTheHost)
{
    // The tool's axis goes round at a radius of 10 and the tool has one of 5, so the ring lies
    // between 5 and 15. With a depth of 10 it has a volume of 6,283, and the tolerance of 2% is
    // about 126.
    constexpr double Ring = std::numbers::pi * (15 * 15 - 5 * 5) * 10;
    // Takes x and y from the centre of the ring, which is at X -25: piece(0, 10) ends at {-25,
    // 10}. The mark of a piece is set in the arc and in the move alike, and is missing in the
    // fourth one, which closes the circle at {-15, 0}.
    const auto piece = [](float x, float y, bool isLast = false)
    { return PostedMove{{x - 25, y, Deep}, false, MakeArc({-25, 0, 0}, !isLast), !isLast}; };
    const std::vector<PostedMove> moves = {{{-15, 0, Above}},
                                           {{-15, 0, Deep}},
                                           piece(0, 10),
                                           piece(-10, 0),
                                           piece(0, -10),
                                           piece(10, 0, true),
                                           {{-15, 0, Above}}};
    using Metrics = vxRovanFacade::Metrics;
    // Sets the metric each time, because the loop below may have changed it to moves, and the
    // number would then not be taken as a time.
    const auto go = [](CuttingHost& host, float second)
    {
        host.host.facade.SetSimulationMetrics(Metrics::TimeBased);
        host.host.facade.SetCurrentMove(second);
    };
    double expected = 0;
    {
        CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10))});
        go(host, 100);
        // The two centres are 50 apart and the rings reach 15 from them, so they don't overlap and
        // the host's ring simply comes off in addition.
        expected = GetVolume(*host.GetMesh()) - Ring;
    }
    for (const Metrics metrics : {Metrics::MoveBased, Metrics::TimeBased})
        for (const float second : {0.0F, 2.0F, 3.5F, 4.0F, 6.0F})
        {
            SCOPED_TRACE(second);
            CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10))});
            go(host, second);
            host.host.facade.SetSimulationMetrics(metrics);
            const double before = GetVolume(*host.GetMesh());
            MoveByHand(host, {35, 0, Deep});
            ApplyMove(host, {35, 0, Deep}, MakeArc({25, 0, 0}));
            EXPECT_NEAR(before - GetVolume(*host.GetMesh()), Ring, 0.02 * Ring);

            // Returns to the time where the host stepped in before going to the end. The host's
            // ring must stay in the stock through this, and the programme's ring must be complete
            // wherever it was interrupted.
            go(host, second);
            go(host, 100);
            EXPECT_NEAR(GetVolume(*host.GetMesh()), expected, 0.02 * Ring);
        }
}

/// Three quarters of a ring, in whole moves or bit by bit, also where the machine has no finished part.
TEST(vxRovanVerificationPlugin, CutsArcsHoweverFarItGoesAtOnce)
{
    // The arc leads from {-15, 0} about {-25, 0} to {-25, -10}, which is 270 degrees. Three
    // quarters of the ring's area of 200 pi are 150 pi, and the two round ends make one circle of
    // 25 pi. Times the depth of 10 this gives about 5,498.
    constexpr double Slot = std::numbers::pi * (0.75 * (15 * 15 - 5 * 5) + 5 * 5) * 10; // round at both ends
    const vxRovanOperationsProgramme::Operations arc = {
        MakeOperation({u"X", u"Y", u"Z"},
                      {{{-15, 0, Above}}, {{-15, 0, Deep}}, {{-25, -10, Deep}, false, MakeArc({-25, 0, 0})}},
                      MakeEndMill(10))};
    using Metrics = vxRovanFacade::Metrics;
    for (const bool hasFinishedPart : {true, false})
        for (const Metrics metrics : {Metrics::MoveBased, Metrics::LengthBased, Metrics::TimeBased})
        {
            SCOPED_TRACE(testing::Message() << hasFinishedPart << " " << static_cast<int>(metrics));
            CuttingHost host(arc);
            vxRovanFacade& facade = host.host.facade;
            if (!hasFinishedPart)
            {
                // The node is looked up by its name before it is removed. The job has to be loaded
                // again afterwards, so that its stock is prepared for the machine without the
                // finished part.
                vxRovanMDefNode part;
                part.Name = u"workpiece";
                facade.GetMDef()->GetNodeData(part);
                facade.GetMDef()->RemoveNode(part);
                host.Load(arc);
            }
            const double uncut = GetVolume(*host.GetMesh());
            facade.SetSimulationMetrics(metrics);
            // Twenty steps of 5% each lead to the end, whatever the metric is. By moves, a step
            // may take a whole move or none; by length or time, the arc is divided.
            for (int step = 1; step <= 20; ++step)
                facade.SetCurrentMoveBySimulationProgression(step / 20.0);
            EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), Slot, 0.02 * Slot);
        }
}

using RoundInsert = cadcam::vxRoundTurningTool;

/// A half circle and a full one come out as they do alone, however another channel divides them.
TEST(vxRovanVerificationPlugin, CutsArcsBesideAnotherChannel)
{
    constexpr float Bottom = 40 - 490; // from the tool's place
    // The third move is a half circle of radius 25 about the origin. The fifth one starts and ends
    // at {-12, 0} and so is a full circle of radius 12.
    const vxRovanCADCAMInputOperation milling = MakeOperation({u"X", u"Y", u"Z", u"C"},
                                                              {{{25, 0, Bottom + 30, 0}},
                                                               {{25, 0, Bottom, 0}},
                                                               {{-25, 0, Bottom, 0}, false, MakeArc({0, 0, 0})},
                                                               {{-12, 0, Bottom, 0}},
                                                               {{-12, 0, Bottom, 0}, false, MakeArc({0, 0, 0})},
                                                               {{-12, 0, Bottom + 30, 0}}},
                                                              MakeEndMill(10));
    double uncut = 0;
    double expected = 0;
    {
        CuttingHost alone({milling}, "trunnion5");
        uncut = GetVolume(*alone.GetMesh());
        alone.Run();
        expected = GetVolume(*alone.GetMesh());
    }
    EXPECT_LT(expected, uncut - 5000);
    // Each entry has a time and the value of the axis. The values are all 0, so this channel moves
    // nothing and cuts nothing; the ends of its moves only divide the arcs of the mill at odd
    // times, with one move as short as 0.01.
    const std::vector<TimedMove> moves = {{0, {0}}, {1.3F, {0}}, {0.01F, {0}}, {0.5F, {0}}, {1.5F, {0}}, {0.4F, {0}}};
    const struct
    {
        // These are the moves of the second channel, and both of its operations, 20 and 21, are
        // made from them. Only the last case runs the two, one after the other; elsewhere 21 is in
        // the programme but in no channel.
        std::vector<TimedMove> moves;
        std::list<std::int32_t> operations = {20};
    } others[] = {
        {{{0, {0}}, {0.5F, {0}}}}, {{{0, {0}}, {9, {0}}}}, {moves}, {{moves.begin(), moves.begin() + 3}, {20, 21}}};
    using Metrics = vxRovanFacade::Metrics;
    for (const auto& other : others)
        for (const Metrics metrics : {Metrics::MoveBased, Metrics::LengthBased, Metrics::TimeBased})
        {
            // The difference of the pointers is the index of the case, from 0 to 3.
            SCOPED_TRACE(testing::Message() << &other - others << " " << static_cast<int>(metrics));
            CuttingHost host({milling}, "trunnion5");
            vxRovanFacade& facade = host.host.facade;
            facade.LoadOperationsProgramme(MakeStreamProgramme({milling,
                                                                MakeStreamOperation(20, {u"A"}, other.moves),
                                                                MakeStreamOperation(21, {u"A"}, other.moves)},
                                                               {{1, {10}}, {2, other.operations}}),
                                           nullptr);
            facade.SetSimulationMetrics(metrics);
            for (int step = 1; step <= 20; ++step)
                facade.SetCurrentMoveBySimulationProgression(step / 20.0);
            // The tolerance is half a percent of what the mill takes off alone, not of the whole
            // stock, so that a chord in the place of an arc isn't lost in the volume of the rest.
            EXPECT_NEAR(GetVolume(*host.GetMesh()), expected, 0.005 * (uncut - expected));
        }
}

/// Turns a bar, whose spindle stands at these angles at the end of each move: along it, and out of it on an arc.
vxRovanCADCAMInputOperation TurnBar(const std::array<float, 4>& angles)
{
    // X and Z both change by 8 in the last move, so it is a quarter circle of that radius. Its
    // centre isn't given in values of the axes: the tool stands 290 from the spindle's axis when X
    // is 0, and so the 36 here belongs to an X of -254, where the arc ends.
    const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
    arc->SetCenter({36, 0, 100});
    arc->SetAxis({0, -1, 0});
    auto operation = MakeOperation({u"X", u"Z", u"C1"},
                                   {{{-262, -230, angles[0]}},
                                    {{-262, -270, angles[1]}},
                                    {{-262, -300, angles[2]}},
                                    {{-254, -308, angles[3]}, false, arc}},
                                   misc::MakeAutoPointer<RoundInsert>(measures::vxUnitsFactory::Metric));
    // With this mode the stock is cut as a turning body, and the angles given for C1 must not
    // matter for the result. The callers rely on that when they compare different angles.
    operation.SetStockTurningSpindleMode({}, vxRovanOperationDefines::TurningSpindleMode::Turning);
    return operation;
}

/// Milling may have left the spindle anywhere, and some programmes let it go on.
TEST(vxRovanVerificationPlugin, TurnsAlikeWhereverTheSpindleStands)
{
    using Metrics = vxRovanFacade::Metrics;
    // Each call runs a host of its own to the end, so that the results depend only on angles and
    // metric. Empty braces give angles of 0, which serve as the reference. The last set passes 360
    // degrees, so the spindle turns by more than one round during the moves.
    const auto getRest = [](const std::array<float, 4>& angles, Metrics metrics)
    {
        CuttingHost host({TurnBar(angles)}, "millturn");
        host.host.facade.SetSimulationMetrics(metrics);
        host.Run();
        return GetVolume(*host.GetMesh());
    };
    constexpr double Rounding = 50; // the arc alone takes off 3,000 more than its chord
    const double expected = getRest({}, Metrics::MoveBased);
    EXPECT_NEAR(getRest({90, 90, 90, 90}, Metrics::MoveBased), expected, Rounding);
    EXPECT_NEAR(getRest({90, 90, 90, 90}, Metrics::TimeBased), expected, Rounding);
    EXPECT_NEAR(getRest({0, 130, 400, 500}, Metrics::MoveBased), expected, Rounding);
}

/// Another channel ends a move in the middle of the arc.
TEST(vxRovanVerificationPlugin, TurnsArcsBesideAnotherChannel)
{
    const auto getRest = [](const std::array<float, 4>& angles, bool isAlone)
    {
        const auto turning = TurnBar(angles);
        CuttingHost host({turning}, "millturn");
        // The second channel moves X2 to 5 in 2.5 and back in 2, so its moves end at 2.5 and 4.5,
        // and the turning is divided there. Loading this programme replaces the one that the host
        // was made with.
        if (!isAlone)
            host.host.facade.LoadOperationsProgramme(
                MakeStreamProgramme({turning, MakeStreamOperation(20, {u"X2"}, {{0, {0}}, {2.5F, {5}}, {2, {0}}})},
                                    {{1, {10}}, {2, {20}}}),
                nullptr);
        host.Run();
        return GetVolume(*host.GetMesh());
    };
    constexpr double Rounding = 50;
    const double expected = getRest({}, true);
    EXPECT_NEAR(getRest({}, false), expected, Rounding);
    EXPECT_NEAR(getRest({0, 130, 400, 500}, false), expected, Rounding);
}

/// The user has looked at an operation before, where nothing turns.
TEST(vxRovanVerificationPlugin, GoesOnTurningAfterALookBack)
{
    // The milling has two moves and the turning four, so moves 3 to 6 are those that turn.
    const auto mill = MakeOperation({u"X", u"Z", u"C1"}, {{{0, 0, 0}}, {{-10, 0, 0}}}, MakeEndMill(10));
    const auto getRest = [&](bool looksBack)
    {
        CuttingHost host({mill, TurnBar({})}, "millturn");
        if (looksBack)
        {
            // The way goes into the turning, back to the milling, and into the turning again while
            // verification is off. Switching it on at move 5 must bring back the state of the
            // spindle along with the cuts; else the rest would be cut from a stock that stands
            // still.
            host.GoTo(4);
            host.host.facade.GoToPrevOperation();
            host.host.facade.EnableVerification(false);
            host.GoTo(5);
            host.host.facade.EnableVerification(true);
        }
        host.Run();
        return GetVolume(*host.GetMesh());
    };
    EXPECT_NEAR(getRest(true), getRest(false), 1);
}

/// The programme begins with the spindle turning, so that the part is seen as the round body that it sweeps.
TEST(vxRovanVerificationPlugin, MillsTheFlatsOfATurnedPart)
{
    struct Reader final : vxRovanPluginNotificationHandler
    {
        // Keeps the number of the latest report alone, and stays at 0 when none comes.
        void OnGougeReport(vxRovanDeviationReport& report) override { count = report.items.size(); }

        std::size_t count = 0;
    };
    auto turning =
        MakeOperation({u"X"}, {{{0}}, {{-1}}}, misc::MakeAutoPointer<RoundInsert>(measures::vxUnitsFactory::Metric));
    turning.SetStockTurningSpindleMode({}, vxRovanOperationDefines::TurningSpindleMode::Turning);
    const auto millFlat = [](float x) // the tool starts 290 mm from the axis of the spindle
    {
        return MakeOperation({u"X", u"Y", u"Z"},
                             {{{-200, 50, -330}}, {{x - 290, 50, -330}}, {{x - 290, -50, -330}}, {{-200, -50, -330}}},
                             MakeEndMill(10));
    };
    // The tool reaches to x from the spindle's axis, and the flat of the part is at 30.5. At 31 it
    // stays clear of it, at 30 it goes 0.5 too deep. The corners of the part are at the root of
    // 30.5² + 12², about 32.8, from the axis. A check against the round body of that radius would
    // therefore find a gouge at 31 as well.
    for (const auto& [x, gougeCount] : {std::pair(31.0F, 0U), std::pair(30.0F, 1U)})
    {
        SCOPED_TRACE(x);
        CuttingHost host({turning, millFlat(x)}, "millturn");
        const auto reader = misc::MakeAutoPointer<Reader>();
        host.host.facade.RegisterNotificationHandler(reader);
        host.host.facade.UpdateCuttingMaterial({{u"workpiece", MakeBox(-30.5, 30.5, -12, 12, -60, 80)}}, {}, {});
        host.Run();
        EXPECT_EQ(reader->count, gougeCount);
    }
}

/// The simulation may cut these moves into pieces. Some of them take off next to nothing, and others what the next ones
/// would touch.
TEST(vxRovanVerificationPlugin, FindsContactsHoweverSlowlyItGoes)
{
    // The first tool has a radius of 5 and the stock begins at X -50. At -56 there is a gap of 1,
    // and at -54 the tool is 1 inside, so the contact belongs to a rapid move of only 2.
    const struct
    {
        const char* name;
        std::vector<PostedMove> moves;
        std::uint32_t parts; ///< of the tool, that touch
    } ways[] = {{"rapidly into the stock", {{{-56, 0, Deep}, true}, {{-54, 0, Deep}, true}}, CutRecord::Edge},
                {"up from the side, where the holder makes room for the shaft",
                 {{{70, 0, -440}, true}, {{40, 0, -340}}},
                 CutRecord::Shaft | CutRecord::Holder}};
    for (const auto& [name, moves, parts] : ways)
        for (const short speed : {short{0}, short{-7}})
        {
            SCOPED_TRACE(testing::Message() << name << " " << speed);
            CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10, 20))});
            host.host.facade.SetSimulationMetrics(vxRovanFacade::Metrics::LengthBased);
            host.host.facade.SetSimulationSpeed(speed);
            host.Run();
            // How many contacts are told depends on how the moves are divided. The bits at the end
            // of each string are therefore joined, and only the parts of the tool are compared:
            // every expected one must be there, and no other.
            std::uint32_t told = 0;
            for (const std::string& contact : host.contacts)
                told |= static_cast<std::uint32_t>(std::stoul(contact.substr(contact.rfind(' '))));
            EXPECT_EQ(told, parts);
        }
}

/// Nothing would be seen of the cuts that follow, so the old ones don't stay either.
TEST(vxRovanVerificationPlugin, ShowsNoCutsWhileItIsOff)
{
    const TemporaryFolder folder;
    const auto getFile = [&](const char* name) { return misc::vxstring((folder.Path() / name).string().c_str()); };
    CuttingHost host;
    vxRovanFacade& facade = host.host.facade;
    // Looks are compared byte by byte, so two pictures are equal only if the machine stands at the
    // same place, too. That is why the programme is run to its end again before the picture is
    // compared with uncut.
    const auto look = [&]
    {
        facade.GetViewService().SaveScreen(getFile("picture.png"), 300, 200, u"image/png");
        return ReadBytes(folder.Path() / "picture.png");
    };
    host.Run();
    const std::string cut = look();
    facade.EnableVerification(false);
    const std::string uncut = look();
    facade.EnableVerification(true);
    EXPECT_EQ(look(), cut);
    host.GetService().SaveStock(0, getFile("part.wp"));

    facade.EnableVerification(false);
    facade.RestartSimulation();
    host.Run();
    EXPECT_EQ(look(), uncut);
    EXPECT_NE(cut, uncut);

    // A loaded stock has to behave like one that was cut: it vanishes when verification is
    // switched off, and comes back when it is switched on.
    facade.EnableVerification(true);
    facade.RestartSimulation();
    host.GetService().LoadStock(0, getFile("part.wp"));
    const std::string loaded = look();
    facade.EnableVerification(false);
    EXPECT_NE(look(), loaded);
    facade.EnableVerification(true);
    EXPECT_EQ(look(), loaded);

    facade.RestartSimulation();
    const std::string fresh = look();
    facade.EnableVerification(false);
    const std::string off = look();
    // A stock that is loaded while verification is off changes nothing in the picture at first. It
    // must be kept all the same, since it is to appear with the next switching on, in place of the
    // fresh one.
    host.GetService().LoadStock(0, getFile("part.wp"));
    EXPECT_EQ(look(), off);
    facade.EnableVerification(true);
    EXPECT_EQ(look(), loaded);
    EXPECT_NE(fresh, loaded);
}

/// The stocks are cut up to where the programme has come, and the machine stays where the user has moved it.
TEST(vxRovanVerificationPlugin, LeavesTheMachineToTheUser)
{
    // Both cases switch verification off, but the first one also loads the job again, so that its
    // stock has never been prepared when the programme gets to move 7.
    const auto switchOff = [](CuttingHost& host) { host.host.facade.EnableVerification(false); };
    const struct
    {
        const char* name;
        std::function<void(CuttingHost&)> begin;
    } cases[] = {{"never on before",
                  [&](CuttingHost& host)
                  {
                      switchOff(host);
                      host.Load(MakeSlots());
                  }},
                 {"off for some moves", switchOff}};
    for (const auto& [name, begin] : cases)
        for (const bool isManual : {false, true})
        {
            SCOPED_TRACE(name);
            CuttingHost host;
            vxRovanFacade& facade = host.host.facade;
            const double uncut = GetVolume(*host.GetMesh());
            begin(host);
            host.GoTo(7);
            MoveByHand(host, {12, 34, Above});
            // MoveByHand ends with manual mode off, so it is set once more here to have both
            // states at the time of switching on.
            facade.SetManualMode(isManual);
            facade.EnableVerification(true);
            // Catching up goes through the programme's moves, and yet the axes must show what the
            // user chose, and the current move must still be 7. Of the three slots two are cut by
            // then, 18,000 in all; the run that follows adds the third one, which makes 26,000.
            EXPECT_EQ(facade.GetAxisValue(u"X"), 12);
            EXPECT_EQ(facade.GetAxisValue(u"Y"), 34);
            EXPECT_EQ(facade.GetAxisValue(u"Z"), Above);
            EXPECT_EQ(facade.GetCurrentMove()->GetBlockNr(), 7U);
            EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), 100 * 10 * (10 + 8), 100);
            facade.SetManualMode(false);
            host.Run();
            EXPECT_NEAR(uncut - GetVolume(*host.GetMesh()), 100 * 10 * (10 + 8 + 8), 150);
        }
}

/// The first operation cuts the stock in two, and the next one begins with the piece that stays.
TEST(vxRovanVerificationPlugin, SortsOutPiecesWhereAnOperationBegins)
{
    // The slot at Y -20 is 10 wide and goes through the whole height, so the stock falls into two
    // pieces. The one that holds the point {0, 0, 80} begins at Y -15 and is 100 by 55 by 48,
    // which is 264,000. The other piece is still there after the first operation, and goes when
    // the second one begins with the attribute.
    constexpr float Through = Top - 50;
    constexpr double Kept = 100 * 55 * 48;
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z"};
    const auto kept = misc::MakeAutoPointer<vxKeepPartsAttribute>(
        vxKeepPartsAttribute::Points{{0, 0, 80}}, vxKeepPartsAttribute::Lines(), u"", false);
    CuttingHost host({MakeOperation(axes, {{{-70, -20, Through}}, {{70, -20, Through}}}, MakeEndMill(10)),
                      MakeOperation(axes, {{{70, 0, Above}, false, kept}, {{70, 20, Above}}}, MakeEndMill(10))});
    host.Run();
    EXPECT_NEAR(GetVolume(*host.GetMesh()), Kept, 200);
}

/// Another stock where the machine has its own one.
void AddStock(CuttingHost& host, const Mesh& mesh, const vxRovanMDefNode::Matrix& placing = {})
{
    using Node = vxRovanMDefNode;
    // Hangs a place under workpiece_transform and the new stock under this place, so that placing
    // moves the stock alone. The carrier has to be looked up before anything is added to it, and
    // the shape is given by the stock's name, after the editing has ended. Callers load their job
    // again afterwards, so that it is prepared with both stocks.
    vxRovanFacade& facade = host.host.facade;
    facade.EditMachineDefinition(true);
    Node carrier;
    carrier.Name = u"workpiece_transform";
    facade.GetMDef()->GetNodeData(carrier);
    Node place;
    place.Type = Node::CoordinateTransform;
    place.Name = u"other place";
    place.Transform = placing;
    facade.GetMDef()->AddNode(carrier, place);
    Node stock;
    stock.Type = Node::Stock;
    stock.Name = u"other stock";
    facade.GetMDef()->AddNode(place, stock);
    facade.EditMachineDefinition(false);
    facade.UpdateCuttingMaterial({}, {{stock.Name, mesh}}, {});
}

/// The programme doesn't say which stock has the piece that stays. The other one falls apart, too, and keeps all
/// pieces.
TEST(vxRovanVerificationPlugin, SortsOutPiecesBesideAnotherStock)
{
    constexpr float Through = Top - 50;
    for (const bool isPersistent : {false, true})
    {
        SCOPED_TRACE(isPersistent);
        // The empty name leaves open which stock is meant, and the point {0, 0, 80} lies in the
        // first one only.
        const auto kept = misc::MakeAutoPointer<vxKeepPartsAttribute>(
            vxKeepPartsAttribute::Points{{0, 0, 80}}, vxKeepPartsAttribute::Lines(), u"", isPersistent);
        // The last move goes along Y at X 70, beyond the end of the machine's stock at 50. It cuts
        // only the other one, which reaches from X 60 to 80: the tool takes the middle from 65 to
        // 75 and leaves two pieces of 5 * 10 * 10. Both must stay, while the machine's stock keeps
        // its piece of 264,000.
        const vxRovanOperationsProgramme::Operations operations = {
            MakeOperation({u"X", u"Y", u"Z"},
                          {{{-70, -20, Through}}, {{70, -20, Through}, false, kept}, {{70, 90, Through}}},
                          MakeEndMill(10))};
        CuttingHost host(operations);
        AddStock(host, MakeBox(60, 80, 60, 70, 60, 70));
        host.Load(operations);
        ASSERT_EQ(host.GetService().GetVerificationCount(), 2U);
        host.Run();
        EXPECT_EQ(host.errors, 0);
        const auto getVolume = [&](const misc::vxstring& stock)
        { return GetVolume(*host.GetService().GetStockMesh(host.GetService().FindVerificationIndex(stock), {})); };
        EXPECT_NEAR(getVolume(u"stock"), 100 * 55 * 48, 200);
        EXPECT_NEAR(getVolume(u"other stock"), 2 * 5 * 10 * 10, 10);
    }
}

/// A handler that hears of a contact may do anything.
TEST(vxRovanVerificationPlugin, FollowsItsHandlers)
{
    const Expected expected = RunPlainly();
    const struct
    {
        const char* name;
        std::function<void(CuttingHost&)> react;
    } reactions[] = {
        {"goes back", [](CuttingHost& host) { host.host.facade.GoNStepsBk(4); }},
        {"starts again", [](CuttingHost& host) { host.host.facade.RestartSimulation(); }},
        {"loads a job", [](CuttingHost& host) { host.Load(MakeSlots()); }},
        {"asks for the stock", [](CuttingHost& host) { EXPECT_NE(host.GetMesh(), nullptr); }},
    };
    for (const auto& [name, react] : reactions)
    {
        SCOPED_TRACE(name);
        CuttingHost host;
        // The reaction is called from within the run, when the contact of move 9 is told, and
        // changes the simulation under it. It may leave the programme short of its end, so a
        // second run finishes it before the meshes are compared.
        host.react = [&host, &react] { react(host); };
        host.Run();
        host.Run();
        EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    }
}

/// It may go on before its stocks are ready.
TEST(vxRovanVerificationPlugin, FollowsWhoGoesOnWhileItBegins)
{
    const Expected expected = RunPlainly();
    const struct
    {
        const char* name;
        std::function<void(vxRovanFacade&)> begin;
    } beginnings[] = {
        {"started again", [](vxRovanFacade& facade) { facade.RestartSimulation(); }},
        {"switched on in the middle", [](vxRovanFacade& facade) { facade.EnableVerification(true); }},
    };
    for (const auto& [name, begin] : beginnings)
    {
        SCOPED_TRACE(name);
        CuttingHost host;
        host.host.facade.EnableVerification(false);
        host.Load(MakeSlots());
        host.GoTo(3);
        // A restart prepares stocks only while verification is on, so that case needs it on
        // beforehand. This must happen before reactToStart is set; otherwise the reaction would be
        // called here already and not by the step under test.
        if (name == beginnings[0].name)
            host.host.facade.EnableVerification(true);
        host.reactToStart = [&host] { host.GoTo(7); };
        begin(host.host.facade);
        // The start was asked for at move 3, and the reaction went on to 7 meanwhile. The plugin
        // must not return to 3, nor begin anew, when the start is complete.
        EXPECT_EQ(host.host.facade.GetCurrentMove()->GetBlockNr(), 7U);
        host.GoTo(9);
        EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    }
}

/// Shows how far the simulation has caught up, until the user has enough of it.
class ImpatientUser final : public vxIProgressProcessRunner, private vxIProgressDialogHandler
{
public:
    explicit ImpatientUser(int patience) : m_patience(patience) {}
    std::int32_t Run(vxIProgressProcess* process, vxIProgressDialogHandler* /*handler*/) override
    {
        // Passes itself as the handler, whatever the caller brought along, so the process puts its
        // question for a stop to IsAborted below.
        return process->Run(this);
    }

private:
    // Every question uses up one unit of patience, and once there is none left the answer stays
    // yes. With a patience of 2 the first two questions are answered with no and the third one
    // with yes; with 0 it is yes at once.
    [[nodiscard]] bool IsAborted() override { return m_patience-- <= 0; }
    void SetAborted(bool /*isAborted*/) override {}
    void SetStepCount(std::uint32_t /*count*/) override {}
    std::uint32_t SetPos(std::uint32_t /*step*/) override { return 1000; }
    std::uint32_t StepIt(std::uint32_t /*count*/) override { return 1000; }
    void Reset() override {}
    void SetInfo(const misc::vxstring& /*text*/) override {}
    void Show() override {}
    void Close() override {}
    void SetCaption(const misc::vxstring& /*caption*/) override {}
    void SetStyles(std::uint32_t /*styles*/) override {}
    void AddStyles(std::uint32_t /*styles*/) override {}

    int m_patience;
};

/// The simulation stays where it has come, and can go on from there.
TEST(vxRovanVerificationPlugin, CanBeStoppedOnTheWay)
{
    const Expected expected = RunPlainly();
    // With no patience the jump to 4 ends at move 2, and two more questions answered with no lead
    // two moves further, to 4.
    const struct
    {
        std::uint32_t target;
        int patience;
        std::uint32_t reached;
    } jumps[] = {{4, 0, 2}, {9, 2, 4}};
    for (const auto& [target, patience, reached] : jumps)
    {
        CuttingHost host;
        ImpatientUser user(patience);
        host.host.facade.SetProcessRunner(&user);
        host.GoTo(target);
        EXPECT_EQ(host.host.facade.GetCurrentMove()->GetBlockNr(), reached);
        // The facade holds a pointer to a local object that is destroyed before the host, so it
        // must be taken back here. Otherwise the run below would also ask a user who has lost
        // patience.
        host.host.facade.SetProcessRunner(nullptr);
        host.Run();
        EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    }
}

/// The contacts with the stock, then the gouges, each by its move.
std::string DescribeRun(rovan::SimulationMetrics::vxSimulationMetrics metrics,
                        const vxRovanOperationsProgramme::Operations& operations = MakeSlots())
{
    // A multiset sorts the moves and keeps equal ones, so a gouge that is reported twice for a
    // move shows up twice in the text.
    struct Reader final : vxRovanPluginNotificationHandler
    {
        void OnGougeReport(vxRovanDeviationReport& report) override
        {
            for (const vxRovanDeviation& gouge : report.items)
                moves.insert(gouge.nciNumber);
        }

        std::multiset<std::int32_t> moves;
    };
    const auto reader = misc::MakeAutoPointer<Reader>();
    CuttingHost host(operations);
    host.host.facade.RegisterNotificationHandler(reader);
    host.host.facade.SetSimulationMetrics(metrics);
    host.host.facade.SetSimulationSpeed(metrics == rovan::SimulationMetrics::TimeBased ? 5 : 0);
    host.Run();
    // Reports that came during the run are dropped, and the one asked for next is the only one
    // that counts. The text has the moves of the contacts first, each with a space, and then a
    // comma before each gouge: "3 , 3" is one contact and one gouge, both of move 3.
    reader->moves.clear();
    host.host.facade.MakeGougeReport();
    std::string text;
    for (const std::string& contact : host.contacts)
        text += contact.substr(0, contact.find(' ')) + " ";
    for (const std::int32_t move : reader->moves)
        text += ", " + std::to_string(move);
    return text;
}

// The run by moves is the reference, and the run by time takes many steps for the same moves. The
// text must have a comma, which means at least one gouge; otherwise two runs that find none would
// be equal, too.
TEST(vxRovanVerificationPlugin, TellsOfEachMoveOnceHoweverManyStepsItTakes)
{
    const std::string byMoves = DescribeRun(rovan::SimulationMetrics::MoveBased);
    EXPECT_NE(byMoves.find(", "), std::string::npos) << byMoves;
    EXPECT_EQ(DescribeRun(rovan::SimulationMetrics::TimeBased), byMoves);
}

/// The shaft of a short mill goes round in the stock.
TEST(vxRovanVerificationPlugin, TellsOfAnArcInPiecesOnce)
{
    constexpr float TooDeep = Top - 15;
    std::vector<PostedMove> moves = {{{-15, 0, Above}}, {{-15, 0, Top}}};
    // Eight pieces of 45 degrees each make one circle of radius 10; the first one ends at about
    // {-17.9, 7.1}. It also goes down from the top to a depth of 15, which is more than the 12 of
    // this mill. The pieces are moves 3 to 10, but are told as one move with the number of the
    // first.
    for (int piece = 1; piece <= 8; ++piece)
    {
        const double angle = piece * std::numbers::pi / 4;
        const auto x = static_cast<float>(-25 + 10 * std::cos(angle));
        const auto y = static_cast<float>(10 * std::sin(angle));
        moves.push_back({{x, y, TooDeep}, false, MakeArc({-25, 0, 0}, piece < 8), piece < 8});
    }
    const vxRovanOperationsProgramme::Operations arc = {MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10, 12))};
    for (const auto metrics : {vxRovanFacade::Metrics::MoveBased, vxRovanFacade::Metrics::TimeBased})
        EXPECT_THAT(DescribeRun(metrics, arc), testing::MatchesRegex("3 , [0-9]+"));
}

/// It comes round into the side of the stock, with more than its edge.
TEST(vxRovanVerificationPlugin, TellsWhereOnItsWayAToolTouchesWhereTheHostWantsChecks)
{
    constexpr float TooDeep = Top - 15;
    CuttingHost host(
        {MakeOperation({u"X", u"Y", u"Z"},
                       {{{-70, 0, Above}}, {{-70, 0, TooDeep}}, {{-30, 0, TooDeep}, false, MakeArc({-50, 0, 0})}},
                       MakeEndMill(10, 12))});
    vxRovanCollisionDetectionParameters checks = host.host.facade.GetCollisionDetectionParameters();
    checks.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
    host.host.facade.SetCollisionDetectionParameters(checks);
    host.Run();
    ASSERT_GT(host.contacts.size(), 20U);
    std::istringstream first(host.contacts.front());
    int move = 0;
    double part = 0;
    first >> move >> part;
    EXPECT_EQ(move, 3);
    // The axis goes half round at a radius of 20 about X -50, where the stock begins. The tool
    // with its radius of 5 touches when the axis is at X -55, so the cosine of the angle gone is 5
    // / 20. That is 75.5 of 180 degrees, or 0.42 of the way.
    EXPECT_NEAR(part, std::acos(0.25) / std::numbers::pi, 0.05);
    EXPECT_EQ(host.contacts.back(), "3 1 2");
}

/// Else all cuts would wait for the end of their operation.
TEST(vxRovanVerificationPlugin, CountsADistanceOfZeroBetweenChecksAsOne)
{
    CuttingHost host;
    vxRovanCollisionDetectionParameters checks = host.host.facade.GetCollisionDetectionParameters();
    checks.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
    // The first value is the distance, here 0. The size must be 200, the same as the next test
    // finds for this mode without setting a distance. The cast to a reference throws if the
    // service is no StockCutting, so it can't fail unnoticed.
    checks.SetInterpolatedCheckingParameters({0, 3});
    host.host.facade.SetCollisionDetectionParameters(checks);
    host.host.facade.RestartSimulation();
    EXPECT_EQ(dynamic_cast<const rovan::StockCutting&>(host.GetService()).GetBatchSize(), 200U);
}

/// Whenever the host chooses them.
TEST(vxRovanVerificationPlugin, CountsPlacesWhereTheHostWantsChecksOnTheWay)
{
    CuttingHost host;
    vxRovanCollisionDetectionParameters checks = host.host.facade.GetCollisionDetectionParameters();
    const auto before = checks.GetMode();
    // No restart comes between setting the mode and asking for the size, so the change must act at
    // once. The second pair goes back to the mode found at the start, and the size must fall from
    // 200 to 2 again.
    for (const auto& [mode, size] : {std::pair(vxRovanCollisionDetectionParameters::Interpolated, 200U), {before, 2U}})
    {
        checks.SetMode(mode);
        host.host.facade.SetCollisionDetectionParameters(checks);
        EXPECT_EQ(dynamic_cast<const rovan::StockCutting&>(host.GetService()).GetBatchSize(), size);
    }
}

/// Cuts wait for each other, but not for long.
TEST(vxRovanVerificationPlugin, TellsOfContactsWithinAHundredthOfTheProgramme)
{
    for (const std::size_t count : {140U, 2'000U, 40'000U})
    {
        SCOPED_TRACE(count);
        std::vector<PostedMove> moves = {{{-60, 0, Above}, true}};
        std::vector<std::string> contacts;
        // Each round has count / 8 moves above the stock, one down at rapid and one up. With 140
        // that is 17 + 2, so the first contact belongs to move 19. Eight rounds are made for each
        // count, from X -45 to 39. They are 12 apart and the tool is 10 wide, so each hole is cut
        // in fresh material and gives a contact.
        for (float x = -45; moves.size() < count; x += 12)
        {
            const std::size_t next = moves.size() + count / 8;
            while (moves.size() < next)
                moves.push_back({{x, moves.size() % 2 == 0 ? 0.0F : 1.0F, Above}});
            moves.push_back({{x, 0, Deep}, true});
            contacts.push_back(std::to_string(moves.size()) + " 1 1");
            moves.push_back({{x, 0, Above}, true});
        }
        CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10))});
        std::size_t latest = 0;
        // Measures how many moves the simulation is ahead of the contact that it has just told,
        // and keeps the largest distance. It sets itself as the reaction again, to be called for
        // the next contact, too.
        const std::function<void()> compare = [&]
        {
            latest = std::max(latest, host.host.facade.GetCurrentMove()->GetNciNr() - std::stoul(host.contacts.back()));
            host.react = compare;
        };
        host.react = compare;
        host.Run();
        EXPECT_EQ(host.contacts, contacts);
        // About 2,000 moves allow 20 and 40,000 allow 400, while the shortest programme has the
        // least limit of 2. The count of changes below must be smaller than that of the moves,
        // which shows that cuts were made together and not one by one.
        EXPECT_LE(latest, std::max<std::size_t>(moves.size() / 100, 2));
        EXPECT_LT(host.GetService().GetVerifier(0)->GetChangeCount(), moves.size());
    }
}

/// However many cuts have waited before, and also at the end of an operation.
TEST(vxRovanVerificationPlugin, TellsOfContactsBeforeItAnnouncesThePlace)
{
    std::vector<PostedMove> moves = {{{-70, -20, Deep}}};
    // Every third move, beginning with the first of these, is at feed and gives no contact. Seven
    // of the eleven are at rapid, and so seven contacts are expected.
    for (int i = 0; i < 11; ++i)
        moves.push_back({{static_cast<float>(-50 + 8 * i), -20, Deep}, i % 3 != 0});
    const struct
    {
        const char* name;
        vxRovanFacade::Metrics metrics;
        short speed;
    } runs[] = {{"by moves", vxRovanFacade::Metrics::MoveBased, 0},
                {"by many moves", vxRovanFacade::Metrics::MoveBased, 8},
                {"by length", vxRovanFacade::Metrics::LengthBased, 0},
                {"by time", vxRovanFacade::Metrics::TimeBased, 2}};
    for (const auto& [name, metrics, speed] : runs)
    {
        SCOPED_TRACE(name);
        CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10))});
        vxRovanFacade& facade = host.host.facade;
        // Pairs are compared by the move first and by the fraction of its way second, so a later
        // place within the same move counts as further on.
        const auto getPlace = [&]
        {
            double fraction = 1;
            const std::uint32_t number = facade.GetCurrentMove(fraction)->GetNciNr();
            return std::pair(number, fraction);
        };
        std::pair<std::uint32_t, double> announced;
        host.host.listener.react = [&](const std::string& words)
        {
            if (words == "move")
                announced = getPlace();
        };
        const std::function<void()> compare = [&]
        {
            // The place announced last must lie before the current one when a contact is told. If
            // the simulation announced a place first, both would be equal, and the host would show
            // it before it knew of the contact.
            EXPECT_LT(announced, getPlace());
            host.react = compare;
        };
        host.react = compare;
        facade.SetSimulationMetrics(metrics);
        facade.SetSimulationSpeed(speed);
        host.Run();
        EXPECT_EQ(host.contacts.size(), 7U);
    }
}

/// A handler that hears of a contact makes the next steps itself.
TEST(vxRovanVerificationPlugin, TellsOfContactsOnStepsOfHandlers)
{
    std::vector<PostedMove> moves = {{{-70, -20, Deep}}};
    for (int i = 0; i < 8; ++i)
        moves.push_back({{static_cast<float>(-50 + 12 * i), -20, Deep}, true});
    CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, MakeEndMill(10))});
    host.react = [&host]
    {
        // The step below leads to move 2, whose contact calls the reaction. Its three steps lead
        // to moves 3, 4 and 5, whose contacts must be told as well, although the first one is
        // still being handled. It doesn't set itself again, so nothing goes beyond move 5.
        for (int i = 0; i < 3; ++i)
            host.host.facade.GoToNextMove();
    };
    host.host.facade.GoToNextMove();
    EXPECT_EQ(host.contacts, std::vector<std::string>({"2 1 1", "3 1 1", "4 1 1", "5 1 1"}));
}

/// The user hears of it once, and nobody takes what is left for the part.
TEST(vxRovanVerificationPlugin, HasNoStockThatLacksACut)
{
    CuttingHost host;
    const auto spoilTool = [&host]
    {
        ToolPartSettings settings; // no tool can do both
        settings.parts[ToolPartSettings::CuttingPart][ToolPartSettings::Removes] = 1;
        settings.parts[ToolPartSettings::CuttingPart][ToolPartSettings::Adds] = 1;
        host.GetService().SetToolSettings(0, settings, true);
    };
    spoilTool();
    // Run counts the error and goes on, so the programme still gets to move 9. The stock lacks a
    // cut by then, and must be neither shown nor saved: there is no mesh, and both ways of saving
    // throw.
    host.Run();
    EXPECT_EQ(host.errors, 1);
    EXPECT_EQ(host.host.facade.GetCurrentMove()->GetBlockNr(), 9U);
    EXPECT_EQ(host.GetMesh(), nullptr);
    const TemporaryFolder folder;
    const misc::vxstring file((folder.Path() / "stock").string().c_str());
    EXPECT_THROW(host.GetService().SaveStock(0, file), misc::vxException);
    EXPECT_THROW(host.GetService().SaveStocks(file), misc::vxException);

    // The restart gives a whole stock again, so the tool has to be spoilt once more. GoTo lets the
    // exception through to its caller, where Run has counted it.
    host.host.facade.RestartSimulation();
    EXPECT_NE(host.GetMesh(), nullptr);
    spoilTool();
    EXPECT_THROW(host.GoTo(4), misc::vxException);
    EXPECT_EQ(host.GetMesh(), nullptr);
}

/// A nozzle leads too far, some moves after its holder has touched the stock.
TEST(vxRovanVerificationPlugin, TellsOfContactsBeforeACutThatCantBeMade)
{
    const auto getContacts = [](bool leadsTooFar)
    {
        // All moves stay at one place above the stock, except for move 3, which goes down beside
        // it, and move 8, which is the one that can't be made. Among a thousand moves a contact
        // may wait for ten, by the limit of the test with the hundredth, so that of move 3 may
        // still be waiting when move 8 fails.
        std::vector<PostedMove> moves(1000, {{55, 0, Above}});
        moves[2].values = {55, 0, Top - 45};
        if (leadsTooFar)
            moves[7].values = {-290, 0, Above};
        const cadcam::vxEnrichedTool nozzle(MakeEndMill(10, 20), u"tool", 1, 0.01, {}, {}, true);
        CuttingHost host({MakeOperation({u"X", u"Y", u"Z"}, moves, {nozzle})});
        host.host.facade.SetSimulationSpeed(8);
        host.Run();
        EXPECT_EQ(host.errors, leadsTooFar ? 1 : 0);
        return host.contacts;
    };
    // The contacts of the run without the bad move are the reference, and there must be some, or
    // equal lists would prove nothing.
    const std::vector<std::string> expected = getContacts(false);
    EXPECT_FALSE(expected.empty());
    EXPECT_EQ(getContacts(true), expected);
}

/// Another one can't be turned. The last cut of an operation is made with its own tool all the same.
TEST(vxRovanVerificationPlugin, CutsOnBesideAStockThatCantBeCut)
{
    const auto mill = [](float z, double diameter)
    { return MakeOperation({u"X", u"Y", u"Z"}, {{{-260, 50, z}}, {{-260, -50, z}}}, MakeEndMill(diameter)); };
    using Matrix = vxRovanMDefNode::Matrix;
    const auto getRest = [&](const Matrix& placing)
    {
        // The tools have different diameters, 10 and 4, so a last cut of the first operation that
        // was made with the second tool would change the volume.
        vxRovanOperationsProgramme::Operations operations = {mill(-330, 10), mill(-300, 4)};
        operations.front().SetStockTurningSpindleMode(u"other stock",
                                                      vxRovanOperationDefines::TurningSpindleMode::Turning);
        CuttingHost host(operations, "millturn");
        AddStock(host, MakeBox(-5, 5, -5, 5, 0, 10), placing);
        host.Load(operations);
        int errors = 0;
        // Goes step by step, so that an exception ends one step and not the run. With the inclined
        // stock exactly one may come, which means that the failure isn't repeated with each move
        // that follows.
        while (host.host.facade.IsNextMoveAvailable())
            try
            {
                host.host.facade.GoToNextMove();
            }
            catch (const misc::vxException&)
            {
                ++errors;
            }
        EXPECT_EQ(errors, placing == Matrix() ? 0 : 1);
        const auto index = host.GetService().FindVerificationIndex(u"stock");
        return GetVolume(*host.GetService().GetStockMesh(index, {}));
    };
    // Turns the other stock about X by the angle whose cosine is 0.8 and sine 0.6, about 37
    // degrees, so that its axis isn't the spindle's any more. The volume of the machine's own
    // stock must come out the same with and without this.
    const Matrix inclined({1, 0, 0, 0, 0, 0.8F, -0.6F, 0, 0, 0.6F, 0.8F, 0, 0, 0, 0, 1});
    EXPECT_NEAR(getRest(inclined), getRest({}), 1);
}

/// What has been cut since it was saved is cut again.
TEST(vxRovanVerificationPlugin, GoesOnWithASavedStock)
{
    const Expected expected = RunPlainly();
    const TemporaryFolder folder;
    const misc::vxstring file((folder.Path() / "stock").string().c_str());
    CuttingHost host;
    host.GoTo(3);
    host.GetService().SaveStock(0, file);
    host.Run();
    // The first run has told the contact of move 9 already. Without clearing, the list would have
    // it twice at the end and differ from the reference.
    host.contacts.clear();
    host.GoTo(3);
    host.GetService().LoadStock(0, file);
    host.Run();
    EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    EXPECT_EQ(host.contacts, expected.contacts);
}

/// As when somebody wants to see more than there is memory for.
TEST(vxRovanVerificationPlugin, LeavesNoJobWhoseStockCantBePrepared)
{
    const Expected expected = RunPlainly();
    CuttingHost host;
    host.reactToStart = [&host] { host.GetService().SetVerifierParameter(0, 1e-5F); };
    EXPECT_THROW(host.Load(MakeSlots()), misc::vxException);
    // After the failed load there must be no operations left, rather than a job without its stock.
    // The next load then starts from nothing and gives the usual result.
    EXPECT_EQ(host.host.facade.GetOperationsBegin(), host.host.facade.GetOperationsEnd());
    host.Load(MakeSlots());
    host.Run();
    EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
}

/// They are as they were cut up to here, so that the next run hears of all contacts again.
TEST(vxRovanVerificationPlugin, HasItsStocksBackAfterAReport)
{
    const Expected expected = RunPlainly();
    for (const std::uint32_t move : {1U, 3U, 7U})
    {
        CuttingHost host;
        host.GoTo(move);
        const Mesh before = host.GetMesh();
        // The report goes through the whole programme, whatever move the host stands at. Move and
        // mesh must be as before, and the run afterwards must tell the contact of move 9, although
        // the report has come across it, too.
        EXPECT_GT(host.host.facade.SimulateAllAndCreateReport(nullptr)->GetEventsCount(), 0U);
        EXPECT_EQ(host.host.facade.GetCurrentMove()->GetBlockNr(), move);
        EXPECT_TRUE(AreSame(host.GetMesh(), before));
        host.Run();
        EXPECT_EQ(host.contacts, expected.contacts);
        EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    }
}

// The report saves the stock as it is at the end of the programme, while the host stays at the
// start with an uncut one. Loading the saved file shows the difference: the mesh then equals that
// of a full run without any step of the programme. With verification off there is no stock that
// could be saved, so the call must throw and not leave the file out silently.
TEST(vxRovanVerificationPlugin, SavesItsStocksAfterAReport)
{
    const Expected expected = RunPlainly();
    const TemporaryFolder folder;
    const auto getFile = [&](const char* name) { return misc::vxstring((folder.Path() / name).string().c_str()); };
    CuttingHost host;
    const double uncut = GetVolume(*host.GetMesh());
    vxRovanFacade& facade = host.host.facade;
    facade.SimulateAllAndWriteReport({getFile("report.xml"), getFile("part.wp"), 0}, nullptr);
    EXPECT_TRUE(std::filesystem::exists(folder.Path() / "report.xml"));
    EXPECT_EQ(GetVolume(*host.GetMesh()), uncut);
    host.GetService().LoadStock(0, getFile("part.wp"));
    EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));

    facade.SimulateAllAndWriteReport({{}, getFile("part.stl"), 1}, nullptr);
    EXPECT_TRUE(std::filesystem::exists(folder.Path() / "part.stl"));
    facade.EnableVerification(false);
    EXPECT_THROW(facade.SimulateAllAndWriteReport({{}, getFile("part.stl"), 1}, nullptr), misc::vxException);
}

/// All else is still looked at.
TEST(vxRovanVerificationPlugin, ReportsAStockThatCantBePrepared)
{
    CuttingHost host;
    // With this value the stock can't be prepared, as in the test above where loading fails. A
    // report must not fail for that: it goes through all 9 moves and has the reason as the last of
    // its two warnings.
    host.GetService().SetVerifierParameter(0, 1e-5F);
    const auto report = host.host.facade.SimulateAllAndCreateReport(nullptr);
    EXPECT_GT(report->GetRunningTime(), 0);
    EXPECT_EQ(report->GetNumberOfSimulatedMoves(), 9U);
    ASSERT_EQ(report->GetWarningsList().size(), 2U);
    EXPECT_THAT(report->GetWarningsList().back().message.ToAscii(), testing::HasSubstr("cut no stock: "));
}

/// Nobody finds what tools touch of it later on, so the host has to know that.
TEST(vxRovanVerificationPlugin, TellsWhatFollowsWhenAStockCantBeCutOn)
{
    CuttingHost host;
    host.GoTo(3);
    // Takes away what the listener has heard so far, so that the search below sees only the
    // messages of the run. The verifier then loses its tools in the middle of the programme, and
    // its next cut fails.
    host.host.listener.Take();
    host.GetService().GetVerifier(0)->SetTools({});
    host.Run();
    EXPECT_EQ(host.errors, 1);
    EXPECT_THAT(host.host.listener.Take(),
                testing::HasSubstr("this stock isn't cut, and what tools touch of it isn't found: stock"));
}

/// Without a finished part nothing is a gouge, and without a shape there is nothing to cut.
TEST(vxRovanVerificationPlugin, CutsAStockWithoutAFinishedPart)
{
    const Expected expected = RunPlainly();
    CuttingHost host;
    // Looks the node up by its name and removes it. It must be called between the two calls of
    // EditMachineDefinition, and the job is loaded again after them, so that its stocks follow the
    // changed machine.
    const auto remove = [&](const char16_t* name)
    {
        vxRovanMDefNode node;
        node.Name = name;
        host.host.facade.GetMDef()->GetNodeData(node);
        host.host.facade.GetMDef()->RemoveNode(node);
    };
    host.host.facade.EditMachineDefinition(true);
    remove(u"workpiece");
    host.host.facade.EditMachineDefinition(false);
    host.Load(MakeSlots());
    host.Run();
    // Without the finished part there is still a stock, and it must be cut in the same way and
    // with the same contact as with it. Only when the stock's own node is gone as well does
    // loading warn.
    ASSERT_NE(host.GetMesh(), nullptr);
    EXPECT_TRUE(AreSame(host.GetMesh(), expected.mesh));
    EXPECT_EQ(host.contacts, expected.contacts);

    host.host.facade.EditMachineDefinition(true);
    remove(u"stock");
    host.host.facade.EditMachineDefinition(false);
    host.host.listener.Take();
    host.Load(MakeSlots());
    EXPECT_NE(host.host.listener.Take().find("warning 1500"), std::string::npos);
}

/// Between cells of 2 mm, on a surface that was milled before.
TEST(vxRovanVerificationPlugin, TellsWhereEngravingIsLost)
{
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z"};
    // The job has 2 + 4 moves, so the jump to 6 ends where the run does, and the warning must come
    // either way.
    const std::function<void(CuttingHost&)> ways[] = {[](CuttingHost& host) { host.Run(); },
                                                      [](CuttingHost& host) { host.GoTo(6); }};
    // A depth of 0.3 is far less than a cell of 2 mm and gets lost; 4.0 is two cells and stays.
    // The mill before has a diameter of 30 and so clears Y -15 to 15, which includes the engraving
    // between Y 3 and 5. Its depth therefore counts from the milled surface and not from the top.
    for (const auto& [depth, isLost] : {std::pair(0.3F, true), {4.0F, false}})
        for (const auto& go : ways)
        {
            SCOPED_TRACE(depth);
            constexpr float Milled = Top - 5;
            const float engraved = Milled - depth;
            CuttingHost host(
                {MakeOperation(axes, {{{-90, 0, Milled}}, {{90, 0, Milled}}}, MakeEndMill(30)),
                 MakeOperation(
                     axes,
                     {{{-40, 3, Above}, true}, {{-40, 3, engraved}}, {{40, 5, engraved}}, {{40, 5, Above}, true}},
                     MakeEngraver())});
            host.host.listener.Take();
            go(host);
            EXPECT_EQ(host.host.listener.Take().find("warning 1500") != std::string::npos, isLost);
        }
}

// Only the direction of the probe counts, so its length must not change the answer. The square of
// 1e30 is too large for a float and that of 1e-30 too small, so a plain length would become
// infinite or zero here. A direction with an infinite part has no answer, which is told as -1.
// Limits that are negative or no number throw.
TEST(vxRovanVerificationPlugin, RefusesWhatIsNoNumber)
{
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    CuttingHost host;
    rovan::vxIRovanVerification& service = host.GetService();
    const float free = service.ProbeStock(0, 0, {0, 1, 1}, true, false);
    EXPECT_EQ(service.ProbeStock(0, 0, {0, 1e30F, 1e30F}, true, false), free);
    EXPECT_EQ(service.ProbeStock(0, 0, {0, 1e-30F, 1e-30F}, true, false), free);
    EXPECT_EQ(service.ProbeStock(0, 0, {0, 1, Infinity}, true, false), -1);
    EXPECT_THROW(service.SetRelativeThreshold(std::nanf(""), 0), misc::vxException);
    EXPECT_THROW(service.SetReportLimitA(-1, 0), misc::vxException);
}

// Each call must get on without any stock. Questions have plain answers then: a count of 0, null
// for mesh and verifier, default values for the settings, and -1 for the probe, as with a
// direction that can't be used. The changes of checks and material come after unloading on
// purpose, since they must not need a job either.
TEST(vxRovanVerificationPlugin, HasNothingWithoutAJob)
{
    CuttingHost host;
    host.host.facade.UnloadSimulation();
    vxRovanCollisionDetectionParameters checks = host.host.facade.GetCollisionDetectionParameters();
    checks.SetMode(vxRovanCollisionDetectionParameters::Interpolated); // batches go by the length of the job then
    host.host.facade.SetCollisionDetectionParameters(checks);
    host.host.facade.UpdateCuttingMaterial({}, {}, {});
    rovan::vxIRovanVerification& service = host.GetService();
    EXPECT_EQ(service.GetVerificationCount(), 0U);
    EXPECT_EQ(service.GetStockMesh(0, {}), nullptr);
    EXPECT_EQ(service.GetVerifier(0), nullptr);
    EXPECT_EQ(service.GetVerificationValueA(0), 1U);
    EXPECT_EQ(service.GetRelativeThreshold(rovan::vxIRovanVerification::All), 0.1F);
    EXPECT_EQ(service.ProbeStock(rovan::vxIRovanVerification::All, 0, {1, 0, 0}, true, false), -1);
}

/// They pass it on when verification starts.
TEST(vxRovanVerificationPlugin, TakesWhatHostsKeepInTheirFile)
{
    vxRovanVerificationParams params({}, vxRovanVerificationParams::GetDefaultIniSection(), false, true);
    params.SetCutEdge(false);
    params.SetWorkpieceDrawModes(vxRovanVerificationParams::WorkpieceDrawModes::Tool);
    CuttingHost host;
    const double uncut = GetVolume(*host.GetMesh());
    // The verifier takes the settings only when it starts, so they are passed on in the reaction
    // to the start. As the edge doesn't cut with them, the volume must stay exactly that of the
    // uncut stock, although the programme runs to its end.
    const auto passOn = [&] { params.ApplyTo(*host.GetService().GetVerifier(0)); };
    host.reactToStart = passOn;
    host.host.facade.RestartSimulation();
    host.Run();
    EXPECT_EQ(GetVolume(*host.GetMesh()), uncut);
    EXPECT_EQ(host.GetService().GetVerifier(0)->GetDrawMode(), vxRovanVerifier::DrawMode::Tool);
    // Set again for the report, whose verifier has to get the same settings; it shows them as
    // flags of 0.
    host.reactToStart = passOn;
    const auto report = host.host.facade.SimulateAllAndCreateReport(nullptr);
    EXPECT_EQ(report->GetVerifierParams().front()->simulationFlags, 0U);
}

// Handlers are told when a setting has changed, and only then. The first call makes the count 1,
// the one for stock 7 leaves it there because nothing changes, and the one for all stocks adds a
// single notice.
TEST(vxRovanVerificationPlugin, TellsOfOtherSettings)
{
    struct Counter final : vxRovanPluginNotificationHandler
    {
        void OnChangedVerifierSettings() override { ++count; }

        int count = 0;
    };
    const auto counter = misc::MakeAutoPointer<Counter>();
    CuttingHost host;
    host.host.facade.RegisterNotificationHandler(counter);
    host.GetService().SetVerifierOption(0, vxRovanVerifier::DrawMode::Tool);
    host.GetService().SetVerifierOption(7, vxRovanVerifier::DrawMode::Tool); // there is no such stock
    EXPECT_EQ(counter->count, 1);
    host.GetService().SetReportLimitA(5, rovan::vxIRovanVerification::All);
    EXPECT_EQ(counter->count, 2);
}

// Restarts and switching off do away with the verifiers, so the values have to be kept outside of
// them and given to the new ones. The refused value of -1 must leave the 0.25 from before in
// place. What was set for all stocks is read back for stock 0.
TEST(vxRovanVerificationPlugin, KeepsWhatHostsSetOverARestart)
{
    CuttingHost host;
    rovan::vxIRovanVerification& service = host.GetService();
    service.SetRelativeThreshold(0.25F, 0);
    service.SetAbsoluteThreshold(0.5F, rovan::vxIRovanVerification::All);
    service.SetCollisionCheckingEnabled(true, 0);
    EXPECT_THROW(service.SetRelativeThreshold(-1, 0), misc::vxException);
    host.host.facade.RestartSimulation();
    host.host.facade.EnableVerification(false);
    host.host.facade.RestartSimulation();
    EXPECT_EQ(service.GetVerificationCount(), 0U);
    host.host.facade.EnableVerification(true);
    EXPECT_TRUE(service.IsCollisionCheckingEnabled(0));
    EXPECT_EQ(service.GetRelativeThreshold(0), 0.25F);
    EXPECT_EQ(service.GetAbsoluteThreshold(0), 0.5F);
}

} // namespace
