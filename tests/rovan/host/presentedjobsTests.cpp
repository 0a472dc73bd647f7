/*
 * Checks that a job taken from an unpacked presentation behaves like the one it was saved from. A
 * first host loads and runs a job, and Present saves it as a program and unpacks that. A second
 * host then loads the machine and the simulation from the folder, and the texts that RunToItsEnd
 * gathers from both runs must be equal. The remaining tests read the saved simulation directly and
 * look at its stocks, toolpaths and fixtures.
 */
#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;

constexpr auto Metric = measures::vxUnitsFactory::Metric;
constexpr auto Inch = measures::vxUnitsFactory::Inch;

// Both hosts of a comparison start with these parameters, so a difference between their runs
// cannot stem from the settings.
vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    return params;
}

/// What handlers hear of a whole run, the columns of the list of moves, and what is left of the stocks.
std::string RunToItsEnd(Host& host, const std::filesystem::path& stockFile, bool isCut)
{
    std::vector<misc::vxstring> columns;
    host.facade.GetMoveListColumns(columns, host.facade.GetOperationsBegin());
    // The result is dropped on purpose: what was heard while loading must not count as part of the
    // run.
    host.listener.Take();
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    std::string heard = host.listener.Take();
    for (const misc::vxstring& column : columns)
        heard += "|" + column.ToAscii();
    // Without cutting there are no stocks to compare, so the verification service is left alone.
    if (!isCut)
        return heard;
    host.facade.GetVerificationService()->ExportStocks(stockFile.string(), 0.02F);
    // With stock.stl as the file, this looks for stock.stl, stock1.stl, stock2.stl and stock3.stl,
    // and passes over those that do not exist. Files are removed once read; otherwise a later run
    // could pick up the stocks of an earlier one.
    for (const char* const number : {"", "1", "2", "3"}) // of several stocks
        if (const auto file = stockFile.parent_path() / (stockFile.stem().string() + number + ".stl"); exists(file))
        {
            heard += ReadBytes(file);
            std::filesystem::remove(file);
        }
    return heard;
}

/// The machine and the tool are metric, so there are warnings.
vxRovanOperationsProgramme::Operations MakeInchOperations()
{
    // Works on a copy, so the shared sample keeps its metric values. A value of 254 becomes 10
    // here, which is the same length once the operations are loaded as inches.
    SampleJob job = sampleJobs[0];
    for (auto& moves : job.operations)
        for (auto& values : moves)
            for (float& value : values)
                value /= 25.4F;
    return MakeOperations(job);
}

/// Before version 1.8, machines had what stands on their mount adapters in their files.
misc::vxstring MakeOldMachine(const std::filesystem::path& folder)
{
    std::filesystem::copy(DataFile("../samples/machines/mill3"), folder);
    const auto document = folder / "mill3.xml";
    std::string text = ReadBytes(document);
    // Changes the first occurrence only. If the sample no longer contains the old words, find
    // returns npos and std::string::replace throws std::out_of_range, so an unchanged machine
    // cannot pass for an old one.
    const auto replace = [&text](std::string_view old, std::string_view changed)
    { text.replace(text.find(old), old.size(), changed); };
    replace("version=\"1.8\"", "version=\"1.7\"");
    replace("workpiece_transform", "workpiece_adapter");
    WriteBytes(document, text);
    return document.string();
}

/// Makes a presentation of what is loaded, and unpacks it.
void Present(vxRovanFacade& facade, const std::filesystem::path& folder)
{
    // Callers use the same folder again and again, so files of an earlier presentation must go
    // first. The program lies beside the folder, not in it: for presentation it is
    // presentation.program.
    std::filesystem::remove_all(folder);
    const std::string program = folder.string() + ".program";
    facade.SaveAsExe(program, false, {});
    EXPECT_EQ(std::system((program + " " + folder.string()).c_str()), 0);
}

misc::vxAutoPointer<vxRovanSimulation> ReadPresentedJob(const std::filesystem::path& folder)
{
    return vxRovanSerializationServices::RetrieveSimulationObject((folder / "simulation.bin").string());
}

void LoadWithStock(vxRovanFacade& facade)
{
    // One operation of four moves: down to Z -300, 10 along X, and up again. The stock it cuts
    // travels in the job, not in the machine.
    const SampleJob cut = {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -300}, {10, 0, -300}, {10, 0, 0}}}};
    vxRovanSimulation job{vxRovanOperationsProgramme(MakeOperations(cut))};
    job.SetStocks({{u"stock", Block({30, 40, 20})}});
    facade.LoadSimulation(job, nullptr, {});
}

} // namespace

TEST(PresentedJobs, RunElsewhereAsTheyDidHere)
{
    struct Case
    {
        const char* name;
        const char* machine;
        std::function<void(vxRovanFacade&)> load;
        // When true, verification is enabled in both hosts and the exported stocks are compared
        // too. Cases that leave it out compare only messages and columns.
        bool isCut = false;
    };
    std::vector<Case> cases = {
        {"two streams",
         "millturn",
         [](auto& facade) { facade.LoadOperationsProgramme(handover::MakeProgramme(), nullptr); },
         true},
        {"inches",
         "mill3",
         [](auto& facade) { facade.LoadOperations(MakeInchOperations(), Inch, nullptr, nullptr); },
         true},
        {"a stock of its own", "mill3", LoadWithStock, true},
        {"the stock of an earlier job",
         "mill3",
         [](auto& facade)
         {
             // The second load passes operations and no stock. The presentation must therefore
             // bring along the stock that the first load left behind.
             LoadWithStock(facade);
             facade.LoadOperations(MakeOperations(sampleJobs[0]), Metric, nullptr, nullptr);
         },
         true},
    };
    const auto loadWithHeader = [](const misc::vxstring& header, const misc::vxstring& comment)
    {
        // Captures by value, because header and comment refer to temporaries that are gone by the
        // time the case is run.
        return [=](vxRovanFacade& facade)
        {
            auto operations = MakeOperations(sampleJobs[0]);
            operations.front().SetHeaderAxisNames(header);
            // The comment goes to the last move of the first operation, so the other moves have
            // none from here.
            operations.front().GetEnrichedPostedTP()->back().SetComment(comment);
            facade.LoadOperations(operations, Metric, nullptr, nullptr);
        };
    };
    cases.push_back({"columns in another order", "mill3", loadWithHeader(u"Z X", {})});
    cases.push_back({"columns of comments", "mill3", loadWithHeader(u"\"my words\"<EOC>Z<EOC>X<EOC>Y", u"one")});
    cases.push_back({"words without a title", "mill3", loadWithHeader(u"A1 A2 Z X", u"one two")});
    // The lambdas keep references to the elements of sampleJobs themselves, not to copies that
    // would end with each round of the loop.
    for (const SampleJob& job : sampleJobs)
        cases.push_back({job.machine,
                         job.machine,
                         [&job](auto& facade)
                         { facade.LoadOperations(MakeOperations(job), Metric, nullptr, nullptr); }});

    const tests::TemporaryFolder folder;
    const misc::vxstring oldMachine = MakeOldMachine(folder.Path() / "old");
    // The machine name stays empty because the loader brings the machine itself, from the altered
    // copy.
    cases.push_back({"an old machine",
                     "",
                     [&](auto& facade)
                     {
                         facade.LoadMachineDefinition(oldMachine, nullptr);
                         facade.LoadOperations(MakeOperations(sampleJobs[0]), Metric, nullptr, nullptr);
                     },
                     true});
    const auto presentation = folder.Path() / "presentation";
    const auto stock = folder.Path() / "stock.stl";
    for (const auto& [name, machine, load, isCut] : cases)
    {
        SCOPED_TRACE(name);
        std::string heard;
        {
            // This host ends with the block, before the second one is made. Only the text in heard
            // and the files on disk outlast it.
            Host host(machine, WithChecks());
            host.facade.EnableVerification(isCut);
            load(host.facade);
            heard = RunToItsEnd(host, stock, isCut);
            // Saved after the run, when the first host has already cut its stocks. The second run
            // starts from this file, so its stocks can match only if the presentation holds them
            // as they were before cutting.
            Present(host.facade, presentation); // the stocks are whole in it
        }
        Host host({}, WithChecks());
        host.facade.EnableVerification(isCut);
        // Gives millturn.xml for millturn. The empty name belongs to the old machine, which is a
        // copy of mill3 and keeps that file name. Comparing with a std::string compares the
        // characters, not the pointers.
        const std::string document = machine == std::string() ? "mill3.xml" : machine + std::string(".xml");
        host.facade.LoadMachineDefinition((presentation / document).string(), nullptr);
        host.facade.LoadSimulation(*ReadPresentedJob(presentation), nullptr, {});
        // The strings can hold whole STL files, which EXPECT_EQ would print on failure.
        EXPECT_TRUE(RunToItsEnd(host, stock, isCut) == heard);
    }
}

TEST(PresentedJobs, HaveStocksAndToolpathsAsTheyCame)
{
    const tests::TemporaryFolder folder;
    const auto stock = Block({30, 40, 20});
    auto operations = MakeOperations(sampleJobs[0]);
    // The replacement has the same name as the job's stock but measures 5 by 5 by 5. The
    // presentation must still contain the block of 30 by 40 by 20 that the job came with.
    operations.front().SetMeshReplacements({{u"stock", Block({5, 5, 5})}}); // shown as soon as it is loaded
    operations.front().SetToolsAndCustomToolPointsForToolpathRendering({{u"tool", {1, 2, 3}}});
    vxRovanSimulation job{vxRovanOperationsProgramme(operations)};
    job.SetStocks({{u"stock", stock}});
    const auto points = misc::MakeAutoPointer<std::vector<cadcam::vxTPoint3d<float>>>();
    *points = {{0, 0, 0}, {1, 2, 3}};
    const auto colors =
        misc::MakeAutoPointer<std::map<std::size_t, rovan::vxToolpathGraphicOpKeeper<float>::vxColor>>();
    job.SetToolpathGraphic(misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(points, colors, Metric));
    Host host("mill3");
    host.facade.LoadSimulation(job, nullptr, {});
    Present(host.facade, folder.Path() / "presentation");

    const auto saved = ReadPresentedJob(folder.Path() / "presentation");
    // Stops the test on a wrong count, since front() below needs at least one stock.
    ASSERT_EQ(saved->GetStocks().size(), 1U);
    // Compares the meshes, not the pointers: the one read from the file is a different object.
    EXPECT_TRUE(*saved->GetStocks().front().second == *stock);
    EXPECT_EQ(saved->GetOperations().front().GetToolsAndCustomToolPointsForToolpathRendering().size(), 1U);
    EXPECT_EQ(saved->GetToolpathGraphic()->GetPointsCounter(), 2U);
}

/// So the same warnings come there. What the machine has got since then keeps its own mesh.
TEST(PresentedJobs, HavePartsThatTheMachineLacks)
{
    const tests::TemporaryFolder folder;
    vxRovanSimulation job{vxRovanOperationsProgramme(MakeOperations(sampleJobs[0]))};
    job.SetFixtures({{u"clamp", Block({1, 1, 1})}});
    Host host("mill3");
    host.facade.LoadSimulation(job, nullptr, {});
    // Makes a new presentation at each call, so the count reflects the machine as it is at that
    // moment.
    const auto countFixtures = [&]
    {
        Present(host.facade, folder.Path() / "presentation");
        return ReadPresentedJob(folder.Path() / "presentation")->GetFixtures().size();
    };
    EXPECT_EQ(countFixtures(), 1U);
    vxRovanMDefNode clamp;
    clamp.Type = vxRovanMDefNode::Fixture;
    clamp.Name = u"clamp";
    // The machine now has a fixture with the name of the job's clamp. The job's own mesh is then
    // no longer saved, and the count falls from 1 to 0.
    host.facade.GetMDef()->AddNode(vxRovanMDefNode(), clamp);
    EXPECT_EQ(countFixtures(), 0U);
}
