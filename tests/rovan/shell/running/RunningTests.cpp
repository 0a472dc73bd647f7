/*
 * Runs a small programme to its end and compares the whole sequence of notifications that the host
 * hears. Around this it tests restarting, a host that unloads the programme in the middle of a
 * restart, an operation that can't be set up, and starting at a given place. What loading sends is
 * taken from the listener first where the sequence counts.
 */
#include <rovan/shell/running/Running.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

namespace
{

using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;
using tests::Simulation;

const tests::SampleJob& job = tests::sampleJobs[0];

TEST(Running, TellsOfEachMove)
{
    Simulation simulation(job.machine);
    simulation.Load(job);
    simulation.listener.Take();
    simulation.Run();
    // The programme has five moves, but the machine already stands at the first when the run
    // begins, so four are heard.
    EXPECT_EQ(simulation.listener.Take(), "running, move, move, tools, operation, move, move, end, stopped");
}

TEST(Running, StartsAgainAsItHasBegun)
{
    Simulation simulation(job.machine);
    simulation.Load(job);
    simulation.listener.Take();
    simulation.Run();
    const std::string first = simulation.listener.Take();
    simulation.shell.RestartSimulation();
    // The run has ended in the second operation, so the tools and the operation of the first one
    // are set again.
    EXPECT_EQ(simulation.listener.Take(), "restart, tools, operation, move, move, restarted");
    simulation.Run();
    EXPECT_EQ(simulation.listener.Take(), first);

    simulation.shell.RestartSimulation();
    simulation.listener.Take();
    simulation.shell.RestartSimulation();
    // Now the first operation is already the current one, and neither its tools nor the operation
    // are told again.
    EXPECT_EQ(simulation.listener.Take(), "restart, move, restarted");
}

TEST(Running, RestartEndsWithTheProgramme)
{
    Simulation simulation(job.machine);
    // Each of these is told during a restart, and the host unloads the programme on hearing it.
    // The restart must then stop without touching what is gone.
    for (const char* notification : {"restart", "operation", "move", "restarted"})
    {
        simulation.Load(job);
        simulation.Run();
        simulation.listener.Take();
        simulation.listener.react = [&](const std::string& words)
        {
            if (words == notification)
                simulation.shell.UnloadSimulation();
        };
        simulation.shell.RestartSimulation();
        // The next round loads and runs with the same listener, and would lose its programme too
        // early if this stayed.
        simulation.listener.react = nullptr;
        // Number 0 means that there is no current move.
        EXPECT_EQ(simulation.GetNciNr(), 0U) << notification;
    }
}

TEST(Running, EndsAtAnOperationThatFails)
{
    for (const auto metric : {Metrics::MoveBased, Metrics::TimeBased})
    {
        Simulation simulation(job.machine);
        simulation.shell.SetSimulationMetrics(metric);
        auto operations = tests::MakeOperations(job);
        // The tool is put on an object called nothing, so the second operation, number 20, can't
        // be set up.
        operations.back().SetTools({cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"nothing", 1)});
        simulation.Load(operations);
        simulation.listener.Take();
        simulation.Run();
        const std::string heard = simulation.listener.Take();
        EXPECT_NE(heard.find("Error setting Operation 20"), std::string::npos) << heard;
        EXPECT_TRUE(heard.ends_with("stopped")) << heard;
        // The end is told when the programme has run through, which it has not here.
        EXPECT_EQ(heard.find("end, "), std::string::npos) << heard;

        const std::uint32_t place = simulation.GetNciNr();
        simulation.Run();
        EXPECT_EQ(simulation.GetNciNr(), place) << "another run must not go on there";
    }
}

TEST(Running, BeginsWhereTheProgrammeSays)
{
    Simulation simulation(job.machine);
    vxRovanOperationsProgramme programme(tests::MakeOperations(job));
    const auto load = [&](std::int32_t number, std::size_t moves)
    {
        programme.SetInitialPosition(
            misc::MakeAutoPointer<std::pair<std::int32_t, std::size_t>>(std::pair(number, moves)));
        simulation.shell.LoadOperationsProgramme(programme, nullptr, {}, false);
        simulation.shell.BroadcastToolPathLoadedSignal(nullptr);
        return simulation.GetNciNr();
    };
    // The second number counts moves from 0 within the operation: 2 in operation 10 is move 3, and
    // 1 in operation 20 is move 5. Too large a number is cut to the last move.
    EXPECT_EQ(load(10, 0), 1U);
    EXPECT_EQ(load(10, 2), 3U);
    EXPECT_EQ(load(20, 1), 5U);
    EXPECT_EQ(load(20, 100), 5U);
    EXPECT_EQ(load(30, 1), 1U); // there is none
}

} // namespace
