#include <rovan/toolpath/recording/recordtoolpaths.h>

#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/vxToolpathPostHelper.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace
{

using tests::Simulation;
using tpgraphic::RecordedOperation;
using tpgraphic::Recording;
using Point = RecordedOperation::Point;
using Operations = vxRovanOperationsProgramme::Operations;
using ToolJob = vxRovanOperationDefines::ToolJob;

void ExpectNear(const Point& point, const Point& expected, const std::string& where)
{
    constexpr double Tolerance = 2e-3; // what floats leave of places some metres away
    EXPECT_NEAR(point.x, expected.x, Tolerance) << where;
    EXPECT_NEAR(point.y, expected.y, Tolerance) << where;
    EXPECT_NEAR(point.z, expected.z, Tolerance) << where;
}

ToolJob GetJob(const Simulation& simulation, const opCollection::vxRovanCoreOperation& operation)
{
    return vxRovanToolAssociation::GetToolJob(
        operation, *simulation.shell.GetProgramme(), simulation.shell.GetMachineDefinition());
}

/// Of the first tool of each operation.
std::vector<Recording>
Record(Simulation& simulation,
       const tpgraphic::vxToolpathGraphicIniParams& settings = tpgraphic::vxToolpathGraphicIniParams())
{
    std::vector<tpgraphic::RecordedTool> tools;
    std::vector<std::size_t> indices(simulation.shell.GetProgramme()->size());
    std::iota(indices.begin(), indices.end(), 0U);
    for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        tools.push_back({GetJob(simulation, *operation), std::span(&indices[operation->index], 1)});
    const auto [recordings, failure] = RecordToolpaths(simulation.shell, tools, settings);
    EXPECT_EQ(failure, nullptr);
    return recordings;
}

/// Goes from move to move as a user does, and asks each time where the tool is.
void ExpectAsStepped(Simulation& simulation)
{
    const std::vector<Recording> recordings = Record(simulation);
    for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
    {
        const RecordedOperation& recorded = recordings[operation->index].operations[operation->index];
        const ToolJob job = GetJob(simulation, *operation);
        if (job.toolName.empty())
            continue;
        ASSERT_EQ(recorded.points->size(), operation->moves.size());
        for (auto move = operation->moves.begin(); !move.IsEnd(); ++move)
        {
            simulation.shell.GetWalk().SetCurrentMove({operation.get(), move});
            ExpectNear((*recorded.points)[move.GetIndex()],
                       tpgraphic::vxToolpathPostHelper(simulation.shell, job).GetToolTipInWorkpieceCoordinates(),
                       "operation " + std::to_string(operation->index) + ", move " + std::to_string(move.GetIndex()));
        }
    }
}

TEST(RecordToolpathsTest, FollowsTheTool)
{
    for (const tests::SampleJob& job : tests::sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Simulation simulation(job.machine);
        simulation.Load(job);
        ExpectAsStepped(simulation);
    }
}

TEST(RecordToolpathsTest, FollowsPartsFromSpindleToSpindle)
{
    Simulation simulation("millturn");
    simulation.shell.LoadOperationsProgramme(handover::MakeProgramme(), nullptr, {}, false);
    ExpectAsStepped(simulation);
}

} // namespace
