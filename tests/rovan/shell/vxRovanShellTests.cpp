/*
 * Drives a whole simulated machine through its shell and checks axis values, the events a listener
 * hears and the places of the tools. The parameterised tests repeat this for each sample job, on
 * the machine that the job names. Take returns the events since the last call, so the order of the
 * calls in a test matters.
 */
#include "Simulation.h"

#include <gtest/gtest.h>

namespace
{

using tests::SampleJob;
using tests::Simulation;

class OnEachMachine : public testing::TestWithParam<SampleJob>
{
};

// The machine's name becomes part of the test's name, so it must be unique among the samples and
// hold only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Samples, OnEachMachine, testing::ValuesIn(tests::sampleJobs),
                         [](const auto& job) { return std::string(job.param.machine); });

TEST_P(OnEachMachine, AxesMoveAndTellTheirLimits)
{
    Simulation simulation(GetParam().machine);
    simulation.shell.ApplyAxisValue(u"X", 20);
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 20);
    EXPECT_EQ(simulation.listener.Take(), "");
    // A value beyond the limit is applied as it is, not clamped; the listener is just told of it.
    simulation.shell.ApplyAxisValue(u"X", 5000);
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 5000);
    EXPECT_EQ(simulation.listener.Take(), "limit of X");
}

TEST_P(OnEachMachine, AProgrammeRunsAndHandlersHearIt)
{
    Simulation simulation(GetParam().machine);
    simulation.Load(GetParam());
    EXPECT_EQ(simulation.listener.Take(), "no job, tools, operation, move, job");
    simulation.Run();
    EXPECT_EQ(simulation.listener.Take(), "running, move, move, tools, operation, move, move, end, stopped");
    // After the run each axis stands where the last move of the last operation puts it.
    for (std::size_t axis = 0; axis < GetParam().axes.size(); ++axis)
        EXPECT_EQ(simulation.GetAxisValue(GetParam().axes[axis]), GetParam().operations.back().back()[axis]);
}

TEST_P(OnEachMachine, MovesPoseIt)
{
    Simulation simulation(GetParam().machine);
    simulation.Place(GetParam());
    for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        for (const auto& move : operation->moves)
        {
            // Applying a move poses the axes without stepping through the programme, so no "move"
            // event is heard.
            simulation.shell.ApplyMove(move);
            for (std::size_t axis = 0; axis < GetParam().axes.size(); ++axis)
                EXPECT_EQ(simulation.GetAxisValue(GetParam().axes[axis]), move.GetAxisValue(axis));
        }
    EXPECT_EQ(simulation.listener.Take(), ""); // all within the limits, and nobody goes about the programme
}

TEST(vxRovanShell, TellsOfTheFirstToolByName)
{
    Simulation simulation("millturn"); // with "back_tool" and "tool"
    const rovan::vxMachineKinematicsProcessor& machine = simulation.shell.GetKinematicsProcessor();
    // By name "back_tool" comes before "tool", and the tip is taken from it, while the tool
    // position is still that of "tool".
    EXPECT_EQ(simulation.shell.GetToolTip(), machine.GetObjectTransform(u"back_tool").GetTranslation());
    EXPECT_EQ(simulation.shell.GetToolPosition(), machine.GetObjectTransform(u"tool").GetTranslation());
}

} // namespace
