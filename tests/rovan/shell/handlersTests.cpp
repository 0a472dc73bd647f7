/*
 * Records the notifications of one undisturbed run of a job, then repeats the run once for each
 * place in that record and performs one action inside the notification at that place. Afterwards
 * the same simulation loads and runs the job again, and both its notifications and its last axis
 * values must be as if nothing had happened. The test is instantiated once per action in the
 * table.
 */
#include "Simulation.h"

#include <gtest/gtest.h>

#include <set>

namespace
{

using tests::SampleJob;
using tests::Simulation;

struct Action
{
    const char* name;
    std::function<void(Simulation&)> act;
};

const Action actions[] = {
    {"unload", [](Simulation& simulation) { simulation.shell.UnloadSimulation(); }},
    {"load", [](Simulation& simulation) { simulation.Load(tests::sampleJobs[1]); }},
    {"step", [](Simulation& simulation) { simulation.shell.GoNStepsFw(1); }},
    {"step back", [](Simulation& simulation) { simulation.shell.GoNStepsBk(1); }},
    {"next operation", [](Simulation& simulation) { simulation.shell.GoToNextOperation(); }},
    {"restart", [](Simulation& simulation) { simulation.shell.RestartSimulation(); }},
    {"pause", [](Simulation& simulation) { simulation.shell.GetSimulationController()->Pause(); }},
    {"stop", [](Simulation& simulation) { simulation.shell.GetSimulationController()->Stop(true); }},
    {"metrics",
     [](Simulation& simulation) { simulation.shell.SetSimulationMetrics(rovan::SimulationMetrics::TimeBased); }},
    {"move", [](Simulation& simulation) { simulation.shell.ApplyAxisValue(u"X", 5); }},
    {"throw", [](Simulation&) { throw misc::vxException(0, u"no"); }},
};

class HandlersMay : public testing::TestWithParam<Action>
{
};

INSTANTIATE_TEST_SUITE_P(Within, HandlersMay, testing::ValuesIn(actions),
                         [](const auto& action)
                         {
                             std::string name = action.param.name;
                             // Test names can't hold spaces, so "step back" becomes "step_back".
                             std::ranges::replace(name, ' ', '_');
                             return name;
                         });

/// Whatever a handler does and wherever, the next job runs as if nothing had been.
TEST_P(HandlersMay, InterfereWithinAnyNotification)
{
    const SampleJob& job = tests::sampleJobs[1];
    const auto loadAndRun = [&](Simulation& simulation)
    {
        simulation.Load(job);
        simulation.Run(100);
    };
    std::string expected;
    {
        Simulation simulation(job.machine);
        loadAndRun(simulation);
        expected = simulation.listener.Take();
    }

    // Commas separate the entries, so a record such as "a,b,c" has two commas and three places.
    const std::size_t count = static_cast<std::size_t>(std::ranges::count(expected, ',')) + 1;
    for (std::size_t place = 0; place < count; ++place)
    {
        SCOPED_TRACE(place);
        Simulation simulation(job.machine);
        std::size_t heard = 0;
        simulation.listener.react = [&](const std::string&)
        {
            // The count goes up before the action runs, so a notification that the action itself
            // raises has a higher number and doesn't start it again.
            if (heard++ == place)
                GetParam().act(simulation);
        };
        try
        {
            loadAndRun(simulation);
        }
        catch (const misc::vxException&)
        {
            // the host's own, or that there is nothing any more to go on with
        }
        // Goes first, so that neither the stop nor the second run reaches the action.
        simulation.listener.react = {};
        if (simulation.shell.GetSimulationStatus() != vxRovanSimulationStatus::Stopped)
            simulation.shell.GetSimulationController()->Stop(false);
        // The metrics action may have left TimeBased behind, which would carry over into the run
        // that is compared.
        simulation.shell.SetSimulationMetrics(rovan::SimulationMetrics::MoveBased);
        // Throws away what the disturbed run left in the record.
        simulation.listener.Take();
        loadAndRun(simulation);
        EXPECT_EQ(simulation.listener.Take(), expected);
        for (std::size_t axis = 0; axis < job.axes.size(); ++axis)
            EXPECT_EQ(simulation.GetAxisValue(job.axes[axis]), job.operations.back().back()[axis]);
    }
}

} // namespace
