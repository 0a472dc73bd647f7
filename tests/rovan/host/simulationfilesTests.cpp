#include <rovan/errors/vxRovanStateException.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <misc/messages/codes.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;

vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    return params;
}

/// What handlers hear of a whole run, and what is left of the stocks.
std::string RunToItsEnd(Host& host, const std::filesystem::path& stockFile)
{
    host.listener.Take();
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    host.facade.GetVerificationService()->ExportStocks(stockFile.string(), 0.02F);
    return host.listener.Take() + ReadBytes(stockFile);
}

} // namespace

TEST(SavedSimulations, RunElsewhereAsTheyDidHere)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "job.sim";
    const auto copy = folder.Path() / "copy.sim";
    const auto stock = folder.Path() / "stock.stl";
    for (const SampleJob& job : sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        std::string heard;
        {
            Host host(job.machine, WithChecks());
            host.facade.EnableVerification(true);
            host.Load(job);
            heard = RunToItsEnd(host, stock);
            host.facade.SaveSimulation(file.string()); // the stocks are whole in it
        }
        Host host({}, WithChecks());
        host.facade.EnableVerification(true);
        host.facade.LoadSimulation(file.string(), nullptr);
        host.facade.SaveSimulation(copy.string());
        EXPECT_TRUE(ReadBytes(copy) == ReadBytes(file));
        EXPECT_TRUE(RunToItsEnd(host, stock) == heard);
    }
}

TEST(SavedSimulations, LeaveWhatIsLoadedWhenTheyAreDamaged)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "job.sim";
    Host host("mill3");
    EXPECT_THROW(host.facade.SaveSimulation(file.string()), exceptions::vxRovanStateException);
    host.Load(sampleJobs[0]);
    host.facade.SaveSimulation(file.string());
    const std::string bytes = ReadBytes(file);
    host.listener.Take();

    std::string changed = bytes;
    changed[bytes.size() - 100] ^= 1; // in the machine
    WriteBytes(file, changed);
    EXPECT_THAT([&] { host.facade.LoadSimulation(file.string(), nullptr); }, Raises(codes::DamagedSimulationFile));
    for (const std::size_t size : {std::size_t(3), bytes.size() / 2, bytes.size() - 1})
    {
        WriteBytes(file, bytes.substr(0, size));
        EXPECT_THROW(host.facade.LoadSimulation(file.string(), nullptr), misc::vxException);
    }
    EXPECT_EQ(host.listener.Take(), "");
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    EXPECT_TRUE(host.listener.Take().ends_with("end, stopped"));
}
