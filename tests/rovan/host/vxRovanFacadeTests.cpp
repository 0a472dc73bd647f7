#include <tests/rovan/host/Host.h>

#include <gtest/gtest.h>

using namespace tests;

TEST(vxRovanFacade, LoadsAMachineAndAJobAndRunsIt)
{
    for (const SampleJob& job : sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Host host(job.machine);
        host.Load(job);
        EXPECT_NE(host.listener.Take().find("no job"), std::string::npos);

        host.facade.RunSimulation(true);
        EXPECT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Running);
        ASSERT_TRUE(host.HandleMessages());
        std::cout << host.listener.Take() << std::endl;
    }
}
