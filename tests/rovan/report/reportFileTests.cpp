/*
 * Writes simulation reports to XML and reads them back, with the files in temporary folders that
 * vanish after each call. MakeReport fills a report with values that differ from field to field,
 * so that a mixed-up or forgotten one shows when the written copy is compared with the first file.
 * Further tests cover the layout of events, characters that XML can't hold, failed writing, older
 * and broken files, and the table of timings. Whether timings are written depends on a global
 * switch, which Automation holds on for the length of a test.
 */
#include <rovan/errors/vxMachineSimulatorException.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/report/vxRovanSimulationEventCounter.h>
#include <rovan/report/vxRovanSimulationReportXMLReader.h>
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>

#include <misc/core/numbertext.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::vxMachineSimulatorException;
using Report = vxRovanSimulationReport;
using testing::HasSubstr;
using testing::Not;

/// Timings stand in the file only then.
struct Automation
{
    // The switch is global. The destructor turns it off again however the test ends, so that the
    // tests after it don't get timings in their files.
    Automation() { vxRovanUtilsForAutomation::SetAutomationEnabled(true); }
    ~Automation() { vxRovanUtilsForAutomation::SetAutomationEnabled(false); }
};

std::string Write(const Report& report)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "report.xml";
    rovan::vxRovanSimulationReportXMLWriter(file.string(), report).Write();
    // Read before the folder is deleted at the end of the function.
    return ReadBytes(file);
}

misc::vxAutoPointer<Report> Read(const std::string& bytes)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "report.xml";
    WriteBytes(file, bytes);
    // The report has to be complete when it is returned, because the file goes with the folder.
    return rovan::vxRovanSimulationReportXMLReader(file.string()).BuildSimulationReport();
}

Report::operationInfo MakeOperation(unsigned int first, unsigned int last, unsigned int tool)
{
    Report::operationInfo operation;
    // Quotes, angle brackets and the ampersand have to be escaped in XML, and the umlaut has to
    // survive the encoding.
    operation.description = u"Tasche \"A\" <für & gegen>";
    operation.toolId = tool;
    operation.firstNci = operation.firstBlk = first;
    operation.lastNci = operation.lastBlk = last;
    // Both ends count: moves 1 to 10 are 10 moves.
    operation.no_blocks = operation.no_nci = operation.no_simulated_moves = last - first + 1;
    operation.tpLength = 12.5;
    operation.feedLength = 10.25;
    operation.rapidLength = 2.25;
    operation.cuttingTime = u"1h:02m:05,3s";
    operation.startTime = 0.5F;
    // More than an hour, 1 h 2 min 5.5 s, so that hours, minutes and fractions all occur.
    operation.endTime = 3725.5F;
    operation.dwellTime = 1;
    operation.toolChangingTime = 2;
    operation.workingTime = 3;
    operation.movingTime = 4;
    return operation;
}

/// With another value wherever there can be one.
Report MakeReport()
{
    // The size is used for both limits of the first axis: 10 gives a box from -10 to 10 there,
    // with the other two axes fixed.
    const auto stock = [](unsigned int model, unsigned int flags, float size)
    {
        return misc::MakeAutoPointer<Report::verifierConfigurationParams>(
            Report::verifierConfigurationParams{model, flags, -size, -2, -3, size, 5, 6});
    };
    // Some names begin or end with blanks, which must not be trimmed on the way through the file.
    Report report(u"12:34:56",
                  u"2026-01-02",
                  measures::vxUnitsFactory::Inch,
                  {{1, {u"", u"End mill", 10.5F, u" - Schaftfräser "}}, {2, {u"", u"Drill", 5, u" - "}}},
                  {{1, MakeOperation(1, 10, 1)}, {2, MakeOperation(11, 20, 2)}, {3, MakeOperation(21, 30, 1)}},
                  true,
                  0.25F,
                  true,
                  {stock(1, 5, 10), stock(3, 10, 20)});
    report.SetRunningTime(2.5F);
    report.SetPeakWorkingSetSize(5123.5F);
    report.SetNumberOfBlocks(29);
    report.SetNumberOfNciMoves(30);
    report.SetNumberOfSimulatedMoves(28);
    report.SetNumberOfSimulatedCuts(27);
    report.SetSimulationMetrics(rovan::SimulationMetrics::LengthBased);
    report.SetOverallToolPathLength(37.5);
    report.SetOverallToolPathFeedLength(30);
    report.SetOverallToolPathRapidLength(7.5);
    std::uint32_t number = 1000;
    // The values run from 1001 for the first setter to 1011 for the last, so two swapped fields
    // would be noticed.
    for (const auto set : {&Report::SetXMLLoadTime,
                           &Report::SetSimLoadTime,
                           &Report::SetGUIStartUpTime,
                           &Report::SetVerifierStartupTime,
                           &Report::SetCuttingCallCount,
                           &Report::SetCuttingTime,
                           &Report::SetCollCheckCallCount,
                           &Report::SetCollCheckTime,
                           &Report::SetRenderCallCount,
                           &Report::SetOpChangeCallCount,
                           &Report::SetOpChangeTime})
        (report.*set)(++number);
    // The counter goes on from 1011, and its last digit gives the texts "0h:00m:02,0s" to
    // "0h:00m:08,0s", again a different one for each field.
    for (const auto set : {&Report::SetOverallCuttingTime,
                           &Report::SetOverallDwellTime,
                           &Report::SetOverallToolChangingTime,
                           &Report::SetOverallWorkingTime,
                           &Report::SetOverallMovingTime,
                           &Report::SetOverallStartTime,
                           &Report::SetOverallEndTime})
        (report.*set)(u"0h:00m:0" + misc::ToString(++number % 10) + u",0s");

    vxRovCollisionEvent collision(u"tool", u"Spannstück", 0.5, 1.5);
    // The collision names a component for its first object and the near miss one for its second,
    // so the file shows both attributes present and absent.
    collision.SetFirstObjectCollidingComponentId(u"holder");
    vxRovProximityEvent nearMiss(u"tool", u"table", 5);
    nearMiss.SetSecondObjectCollidingComponentId(u"plate");
    const vxstring comment = u"N10 \"x\"";
    using misc::MakeAutoPointer;
    // Operation and order in the file follow from the move number. Moves 12, 3 and 25 are added in
    // this order but belong to operations 2, 1 and 3.
    report.AddEvent(MakeAutoPointer<vxRovanSimulationCollisionEvent>(12U, 11U, 0.5, comment, collision));
    report.AddEvent(MakeAutoPointer<vxRovanSimulationProximityEvent>(12U, 11U, 0.5, comment, nearMiss));
    // The completion differs from that of the two events before, so this one gets an element of
    // its own for the same move.
    report.AddEvent(MakeAutoPointer<vxRovanSimulationVerifierCollision>(12U, 11U, 1.0, comment, u"hit"));
    report.AddEvent(MakeAutoPointer<vxRovanSimulationOutOfRangeEvent>(3U, 3U, 1.0, u"", 1U, u"X"));
    report.AddEvent(MakeAutoPointer<vxRovanSimulationVerifierGouge>(25U, 24U, u"", 0.5F, 1.0F, 2.0F, 3.0F, -1));
    report.AddEvent(MakeAutoPointer<vxRovanSimulationVerifierExcess>(25U, 24U, u"", 0.5F, 1.0F, 2.0F, 3.0F, 4));
    // There is no operation 0 in the report, yet its warning has to be kept, too.
    for (const unsigned int operation : {0U, 2U})
        report.AddEvent(MakeAutoPointer<vxRovanSimulationWarningEvent>(
            0U, 0U, 0.0, u"", operation, misc::vxWarningMessage{7, u"hot"}));
    // The line break has to come back as one.
    report.AddWarning({0, u"line 1\nline 2"});
    return report;
}

TEST(ReportFile, HoldsAllThatItCan)
{
    // Needed for the load time compared below, which is written only while the switch is on.
    const Automation automation;
    const Report report = MakeReport();
    const std::string file = Write(report);
    const auto copy = Read(file);

    // Equal bytes after reading and writing again cover the fields that aren't compared below.
    EXPECT_EQ(Write(*copy), file);
    EXPECT_EQ(copy->GetTools(), report.GetTools());
    EXPECT_EQ(copy->GetOperations(), report.GetOperations());
    for (std::size_t stock = 0; stock < 2; ++stock)
        EXPECT_EQ(*copy->GetVerifierParams().at(stock), *report.GetVerifierParams()[stock]);
    EXPECT_EQ(copy->GetXMLLoadTime(), 1001U);
    EXPECT_EQ(copy->GetWarningsList(), report.GetWarningsList());
    EXPECT_EQ(copy->GetEventsCount(), report.GetEventsCount());
}

TEST(ReportFile, KeepsTimesHoweverOftenItIsWritten)
{
    Report report;
    // Most tenths have no exact float, so the values from 0.0 to 9.9 show whether the text in the
    // file leads back to the same text. The subscript creates the operations 1 to 100.
    for (unsigned int tenths = 0; tenths < 100; ++tenths)
        report.GetOperations()[tenths + 1].dwellTime = static_cast<float>(tenths) / 10;
    const std::string file = Write(report);
    EXPECT_EQ(Write(*Read(file)), file);
}

TEST(ReportFile, PutsEventsBelowTheirOperations)
{
    // Events are sorted by operation, and those of one move with the same completion share an
    // element. Six events of moves and two warnings make the count of 8.
    const std::string file = Write(MakeReport());
    // That of operation 2 was opened for its warning, and takes its moves, too.
    EXPECT_THAT(file, HasSubstr(R"(    <events overall_count="8">
        <operation id="0" toolId="0">
            <simulator_warning message="hot" />
        </operation>
        <operation id="1" toolId="1">
            <nci number="3" blk="3">
                <simulator_out_of_range type="overflow" axis="X" />
            </nci>
        </operation>
        <operation id="2" toolId="2">
            <simulator_warning message="hot" />
            <nci number="12" blk="11" custom_information='N10 &quot;x&quot;' completion_factor="0.500000">
                <simulator_collision firstObjId="tool" secondObjId="Spannstück" firstObjCollComponentId="holder" leftCollMargin="0.500000" rightCollMargin="1.500000" />
                <simulator_proximity firstObjId="tool" secondObjId="table" secondObjComponentId="plate" threshold="5.000000" />
            </nci>
            <nci number="12" blk="11" custom_information='N10 &quot;x&quot;'>
                <verifier_collision message="hit" />
            </nci>
        </operation>
        <operation id="3" toolId="1">
            <nci number="25" blk="24">
                <verifier_gouge size="0.500000" posX="1.000000" posY="2.000000" posZ="3.000000" toolNumber="-1" />
                <verifier_excess size="0.500000" posX="1.000000" posY="2.000000" posZ="3.000000" toolNumber="4" />
            </nci>
        </operation>
    </events>)"));
    EXPECT_THAT(file, Not(HasSubstr("rovanui"))); // nobody drives the simulation
}

TEST(ReportFile, LeavesOutWhatXmlCantHold)
{
    Report report;
    // XML 1.0 has no way to hold the first three special characters, not even escaped. The tab is
    // allowed and stays.
    report.AddWarning({0, vxstring(u"a\x01\x1F\uFFFE\tb")});
    const std::string file = Write(report);
    EXPECT_THAT(file, Not(HasSubstr("&#x01;")));
    EXPECT_EQ(Read(file)->GetWarningsList().front().message, u"a\tb");
}

TEST(ReportFile, SaysWhenItCantBeWritten)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "report.xml";
    // Returns a function, so that writing starts when the matcher calls it.
    const auto write = [](const std::filesystem::path& path)
    { return [=] { rovan::vxRovanSimulationReportXMLWriter(path.string(), MakeReport()).Write(); }; };
    EXPECT_THAT(write(folder.Path() / "missing" / "report.xml"), Raises(vxMachineSimulatorException::XmlUtilities));

    WriteBytes(file, "the old one");
    {
        // The disk is full just within this block; reading the file afterwards isn't affected.
        const FullDisk disk(1000);
        EXPECT_THAT(write(file), Raises(vxMachineSimulatorException::XmlUtilities));
    }
    // A failed report leaves the earlier one as it was, so the target can't be emptied before the
    // new content is complete.
    EXPECT_EQ(ReadBytes(file), "the old one");
}

std::string Wrap(const std::string& elements)
{
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?><simulation_report version=\"1.0\">" + elements +
           "</simulation_report>";
}

TEST(ReportFile, IsReadAsOlderVersionsWroteIt)
{
    // Older names are understood, too: firstMove and lastMove for the moves, a block with a
    // move_index for an event, and a time in its own element. Comments between the elements are
    // passed over.
    const auto report = Read(Wrap(R"(
        <simulation_data no_blocks="3"><!-- by hand -->
            <operations><operation id="4" firstMove="2" lastMove="5"><timeInfo startTime="12.5"/></operation></operations>
            <machdef loading_time_in_s="1.2345"/>
            <collision_checking enabled="false" tolerance="0.5" between_moves_checking_enabled="true"/>
        </simulation_data>
        <tools><tool id="7" xml_slot_name="T7" diameter="3"/></tools>
        <kerva_data workpiece_model="5axis"><stock_bounding_box minx="-1" maxz="2"/></kerva_data>
        <events><block number="3" move_index="2"><simulator_collision firstObjId="a" secondObjId="b"/></block></events>
        <warnings><!-- none --></warnings>)"));

    EXPECT_EQ(report->GetNumberOfBlocks(), 3U);
    // Seconds in the file become whole milliseconds, and the rest is cut off: 1.2345 s gives 1234.
    EXPECT_EQ(report->GetXMLLoadTime(), 1234U);
    // Collision checking is off in this file, so its tolerance of 0.5 and its flag for checks
    // between moves aren't taken over.
    EXPECT_EQ(report->GetCollTolerance(), 0.72F);
    EXPECT_FALSE(report->IsBetweenMovesCollCheckingEnabled());
    // The tool has no other name in the file, so that of its slot is used.
    EXPECT_EQ(report->GetTools().at(7).name, u"T7");
    EXPECT_EQ(report->GetOperations().at(4).lastNci, 5U);
    EXPECT_EQ(report->GetOperations().at(4).startTime, 12.5F);
    EXPECT_EQ(report->GetVerifierParams().at(0)->minX, -1);
    // The cast throws when the event was read as another kind, which fails the test here.
    const auto& event = dynamic_cast<const vxRovanSimulationCollisionEvent&>(*report->GetEvents().at(0));
    EXPECT_EQ(event.GetBlockNr(), 2U);
    // The file names no component, so the object itself stands for it.
    EXPECT_EQ(event.GetEvent().GetSecondObjectCollidingComponentId(), u"b");
}

TEST(ReportFile, IsRefusedWhenItIsNone)
{
    const struct
    {
        const char* name;
        std::string file;
        // Zero is also a code to be matched, for errors that have no number of their own.
        std::uint32_t code;
    } cases[] = {
        {"half a file", "<simulation_report><events>", 0},
        {"units", Wrap("<generic_data/>"), 2141},
        {"model", Wrap("<kerva_data workpiece_model=\"4axis\"/>"), 0},
        {"limit", Wrap("<events><simulator_out_of_range type=\"far\"/></events>"), 0},
        {"number", Wrap("<simulation_data no_blocks=\"many\"/>"), 2579},
    };
    for (const auto& [name, file, code] : cases)
        EXPECT_THAT([&] { static_cast<void>(Read(file)); }, Raises(code)) << name;
    EXPECT_THAT(
        [] { static_cast<void>(rovan::vxRovanSimulationReportXMLReader(u"C:\\no\\such.xml").BuildSimulationReport()); },
        Raises(0, u"Xml file not found."));
}

TEST(TimingTable, GivesTheRowOfARun)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "timings.csv";
    WriteBytes(file,
               "Name,Run_time,Peak_Mem,CutTime_Total,OpChg\r\n"
               "C:\\runs\\Part A,12.5,310.5,3.25,7\r\n"
               "Part A,1,1,1,1\r\n"
               "Part B,,1,1,1\r\n");
    const auto read = [&](const char* row)
    { return rovan::vxRovanSimulationReportXMLReader(u"").BuildTimingReportFromCSV(file.string(), row); };

    // Upper and lower case don't matter, and of a path in the first column the last part is
    // compared. Two rows fit, and the first one counts: the running time is 12.5, not 1.
    const auto report = read("part a");
    EXPECT_EQ(report->GetRunningTime(), 12.5F);
    EXPECT_EQ(report->GetPeakWorkingSetSize(), 310.5F);
    // Seconds in the table, milliseconds in the report.
    EXPECT_EQ(report->GetCuttingTime(), 3250U);
    // A folder in the path is no match, and Part B is there but has no running time. In each of
    // these cases -1 says that there is no value.
    for (const char* missing : {"", "runs", "Part B", "Part C"})
        EXPECT_EQ(read(missing)->GetRunningTime(), -1) << missing;
}

} // namespace
