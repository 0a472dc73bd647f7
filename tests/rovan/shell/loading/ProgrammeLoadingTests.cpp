/*
 * Loads jobs into a simulated machine in good, spoiled and disturbed ways and checks what the
 * shell holds and what its listener hears. The listener collects notifications as text until Take
 * fetches them, and its react hook lets a test throw or call the shell from inside a load. Two
 * tests run a crashing job on a fresh simulation and keep the text as a reference, which a
 * simulation with a troubled past must repeat exactly. Others look at single results of a load,
 * such as streams, snapshots, the collision mode and warnings.
 */
#include <rovan/clif/vxCLIFChuckJawsClampDirectionCommand.h>

#include <misc/messages/codes.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/notify/ProgressWindow.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/shell/collision/CheckedMachine.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>
#include <new>

namespace
{

using tests::SampleJob;
using tests::Simulation;
using Operations = vxRovanOperationsProgramme::Operations;
using Units = measures::vxUnitsFactory::Units;

const SampleJob& mill = tests::sampleJobs[0];

/// A job in which the spindle goes into the vice.
Operations MakeCrash()
{
    return tests::MakeOperations({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -340}, {0, 0, 0}}}});
}

// The first Take throws away what the load told, so the result holds only what was heard during
// the run and can be compared between simulations with different pasts.
std::string LoadAndRun(Simulation& simulation, const Operations& operations)
{
    simulation.Load(operations);
    simulation.listener.Take();
    simulation.Run();
    return simulation.listener.Take();
}

// One way to make a load fail: spoil damages the job beforehand, or react disturbs the load from a
// handler. The one that isn't needed stays empty.
struct Failure
{
    friend std::ostream& operator<<(std::ostream& out, const Failure& test) { return out << test.name; }

    const char* name;
    std::uint32_t code; ///< of the error
    std::function<void(Operations&)> spoil;
    std::function<void(const std::string&)> react;
};

class FailedLoads : public testing::TestWithParam<Failure>
{
};

/// Whatever goes wrong must not leave checks off for the next job.
TEST_P(FailedLoads, LeaveNothingBehind)
{
    // The simulation is a temporary that is gone after this statement, so the reference comes from
    // one that has seen no other job.
    const std::string crash = LoadAndRun(*std::make_unique<Simulation>("mill3", vxRovanStartUpParams()), MakeCrash());
    // Without a collision in the reference, equal texts at the end would not show that the checks
    // are on.
    EXPECT_NE(crash.find("collision"), std::string::npos) << crash;

    Simulation simulation("mill3", vxRovanStartUpParams());
    Operations wrong = MakeCrash();
    if (GetParam().spoil)
        GetParam().spoil(wrong);
    simulation.listener.react = GetParam().react;
    {
        const vxRovanCollisionUpdateGuard guard(simulation.shell.GetCollisionControl(), true);
        // Inches differ from the units expected afterwards, so units left behind by the failed
        // load would show.
        EXPECT_THAT([&] { simulation.shell.LoadOperations(wrong, Units::Inch, {}, nullptr); },
                    tests::Raises(GetParam().code));
    }
    // The handler has to go first, or it would disturb the last load as well.
    simulation.listener.react = {};
    EXPECT_FALSE(simulation.shell.IsOperationsLoaded());
    EXPECT_TRUE(simulation.shell.GetProgramme()->Empty());
    EXPECT_EQ(simulation.shell.GetMachineDefinition().GetUnits(), Units::Metric);
    EXPECT_EQ(LoadAndRun(simulation, MakeCrash()), crash);
}

// The handler answers to one notification by its exact text and ignores the others. It captures by
// value, so it may outlive both arguments.
std::function<void(const std::string&)> ThrowAt(const std::string& notification, std::function<void()> raise)
{
    return [=](const std::string& heard)
    {
        if (heard == notification)
            raise();
    };
}

// A vxException with code 1 from a handler is expected as CantSetOperation, so the handler's own
// code isn't passed on, whereas std::runtime_error and std::bad_alloc come out as an unknown
// exception. HandlerAlwaysThrows fails at the first thing it hears, the others at the tools or
// later at the operation, so the loads break off at different depths.
INSTANTIATE_TEST_SUITE_P(
    Cases, FailedLoads,
    testing::Values(
        Failure{"WrongInput", codes::NoOperationDefined, [](Operations& all) { all.clear(); }, {}},
        Failure{
            "NoNumber",
            codes::CantSetOperation,
            [](Operations& all)
            { all.front().GetEnrichedPostedTP()->front().SetAxisValue(0, std::numeric_limits<float>::quiet_NaN()); },
            {}},
        Failure{"BeyondAllPlaces",
                codes::CantSetOperation,
                [](Operations& all) { all.front().GetEnrichedPostedTP()->front().SetAxisValue(0, 1e15F); },
                {}},
        Failure{"ToolWithoutShape",
                0,
                [](Operations& all) { all.front().SetTools({cadcam::vxEnrichedTool({}, u"tool")}); },
                {}},
        Failure{"HandlerThrowsAtTools",
                codes::CantSetOperation,
                {},
                ThrowAt("tools", [] { throw misc::vxException(1, u"no"); })},
        Failure{"HandlerThrowsAtOperation",
                codes::CantSetOperation,
                {},
                ThrowAt("operation", [] { throw misc::vxException(1, u"no"); })},
        Failure{"HandlerAlwaysThrows",
                codes::UnknownExceptionOccurred,
                {},
                [](const std::string&) { throw std::runtime_error("no"); }},
        Failure{
            "OutOfMemory", codes::UnknownExceptionOccurred, {}, ThrowAt("operation", [] { throw std::bad_alloc(); })}),
    [](const auto& test) { return std::string(test.param.name); });

TEST(ProgrammeLoading, TellsWhatFailed)
{
    Simulation simulation("mill3");
    // The text matters here, not just the type, so the exception is caught by hand. FAIL is
    // reached only if an empty job is accepted.
    try
    {
        simulation.Load(Operations());
        FAIL();
    }
    catch (const misc::vxException& error)
    {
        EXPECT_EQ(error.GetMessage(), u"Simulation object loading error. No operation is defined");
    }
}

TEST(ProgrammeLoading, LeavesNoProgressWindowOpen)
{
    Simulation simulation("mill3");
    tests::ProgressWindow window;
    simulation.shell.UpdateCuttingMaterial({{}, {}, {}}, &window); // of no job
    EXPECT_FALSE(window.isShown);
    // The check inside the handler proves that the window was open during the load. Without it,
    // the last expectation would also hold for a window that was never shown.
    simulation.listener.react = ThrowAt("operation",
                                        [&]
                                        {
                                            EXPECT_TRUE(window.isShown);
                                            throw misc::vxException(1, u"no");
                                        });
    EXPECT_THROW(simulation.shell.LoadOperations(MakeCrash(), Units::Metric, {}, &window), misc::vxException);
    EXPECT_FALSE(window.isShown);
}

TEST(ProgrammeLoading, LeavesNoTimesWhenTheJobGoes)
{
    Simulation simulation("mill3");
    simulation.Load(mill);
    EXPECT_TRUE(simulation.shell.HasValidTimeBasedInfo());
    simulation.shell.UnloadSimulation();
    EXPECT_FALSE(simulation.shell.HasValidTimeBasedInfo());
}

/// Handlers may do anything at any notification of a load, and the next job must still run as if nothing had been.
TEST(ProgrammeLoading, LetsHandlersMeddle)
{
    const std::string crash = LoadAndRun(*std::make_unique<Simulation>("mill3", vxRovanStartUpParams()), MakeCrash());
    Simulation simulation("mill3", vxRovanStartUpParams());
    // Each action calls back into the shell while a load is still under way; the second even
    // starts another load inside it.
    const std::function<void()> actions[] = {
        [&] { simulation.shell.UnloadSimulation(); },
        [&] { simulation.Load(mill); },
        [&] { simulation.shell.RestartSimulation(); },
        [&] { simulation.shell.GoToNextOperation(); },
    };
    // Tries the action at one notification after the other. Starting with heard equal to place
    // lets the first pass run. If a load tells seven things, places 0 to 6 act, place 7 hears only
    // seven and does nothing, and 7 >= 8 ends the loop. The end can't be fixed beforehand, because
    // the action may itself change how much is told.
    for (const auto& act : actions)
        for (int place = 0, heard = place; heard >= place; ++place)
        {
            heard = 0;
            simulation.listener.react = [&](const std::string&)
            {
                // The count goes on through notifications that the action causes, so it meets
                // place only once and the action can't set itself off again.
                if (heard++ == place)
                    act();
            };
            try
            {
                simulation.Load(mill);
            }
            catch (const misc::vxException&)
            {
                // there may be nothing to restart yet
            }
            simulation.listener.react = {};
            ASSERT_EQ(LoadAndRun(simulation, MakeCrash()), crash) << place;
        }
}

TEST(ProgrammeLoading, ChecksOnTheWayWhileTheTipIsKept)
{
    Simulation simulation("mill3");
    const auto getMode = [&]
    { return simulation.shell.GetCollisionControl().GetCollisionDetectionParameters().GetMode(); };
    const auto before = getMode();
    Operations operations = tests::MakeOperations(mill);
    operations.front().AddInitializationBlockCommand(
        misc::MakeAutoPointer<vxCLIFRTCPCommand>(vxCLIFRTCPCommand::Mode::On, false));
    // The load breaks off at the operation, and even so the earlier mode must be in force again.
    simulation.listener.react = ThrowAt("operation", [] { throw misc::vxException(1, u"no"); });
    EXPECT_THROW(simulation.Load(operations), misc::vxException);
    EXPECT_EQ(getMode(), before);
    simulation.listener.react = {};
    // The second round starts with the interpolated mode already set. If the load took that for
    // the mode to return to, the job without the command below would not bring back the first one.
    for (int round = 0; round < 2; ++round)
    {
        simulation.Load(operations);
        EXPECT_EQ(getMode(), vxRovanCollisionDetectionParameters::Interpolated);
    }
    simulation.Load(mill);
    EXPECT_EQ(getMode(), before);

    // This mode sees all that is between the points of the other one.
    auto parameters = simulation.shell.GetCollisionControl().GetCollisionDetectionParameters();
    parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    simulation.shell.GetCollisionControl().SetCollisionDetectionParameters(parameters);
    // The job that switched to the interpolated mode before must leave this mode alone.
    simulation.Load(operations);
    EXPECT_EQ(getMode(), vxRovanCollisionDetectionParameters::Dynamic);
}

/// The comments of the operations with the number of their moves.
std::string Describe(const Simulation& simulation)
{
    std::string text;
    for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        text +=
            (text.empty() ? "" : "; ") + operation->comment.ToAscii() + " " + std::to_string(operation->moves.size());
    return text;
}

TEST(ProgrammeLoading, ShowsStreamsTogetherOrOneOfThem)
{
    Simulation simulation("millturn");
    EXPECT_THROW(simulation.shell.ChangeSelectedStream(1), misc::vxException);
    const vxRovanOperationsProgramme programme = handover::MakeProgramme();
    simulation.shell.LoadOperationsProgramme(programme, nullptr, {}, true);
    simulation.shell.BroadcastToolPathLoadedSignal(nullptr);
    const std::string together = Describe(simulation);
    EXPECT_EQ(simulation.shell.GetStreamsCount(), 2);
    // Stream 0 stands for all streams together, so it can be selected without being a valid
    // stream. The streams themselves count from 1.
    EXPECT_EQ(simulation.shell.GetSelectedStream(), 0);
    EXPECT_FALSE(simulation.shell.IsStreamValid(0));
    EXPECT_TRUE(simulation.shell.IsStreamValid(2));
    EXPECT_TRUE(simulation.shell.GetSimulationSnapshot()->GetOperationsProgramme() == programme);
    simulation.Run();
    EXPECT_EQ(simulation.GetNciNr(), simulation.shell.GetProgramme()->GetTotalMoveEntryCount());

    for (int round = 0; round < 2; ++round) // the programme keeps its moves
    {
        simulation.shell.ChangeSelectedStream(1);
        EXPECT_EQ(Describe(simulation), "Mill the first part 10; Mill the second part 10");
        // With two streams loaded, 7 is no error but falls back to all of them together.
        simulation.shell.ChangeSelectedStream(7);
        EXPECT_EQ(simulation.shell.GetSelectedStream(), 0);
        EXPECT_EQ(Describe(simulation), together);
    }

    // The axes of the others stand where they start, also when the job begins anew.
    programme.GetOperations().back().GetEnrichedPostedTP()->front().SetAxisValue(2, 30);
    simulation.shell.LoadOperationsProgramme(programme, nullptr, {}, false);
    simulation.shell.ChangeSelectedStream(1);
    EXPECT_EQ(simulation.GetAxisValue(u"X2"), 30);
    // Moves X2 off its start, so that the 30 below can only come from the restart. The same is
    // done again for the change of material.
    simulation.shell.ApplyAxisValue(u"X2", 50);
    simulation.shell.RestartSimulation();
    EXPECT_EQ(simulation.GetAxisValue(u"X2"), 30);
    simulation.shell.ApplyAxisValue(u"X2", 50);
    simulation.shell.UpdateCuttingMaterial({{}, {}, {}}, nullptr);
    EXPECT_EQ(simulation.GetAxisValue(u"X2"), 30);

    simulation.Load(tests::sampleJobs[3]);
    EXPECT_FALSE(simulation.shell.IsStreamValid(2));
    // The job loaded now has no second stream, and asking for one throws, unlike the 7 above,
    // which was asked of a job with two streams.
    EXPECT_THROW(simulation.shell.ChangeSelectedStream(2), misc::vxException);
}

/// Hosts must learn of the axes that come with a mounted part, also where the way is measured first.
TEST(ProgrammeLoading, TellsOfMountedPartsInAllMetrics)
{
    for (const auto metrics : {shell::Metrics::Kind::MoveBased, shell::Metrics::Kind::LengthBased})
    {
        Simulation simulation("millturn");
        simulation.shell.SetSimulationMetrics(metrics);
        simulation.listener.Take();
        simulation.Load({handover::MakeProgramme().GetOperations().front()});
        // The whole text is compared, so the order counts: axes and heads are told before the
        // tools, and "job" closes the load.
        EXPECT_EQ(simulation.listener.Take(), "no job, axes, heads, tools, operation, move, job");
        EXPECT_EQ(simulation.shell.GetMeasures().HasLengthModeInfo(), metrics == shell::Metrics::Kind::LengthBased);
    }
}

/// When streams are merged, such names are left out.
TEST(ProgrammeLoading, WarnsOfNamesThatStreamsTurnInVain)
{
    // C1 turns neither a tool nor a stock and brings a warning; main_spindle turns the stock it
    // holds and brings none.
    for (const auto& [name, heard] : {std::pair(u"C1", "job, warning 2"), std::pair(u"main_spindle", "job")})
    {
        Simulation simulation("millturn");
        vxRovanOperationsProgramme programme = handover::MakeProgramme();
        Operations operations = programme.GetOperations();
        operations.front().SetStockTurningSpindleMode(name, vxRovanOperationDefines::TurningSpindleMode::Turning);
        programme.SetOperations(operations);
        simulation.shell.LoadOperationsProgramme(programme, nullptr, {}, false);
        // What the load told is dropped, so the warning has to come with the broadcast.
        simulation.listener.Take();
        simulation.shell.BroadcastToolPathLoadedSignal(nullptr);
        EXPECT_EQ(simulation.listener.Take(), heard) << misc::vxstring(name).ToAscii();
    }
}

vxRovanOperationsProgramme MakeProgramme()
{
    Operations operations = tests::MakeOperations(mill);
    for (vxRovanCADCAMInputOperation& operation : operations)
        operation.SetUniqueNumber(operation.GetNumber());
    // This copy is taken before the operation loses its tools, which are then found only among the
    // global ones.
    const auto tools = operations.back().GetTools();
    operations.back().SetTools({});
    vxRovanOperationsProgramme programme(operations);
    programme.SetGlobalTools(tools);
    programme.SetUnits(misc::MakeAutoPointer<Units>(Units::Metric));
    programme.SetInitialPosition(misc::MakeAutoPointer<std::pair<std::int32_t, std::size_t>>(20, 1));
    programme.SetWarningMessages({u"mind the vice"});
    return programme;
}

/// The simulation has meshes of its own.
bool AreEqual(const vxRovanSimulation::NamedMeshes& left, const vxRovanSimulation::NamedMeshes& right)
{
    // Compares the meshes behind the pointers, not the pointers, and wants the same names in the
    // same order and number.
    return std::ranges::equal(left,
                              right,
                              [](const auto& one, const auto& other)
                              { return one.first == other.first && *one.second == *other.second; });
}

TEST(ProgrammeLoading, GivesJobsOutAsTheyCameIn)
{
    vxRovanSimulation job(MakeProgramme());
    const auto cube = tests::Block({10, 10, 10});
    job.SetWorkpieces({{u"workpiece", cube}});
    job.SetStocks({{u"stock", cube}});
    Simulation simulation("mill3");
    simulation.shell.LoadSimulation(job, nullptr, false);
    const auto snapshot = simulation.shell.GetSimulationSnapshot();
    EXPECT_TRUE(snapshot->GetOperations() == job.GetOperations());
    EXPECT_EQ(snapshot->GetOperationsProgramme().GetGlobalTools().size(), 1U);
    EXPECT_TRUE(AreEqual(snapshot->GetWorkpieces(), job.GetWorkpieces()));
    EXPECT_TRUE(AreEqual(snapshot->GetStocks(), job.GetStocks()));
    EXPECT_EQ(*snapshot->GetOperationsProgramme().GetInitialPosition(), std::pair(20, std::size_t(1)));
    // The snapshot goes back in as a job, and the second snapshot is compared with the first job,
    // so losses on a round trip show.
    simulation.shell.LoadSimulation(*snapshot, nullptr, true);
    const auto second = simulation.shell.GetSimulationSnapshot();
    EXPECT_TRUE(second->GetOperations() == job.GetOperations());
    EXPECT_TRUE(AreEqual(second->GetStocks(), job.GetStocks()));
}

TEST(ProgrammeLoading, SetsEachClampDirectionOnce)
{
    using Command = vxCLIFChuckJawsClampDirectionCommand;
    Simulation simulation("mill3");
    vxRovanOperationsProgramme programme = MakeProgramme();
    const auto command = misc::MakeAutoPointer<Command>(u"chuck", Command::ClampDirection::Outwards);
    programme.SetInitializationBlock({command});
    simulation.shell.LoadOperationsProgramme(programme, nullptr, {}, false);
    // Steps on from the start, so that the update has to go back for the move number to be 1.
    simulation.shell.GoToNextOperation();
    simulation.shell.UpdateCuttingMaterial({{}, {}, {}}, nullptr); // sets it again
    EXPECT_EQ(simulation.GetNciNr(), 1) << "what another vice hits in the first operation is to be told, too";
    // Two commands for one chuck in the same block are refused even if they agree. The repeat by
    // the update above is no such case.
    programme.SetInitializationBlock({command, command});
    EXPECT_THROW(simulation.shell.LoadOperationsProgramme(programme, nullptr, {}, false), misc::vxException);

    Operations operations = tests::MakeOperations(mill);
    operations.front().AddInitializationBlockCommand(command);
    simulation.Load(operations);
    const auto snapshot = simulation.shell.GetSimulationSnapshot();
    EXPECT_TRUE(snapshot->GetOperationsProgramme().GetInitializationBlock().empty()) << "operations have no say in it";
}

} // namespace
