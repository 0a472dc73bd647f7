/*
 * Loads one operation on five axes and then two on four, and asks the posting machine of each for
 * its spindle direction. The last axis is dropped from the job between the two calls of
 * MakeOperations, so the later operations give no value for it.
 */
#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

#include <cmath>
#include <numbers>

namespace
{

using namespace tests;

/// The head stays as the first operation has left it, however many follow that don't move it.
TEST(CompletePostingMachine, TurnsItAsTheHeadStands)
{
    Simulation simulation("gantry5");
    SampleJob job = sampleJobs[2];
    job.operations = {{{0, 0, 0, 0, 0}, {0, 0, 0, 0, 30}}};
    auto operations = MakeOperations(job);
    job.axes.pop_back();
    job.operations = {{{0, 0, 0, 0}, {10, 0, 0, 0}}, {{10, 0, 0, 0}, {20, 0, 0, 0}}};
    for (const auto& operation : MakeOperations(job))
        operations.push_back(operation);
    simulation.Load(operations);

    const auto getDirection = [&](std::size_t operation)
    {
        simulation.shell.SetCurrentOperation(*simulation.shell.GetProgramme()->GetOperationAt(operation), false);
        const auto& machine = simulation.shell.GetMachineDefinitionHolder().GetPostingMachine();
        return machine ? machine->GetSpindleDirection() : cadcam::vxTPoint3d<double>();
    };
    // The first operation is asked at its start, where the tilt is still 0.
    EXPECT_NEAR(getDirection(0).z, 1, 1e-6);
    // The first operation ends at 30 degrees, so both later ones see z as cos 30, about 0.866.
    for (const std::size_t operation : {1, 2})
        EXPECT_NEAR(getDirection(operation).z, std::cos(30 * std::numbers::pi / 180), 1e-6) << operation;
}

} // namespace
