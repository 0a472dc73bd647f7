/*
 * Checks the reports that the facade makes by simulating a whole job, and the warnings about parts
 * that no collision check can reach. A report runs all moves, tells a progress window how far it
 * is, and then puts the simulation back where it stood, also when the user aborts or a callback
 * throws. Warnings about a machine or a job are told to the registered handlers while it loads,
 * and the report repeats them. Machines are either samples or small files that a test writes into
 * a folder of its own, with one defect for each expected text.
 */
#include <rovan/errors/vxMachineSimulatorException.h>
#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/report/vxRovanSimulationReport.h>
#include <rovan/report/vxRovanSimulationReportXMLReader.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <cadcam/tools/revolved/vxSpherMill.h>

#include <tests/rovan/host/Host.h>
#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using testing::HasSubstr;
using testing::Not;
using Status = vxRovanSimulationStatus;

/// A window that shows how far the run is, with a button to abort it.
class Progress final : public vxIProgressDialogHandler
{
public:
    // Compares with the position last given to SetPos, so a test aborts a run by lowering
    // abortsAt: 2 stops it when step 2 is reached, and 0 holds from the beginning, as the position
    // starts at 0.
    bool IsAborted() override { return m_position >= abortsAt; }
    void SetAborted(bool /*isAborted*/) override {}
    void SetStepCount(std::uint32_t count) override { stepCount = count; }
    std::uint32_t SetPos(std::uint32_t step) override
    {
        m_position = step;
        if (react)
            react();
        return 1000;
    }
    std::uint32_t StepIt(std::uint32_t /*count*/) override { return 1000; }
    void Reset() override { m_position = 0; }
    void SetInfo(const misc::vxstring& /*text*/) override {}
    void Show() override
    {
        if (reactToShow)
            reactToShow();
    }
    void Close() override {}
    void SetCaption(const misc::vxstring& /*caption*/) override {}
    void SetStyles(std::uint32_t /*styles*/) override {}
    void AddStyles(std::uint32_t /*styles*/) override {}

    std::uint32_t abortsAt = 1000;
    std::uint32_t stepCount = 0;
    // Called by SetPos after it has stored the position. It may throw, which is how a test makes a
    // run fail midway.
    std::function<void()> react;
    // Called by Show, which a report reaches before it settles what to simulate, so a test can
    // still change the job there.
    std::function<void()> reactToShow;

private:
    std::uint32_t m_position = 0;
};

// Dynamic checks with collision control switched on, for the tests that expect collisions or
// warnings about the parts of a check.
vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    params.SetCollisionDetectionParameters(checks);
    params.SetCollControlEnabled(true);
    return params;
}

/// The second operation drives the tool into the table, and X beyond its limit.
const SampleJob crash = {"mill3",
                         {u"X", u"Y", u"Z"},
                         {{{0, 0, 0}, {50, 0, -50}, {50, 40, -50}}, {{50, 40, 0}, {50, 40, -600}, {5000, 40, 0}}}};

// Compares the exact dynamic type, so an event of a derived class doesn't count. The set holds a
// move once, however many events it has.
std::set<std::uint32_t> GetMovesWith(const vxRovanSimulationReport& report, const std::type_info& kind)
{
    std::set<std::uint32_t> moves;
    for (const auto& [number, event] : report.GetEvents())
        if (typeid(*event) == kind)
            moves.insert(event->GetNciNr());
    return moves;
}

TEST(FacadeReports, TellWhatAWholeRunHasMet)
{
    Host host("mill3", WithChecks());
    host.Load(crash);
    // Leaves the first move, so that the end of the test can tell whether the report puts the
    // simulation back: block 2, and neither the first nor the last.
    host.facade.GoNStepsFw(1);
    host.listener.Take();
    Progress progress;
    const auto report = host.facade.SimulateAllAndCreateReport(&progress);

    // Moves are numbered through the whole job. The first operation has three, so the plunge to Z
    // -600 is number 5 and the move to X 5000 is number 6. Other moves may have events too, hence
    // Contains.
    EXPECT_THAT(GetMovesWith(*report, typeid(vxRovanSimulationCollisionEvent)), testing::Contains(5U));
    EXPECT_THAT(GetMovesWith(*report, typeid(vxRovanSimulationOutOfRangeEvent)), testing::Contains(6U));
    EXPECT_TRUE(report->IsCollCheckingEnabled());
    EXPECT_TRUE(report->IsBetweenMovesCollCheckingEnabled());
    EXPECT_EQ(report->GetNumberOfNciMoves(), 6U);
    EXPECT_EQ(report->GetNumberOfSimulatedMoves(), 6U);
    EXPECT_EQ(progress.stepCount, 6U);
    EXPECT_GT(report->GetRunningTime(), 0);
    EXPECT_GT(report->GetPeakWorkingSetSize(), 1);
    EXPECT_EQ(report->GetOverallEndTime(), u"0h:00m:04,0s");
    EXPECT_EQ(report->GetTools().size(), 1U);
    EXPECT_EQ(report->GetOperations().at(2).startTime, 2);

    EXPECT_EQ(host.facade.GetLastSimulationReport(), report);
    EXPECT_EQ(host.facade.GetSimulationStatus(), Status::Stopped);
    EXPECT_EQ(host.facade.GetCurrentMove()->GetBlockNr(), 2U);
    EXPECT_THAT(host.listener.Take(), Not(HasSubstr("limit"))); // it has stood before the crash, and still does

    // An ordinary run must tell of the limit once more, so the report hasn't used up what handlers
    // are to hear.
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    EXPECT_THAT(host.listener.Take(), testing::AllOf(HasSubstr("limit of X"), HasSubstr("end, stopped")));
}

/// All operations have both tools, and each works with another one.
TEST(FacadeReports, NameTheToolsThatWork)
{
    Host host("millturn");
    auto operations = MakeOperations(sampleJobs[3]);
    const std::vector<cadcam::vxEnrichedTool> tools = {
        operations.front().GetTools().front(),
        cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxSpherMill>(), u"back_tool", 2)};
    // The last operation gets the second tool alone, while the programme below offers both tools
    // to all operations. The report has to tell the two apart.
    operations.back().SetTools({tools.back()});
    vxRovanOperationsProgramme programme(operations);
    programme.SetGlobalTools(tools);
    host.facade.LoadOperationsProgramme(programme, nullptr);
    const auto report = host.facade.SimulateAllAndCreateReport(nullptr);
    std::string names;
    // Goes from each operation to its tool by toolId, so a wrong id shows as a wrong name, or as
    // an exception from at().
    for (const auto& [number, operation] : report->GetOperations())
        names += report->GetTools().at(operation.toolId).name.ToAscii() + " ";
    EXPECT_EQ(names, "tool back_tool ");
    const auto toolpaths = host.facade.GetToolpathManager();
    EXPECT_TRUE(toolpaths->EnsureToolpathGraphic());
    EXPECT_EQ(toolpaths->GetGraphicsByAssociation().size(), 2U);
}

/// Writes down what is wrong with the machine or the job.
struct LoadListener final : vxRovanPluginNotificationHandler
{
    void OnWarningMessage(const misc::vxWarningMessage& warning) override
    {
        // Keeps load warnings alone, so that what a run says about other things doesn't mix with
        // the expected texts.
        if (warning.kind == rovan::LoadWarning)
            heard.push_back(warning.message.ToAscii());
    }

    std::vector<std::string> heard;
};

TEST(FacadeReports, TellOfPartsThatNothingCanHit)
{
    const MachineFolder folder;
    folder.WriteTriangle("plate.stl", 10);
    // Each part has its own flaw. The plate is a single triangle and so has holes, the clamp names
    // a file that isn't there, and the check asks for vise where the machine has vice. The vice
    // itself is in no check, so nothing is said about it. The jaw has no file, which is no flaw
    // until a job has come without a mesh for it.
    folder.Write(R"(<axis id="X" type="translation" x="1" y="0" z="0" minvalue="-100" maxvalue="100">)" +
                 Geometry("tool", R"(objtype="tool")") + "</axis>" +
                 Geometry("plate", R"(objtype="fixture" geo="plate.stl")") +
                 Geometry("clamp", R"(objtype="fixture" geo="clmap.stl")") +
                 Geometry("vice", R"(objtype="fixture")") + // which comes with the job
                 Geometry("jaw", R"(objtype="fixture")") +  // which should come with it
                 R"(<collcheck id="all" group1="tool" group2="plate,clamp,vise,jaw"/>)");
    Host host({}, WithChecks());
    LoadListener listener;
    host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    std::vector<testing::Matcher<std::string>> texts = {
        HasSubstr("\"clamp\""), HasSubstr("names \"vise\""), HasSubstr("surface of \"plate\" has holes")};
    // The second load must tell the same again, neither less nor more, though the machine is the
    // one loaded before.
    for (int load = 0; load < 2; ++load)
    {
        listener.heard.clear();
        host.facade.LoadMachineDefinition(folder.GetPath(), nullptr);
        EXPECT_THAT(listener.heard, testing::UnorderedElementsAreArray(texts));
    }

    host.Load({"", {u"X"}, {{{0}, {50}}}});
    const auto report = host.facade.SimulateAllAndCreateReport(nullptr);
    std::vector<std::string> warnings;
    for (const misc::vxWarningMessage& warning : report->GetWarningsList())
        warnings.push_back(warning.message.ToAscii());
    // Only now is there a job that could have brought the jaw, so its warning joins the three
    // about the machine. The listener hasn't been cleared since the last load and holds all four,
    // like the report.
    texts.emplace_back(HasSubstr("\"jaw\": neither"));
    EXPECT_THAT(warnings, testing::UnorderedElementsAreArray(texts));
    EXPECT_THAT(listener.heard, testing::UnorderedElementsAreArray(texts));
    // The listener is lent, and as it is declared after the host it is destroyed first. It has to
    // be taken out before that, or the host would keep a pointer to something gone.
    host.facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
}

/// Files of a host are in the units of its jobs, so parts of the machine's file may have the wrong size there.
TEST(FacadeReports, TellOfPartsThatKeepTheirNumbersInOtherUnits)
{
    struct Case
    {
        const char* name;
        const char* units;
        bool hasOwnFolder;
        bool bringsStock;
        testing::Matcher<std::vector<std::string>> expected;
    };
    const auto tells = [](const char* names) { return testing::ElementsAre(HasSubstr(names)); };
    // The job is metric in all cases. For a machine in inches, a 10 that was meant as inches then
    // counts as 10 millimetres, which is 25.4 times too small. The stock drops out of the list
    // when the job brings its own mesh, and a folder that the host names for its geometries ends
    // the warning altogether.
    for (const auto& [name, units, hasOwnFolder, bringsStock, expected] :
         {Case{"the same units", "metric", false, false, testing::IsEmpty()},
          Case{"a machine in inches", "inch", false, false, tells("small: \"part\", \"stock\".")},
          Case{"a job with a stock", "inch", false, true, tells("small: \"part\".")},
          Case{"a host with its own files", "inch", true, false, testing::IsEmpty()}})
    {
        SCOPED_TRACE(name);
        const MachineFolder folder;
        folder.WriteTriangle("part.stl", 10);
        // The table uses the same file as the part but is no workpiece, stock or fixture, and the
        // spare stock has no file. Neither of them may be named.
        folder.Write(R"(<axis id="X" type="translation" x="1" y="0" z="0" minvalue="-100" maxvalue="100"/>)" +
                         Geometry("tool", R"(objtype="tool")") +
                         Geometry("table", R"(objtype="geometry" geo="part.stl")") +
                         Geometry("part", R"(objtype="workpiece" geo="part.stl")") +
                         Geometry("stock", R"(objtype="stock" geo="part.stl")") +
                         Geometry("spare", R"(objtype="stock")"), // which comes with the job
                     "version=\"1.8\" units=\"" + std::string(units) + '"');
        vxRovanStartUpParams params = WithoutChecks();
        if (hasOwnFolder)
            params.SetMachineGeometriesFolderPath(misc::vxFileName(folder.GetPath(), false).GetFolder());
        Host host({}, params);
        host.facade.LoadMachineDefinition(folder.GetPath(), nullptr);
        LoadListener listener;
        host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
        auto operations = MakeOperations({"", {u"X"}, {{{0}, {50}}}});
        if (bringsStock)
            operations.front().SetMeshReplacements({{u"stock", Block({1, 1, 1}, {})}});
        for (int load = 0; load < 2; ++load)
        {
            listener.heard.clear();
            host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
            EXPECT_THAT(listener.heard, expected);
        }
        std::vector<std::string> warnings;
        // The report can hold warnings of other kinds as well, which are left out here just as the
        // listener leaves them out.
        for (const misc::vxWarningMessage& warning : host.facade.SimulateAllAndCreateReport(nullptr)->GetWarningsList())
            if (warning.kind == rovan::LoadWarning)
                warnings.push_back(warning.message.ToAscii());
        EXPECT_THAT(warnings, expected);
        host.facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    }
}

/// Nothing hits a stock that is too small, and the report would look clean.
TEST(FacadeReports, TellOfMeshesThatAreInOtherUnitsThanTheJob)
{
    const auto inInches = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*Block({2, 2, 2}));
    inInches->SetUnits(measures::vxUnitsFactory::Inch, true);
    auto operations = MakeOperations(sampleJobs[0]);
    // The vice comes with an operation and the stock with the job, so both ways for a mesh to
    // arrive are covered. The workpiece is in the units of the job and must not be named.
    operations.front().SetMeshReplacements({{u"vice", inInches}, {u"workpiece", Block({1, 1, 1})}});
    vxRovanOperationsProgramme programme(operations);
    programme.SetUnits(misc::MakeAutoPointer<measures::vxUnitsFactory::Units>(measures::vxUnitsFactory::Metric));
    vxRovanSimulation job(programme);
    job.SetStocks({{u"stock", inInches}});
    Host host("mill3");
    LoadListener listener;
    host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    host.facade.LoadSimulation(job, nullptr, {});
    EXPECT_THAT(listener.heard, testing::ElementsAre(HasSubstr("small: \"stock\", \"vice\".")));
    host.facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
}

/// Nothing hits a clamp that is left out. What a magazine has may be mounted later, and nobody misses an empty mesh.
TEST(FacadeReports, TellOfMeshesForPartsThatTheMachineLacks)
{
    const auto block = Block({1, 1, 1});
    auto operations = MakeOperations(sampleJobs[0]);
    for (auto& operation : operations)
        operation.SetMeshReplacements({{u"vise", block}, {u"angle_body", block}, {u"chuck", {}}});
    vxRovanSimulation job{vxRovanOperationsProgramme(operations)};
    job.SetFixtures({{u"vice", block}, {u"clamp", block}});
    Host host("mill3");
    vxRovanFacade& facade = host.facade;
    // Changes the loaded machine in place. The list of unknown parts gets shorter when
    // RestartSimulation looks at them again.
    const auto addClamp = [&]
    {
        vxRovanMDefNode clamp;
        clamp.Type = vxRovanMDefNode::Fixture;
        clamp.Name = u"clamp";
        facade.GetMDef()->AddNode(vxRovanMDefNode(), clamp);
    };
    // The steps build on each other, so their order matters. The clamp comes with the fixtures and
    // the vise with the operations. An update with an empty list of fixtures keeps the clamp, one
    // with the vice alone drops it, and the fixtures of the job bring it back. Loading other
    // operations drops the vise, but the clamp stays until the machine has a part of that name.
    const struct
    {
        const char* name;
        std::function<void()> change;
        std::vector<std::string> unknown;
    } steps[] = {
        {"the job", [&] { facade.LoadSimulation(job, nullptr, {}); }, {"clamp", "vise"}},
        {"another stock", [&] { facade.UpdateCuttingMaterial({}, {{u"stock", block}}, {}); }, {"clamp", "vise"}},
        {"the right name", [&] { facade.UpdateCuttingMaterial({}, {}, {{u"vice", block}}); }, {"vise"}},
        {"the wrong one", [&] { facade.UpdateCuttingMaterial({}, {}, job.GetFixtures()); }, {"clamp", "vise"}},
        {"other moves for these parts", [&] { host.Load(sampleJobs[0]); }, {"clamp"}},
        {"a machine with a clamp", [&] { addClamp(), facade.RestartSimulation(); }, {}},
    };
    LoadListener listener;
    facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    for (const auto& [name, change, unknown] : steps)
    {
        SCOPED_TRACE(name);
        std::vector<testing::Matcher<std::string>> texts;
        for (const std::string& part : unknown)
            texts.emplace_back(HasSubstr("a mesh for \"" + part + '"'));
        change();
        EXPECT_THAT(std::exchange(listener.heard, {}), testing::ElementsAreArray(texts));
    }
    facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
}

/// They have no files, and come with the job or later.
TEST(FacadeReports, TellOfFixturesThatNobodyBrings)
{
    const MachineFolder folder;
    folder.Write(R"(<axis id="X" type="translation" x="1" y="0" z="0" minvalue="-100" maxvalue="100">)" +
                 Geometry("tool", R"(objtype="tool")") + "</axis>" + Geometry("vice", R"(objtype="fixture")") +
                 Geometry("jaw", R"(objtype="fixture")") + R"(<collcheck id="all" group1="tool" group2="vice,jaw"/>)");
    Host host({}, WithChecks());
    host.facade.LoadMachineDefinition(folder.GetPath(), nullptr);
    LoadListener listener;
    host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    vxRovanSimulation job{vxRovanOperationsProgramme(MakeOperations({"", {u"X"}, {{{0}, {50}}}}))};
    // The job brings one of the two fixtures, so the warning must name the jaw alone.
    job.SetFixtures({{u"vice", Block({1, 1, 1})}});
    host.facade.LoadSimulation(job, nullptr, {});
    EXPECT_THAT(std::exchange(listener.heard, {}), testing::ElementsAre(HasSubstr("\"jaw\": neither")));
    // Brings the other one later, without a new load. The exchange above has emptied the record,
    // so anything heard now would be new.
    host.facade.UpdateCuttingMaterial({}, {}, {{u"jaw", Block({1, 1, 1})}});
    EXPECT_THAT(listener.heard, testing::IsEmpty());
    host.facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
}

TEST(FacadeReports, EndWhereTheUserAbortsTheRun)
{
    Host host("mill3");
    host.Load(sampleJobs[0]);
    Progress progress;
    progress.abortsAt = 2;
    const auto report = host.facade.SimulateAllAndCreateReport(&progress);
    // An aborted run has a running time of 0, but its moves up to the abort count: two in the
    // first operation and none in the second.
    EXPECT_EQ(report->GetRunningTime(), 0);
    EXPECT_EQ(report->GetOperations().at(1).no_simulated_moves, 2U);
    EXPECT_EQ(report->GetOperations().at(2).no_simulated_moves, 0U);
    EXPECT_EQ(host.facade.GetSimulationStatus(), Status::Stopped);

    progress.abortsAt = 0; // while it goes back to the start
    EXPECT_LE(host.facade.SimulateAllAndCreateReport(&progress)->GetNumberOfSimulatedMoves(), 2U);
    // A job must still load after the two aborted runs.
    host.Load(sampleJobs[0]);
}

TEST(FacadeReports, TellOfTheJobThatTheHostLoadsJustBefore)
{
    Host host("mill3");
    host.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {50, 0, 0}}}});
    Progress progress;
    // The report has been asked for while a job of one operation and two moves was there. Show
    // then replaces it by the sample with two operations and five moves, and these are what the
    // report must count.
    progress.reactToShow = [&] { host.Load(sampleJobs[0]); };
    const auto report = host.facade.SimulateAllAndCreateReport(&progress);
    EXPECT_EQ(report->GetOperations().size(), 2U);
    EXPECT_EQ(report->GetNumberOfSimulatedMoves(), 5U);

    // Without a job there is nothing left to simulate, which raises 116.
    progress.reactToShow = [&] { host.facade.UnloadSimulation(); };
    EXPECT_THAT([&] { static_cast<void>(host.facade.SimulateAllAndCreateReport(&progress)); }, Raises(116));
}

TEST(FacadeReports, LeaveTheSimulationAsItWasWhenTheyFail)
{
    Host host("mill3");
    EXPECT_ANY_THROW(static_cast<void>(host.facade.SimulateAllAndCreateReport(nullptr)));
    host.Load(sampleJobs[0]);
    host.facade.SetSimulationMetrics(vxRovanFacade::Metrics::LengthBased);
    host.facade.GoNStepsFw(2);
    Progress progress;
    // Throws out of SetPos, so the error has to pass through the run while it is under way.
    progress.react = [] { throw misc::vxException(7, u"no screen"); };
    host.listener.Take();
    EXPECT_THAT(GetErrorCodes([&] { static_cast<void>(host.facade.SimulateAllAndCreateReport(&progress)); }),
                testing::Contains(7U));

    // No report is kept from the failed run, and the simulation is back at block 3, two steps from
    // block 1. The run below shows that it can still be started and comes to its end.
    EXPECT_EQ(host.facade.GetLastSimulationReport(), nullptr);
    EXPECT_EQ(host.facade.GetCurrentMove()->GetBlockNr(), 3U);
    host.facade.RunSimulation(true);
    EXPECT_TRUE(host.HandleMessages());
    EXPECT_THAT(host.listener.Take(), HasSubstr("end, stopped"));
    host.Load(sampleJobs[0]);
}

TEST(FacadeReports, GoIntoAFile)
{
    const TemporaryFolder folder;
    const std::string file = folder.Path() / "report.xml";
    Host host("mill3", WithChecks());
    host.Load(crash);
    host.facade.SimulateAllAndWriteReport(file, nullptr);
    // Reads the file back, so that writer and reader are checked against each other and against
    // the report in memory.
    const auto copy = rovan::vxRovanSimulationReportXMLReader(file).BuildSimulationReport();
    const auto report = host.facade.GetLastSimulationReport();
    EXPECT_EQ(copy->GetEventsCount(), report->GetEventsCount());
    EXPECT_EQ(copy->GetDate(), report->GetDate());
    // The host hadn't moved since the load, so it is back at the first block although the run went
    // through all six.
    EXPECT_EQ(host.facade.GetCurrentMove()->GetBlockNr(), 1U);

    const std::string lost = folder.Path() / "missing" / "report.xml";
    EXPECT_THAT([&] { host.facade.SimulateAllAndWriteReport(lost, nullptr); },
                Raises(rovan::vxMachineSimulatorException::XmlUtilities));
    EXPECT_EQ(host.facade.GetLastSimulationReport(), report); // nobody has simulated in vain
}

TEST(FacadeReports, FindTheSameAfterARunForTheStockAlone)
{
    const TemporaryFolder folder;
    const std::string stock = folder.Path() / "part.stl";
    Host host("mill3", WithChecks());
    host.facade.EnableVerification(true);
    host.Load(crash);
    const auto count = [&] { return host.facade.SimulateAllAndCreateReport(nullptr)->GetEventsCount(); };
    const auto expected = count();
    EXPECT_GT(expected, 0U);
    // Names a file for the stock and none for a report. Whatever such a run does without must be
    // there again for the next report, so the same events have to be found afterwards.
    host.facade.SimulateAllAndWriteReport({{}, stock, 1}, nullptr);
    EXPECT_EQ(count(), expected);
}

} // namespace
