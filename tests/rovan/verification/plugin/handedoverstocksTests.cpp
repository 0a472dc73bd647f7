/*
 * Checks that stocks end up with the same shape, or in the same place, whatever way the simulation
 * took to the end of a job. Two jobs hand a part from the main spindle to the sub spindle, where
 * it stays the same part or becomes the stock of another. The first test runs a job straight
 * through, then in random ways, and compares the meshes. The second builds a lathe whose jaws grip
 * the bar, goes through a fixed list of ways and compares where the stocks lie.
 */
#include "CuttingHost.h"

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

#include <samples/handover/HandOver.h>

#include <tests/support/Meshes.h>

#include <random>

using namespace tests;

namespace
{

using Operation = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;

Operation GoOn(Operation operation, const std::vector<handover::Mounting>& mountings)
{
    operation.SetMountings(mountings);
    return operation;
}

// The part is mounted in the sub spindle, but its material comes from what the main spindle holds,
// named as the source.
handover::Mounting TakeOver(const misc::vxstring& part)
{
    handover::Mounting mounting(u"sub_workpiece_transform", part, true);
    mounting.stockSource = u"workpiece_transform";
    return mounting;
}

/// The sub spindle takes the first part over, and the main spindle gets a second one.
Operations MakeParts()
{
    const handover::Mounting first(u"workpiece_transform", u"first_part", false);
    const handover::Mounting firstInSubSpindle(u"sub_workpiece_transform", u"first_part", false);
    const handover::Mounting second(u"workpiece_transform", u"second_part", false);
    return {handover::MillFlats(1, "first"),
            GoOn(handover::GoToPart(2), {first}),
            GoOn(handover::TakePart(3), {TakeOver(u"first_part")}),
            GoOn(handover::MillFlats(4, "second"), {second, firstInSubSpindle}),
            GoOn(handover::MillOtherEnd(5), {second, firstInSubSpindle})};
}

/// What is left of the first part becomes the stock of the second one.
Operations MakeOnePartOfAnother()
{
    const handover::Mounting first(u"workpiece_transform", u"first_part", false);
    Operation last = GoOn(handover::MillOtherEnd(4), {first, {u"sub_workpiece_transform", u"second_part", false}});
    // The remnant counts as the second part now, so the tool is assigned to second_workpiece.
    last.SetToolJobs({{u"back_tool", u"second_workpiece"}});
    return {handover::MillFlats(1, "first"),
            GoOn(handover::GoToPart(2), {first}),
            GoOn(handover::TakePart(3), {first, TakeOver(u"second_part")}),
            last};
}

using Shapes = std::map<misc::vxstring, Mesh>;

Shapes GetShapes(CuttingHost& host)
{
    Shapes shapes;
    // Filed by name, so that shapes from two hosts can be compared even if the stocks are numbered
    // differently.
    for (int index = 0; index < static_cast<int>(host.GetService().GetVerificationCount()); ++index)
        shapes[host.GetService().GetVerificationName(index)] = host.GetService().GetStockMesh(index, {});
    return shapes;
}

void ExpectSame(const Shapes& shapes, const Shapes& expected)
{
    ASSERT_EQ(shapes.size(), expected.size());
    for (const auto& [name, mesh] : expected)
    {
        const Mesh& other = shapes.at(name);
        // Stops before AreSame and GetVolume would reach through a null pointer: past this line,
        // either both meshes exist or neither does.
        ASSERT_EQ(other == nullptr, mesh == nullptr) << name.ToAscii();
        EXPECT_TRUE(mesh == nullptr || AreSame(other, mesh))
            << name.ToAscii() << " " << GetVolume(*other) << " " << GetVolume(*mesh);
    }
}

// Numbers begin at 1, so this sum is the highest number that GoTo can be given.
std::uint32_t CountMoves(const Operations& operations)
{
    std::size_t count = 0;
    for (const Operation& operation : operations)
        count += operation.GetEnrichedPostedTP()->size();
    return static_cast<std::uint32_t>(count);
}

TEST(HandedOverStocks, AreTheSameWhateverWayTheSimulationGoes)
{
    for (const Operations& operations : {MakeParts(), MakeOnePartOfAnother(), MakeSlots()})
    {
        // Only the slots have as few as two operations, and they are cut on the mill.
        const std::string machine = operations.size() > 2 ? "millturn" : "mill3";
        Shapes expected;
        {
            CuttingHost host(operations, machine);
            host.Run();
            expected = GetShapes(host);
        }
        for (unsigned seed = 0; seed < 6; ++seed)
        {
            std::mt19937 random(seed);
            // The remainder lies between 0 and count - 1. The sequence of mt19937 is fixed by the
            // standard and no distribution is involved, so a seed gives the same way on each
            // platform.
            const auto pick = [&](std::uint32_t count) { return static_cast<std::uint32_t>(random() % count); };
            CuttingHost host(operations, machine);
            vxRovanFacade& facade = host.host.facade;
            std::ostringstream way;
            for (int step = 0; step < 12; ++step)
                switch (pick(10))
                {
                case 0:
                    way << " restart";
                    facade.RestartSimulation();
                    break;
                case 1:
                    way << " next";
                    facade.GoToNextOperation();
                    break;
                case 2:
                    way << " back";
                    facade.GoToPrevOperation();
                    break;
                case 3:
                    way << " off-on";
                    // The jump happens while nothing is cut, so switching on again has to make up
                    // for missed cuts, or take back those that lie ahead of the new place.
                    facade.EnableVerification(false);
                    host.GoTo(1 + pick(CountMoves(operations)));
                    facade.EnableVerification(true);
                    break;
                case 4:
                    way << " material";
                    facade.UpdateCuttingMaterial({}, {}, {});
                    break;
                case 5:
                {
                    const int count = 1 + static_cast<int>(pick(5));
                    way << " fw" << count;
                    facade.GoNStepsFw(count);
                    break;
                }
                case 6:
                {
                    const int count = 1 + static_cast<int>(pick(5));
                    way << " bk" << count;
                    facade.GoNStepsBk(count);
                    break;
                }
                // Takes 7, 8 and 9, so about three steps in ten are jumps to a random move.
                default:
                {
                    const std::uint32_t number = 1 + pick(CountMoves(operations));
                    way << " " << number;
                    host.GoTo(number);
                }
                }
            // Goes on from wherever the last step ended, so that the host finishes the job as the
            // straight run did.
            host.Run();
            SCOPED_TRACE(way.str());
            ExpectSame(GetShapes(host), expected);
            EXPECT_EQ(host.errors, 0);
        }
    }
}

/// A lathe with a jaw in each chuck. The sub spindle grips the bar, which the turret cuts through, and takes its end.
struct LatheWithJaws
{
    static constexpr auto Metric = measures::vxUnitsFactory::Metric;

    LatheWithJaws()
    {
        AddJaw(u"main_spindle", u"J1", 10);
        AddJaw(u"sub_spindle", u"J2", 766);
        // The sub spindle's own block is 40 long and the piece it takes over is 45 long, so the
        // two can be told apart at the end.
        const auto own = Block({20, 20, 40}, {-10, -10, 20});
        Add(misc::MakeAutoPointer<rovan::mkdWorkPiece>(u"sub_workpiece", own, misc::vxstring(), Metric),
            u"sub_workpiece_transform");
        Add(misc::MakeAutoPointer<rovan::mkdStockGeometry>(u"sub_stock", own, misc::vxstring(), Metric),
            u"sub_workpiece_transform");
        shell.GetKinematicsProcessor().RemoveAllPlugins();
        shell.AttachGUI(
            nullptr, nullptr, std::make_unique<rovan::vxRovanVerificationPlugin>(shell, vxRovanStartUpParams()));
        shell.EnableVerification(true);
        vxRovanSimulation job{vxRovanOperationsProgramme(MakeJob())};
        job.SetStocks({{u"stock", Block({66, 66, 140}, {-33, -33, -60})}});
        Load(job);
    }

    void Add(const rovan::vxRovanMachDef::Object& object, const misc::vxstring& parentName)
    {
        rovan::vxRovanMachDef& machine = *shell.GetMachineDefinitionHolder().GetMachineDefinition();
        // Added in both places under the same parent, so that the definition and the running
        // kinematics agree.
        const auto parent = machine.GetKinematicObject(parentName);
        machine.AddObject(object, parent);
        shell.GetKinematicsProcessor().AddObject(object, parent);
    }
    void AddJaw(const misc::vxstring& chuck, const misc::vxstring& axisName, float place)
    {
        const auto axis =
            misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(axisName, rovan::mkdAxis::Point{1, 0, 0}, Metric);
        // From 50 to the bar's side at 33 the jaw has 17 to go, well within the 60 allowed, so the
        // stock stops it and not the limit.
        axis->SetMinValue(-60);
        axis->SetMaxValue(20);
        // The axis goes in first, because the jaw is then hung on it by name.
        Add(axis, chuck);
        Add(misc::MakeAutoPointer<rovan::mkdFixture>(
                axisName + u"_jaw", Block({30, 20, 24}, {50, -10, place}), misc::vxstring(), Metric),
            axisName);
    }

    static Operations MakeJob()
    {
        const auto close = [](const char16_t* chuck)
        {
            return misc::MakeAutoPointer<vxChuckJawsStateChangeAttribute>(
                chuck, vxChuckJawsStateChangeAttribute::Clamp, 0);
        };
        const Tool mill = MakeEndMill(10, 90);
        // Makes thirteen moves. The main jaw closes at number 2 and the sub jaw at 6, once the sub
        // spindle has come 655 nearer. Numbers 7 to 9 cut through the bar, 10 and 11 carry its end
        // away, and 12 and 13 work on what the main spindle kept.
        return {MakeOperation({u"X", u"J1"}, {{{0, 0}}, {{0, 0}, false, close(u"main_spindle")}, {{0, 0}}}, mill),
                MakeOperation({u"Z2", u"J2"}, {{{0, 0}}, {{-655, 0}}, {{-655, 0}, false, close(u"sub_spindle")}}, mill),
                MakeOperation({u"X", u"Y", u"Z"}, {{{-335, -50, -310}}, {{-335, 50, -310}}, {{0, 50, -310}}}, mill),
                MakeOperation({u"Z2", u"J2"}, {{{-655, 0}}, {{0, 0}}}, mill),
                MakeOperation({u"X", u"Y", u"Z"}, {{{-270, -50, -340}}, {{-270, 50, -340}}}, mill)};
    }

    void Load(const vxRovanSimulation& job)
    {
        shell.LoadSimulation(job, nullptr, false);
        shell.BroadcastToolPathLoadedSignal(nullptr);
    }
    void GoTo(std::uint32_t nciNr) { shell.GetWalk().SetCurrentMove(shell.GetProgramme()->GetMoveByNciNumber(nciNr)); }
    void GoToEnd() { GoTo(shell.GetProgramme()->GetTotalMoveEntryCount()); }

    /// In the machine.
    [[nodiscard]] std::array<float, 2> GetEnds(const misc::vxstring& stock)
    {
        auto box = shell.GetVerification()->FindStock(stock)->GetBoundingBox();
        // The box is in the stock's own coordinates and has to go where the stock stands now.
        // Rounding then takes up small deviations of the cut.
        box.Transform(shell.GetKinematicsProcessor().GetObjectTransform(stock));
        return {std::round(box.min.z), std::round(box.max.z)};
    }

    Simulation simulation{"millturn"};
    vxRovanShell& shell = simulation.shell;
};

TEST(HandedOverStocks, GoWithTheJawsWhateverWayTheSimulationGoes)
{
    LatheWithJaws lathe;
    vxRovanShell& shell = lathe.shell;
    // Run one after the other on the same lathe, so a way starts where the one before it ended;
    // only the first begins with the freshly loaded job.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"step by step",
         [&]
         {
             while (shell.IsNextMoveAvailable())
                 shell.GoToNextMove();
         }},
        {"a restart", [&] { shell.RestartSimulation(); }},
        {"back and forth",
         [&]
         {
             // Crosses the gripping, the cut and the carrying away in both directions.
             for (const std::uint32_t number : {8, 3, 11, 5, 10, 1})
                 lathe.GoTo(number);
         }},
        {"without cuts for a while",
         [&]
         {
             shell.EnableVerification(false);
             lathe.GoTo(4);
             shell.EnableVerification(true);
         }},
        {"saved and loaded", [&] { lathe.Load(*shell.GetSimulationSnapshot()); }},
    };
    for (const auto& [name, go] : ways)
    {
        go();
        lathe.GoToEnd();
        // The bar reaches from 0 to 140, and the mill, 10 wide and at 90, leaves 0 to 85 and 95 to
        // 140. Carried back by 655, the second piece lies from 750 to 795.
        EXPECT_EQ(lathe.GetEnds(u"stock"), (std::array{0.0F, 85.0F})) << name;
        EXPECT_EQ(lathe.GetEnds(u"sub_stock"), (std::array{750.0F, 795.0F})) << name;
    }
}

} // namespace
