#include "Simulation.h"

#include <gtest/gtest.h>

namespace
{

using tests::SampleJob;
using tests::Simulation;
using Metrics = rovan::SharedSettings::vxSimulationMetrics;

/// The second move of each operation takes the spindle 5 mm deep into the part. Its lower end is at Z + 440, the top of
/// the part at 105, that of the stock at 108.
const SampleJob crash = {
    "mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -340}, {0, 0, 0}}, {{100, 0, 0}, {0, 0, -340}, {0, 0, 0}}}};
constexpr char CrashPlaces[] = "2 spindle/workpiece; 2 spindle/stock; 5 spindle/workpiece; 5 spindle/stock; ";

vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    return params;
}

/// At which moves something touches.
std::string TakeCollisions(Simulation& simulation, const std::function<void()>& work)
{
    std::string places;
    simulation.listener.react = [&](const std::string& words)
    {
        if (words.starts_with("collision"))
            places += std::to_string(simulation.GetNciNr()) + words.substr(words.find(' ')) + "; ";
    };
    work();
    simulation.listener.react = {};
    return places;
}

class CollisionsBy : public testing::TestWithParam<Metrics>
{
};

INSTANTIATE_TEST_SUITE_P(Metrics, CollisionsBy,
                         testing::Values(Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased));

TEST_P(CollisionsBy, AreTheSameInEveryRunAndStep)
{
    Simulation simulation("mill3", WithChecks());
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Load(crash); }), "");
    simulation.shell.SetSimulationMetrics(GetParam());
    const auto run = [&]
    {
        simulation.shell.SetSimulationSpeed(0);
        simulation.shell.RunSimulation(true);
        simulation.shell.SetSimulationSpeed(8);
        simulation.Run();
    };
    EXPECT_EQ(TakeCollisions(simulation, run), CrashPlaces);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.shell.RestartSimulation(); }), "");
    EXPECT_EQ(TakeCollisions(simulation, run), CrashPlaces);
    simulation.shell.RestartSimulation();
    const auto step = [&]
    {
        while (simulation.shell.IsNextMoveAvailable())
            simulation.shell.GoToNextMove();
    };
    EXPECT_EQ(TakeCollisions(simulation, step), CrashPlaces);
}

TEST(Collisions, AreThereAfterAFailedLoad)
{
    Simulation simulation("mill3", WithChecks());
    SampleJob wrong = crash;
    wrong.operations.back().back() = {0, std::numeric_limits<float>::quiet_NaN(), 0};
    simulation.Load(wrong);
    EXPECT_ANY_THROW(simulation.Load(vxRovanOperationsProgramme::Operations{}));
    simulation.listener.react = [](const std::string& words)
    {
        if (words == "operation")
            throw misc::vxException(0, u"no");
    };
    EXPECT_ANY_THROW(simulation.Load(crash));
    simulation.listener.react = {};

    simulation.Load(crash);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces);
}

/// The moves of the samples are meant to be safe.
TEST(Collisions, DoNotHappenInSampleJobs)
{
    for (const SampleJob& job : tests::sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Simulation simulation(job.machine, WithChecks());
        const auto work = [&]
        {
            simulation.Load(job);
            simulation.Run();
        };
        EXPECT_EQ(TakeCollisions(simulation, work), "");
    }
}

} // namespace
