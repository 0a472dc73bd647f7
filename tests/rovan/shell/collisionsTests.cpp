#include "Simulation.h"

#include <gtest/gtest.h>

#include <cmath>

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

TEST(Collisions, AreThereWhenTheHostSwitchesThemOnLater)
{
    Simulation simulation("mill3");
    simulation.shell.GetCollisionControl().SetCollisionControlEnabled(false);
    simulation.Load(crash);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), "");
    simulation.shell.RestartSimulation();
    simulation.shell.GetCollisionControl().SetCollisionControlEnabled(true);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces);
}

/// Tolerances and distances keep their length. The tip of the tool is at Z + 420, the top of the table at -30, beside
/// its middle slot.
TEST(Collisions, AreTheSameInInches)
{
    constexpr float MillimetresInAnInch = 25.4F;
    SampleJob inMillimetres = crash;
    inMillimetres.operations = {{{0, 25, 0}, {0, 25, -443}, {0, 25, -447}, {0, 25, -453}, {0, 25, -456}}};
    SampleJob inInches = inMillimetres;
    for (auto& move : inInches.operations[0])
        for (float& value : move)
            value /= MillimetresInAnInch;
    std::string heard[2];
    for (const bool isInInches : {false, true})
    {
        vxRovanStartUpParams params = WithChecks();
        params.SetProximityDetectionEnabled(true);
        Simulation simulation("mill3", params);
        simulation.shell.GetSettings().stlTolerance = 2; // contacts may be 4 deep
        const auto operations = MakeOperations(isInInches ? inInches : inMillimetres);
        const auto units = isInInches ? measures::vxUnitsFactory::Inch : measures::vxUnitsFactory::Metric;
        simulation.shell.LoadOperations(operations, units, {}, nullptr);
        simulation.shell.BroadcastToolPathLoadedSignal(nullptr);
        simulation.listener.react = [&](const std::string& words)
        {
            if (words.ends_with("tool/table"))
                heard[isInInches] += std::to_string(simulation.GetNciNr()) + " " + words + "; ";
        };
        simulation.Run();
        simulation.listener.react = {};
    }
    EXPECT_EQ(heard[0], "3 near tool/table; 4 near tool/table; 5 collision tool/table; ");
    EXPECT_EQ(heard[1], heard[0]);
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

/// A host that switches checks off for a while gives back what it has found, wherever that was.
TEST(Collisions, AreThereWhateverTheHostSwitchesWithinNotifications)
{
    const auto work = [](Simulation& simulation)
    {
        simulation.Load(crash);
        simulation.shell.SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(6));
        simulation.shell.RestartSimulation();
    };
    const struct
    {
        const char* name;
        std::function<std::function<void()>(vxRovanShellCollisionControl&)> switchOff;
    } switches[] = {
        {"checking",
         [](auto& checks)
         {
             return [&checks, before = checks.SetCollisionChecking(false, false)]
             { checks.SetCollisionChecking(before, false); };
         }},
        {"control",
         [](auto& checks)
         {
             const bool before = checks.IsCollisionControlEnabled();
             checks.SetCollisionControlEnabled(false);
             return [&checks, before] { checks.SetCollisionControlEnabled(before); };
         }},
        {"control on again at once",
         [](auto& checks)
         {
             checks.SetCollisionControlEnabled(false);
             checks.SetCollisionControlEnabled(true);
             return [] {};
         }},
    };
    for (const auto& [name, switchOff] : switches)
        for (int place = 0, count = 1; place < count; ++place)
        {
            SCOPED_TRACE(std::string(name) + " in notification " + std::to_string(place));
            Simulation simulation("mill3", WithChecks());
            std::function<void()> giveBack;
            int heard = 0;
            simulation.listener.react = [&](const std::string&)
            {
                if (heard++ == place)
                    giveBack = switchOff(simulation.shell.GetCollisionControl());
            };
            work(simulation);
            count = heard;
            simulation.listener.react = {};
            giveBack();
            EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces);
        }
}

/// Where there is no further operation, the simulation goes to the first or the last move instead.
TEST(Collisions, AreThereWhereverTheHostGoes)
{
    Simulation simulation("mill3", WithChecks());
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, -340}, {0, 0, 0}, {50, 0, 0}, {0, 0, -340}}}});
    simulation.shell.GoToNextMove();
    simulation.listener.Take();
    simulation.shell.GoToNextOperation();
    EXPECT_EQ(simulation.listener.Take(), "collision spindle/workpiece, collision spindle/stock, move");
    simulation.shell.GoNStepsBk(2);
    simulation.listener.Take();
    simulation.shell.GoToPrevOperation();
    EXPECT_EQ(simulation.listener.Take(), "collision spindle/workpiece, collision spindle/stock, move");
}

/// While the simulation jumps, it looks at nothing. What a handler asks for then is another matter.
TEST(Collisions, AreThereWhereHandlersStep)
{
    SampleJob job = crash;
    job.operations.back().front() = {400, 0, 0}; // too far
    for (const char* const jump : {"to the end", "to the start"})
    {
        SCOPED_TRACE(jump);
        Simulation simulation("mill3", WithChecks());
        simulation.Load(job);
        simulation.shell.SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(3));
        simulation.listener.Take();
        bool hasStepped = false;
        simulation.listener.react = [&](const std::string& words)
        {
            if (words != "operation" && words != "restarted")
                return;
            if (std::exchange(hasStepped, true))
                return;
            const auto& programme = *simulation.shell.GetProgramme();
            simulation.shell.SetCurrentMove(programme.GetMoveByNciNumber(4));
            simulation.shell.GoToNextMove();
        };
        if (jump == std::string_view("to the end"))
            simulation.shell.SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(6));
        else
            simulation.shell.RestartSimulation();
        const std::string heard = simulation.listener.Take();
        EXPECT_NE(heard.find("limit of X"), std::string::npos) << heard;
        EXPECT_NE(heard.find("collision spindle/workpiece"), std::string::npos) << heard;
    }
}

/// The machine refuses the second move, and goes on from where it was.
TEST(Collisions, AreThereAfterAMoveThatIsNone)
{
    vxRovanStartUpParams params = WithChecks();
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    params.SetCollisionDetectionParameters(parameters);
    std::string expected;
    for (const float x : {0.0F, std::numeric_limits<float>::quiet_NaN()})
    {
        Simulation simulation("trunnion5", params);
        simulation.Load({"trunnion5",
                         {u"X", u"Y", u"Z", u"A", u"C"},
                         {{{0, 0, 0, 0, 0}, {x, 0, 0, 0, 0}, {0, 0, -300, -100, 90}, {0, 0, -420, -100, 180}}}});
        if (std::isnan(x))
            EXPECT_THROW(simulation.shell.GoToNextMove(), misc::vxException);
        else
            simulation.shell.GoToNextMove();
        simulation.listener.Take();
        simulation.shell.GoToNextMove();
        simulation.shell.GoToNextMove();
        const std::string heard = simulation.listener.Take();
        EXPECT_NE(heard.find("collision ram/disc"), std::string::npos) << heard;
        EXPECT_EQ(std::exchange(expected, heard), std::isnan(x) ? heard : "");
    }
}

/// The first move of an operation is looked at even when somebody who hears of the operation fails.
TEST(Collisions, AreThereWhenAHandlerFailsAtAnOperation)
{
    SampleJob job = crash;
    job.operations.back().front() = {0, 0, -340};
    Simulation simulation("mill3", WithChecks());
    simulation.Load(job);
    simulation.shell.SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(3));
    simulation.listener.Take();
    simulation.listener.react = [](const std::string& words)
    {
        if (words == "operation")
            throw misc::vxException(0, u"no");
    };
    EXPECT_THROW(simulation.shell.GoToNextMove(), misc::vxException);
    EXPECT_EQ(simulation.listener.Take(), "tools, operation, collision spindle/workpiece, collision spindle/stock");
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
