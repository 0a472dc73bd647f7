/*
 * Loads each sample job, asks ForeseeWay for the coming poses of the tool relative to the stock,
 * then steps the simulation and expects exactly those poses. The prediction has to be taken before
 * stepping, because it starts from where the simulation stands.
 */
#include "CutStock.h"

#include <rovan/verification/stock/wayahead.h>

#include <gtest/gtest.h>

using namespace tests;

namespace
{

std::vector<float> GetNumbers(const vxRigidFrame& pose)
{
    return {pose.x, pose.y, pose.z, pose.qw, pose.qx, pose.qy, pose.qz};
}

TEST(ForeseeWay, TellsWhereTheToolThenGoes)
{
    for (const SampleJob& job : sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Simulation simulation(job.machine);
        simulation.Load(job);
        const auto get = [&]<class T>(const misc::vxstring& name, T*)
        { return rovan::vxRovanMachDef::GetObject<T>(name, simulation.shell.GetKinematicsProcessor().GetObjectMap()); };
        const auto stock = get(u"stock", static_cast<rovan::mkdStockGeometry*>(nullptr));
        const auto place = get(u"tool", static_cast<rovan::mkdHeldTool*>(nullptr));
        const auto foresee = [&] { return ForeseeWay(simulation.shell, *place, *stock, 10); };
        const std::vector<vxRigidFrame> way = foresee();
        if (job.machine == std::string_view("wireedm"))
        {
            EXPECT_TRUE(way.empty());
            continue;
        }
        // An operation of 5 entries must give 4 poses. The assertion ends the test on a wrong
        // count, since the loop below makes one step for each pose.
        ASSERT_EQ(way.size(), job.operations.front().size() - 1); // stands at the end of the first move
        for (const vxRigidFrame& foreseen : way)
        {
            // Stepping comes first, as the first pose foreseen is that after the next move.
            simulation.shell.GoToNextMove();
            EXPECT_EQ(GetNumbers(foreseen), GetNumbers(FrameRelativeTo(stock->GetTransform(), place->GetTransform())));
        }
        EXPECT_TRUE(foresee().empty()); // the operation has no more
    }
}

} // namespace
