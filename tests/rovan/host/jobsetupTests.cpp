/*
 * Loads operations into a Host, has its facade write a job setup to a file or build one in memory,
 * and checks the outcome against the machine and the operations. Setups are mostly compared as
 * text: through Describe, through ListTools or as one line for each stock. For the turret test,
 * one helper rewrites a sample machine in a temporary folder and another makes the operations
 * whose tools stand on it. The machine comes first, then the operations, then the setup; the last
 * test leaves the operations out and checks that asking for a setup moves nothing.
 */
#include <rovan/messages/vxIProgressDialogHandler.h>

#include <engines/jobsetup/JobSetupFileReader.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxmiscException.h>

#include <samples/handover/HandOver.h>

#include <tests/engines/jobsetup/Description.h>
#include <tests/rovan/host/Host.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>
#include <sstream>

namespace
{

using namespace tests;

constexpr auto Metric = measures::vxUnitsFactory::Metric;

// Only the TEST_P below uses this class. The plain TESTs of the same name derive from
// testing::Test, and as the parametrised ones are registered as Samples/JobSetups, the two groups
// don't clash.
class JobSetups : public testing::TestWithParam<SampleJob>
{
};

// The machine's name becomes the end of the test's name, so it has to be unique among sampleJobs
// and consist of letters, digits and underscores, or gtest refuses it.
INSTANTIATE_TEST_SUITE_P(Samples, JobSetups, testing::ValuesIn(sampleJobs),
                         [](const auto& info) { return std::string(info.param.machine); });

TEST_P(JobSetups, AreReadAsTheyWereWritten)
{
    // Declared before the host and so destroyed after it: the folder is still there for as long as
    // the host lives.
    const TemporaryFolder folder;
    Host host(GetParam().machine);
    // Has no extension here, yet the setup is read from setup.zip below. The turret test passes a
    // name that already ends in .zip and reads that very name. The second round writes over the
    // file of the first.
    const misc::vxstring file((folder.Path() / "setup").string());
    for (const auto units : {Metric, measures::vxUnitsFactory::Inch})
    {
        host.facade.LoadOperations(MakeOperations(GetParam()), units, nullptr, nullptr);
        host.facade.WriteJobSetupToFile(file, u"part.nc", nullptr);

        const auto read = vxJobSetup::JobSetupFileReader::ReadFile(file + u".zip");
        // A setup made afresh doesn't know the name of the NC file, which was only passed to the
        // writer. It has to be set by hand or the two descriptions would differ.
        const auto setup = host.facade.GetNewJobSetup();
        setup->SetNCFile(u"part.nc");
        EXPECT_EQ(read->GetUnits(), units);
        EXPECT_EQ(Describe(*read), Describe(*setup));
        EXPECT_EQ(read->machineDefinitionFile.ToAscii(), GetParam().machine + std::string(".xml"));
        // Has to end the test when it fails, as the next line takes the first element.
        ASSERT_EQ(read->GetStocks().size(), 1U);
        EXPECT_TRUE(read->GetStocks()[0]->stockMesh);
        EXPECT_EQ(read->GetToolAssemblies().size(), 1U);
    }
}

/// The mill-turn lathe with twelve places on its turret, each with a block of its own.
misc::vxstring MakeMachineWithTurret(const std::filesystem::path& folder)
{
    const std::filesystem::path sample = DataFile("../samples/machines/millturn");
    std::filesystem::copy(sample, folder);
    std::string machine = ReadBytes(sample / "millturn.xml");
    // The part that is replaced runs from the start of the tool_block line to the end of the first
    // mountadapter line after it. If the sample had no tool_block, replace would throw
    // std::out_of_range.
    const std::size_t start = machine.find("          <geometry name=\"tool_block\"");
    const std::string end = "objtype=\"mountadapter\"/>\n";
    std::string places;
    for (int place = 1; place <= 12; ++place)
    {
        const std::string number = std::to_string(place);
        // Twelve places, 30 degrees apart. Place 3 is at 90 degrees; place 12 has gone full circle
        // and stands, but for rounding, where the sample's block stood.
        const double angle = place * std::numbers::pi / 6;
        // Four rows of four, with the shift in the last column. The shift keeps the point (500, 0)
        // where it is: x becomes 500 cos + 500 - 500 cos = 500, and y becomes 500 sin - 500 sin =
        // 0. For place 3 the rows begin 0,-1,0,500 and 1,0,0,-500.
        std::ostringstream matrix; // about the turret's axis
        matrix << std::cos(angle) << ',' << -std::sin(angle) << ",0," << 500 - 500 * std::cos(angle) << ','
               << std::sin(angle) << ',' << std::cos(angle) << ",0," << -500 * std::sin(angle) << ",0,0,1,0,0,0,0,1";
        // The block and its tool sit in the same transform, so both turn with the place. The names
        // T1_block to T12_block come back in the plugs that the test expects.
        places += "<transform id=\"UpperTurret_Pos" + number + "\" initialvalue=\"" + matrix.str() + "\">" +
                  "<geometry name=\"T" + number +
                  "_block\" objtype=\"geometry\" geo=\"tool_block.stl\" clrr=\"0.2\" clrg=\"0.22\" clrb=\"0.25\" "
                  "alpha=\"0\"/>" +
                  "<transform id=\"tip" + number + "\" initialvalue=\"0,0,1,290,0,1,0,0,-1,0,0,400,0,0,0,1\">" +
                  "<geometry name=\"T" + number + "\" objtype=\"tool\"/></transform></transform>";
    }
    machine.replace(start, machine.find(end, start) + end.size() - start, places);
    // Takes out everything from the first collcheck up to the magazine, which stays. Both
    // positions are found before anything is erased, so they fit the same text.
    machine.erase(machine.find("  <collcheck"), machine.find("  <magazine") - machine.find("  <collcheck"));
    WriteBytes(folder / "turret.xml", machine);
    return misc::vxFileName((folder / "turret.xml").string(), false).GetFullPath();
}

/// An operation for each place but the fifth.
vxRovanOperationsProgramme::Operations MakeTurretJob()
{
    vxRovanOperationsProgramme::Operations operations;
    // Counts down, so that the operations come in another order than the places that the test
    // expects. The number is unsigned, but the loop ends at 0 before it could wrap round.
    for (std::uint32_t place = 12; place >= 1; --place)
        if (place != 5)
        {
            operations.push_back(handover::MakeOperation(
                static_cast<std::int32_t>(place), u"Work", {u"X"}, {{0, vxEnrichedPostedMoveN::APPROACH_MOVE, {0}}}));
            // The diameter depends on the place, 5 for the first and 16 for the twelfth, so no two
            // tools are alike.
            const auto mill = misc::MakeAutoPointer<cadcam::vxEndMill>(
                cadcam::MillBody{.diameter = 4.0 + place,
                                 .fluteLength = 20,
                                 .shoulderLength = 25,
                                 .holder = cadcam::vxHolderDefinition(40, 30, Metric),
                                 .arbor = cadcam::vxArborDefinition(20, 40, Metric),
                                 .units = Metric});
            operations.back().SetTools({cadcam::vxEnrichedTool(mill, u"T" + misc::ToString(place), place)});
        }
    return operations;
}

/// The station, what stands on it, and the numbers of the tools in that.
std::string ListTools(const vxJobSetup::JobSetup& setup)
{
    std::string places;
    // The trees are the outermost loop, so the lines follow their order and not that of the tools.
    // A tool is recognised by its first plug; a place without a tool gives no line, and neither
    // does a tool that is plugged in nowhere.
    for (const auto& tree : setup.GetConnectorTable()->GetTrees())
        for (const auto& [plug, socket] : tree->GetConnections())
            for (const auto& tool : setup.GetToolAssemblies())
                if (tool->GetPlugs()[0] == plug)
                    places += tree->GetStation()->name.ToAscii() + ", " + tree->GetFirstPlug()->name.ToAscii() + ": " +
                              std::to_string(tool->number) + "\n";
    return places;
}

TEST(JobSetups, TellWhichToolStandsWhereOnATurret)
{
    const TemporaryFolder folder;
    Host host;
    host.facade.LoadMachineDefinition(MakeMachineWithTurret(folder.Path()), nullptr);
    host.facade.LoadOperations(MakeTurretJob(), Metric, nullptr, nullptr);
    const misc::vxstring file((folder.Path() / "turret.zip").string());
    host.facade.WriteJobSetupToFile(file, u"part.nc", nullptr);

    // Place 5 has no operation and therefore no line. The rest go upwards, although the job uses
    // them from 12 down.
    EXPECT_EQ(ListTools(*vxJobSetup::JobSetupFileReader::ReadFile(file)),
              "Turret_P_index_1, ToolAdapter Plug (T1_block): 1\n"
              "Turret_P_index_2, ToolAdapter Plug (T2_block): 2\n"
              "Turret_P_index_3, ToolAdapter Plug (T3_block): 3\n"
              "Turret_P_index_4, ToolAdapter Plug (T4_block): 4\n"
              "Turret_P_index_6, ToolAdapter Plug (T6_block): 6\n"
              "Turret_P_index_7, ToolAdapter Plug (T7_block): 7\n"
              "Turret_P_index_8, ToolAdapter Plug (T8_block): 8\n"
              "Turret_P_index_9, ToolAdapter Plug (T9_block): 9\n"
              "Turret_P_index_10, ToolAdapter Plug (T10_block): 10\n"
              "Turret_P_index_11, ToolAdapter Plug (T11_block): 11\n"
              "Turret_P_index_12, ToolAdapter Plug (T12_block): 12\n");
}

/// Both have a holder of the same name.
TEST(JobSetups, HaveToolsInHeadsThatComeLater)
{
    const TemporaryFolder folder;
    std::filesystem::copy(DataFile("../samples/machines/mill3"), folder.Path());
    std::string machine = ReadBytes(folder.Path() / "mill3.xml");
    const std::string holder = R"(<geometry name="tip" objtype="tool"/>)";
    // Goes in before the first closing tag: the head that was open gets the holder and is closed,
    // then the new head gets the same holder and is closed by the tag that was there before.
    machine.insert(machine.find("</head>"), holder + "</head><head name=\"other\">" + holder);
    WriteBytes(folder.Path() / "mill3.xml", machine);

    vxRovanOperationsProgramme::Operations operations;
    for (const std::uint32_t number : {1U, 2U, 3U, 4U})
    {
        operations.push_back(handover::MakeOperation(
            static_cast<std::int32_t>(number), u"Work", {u"X"}, {{0, vxEnrichedPostedMoveN::APPROACH_MOVE, {0}}}));
        operations.back().SetTools({cadcam::vxEnrichedTool(
            misc::MakeAutoPointer<cadcam::vxEndMill>(), number > 1 ? u"tip" : u"tool", number)});
        // Operation 1 keeps to the machine's own tool holder. Operation 3 mounts the head that was
        // added, 2 and 4 the probe.
        if (number > 1)
            operations.back().SetMountings(
                {handover::Mounting(u"tool_mount", number == 3 ? u"other" : u"probe", false)});
    }
    Host host;
    host.facade.LoadMachineDefinition((folder.Path() / "mill3.xml").string(), nullptr);
    host.facade.LoadOperations(operations, Metric, nullptr, nullptr);
    const auto setup = host.facade.GetNewJobSetup();
    // Tools 2 and 4 share a head and stand next to each other, though operation 3 comes between
    // them in the job.
    EXPECT_EQ(ListTools(*setup),
              "tool_transform, ToolAdapter Plug (dummy): 1\n"
              "tool_mount, ToolAdapter Plug (dummy): 2\n"
              "tool_mount, ToolAdapter Plug (dummy): 4\n"
              "tool_mount, ToolAdapter Plug (dummy): 3\n");
    EXPECT_EQ(setup->GetToolMountStations().back()->operation, 3U);
}

/// The machine's own part has made room. Only what the machinist has to mount himself is listed.
TEST(JobSetups, HaveWhatEachOperationMounts)
{
    using namespace handover;
    // One operation that needs two parts at once, one for each of the two workpiece transforms.
    Operation both = MillFlats(10, u"first");
    both.SetMountings({Mounting(u"workpiece_transform", u"first_part", false),
                       Mounting(u"sub_workpiece_transform", u"second_part", false)});
    using Programme = vxRovanOperationsProgramme;
    const struct
    {
        Programme programme;
        const char* stocks;
    } cases[] = {
        {Programme({both}),
         "workpiece_transform from 0: Stock (first_workpiece+first_stock)\n"
         "sub_workpiece_transform from 0: Stock (second_workpiece+second_stock)\n"},
        {Programme({MillFlats(10, u"first"), MillFlats(11, u"second"), MillFlats(12, u"first")}),
         "workpiece_transform from 0: Stock (first_workpiece+first_stock)\n"
         "workpiece_transform from 11: Stock (second_workpiece+second_stock)\n"},
        {Programme({MillFlats(10, u"first"), TakePart(21), MillOtherEnd(22)}),
         "workpiece_transform from 0: Stock (first_workpiece+first_stock)\n"},
        {MakeProgramme(), // whose channels do most of it at the same time
         "workpiece_transform from 0: Stock (first_workpiece+first_stock)\n"
         "workpiece_transform from 11: Stock (second_workpiece+second_stock)\n"},
    };
    // What is there when the job begins counts from 0, not from the number of the first operation,
    // which is 10. A stock that has been listed isn't listed again: the third operation of the
    // second case goes back to the first part and adds nothing.
    for (const auto& [programme, stocks] : cases)
    {
        // A host for each case, so that nothing is left over from the programme before.
        Host host("millturn");
        host.facade.LoadOperationsProgramme(programme, nullptr);
        const auto setup = host.facade.GetNewJobSetup();
        std::string found;
        // Stocks and their stations are two lists that belong together by index.
        for (std::size_t index = 0; index < setup->GetStocks().size(); ++index)
        {
            const auto& station = setup->GetStockMountStations()[index];
            found += station->name.ToAscii() + " from " + std::to_string(station->operation) + ": " +
                     setup->GetStocks()[index]->name.ToAscii() + "\n";
        }
        EXPECT_EQ(found, stocks);
    }
}

/// Else it would be the round body that a bar sweeps.
TEST(JobSetups, HaveTheStockAsItStandsWhenTheJobBeginsWithTurning)
{
    Host host("millturn");
    std::vector<std::string> setups;
    for (const auto mode : {vxRovanOperationDefines::TurningSpindleMode::NotTurning,
                            vxRovanOperationDefines::TurningSpindleMode::Turning})
    {
        handover::Operation operation = handover::MillFlats(10, u"first");
        operation.SetMeshReplacements(
            {{u"first_stock", Block({50, 50, 100})}, {u"first_workpiece", Block({40, 40, 90})}});
        operation.SetStockTurningSpindleMode({}, mode);
        host.facade.LoadOperations({operation}, Metric, nullptr, nullptr);
        setups.push_back(Describe(*host.facade.GetNewJobSetup()));
    }
    EXPECT_EQ(setups[0], setups[1]);
    // A block has six sides of two triangles each. A round body would need more, so this also
    // shows that both setups don't merely share the same wrong stock.
    EXPECT_THAT(setups[0], testing::HasSubstr("Part Geo (first_stock): 12 triangles"));
}

TEST(JobSetups, HaveTheStockAsItWasBeforeItWasCut)
{
    Host host("millturn");
    host.facade.LoadOperations({handover::MillFlats(10, u"first")}, Metric, nullptr, nullptr);
    const std::string uncut = Describe(*host.facade.GetNewJobSetup());
    // Without verification no stock would be cut, and the comparison after the move would prove
    // nothing.
    host.facade.EnableVerification(true);
    host.facade.SetCurrentMoveBySimulationProgression(1);
    EXPECT_EQ(Describe(*host.facade.GetNewJobSetup()), uncut);
}

/// Counts the steps until it is closed.
class Progress final : public vxIProgressDialogHandler
{
public:
    // The writer is never asked to stop, so whatever ends it early is its own failure.
    bool IsAborted() override { return false; }
    void SetAborted(bool /*isAborted*/) override {}
    void SetStepCount(std::uint32_t count) override { told += "of " + std::to_string(count); }
    std::uint32_t SetPos(std::uint32_t /*step*/) override { return 0; }
    std::uint32_t StepIt(std::uint32_t count) override
    {
        // A dot for each step, also when several are reported in one call.
        told += std::string(count, '.');
        return 0;
    }
    void Reset() override {}
    void SetInfo(const misc::vxstring& /*text*/) override { told += " writing"; }
    void Show() override {}
    void Close() override { told += " closed"; }
    void SetCaption(const misc::vxstring& /*caption*/) override {}
    void SetStyles(std::uint32_t /*styles*/) override {}
    void AddStyles(std::uint32_t /*styles*/) override {}

    // Grows in the order of the calls, so comparing it checks that order as well.
    std::string told;
};

/// The machine has no job, so nothing but the host moves it.
TEST(JobSetups, LeaveTheMachineWhereItStands)
{
    // Can be represented exactly as a double, which is why the axis can be compared without a
    // tolerance.
    constexpr double Place = -12.5;
    const TemporaryFolder folder;
    Host host("mill3");
    host.facade.SetManualMode(true);
    host.facade.SetAxisValue(Place, u"X", false);
    const auto tip = host.facade.GetToolTip();
    // The folder above it doesn't exist, so the file can't be created.
    const misc::vxstring missingFolder((folder.Path() / "missing" / "setup.zip").string());
    Progress progress;
    EXPECT_THAT([&] { host.facade.WriteJobSetupToFile(missingFolder, {}, &progress); },
                Raises<vxmiscException>(misc::codes::CantWrite));
    // Four of the five steps are done when the writing begins and fails. The progress is closed
    // all the same.
    EXPECT_EQ(progress.told, "of 5.... writing closed");
    EXPECT_EQ(host.facade.GetAxisValue(u"X"), Place);
    // Even without a job there is one stock. Asking for the setup is the second thing that might
    // move the machine, so the axis is checked once more after it.
    EXPECT_EQ(host.facade.GetNewJobSetup()->GetStocks().size(), 1U);
    EXPECT_EQ(host.facade.GetAxisValue(u"X"), Place);
    EXPECT_EQ(host.facade.GetToolTip(), tip);
}

} // namespace
