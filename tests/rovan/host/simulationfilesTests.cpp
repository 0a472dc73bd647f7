/*
 * Checks that a saved simulation holds what a job needs to run again elsewhere. The tests load a
 * job, save it and load the file again, then compare files byte by byte, the reports of whole
 * runs, or the stocks in the file. RunToItsEnd turns a run into one string, so that two runs can
 * be compared at once. Further tests change the saved bytes: a file of the older kind still loads,
 * while damaged ones raise exceptions and leave the loaded job in place.
 */
#include <rovan/errors/vxRovanStateException.h>
#include <rovan/simulationfile/WholeSimulation.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <misc/messages/codes.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;

constexpr auto Metric = measures::vxUnitsFactory::Metric;
constexpr auto Inch = measures::vxUnitsFactory::Inch;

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
    // Drops what was reported while loading, so that just the run is compared.
    host.listener.Take();
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    std::string heard = host.listener.Take();
    for (const misc::vxstring& column : columns)
        heard += "|" + column.ToAscii();
    if (!isCut)
        return heard;
    // What is left of the stocks counts, too: the exported file is added, so two runs agree only
    // if it has the same bytes in both.
    host.facade.GetVerificationService()->ExportStocks(stockFile.string(), 0.02F);
    return heard + ReadBytes(stockFile);
}

/// The machine and the tool are metric, so there are warnings.
vxRovanOperationsProgramme::Operations MakeInchOperations()
{
    // A copy, since sampleJobs serves other tests as well. 25.4 mm become 1 inch, so the path
    // stays the same once it is loaded as Inch.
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
    // If the old text isn't there, find gives npos and replace throws, so a changed sample can't
    // go unnoticed. Only the first occurrence is replaced.
    const auto replace = [&text](std::string_view old, std::string_view changed)
    { text.replace(text.find(old), old.size(), changed); };
    replace("version=\"1.8\"", "version=\"1.7\"");
    replace("workpiece_transform", "workpiece_adapter");
    WriteBytes(document, text);
    return document.string();
}

void LoadWithStock(vxRovanFacade& facade)
{
    const SampleJob cut = {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -300}, {10, 0, -300}, {10, 0, 0}}}};
    vxRovanSimulation job{vxRovanOperationsProgramme(MakeOperations(cut))};
    job.SetStocks({{u"stock", Block({30, 40, 20})}});
    facade.LoadSimulation(job, nullptr, {});
}

} // namespace

TEST(SavedSimulations, RunElsewhereAsTheyDidHere)
{
    struct Case
    {
        const char* name;
        const char* machine;
        std::function<void(vxRovanFacade&)> load;
        // Switches verification on and adds the stocks to what is compared.
        bool isCut = false;
    };
    std::vector<Case> cases = {
        {"two streams",
         "millturn",
         [](auto& facade) { facade.LoadOperationsProgramme(handover::MakeProgramme(), nullptr); }},
        {"inches",
         "mill3",
         [](auto& facade) { facade.LoadOperations(MakeInchOperations(), Inch, nullptr, nullptr); },
         true},
        {"a stock of its own", "mill3", LoadWithStock, true},
        {"the stock of an earlier job",
         "mill3",
         [](auto& facade)
         {
             // The operations loaded after this set no stock here, so the one from this first job
             // has to get into the file.
             LoadWithStock(facade);
             facade.LoadOperations(MakeOperations(sampleJobs[0]), Metric, nullptr, nullptr);
         },
         true},
    };
    // Returns a loader for the first sample job with the given header and a comment on its last
    // move. The loader keeps copies of both texts, as it runs when the arguments are long gone.
    const auto loadWithHeader = [](const misc::vxstring& header, const misc::vxstring& comment)
    {
        return [=](vxRovanFacade& facade)
        {
            auto operations = MakeOperations(sampleJobs[0]);
            operations.front().SetHeaderAxisNames(header);
            operations.front().GetEnrichedPostedTP()->back().SetComment(comment);
            facade.LoadOperations(operations, Metric, nullptr, nullptr);
        };
    };
    cases.push_back({"columns in another order", "mill3", loadWithHeader(u"Z X", {})});
    cases.push_back({"columns of comments", "mill3", loadWithHeader(u"\"my words\"<EOC>Z<EOC>X<EOC>Y", u"one")});
    cases.push_back({"words without a title", "mill3", loadWithHeader(u"A1 A2 Z X", u"one two")});
    // job refers to an element of sampleJobs itself, so the lambda may keep the reference after
    // the loop has ended.
    for (const SampleJob& job : sampleJobs)
        cases.push_back({job.machine,
                         job.machine,
                         [&job](auto& facade)
                         { facade.LoadOperations(MakeOperations(job), Metric, nullptr, nullptr); }});

    const tests::TemporaryFolder folder;
    const misc::vxstring oldMachine = MakeOldMachine(folder.Path() / "old");
    // The loader brings the machine itself, so no name is given for the host to start with.
    cases.push_back({"an old machine",
                     "",
                     [&](auto& facade)
                     {
                         facade.LoadMachineDefinition(oldMachine, nullptr);
                         facade.LoadOperations(MakeOperations(sampleJobs[0]), Metric, nullptr, nullptr);
                     },
                     true});
    const auto file = folder.Path() / "job.sim";
    const auto copy = folder.Path() / "copy.sim";
    const auto stock = folder.Path() / "stock.stl";
    for (const auto& [name, machine, load, isCut] : cases)
    {
        SCOPED_TRACE(name);
        std::string heard;
        {
            // The block ends this host before the next one starts, so the second run has to rest
            // on the file.
            Host host(machine, WithChecks());
            host.facade.EnableVerification(isCut);
            load(host.facade);
            heard = RunToItsEnd(host, stock, isCut);
            host.facade.SaveSimulation(file.string()); // the stocks are whole in it
        }
        // No machine is named here: it has to come out of the file.
        Host host({}, WithChecks());
        host.facade.EnableVerification(isCut);
        host.facade.LoadSimulation(file.string(), nullptr);
        // Saved before the run: what was just loaded has to give the same bytes again. EXPECT_TRUE
        // on the comparisons keeps a failure from printing whole files, as EXPECT_EQ would.
        host.facade.SaveSimulation(copy.string());
        EXPECT_TRUE(ReadBytes(copy) == ReadBytes(file));
        EXPECT_TRUE(RunToItsEnd(host, stock, isCut) == heard);
    }
}

TEST(SavedSimulations, HaveStocksAsTheyCame)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring file = (folder.Path() / "job.sim").string();
    const auto stock = Block({30, 40, 20});
    auto operations = MakeOperations(sampleJobs[0]);
    operations.front().SetMeshReplacements({{u"stock", Block({5, 5, 5})}}); // shown as soon as it is loaded
    operations.front().SetToolsAndCustomToolPointsForToolpathRendering({{u"tool", {1, 2, 3}}});
    vxRovanSimulation job{vxRovanOperationsProgramme(operations)};
    job.SetStocks({{u"stock", stock}});
    Host host("mill3");
    host.facade.LoadSimulation(job, nullptr, {});
    host.facade.SaveSimulation(file);

    // The file has to hold the block of 30 by 40 by 20 that the job came with, not the one of 5 by
    // 5 by 5 that replaces it on loading.
    const auto saved = vxRovanSerializationServices::RetrieveSimulationObject(file);
    ASSERT_EQ(saved->GetStocks().size(), 1U);
    EXPECT_TRUE(*saved->GetStocks().front().second == *stock);
    EXPECT_EQ(saved->GetOperations().front().GetToolsAndCustomToolPointsForToolpathRendering().size(), 1U);
}

TEST(SavedSimulations, NeedNoChecksumWhenTheyAreOld)
{
    const tests::TemporaryFolder folder;
    const auto file = folder.Path() / "job.sim";
    Host host("mill3");
    host.Load(sampleJobs[0]);
    host.facade.SaveSimulation(file.string());
    std::string bytes = ReadBytes(file);
    // Makes a file of the older kind: it is marked MACH instead of MAC2 and lacks the last four
    // bytes, which are the checksum. If the mark weren't found, replace would throw.
    bytes.replace(bytes.find("MAC2"), 4, "MACH");
    bytes.resize(bytes.size() - 4);
    WriteBytes(file, bytes);
    host.facade.LoadSimulation(file.string(), nullptr);
    EXPECT_FALSE(host.facade.IsMoveListEmpty());
}

/// A stranger's machine can't have a user save files that it doesn't bring along.
TEST(SavedSimulations, KnowNoFilesButTheirOwn)
{
    const tests::TemporaryFolder folder;
    const std::string secret = (folder.Path() / "secret").string();
    const auto file = folder.Path() / "job.sim";
    const auto machine = folder.Path() / "machine" / "mill3.xml";
    WriteBytes(secret, "nobody's business");
    std::filesystem::copy(DataFile("../samples/machines/mill3"), machine.parent_path());
    std::string text = ReadBytes(machine);
    const std::size_t geometry = text.find(" geo=");
    ASSERT_NE(geometry, std::string::npos);
    // Put right before geo, the attributes land in the same element. They name a bitmap that lies
    // outside the machine's folder.
    text.insert(geometry, " reflectivity=\"1\" reflectivityBitmapFileName=\"" + secret + "\"");
    WriteBytes(machine, text);
    SaveWholeSimulation(
        vxRovanSimulation{vxRovanOperationsProgramme(MakeOperations(sampleJobs[0]))}, machine.string(), file.string());

    Host host;
    host.facade.LoadSimulation(file.string(), nullptr);
    // Saves over the file that was just loaded, so what is read below is what this host wrote.
    host.facade.SaveSimulation(file.string());
    EXPECT_THAT(ReadBytes(file), testing::Not(testing::HasSubstr("nobody's business")));
}

TEST(SavedSimulations, LeaveWhatIsLoadedWhenTheyAreDamaged)
{
    const tests::TemporaryFolder folder;
    const auto file = folder.Path() / "job.sim";
    Host host("mill3");
    // Before a job is loaded there is nothing to save, and the host says so with an exception
    // about its state.
    EXPECT_THROW(host.facade.SaveSimulation(file.string()), exceptions::vxRovanStateException);
    host.Load(sampleJobs[0]);
    host.facade.SaveSimulation(file.string());
    const std::string bytes = ReadBytes(file);
    // Emptied here, so that the check after the damaged files hears only what they caused.
    host.listener.Take();

    // Flips one bit at about a hundred places, one for each try. In a file of 50000 bytes these
    // are 3, 503, 1003 and so on. The file must have at least 100 bytes, or the step would be 0.
    for (std::size_t place = 3; place < bytes.size(); place += bytes.size() / 100)
    {
        std::string changed = bytes;
        changed[place] ^= 1;
        WriteBytes(file, changed);
        EXPECT_THROW(host.facade.LoadSimulation(file.string(), nullptr), misc::vxException) << place;
    }
    std::string changed = bytes;
    changed[bytes.size() - 100] ^= 1; // in the machine
    WriteBytes(file, changed);
    EXPECT_THAT([&] { host.facade.LoadSimulation(file.string(), nullptr); }, Raises(codes::DamagedSimulationFile));
    for (const std::size_t size : {std::size_t(3), bytes.size() / 2, bytes.size() - 1})
    {
        WriteBytes(file, bytes.substr(0, size));
        EXPECT_THROW(host.facade.LoadSimulation(file.string(), nullptr), misc::vxException);
    }
    // None of the failed loads may have reported anything, and the job loaded before them still
    // has to run to its end.
    EXPECT_EQ(host.listener.Take(), "");
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    EXPECT_TRUE(host.listener.Take().ends_with("end, stopped"));
}
