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
        rovan::StockTools tools;
        tools.SetPlaces({place.Get()});
        const rovan::StockTool& tool = tools.GetAll().front();
        const auto foresee = [&] { return ForeseeWay(simulation.shell, tool, *stock, 10); };
        tools.Follow(stock->GetTransform());
        const std::vector<vxRigidFrame> way = foresee();
        if (job.machine == std::string_view("wireedm"))
        {
            EXPECT_TRUE(way.empty());
            continue;
        }
        const std::size_t moveCount = job.operations.front().size();
        ASSERT_EQ(way.size(), moveCount + 1); // stands at the first one
        for (std::size_t i = 2; i < way.size(); ++i)
        {
            simulation.shell.GoToNextMove();
            tools.Follow(stock->GetTransform());
            EXPECT_EQ(GetNumbers(*tool.now), GetNumbers(way[i])) << i;
        }
        EXPECT_EQ(foresee().size(), 2); // the operation has no more
    }
}

} // namespace
