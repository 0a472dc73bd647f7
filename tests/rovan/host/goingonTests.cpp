/*
 * Makes every call of one table at awkward moments and checks that an ordinary job still runs to
 * its end afterwards. One suite makes the call within a notification at the last move of a run,
 * another after a failed load or stream change; a single test loads further jobs as runs end.
 * GetError turns a raised vxException into text, so a failing call need not fail the test. Each
 * call gets its own Host, which ExpectThatAJobRuns then brings back to a known state before it
 * compares what the listener heard.
 */
#include <rovan/errors/vxRovanStateException.h>
#include <rovan/report/vxRovanSimulationReport.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

/// A host can always go on: whatever it calls, wherever it does so, and whatever has failed before.
namespace
{

using namespace tests;

const SampleJob& mill3 = sampleJobs[0];
constexpr auto Metric = measures::vxUnitsFactory::Metric;

struct Call
{
    // The name is more than a label: AFailure searches it for "Load" at its start and for "achine"
    // anywhere to choose what it checks, so renaming an entry can change a test.
    const char* name;
    std::function<void(vxRovanFacade&)> make;
};

void Load(vxRovanFacade& facade)
{
    facade.LoadOperations(MakeOperations(mill3), Metric, nullptr, nullptr);
}

/// There is nothing to be done.
void LoadWrongJob(vxRovanFacade& facade)
{
    facade.LoadOperations({}, Metric, nullptr, nullptr);
}

void LoadMissingMachine(vxRovanFacade& facade)
{
    facade.LoadMachineDefinition(u"/no/machine.xml", nullptr);
}

const Call allCalls[] = {
    {"LoadMachineDefinition", [](auto& f) { f.LoadMachineDefinition(Host::GetMachineFile("trunnion5"), nullptr); }},
    {"a missing machine", LoadMissingMachine},
    {"NewMachineDefinition", [](auto& f) { f.NewMachineDefinition(); }},
    {"EditMachineDefinition(true)", [](auto& f) { f.EditMachineDefinition(true); }},
    {"EditMachineDefinition(false)", [](auto& f) { f.EditMachineDefinition(false); }},
    {"LoadOperations", Load},
    {"a job that runs",
     [](auto& f)
     {
         Load(f);
         f.RunSimulation(true);
     }},
    {"a wrong job", LoadWrongJob},
    {"LoadSimulation",
     [](auto& f)
     { f.LoadSimulation(vxRovanSimulation(vxRovanOperationsProgramme(MakeOperations(mill3))), nullptr, {}); }},
    {"ChangeSelectedStream", [](auto& f) { f.ChangeSelectedStream(1); }},
    {"UnloadSimulation", [](auto& f) { f.UnloadSimulation(); }},
    {"UpdateCuttingMaterial", [](auto& f) { f.UpdateCuttingMaterial({}, {}, {}); }},
    {"RunSimulation", [](auto& f) { f.RunSimulation(true); }},
    {"PauseSimulation", [](auto& f) { f.PauseSimulation(); }},
    {"StopSimulation(true)", [](auto& f) { f.StopSimulation(true); }},
    {"StopSimulation(false)", [](auto& f) { f.StopSimulation(false); }},
    {"RestartSimulation", [](auto& f) { f.RestartSimulation(); }},
    {"SetManualMode(true)", [](auto& f) { f.SetManualMode(true); }},
    {"SetManualMode(false)", [](auto& f) { f.SetManualMode(false); }},
    {"SetAxisValue", [](auto& f) { f.SetAxisValue(5, u"X", false); }},
    {"GoToNextMove", [](auto& f) { f.GoToNextMove(); }},
    {"GoToPrevMove", [](auto& f) { f.GoToPrevMove(); }},
    {"GoToNextOperation", [](auto& f) { f.GoToNextOperation(); }},
    {"GoToPrevOperation", [](auto& f) { f.GoToPrevOperation(); }},
    {"GoNStepsFw", [](auto& f) { f.GoNStepsFw(1); }},
    {"GoNStepsBk", [](auto& f) { f.GoNStepsBk(2); }},
    {"SetCurrentMoveBySimulationProgression", [](auto& f) { f.SetCurrentMoveBySimulationProgression(0.5); }},
    {"SetCurrentOperation", [](auto& f) { f.SetCurrentOperation(f.GetOperationsBegin()); }},
    {"ApplyMove", [](auto& f) { f.ApplyMove(vxEnrichedPostedMove(3)); }},
    {"SetSimulationSpeed", [](auto& f) { f.SetSimulationSpeed(3); }},
    {"by moves", [](auto& f) { f.SetSimulationMetrics(rovan::SimulationMetrics::MoveBased); }},
    {"by length", [](auto& f) { f.SetSimulationMetrics(rovan::SimulationMetrics::LengthBased); }},
    {"EnableVerification", [](auto& f) { f.EnableVerification(true); }},
    {"SetCollisionControlEnabled", [](auto& f) { f.SetCollisionControlEnabled(true); }},
    {"SimulateAllAndCreateReport", [](auto& f) { static_cast<void>(f.SimulateAllAndCreateReport(nullptr)); }},
    {"MakeGougeReport", [](auto& f) { f.MakeGougeReport(); }},
};

/// What the call raises, or nothing.
std::string GetError(const std::function<void(vxRovanFacade&)>& call, vxRovanFacade& facade)
{
    // Only vxException becomes text; anything else passes through to the test. An exception with
    // an empty message would look like success, since an empty string stands for no error.
    try
    {
        call(facade);
        return {};
    }
    catch (const misc::vxException& error)
    {
        return error.GetMessageWithHistory().ToAscii();
    }
}

/// With as few calls as the state needs.
void ExpectThatAJobRuns(Host& host, bool needsMachine)
{
    // The steps build on each other: manual mode is left and a run is stopped before the machine
    // and the job are loaded. The caller sets needsMachine where mill3 may have been replaced or
    // lost.
    vxRovanFacade& facade = host.facade;
    if (facade.IsInManualMode())
        facade.SetManualMode(false);
    if (facade.GetSimulationStatus() != vxRovanSimulationStatus::Stopped)
        facade.StopSimulation(false);
    if (needsMachine)
        facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
    facade.SetSimulationMetrics(rovan::SimulationMetrics::MoveBased);
    Load(facade);
    // Notifications of the steps above are dropped here, so heard starts with the run itself.
    host.listener.Take();
    facade.RunSimulation(true);
    EXPECT_TRUE(host.HandleMessages());
    const std::string heard = host.listener.Take();
    EXPECT_TRUE(heard.ends_with("move, end, stopped")) << heard;
}

class GoingOnFrom : public testing::TestWithParam<const char*>
{
};

// Runs a job once per call and makes the call from inside the awaited notification. Errors are
// swallowed there in the first round and leave the handler in the second, which also switches from
// move-based to time-based metrics.
TEST_P(GoingOnFrom, TheEndOfARun)
{
    for (const bool catches : {true, false}) // what a call within a notification raises
        for (const Call& call : allCalls)
        {
            SCOPED_TRACE(std::string(call.name) + (catches ? "" : ", let out"));
            Host host("mill3");
            Load(host.facade);
            host.facade.SetSimulationMetrics(catches ? rovan::SimulationMetrics::MoveBased
                                                     : rovan::SimulationMetrics::TimeBased);
            host.facade.SetSimulationSpeed(12);
            int endCount = 0;
            bool hasReacted = false;
            host.listener.react = [&](const std::string& words)
            {
                endCount += words == "end" ? 1 : 0;
                // Moves are notified one by one, so the reaction waits for the last one. The words
                // are compared first, so the facade is asked for its moves only in the awaited
                // notification.
                if (hasReacted || words != GetParam() ||
                    host.facade.GetCurrentMove()->GetBlockNr() != host.facade.GetTheLastMove()->GetBlockNr())
                    return;
                // Set before the call, since the call itself may bring the same notification again
                // and would then recurse.
                hasReacted = true;
                if (catches)
                    static_cast<void>(GetError(call.make, host.facade));
                else
                    call.make(host.facade);
            };
            host.facade.RunSimulation(true);
            ASSERT_TRUE(host.HandleMessages());
            EXPECT_TRUE(hasReacted);
            EXPECT_LE(endCount, 3);
            // The lambda refers to endCount and hasReacted, which go out of scope before host
            // does, and the run below is not to be counted.
            host.listener.react = nullptr;
            ExpectThatAJobRuns(host, true);
        }
}

INSTANTIATE_TEST_SUITE_P(Notifications, GoingOnFrom, testing::Values("move", "end", "stopped"),
                         [](const auto& test) { return std::string(test.param); });

TEST(GoingOn, WithTheNextJobAtTheEnd)
{
    Host host("mill3");
    Load(host.facade);
    int jobs = 1;
    // The count starts at 1 for the job loaded above. The first end makes it 2, the second 3, and
    // the third returns early, so three runs are expected in all.
    host.listener.react = [&](const std::string& words)
    {
        if (words != "end" || jobs == 3)
            return;
        ++jobs;
        Load(host.facade);
        host.facade.RunSimulation(true);
    };
    host.listener.Take();
    host.facade.RunSimulation(true);
    EXPECT_TRUE(host.HandleMessages());
    EXPECT_EQ(jobs, 3);
    const std::string run = "running, move, move, tools, operation, move, move, end, stopped";
    const std::string heard = host.listener.Take();
    // Load is called during "end", yet the first run's "stopped" has to be heard before "no job":
    // the old run is closed before its job goes away.
    EXPECT_TRUE(heard.starts_with(run + ", no job, ")) << heard;
    EXPECT_TRUE(heard.ends_with("job, " + run)) << heard;
}

struct Failure
{
    friend std::ostream& operator<<(std::ostream& out, const Failure& failure) { return out << failure.name; }

    const char* name;
    void (*make)(vxRovanFacade&);
    bool keepsJob = false;
    bool keepsMachine = true;
};

class GoingOnAfter : public testing::TestWithParam<Failure>
{
};

TEST_P(GoingOnAfter, AFailure)
{
    const Failure& failure = GetParam();
    for (const Call& call : allCalls)
    {
        SCOPED_TRACE(call.name);
        Host host("mill3");
        Load(host.facade);
        EXPECT_NE(GetError(failure.make, host.facade), "");
        EXPECT_EQ(host.facade.IsMoveListEmpty(), !failure.keepsJob);
        // Manual mode serves as a probe for the machine: entering it must succeed just when the
        // failure has kept one. It is left again below, so that the call starts in the usual mode.
        EXPECT_EQ(GetError([](auto& f) { f.SetManualMode(true); }, host.facade).empty(), failure.keepsMachine);
        if (failure.keepsMachine)
            host.facade.SetManualMode(false);

        const std::string error = GetError(call.make, host.facade);
        const std::string_view name = call.name;
        // Calls whose names start with "Load" bring their own data, so after a failure they must
        // not raise an error that mentions VX_NULL. The others may lack a job and are not checked
        // for it.
        const bool mayNeedAJob = !name.starts_with("Load");
        EXPECT_TRUE(mayNeedAJob || error.find("VX_NULL") == std::string::npos) << error;
        // "achine" matches both "LoadMachineDefinition" and "a missing machine", whatever the case
        // of the M. After such a call mill3 may have been replaced, for example by trunnion5, and
        // is loaded again.
        ExpectThatAJobRuns(host, !failure.keepsMachine || name.find("achine") != std::string_view::npos);
    }
}

INSTANTIATE_TEST_SUITE_P(Failures, GoingOnAfter,
                         testing::Values(Failure{"Machine", LoadMissingMachine, false, false},
                                         Failure{"Job", LoadWrongJob},
                                         Failure{"Stream", [](auto& f) { f.ChangeSelectedStream(1); }, true}),
                         [](const auto& test) { return std::string(test.param.name); });

} // namespace
