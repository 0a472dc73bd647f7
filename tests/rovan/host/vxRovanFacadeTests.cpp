/*
 * Checks the facade as a host sees it: which calls each state allows, what is answered without a
 * machine or a job, and what happens when calls come at the wrong time. There is one facade for
 * the whole process, which Create makes and Destroy ends, so tests read its state by asking for a
 * second one. Runs go on while messages are handled, and handlers are told of each step; several
 * tests call back into the facade from there, to load, run or destroy within a notification. To
 * reach every such place, they repeat a scenario and react one notification later each time.
 */
#include <rovan/errors/vxRovanConfigMismatchException.h>
#include <rovan/errors/vxRovanStateException.h>
#include <rovan/messages/vxRovanResource.h>

#include <platform/MessageWindow.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <limits>
#include <thread>

using namespace tests;

namespace
{

const SampleJob& mill3 = sampleJobs[0];

/// Any state but the first tells its name when it refuses this.
std::string GetState()
{
    // Create is called here for its refusal. While there is a facade, the exception carries the
    // name of its state, which may also be vxRovanInitialState. If nothing refuses the call, there
    // was no facade before, and there is one now.
    try
    {
        vxRovanFacade::Create(0, vxRovanStartUpParams(), 0);
    }
    catch (const exceptions::vxRovanStateException& refusal)
    {
        return refusal.GetStateName().ToAscii();
    }
    return "none";
}

/// What a call raises, or nothing.
template <class Call>
std::string GetError(const Call& call)
{
    // Gives the code, a space and the message, such as "7 No", and an empty string when nothing is
    // raised. Tests compare the beginning when the code alone matters. Exceptions of other types
    // pass through.
    try
    {
        call();
        return {};
    }
    catch (const misc::vxException& error)
    {
        return std::to_string(error.GetErrorCode()) + " " + error.GetMessage().ToAscii();
    }
}

/// What the other listener doesn't hear.
struct LoadingListener final : vxRovanPluginNotificationHandler
{
    void OnLog(const misc::vxstring& /*text*/) override { hear("log"); }
    void OnInternalProcessStarted() override { hear("process"); }
    void OnInternalProcessProgressUpdate(vxIProgressHandlerBase* /*progress*/) override { hear("progress"); }
    void OnInternalProcessEnded() override { hear("processed"); }
    void OnMachineDefinitionInvalidated() override { hear("no machine"); }
    void OnNewMachineDefinitionLoaded() override { hear("machine"); }

    // Has to be set before the first notification, since the methods call it without a check and
    // an empty std::function throws. Tests that want silence give it a function that does nothing.
    std::function<void(const std::string&)> hear;
};

} // namespace

TEST(vxRovanFacade, RunsAJobOnEachMachine)
{
    for (const SampleJob& job : sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Host host(job.machine);
        host.Load(job);
        const std::string loading = host.listener.Take();
        // What comes between the two depends on the machine, so only the ends are compared: the
        // old job goes first, and the new one is announced last.
        EXPECT_TRUE(loading.starts_with("no job")) << loading;
        EXPECT_TRUE(loading.ends_with("job")) << loading;

        host.facade.RunSimulation(true);
        ASSERT_TRUE(host.HandleMessages());
        // Each sample has two operations and ends at block 5. The change of tool and operation is
        // told between the second and the third move, and the end comes before the stop.
        EXPECT_EQ(host.listener.Take(), "running, move, move, tools, operation, move, move, end, stopped");
        EXPECT_EQ(host.facade.GetCurrentMove()->GetBlockNr(), 5U);
    }
}

TEST(vxRovanFacade, AllowsWhatTheStateAllows)
{
    using Call = std::function<void(vxRovanFacade&)>;
    // A way to bring a new host into one state. The first one has no enter, since it is the state
    // of a host without a machine.
    struct State
    {
        const char* name;
        Call enter; ///< with a machine
    };
    const misc::vxstring machineFile = Host::GetMachineFile("mill3");
    const auto operations = MakeOperations(mill3);
    const Call load = [&](vxRovanFacade& facade)
    { facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr); };
    const auto afterLoad = [&](const Call& call)
    {
        // Takes call by value, because the parameter is gone when the returned function runs. The
        // function load belongs to the test and lives long enough for a reference.
        return [&load, call](vxRovanFacade& facade)
        {
            load(facade);
            call(facade);
        };
    };
    // The order counts: the numbers in the table below are places in this array, and its columns
    // follow the same order.
    const State states[] = {
        {"vxRovanInitialState", nullptr},
        {"vxRovanStateMachDefLoaded", [](vxRovanFacade&) {}},
        {"vxRovanToolPathLoadedState", load},
        {"vxRovanAutoRunState", afterLoad([](vxRovanFacade& facade) { facade.RunSimulation(true); })},
        {"vxRovanStateSimulationPaused",
         afterLoad(
             [](vxRovanFacade& facade)
             {
                 facade.RunSimulation(true);
                 facade.PauseSimulation();
             })},
        {"vxRovanToolPathUnloadedState", afterLoad([](vxRovanFacade& facade) { facade.UnloadSimulation(); })},
        {"vxRovanStateManual", afterLoad([](vxRovanFacade& facade) { facade.SetManualMode(true); })},
    };

    /// The state in which it ends, by its place above; -1 for the same, and -2 when it is refused.
    constexpr int Stays = -1;
    constexpr int Refused = -2;
    struct Row
    {
        const char* name;
        Call call;
        // One answer for each state, in the order of the states. StopSimulation has 2 in the
        // column for a paused run, so it ends in vxRovanToolPathLoadedState.
        int answers[std::size(states)];
    };
    const TemporaryFolder folder;
    const misc::vxstring copy((folder.Path() / "copy.xml").string());
    // clang-format off
    const Row rows[] = {
        //                                                                   initial  machine  job      run      paused   unloaded manual
        {"LoadMachineDefinition", [&](auto& f) { f.LoadMachineDefinition(machineFile, nullptr); },
                                                                            {1,       Stays,   1,       Refused, Refused, 1,       Refused}},
        {"NewMachineDefinition",  [](auto& f) { f.NewMachineDefinition(); },
                                                                            {1,       Stays,   1,       Refused, Refused, 1,       Refused}},
        {"SaveMachineDefinition", [&](auto& f) { f.SaveMachineDefinition(copy); },
                                                                            {Refused, Stays,   Stays,   Stays,   Stays,   Stays,   Refused}},
        {"LoadOperations",        load,                                     {Refused, 2,       Stays,   Refused, Refused, 2,       Refused}},
        {"LoadSimulation",        [&](auto& f) { f.LoadSimulation(vxRovanSimulation(vxRovanOperationsProgramme(operations)), nullptr, {}); },
                                                                            {Refused, 2,       Stays,   Refused, Refused, 2,       Refused}},
        {"UnloadSimulation",      [](auto& f) { f.UnloadSimulation(); },    {Refused, Refused, 5,       Refused, 5,       Stays,   Refused}},
        {"RunSimulation",         [](auto& f) { f.RunSimulation(true); },   {Stays,   Stays,   3,       Stays,   3,       Stays,   Refused}},
        {"PauseSimulation",       [](auto& f) { f.PauseSimulation(); },     {Stays,   Stays,   Stays,   4,       Stays,   Stays,   Stays}},
        {"StopSimulation",        [](auto& f) { f.StopSimulation(true); },  {Refused, Refused, Refused, 2,       2,       Refused, Refused}},
        {"RestartSimulation",     [](auto& f) { f.RestartSimulation(); },   {Stays,   Stays,   Stays,   Stays,   2,       Stays,   Stays}},
        {"SetManualMode(true)",   [](auto& f) { f.SetManualMode(true); },   {Refused, 6,       6,       Refused, 6,       6,       Stays}},
        {"SetManualMode(false)",  [](auto& f) { f.SetManualMode(false); },  {Refused, Stays,   Stays,   Refused, Stays,   Stays,   2}},
        {"SetAxisValue",          [](auto& f) { f.SetAxisValue(5, u"X", false); },
                                                                            {Refused, Refused, Refused, Refused, Refused, Refused, Stays}},
        {"IsNextMoveAvailable",   [](auto& f) { (void)f.IsNextMoveAvailable(); },
                                                                            {Refused, Refused, Stays,   Refused, Refused, Refused, Refused}},
        {"IsPrevOpAvailable",     [](auto& f) { (void)f.IsPrevOpAvailable(); },
                                                                            {Refused, Refused, Stays,   Refused, Refused, Refused, Refused}},
        {"GoToNextMove",          [](auto& f) { f.GoToNextMove(); },        {Refused, Refused, Stays,   Refused, Stays,   Refused, Stays}},
        {"GoToPrevOperation",     [](auto& f) { f.GoToPrevOperation(); },   {Refused, Refused, Stays,   Refused, Stays,   Refused, Stays}},
        {"GoNStepsFw",            [](auto& f) { f.GoNStepsFw(1); },         {Stays,   Stays,   Stays,   Stays,   Stays,   Stays,   Stays}},
        {"SetSimulationSpeed",    [](auto& f) { f.SetSimulationSpeed(2); }, {Stays,   Stays,   Stays,   Stays,   Stays,   Stays,   Stays}},
        {"SetSimulationMetrics",  [](auto& f) { f.SetSimulationMetrics(rovan::SimulationMetrics::LengthBased); },
                                                                            {Stays,   Stays,   Stays,   Stays,   Stays,   Stays,   Stays}},
        {"EditMachineDefinition", [](auto& f) { f.EditMachineDefinition(true); },
                                                                            {Stays,   Stays,   Stays,   2,       2,       Stays,   Stays}},
        {"EnableToolFocus",       [](auto& f) { f.GetViewService().EnableToolFocus(true); },
                                                                            {Stays,   Stays,   Stays,   Stays,   Stays,   Stays,   Stays}},
    };
    // clang-format on
    for (const Row& row : rows)
        for (std::size_t place = 0; place < std::size(states); ++place)
        {
            const State& state = states[place];
            SCOPED_TRACE(std::string(row.name) + " in " + state.name);
            // A new host for each pair of call and state, so that no call sees what an earlier one
            // has left behind.
            Host host(state.enter ? "mill3" : "");
            if (state.enter)
                state.enter(host.facade);
            // Makes sure that enter has led to the right state. Otherwise the answer below would
            // be checked against the wrong column.
            ASSERT_EQ(GetState(), state.name);

            const std::string error = GetError([&] { row.call(host.facade); });
            const int answer = row.answers[place];
            // A refusal by the state has a code that begins with 61. For the other answers the
            // call must raise nothing at all, even if it has no effect.
            EXPECT_EQ(error.substr(0, 2), answer == Refused ? "61" : "") << error;
            // Both negative answers stand for the same place, so a refused call must also leave
            // the state as it was.
            EXPECT_EQ(GetState(), states[answer < 0 ? place : static_cast<std::size_t>(answer)].name);
        }
}

TEST(vxRovanFacade, TakesWhatTheHostWants)
{
    vxRovanStartUpParams params;
    params.SetTargetTolerance(0.01);
    params.SetTargetOffset(0.005);
    params.SetSTLTolerance(0.02);
    params.SetDisplayUnitSystem(measures::vxUnitsFactory::Inch);
    params.SetSimulationMetrics(rovan::SimulationMetrics::LengthBased);
    params.SetProximityDetectionEnabled(true);
    params.SetCollControlEnabled(false);
    // A 0 hides the tools, while the -1 for the stock below leaves it shown.
    params.SetShowTool(0, 0);
    params.SetShowStock(-1, 0);
    params.SetVerifierGUIFileName(u"window");
    Host host("mill3", params);
    vxRovanFacade& facade = host.facade;
    EXPECT_DOUBLE_EQ(facade.ComputeCollDetTolerance(), 0.045);
    EXPECT_EQ(facade.GetDisplayUnitSystem(), measures::vxUnitsFactory::Inch);
    // There is no job yet. Once one is loaded, these units are those of the job, as the test with
    // the handlers checks further down.
    EXPECT_EQ(facade.GetCurrentMachineDefinitionUnits(), measures::vxUnitsFactory::Inch);
    EXPECT_EQ(facade.GetSimulationMetrics(), rovan::SimulationMetrics::LengthBased);
    EXPECT_TRUE(facade.IsProximityDetectionEnabled());
    EXPECT_FALSE(facade.IsCollisionControlEnabled());
    EXPECT_EQ(facade.GetVerifierGUIFileName(), u"window");
    EXPECT_FALSE(facade.GetViewService().IsToolsEnabled());
    EXPECT_TRUE(facade.GetViewService().IsStockEnabled());

    // This is a copy, so switching the engine on here changes nothing until the setter is called,
    // and that refuses it. The colouring can still be changed later, as the next call shows.
    vxRovanCollisionDetectionParameters checks = facade.GetCollisionDetectionParameters();
    checks.EnableCollisionControlEngine(true);
    EXPECT_EQ(GetError([&] { facade.SetCollisionDetectionParameters(checks); }),
              "0 Enable/Disable of collision checking once the simulation did start up, it is not supported yet!");
    facade.EnableCollisionColor(false);
    EXPECT_FALSE(facade.GetCollisionDetectionParameters().IsCollisionColoringEnabled());
}

/// Hosts ask for these also where there are none.
TEST(vxRovanFacade, HasAnswersForWhatItLacks)
{
    constexpr vxRovanFacade::Window ForVerifier = 5;
    const vxRovanFacade& facade = *vxRovanFacade::Create(0, vxRovanStartUpParams(), ForVerifier);
    EXPECT_NO_THROW(static_cast<void>(facade.GetExternalTools())); // other tests may just have some beside this program
    EXPECT_FALSE(facade.IsExternalToolAvailable(u"group", u"tool"));
    EXPECT_FALSE(facade.IsToolpathDisplayed());
    // No Host looks after this facade, so the test has to end it; if it stayed, the next Create
    // would be refused.
    vxRovanFacade::Destroy();
}

/// What there is to ask before there is a machine, and before there is a job.
TEST(vxRovanFacade, AnswersWithoutAJob)
{
    // The empty name stands for a host without a machine. The checks below use *machine == 0 to
    // tell the two apart.
    for (const char* const machine : {"", "mill3"})
    {
        SCOPED_TRACE(machine);
        Host host(machine);
        vxRovanFacade& facade = host.facade;
        EXPECT_TRUE(facade.IsMoveListEmpty());
        EXPECT_TRUE(facade.GetOperationsBegin() == facade.GetOperationsEnd());
        EXPECT_TRUE(facade.GetCurrentOperation() == facade.GetOperationsEnd());
        double fraction = 0;
        EXPECT_FALSE(facade.GetCurrentMove(fraction).IsValid());
        // The fraction began as 0, so it is written even though there is no valid move.
        EXPECT_EQ(fraction, 1);
        EXPECT_TRUE(facade.GetCurrentRTCPModeSetting().IsNull());
        EXPECT_EQ(facade.GetStreamsCount(), 0);
        EXPECT_FALSE(facade.IsStreamValid(0));
        EXPECT_FALSE(facade.HasLengthModeInfo());
        EXPECT_EQ(facade.GetToolTipInWorkpieceCoordinates(), vxRovanFacade::Point());
        // Axes belong to the machine and not to the job, so mill3 has its three before anything is
        // loaded.
        EXPECT_EQ(facade.GetAvailableAxes().size(), *machine == 0 ? 0U : 3U);
        EXPECT_EQ(GetError([&] { static_cast<void>(facade.GetToolTip()); }),
                  *machine == 0 ? "0 No tool object available " : "");
        EXPECT_EQ(facade.GetToolTipToWorkpieceHeight() == 0, *machine == 0);
        EXPECT_EQ(GetError([&] { static_cast<void>(facade.GetTheFirstMove()); }).substr(0, 3), "149");
        EXPECT_EQ(GetError([&] { static_cast<void>(facade.GetSimulationLength()); }), "0 Accessing VX_NULL pointer");
        // Has no job to work on and must do nothing; an exception here would end the test.
        facade.UpdateCuttingMaterial({}, {}, {});
        EXPECT_EQ(GetError([&] { facade.SetCurrentMoveBySimulationProgression(0.5); }), "0 Error in finding move!");
    }
}

TEST(vxRovanFacade, StandsAHostThatCallsItAtTheWrongTime)
{
    vxIRovanViewService* view = nullptr;
    // Makes sure that no facade is left from before, and may be called when there is none.
    vxRovanFacade::Destroy();
    EXPECT_EQ(GetError([] { static_cast<void>(vxRovanFacade::Log()); }), "0 Logger is null in vxRovanFacade");
    EXPECT_TRUE(vxRovanFacade::GetLogger().IsNull());

    // Keeps the messages as they are now, to see that a Create that fails on its window doesn't
    // leave others in their place.
    const auto locale = rovan::Messages::GetInstance();
    EXPECT_EQ(GetError([] { vxRovanFacade::Create(1, vxRovanStartUpParams(), 0); }),
              "0 Service initialization error: There is no such window.");
    EXPECT_EQ(rovan::Messages::GetInstance(), locale);
    vxRovanStartUpParams params;
    params.SetVerifierFileName(u"missing.so");
    EXPECT_THAT(GetError([&] { vxRovanFacade::Create(0, params, 0); }),
                testing::StartsWith("0 Verification: Could not load dll\n"));

    // Kept beyond the block on purpose, like the view above, to see what calls are answered after
    // the host has gone.
    vxRovanFacade* facade = nullptr;
    {
        Host host("mill3");
        facade = &host.facade;
        const auto itsLocale = rovan::Messages::GetInstance();
        EXPECT_EQ(GetState(), "vxRovanStateMachDefLoaded"); // asks for another one, which is refused
        EXPECT_EQ(rovan::Messages::GetInstance(), itsLocale);

        host.Load(mill3);
        // Both belong to the first load. They are tried against another operation now, and again
        // after the second load, when what they refer to is gone.
        const auto operation = facade->GetCurrentOperation();
        const auto move = facade->GetCurrentMove();
        // The end stepped back by one is the last of two operations, while the current move is in
        // the first.
        EXPECT_EQ(GetError([&] { facade->SetCurrentMove(--facade->GetOperationsEnd(), move); }),
                  "0 The move belongs to another operation.");
        host.Load(mill3);
        const std::string gone = "Accessing VX_NULL pointer";
        // The text is searched for and not compared as a whole, so whatever else the message says
        // doesn't matter.
        EXPECT_NE(GetError([&] { facade->SetCurrentOperation(operation); }).find(gone), std::string::npos);
        EXPECT_NE(GetError([&] { facade->SetCurrentMove(facade->GetCurrentOperation(), move); }).find(gone),
                  std::string::npos);
        EXPECT_NE(GetError([&] { facade->RegisterNotificationHandler(nullptr); }).find(gone), std::string::npos);
        EXPECT_NE(GetError([&] { facade->LoadMachineDefinition(nullptr, nullptr); }).find(gone), std::string::npos);
        EXPECT_EQ(GetError([&] { static_cast<void>(facade->GetAxisValue(u"Q")); }).substr(0, 2), "83");
        EXPECT_NE(GetError([&] { facade->LoadMachineDefinition(u"/no/machine.xml", nullptr); }), "");
        // The failed load has left no machine that could take a job, so this is refused as well.
        // Loading the machine again makes things work as before.
        EXPECT_NE(GetError([&] { host.Load(mill3); }), "");
        facade->LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
        host.Load(mill3);
        host.listener.Take();
        view = &facade->GetViewService();
        facade->RunSimulation(true);
        EXPECT_TRUE(host.HandleMessages());
    }
    // With the host gone, a call through the facade says that the core isn't initialized, and the
    // view that was fetched earlier reports a null pointer. Both are exceptions that a host can
    // catch.
    EXPECT_EQ(GetError([&] { facade->RunSimulation(true); }), "118 Rovan core is not initialized!");
    EXPECT_EQ(GetError([&] { facade->GetViewService().RenderScene(); }), "118 Rovan core is not initialized!");
    EXPECT_EQ(GetError([&] { view->SetZoom(100); }), "0 Accessing VX_NULL pointer");
    EXPECT_EQ(GetError([&] { static_cast<void>(view->GetBgColor()); }), "0 Accessing VX_NULL pointer");
    vxRovanFacade::Destroy();
}

/// Each notification of a whole life is once the last one.
TEST(vxRovanFacade, CanBeDestroyedWithinEachNotification)
{
    bool isDestroyed = true;
    // Each round destroys the facade one notification later than the round before. The loop ends
    // with the first round that has fewer notifications than last, as nothing is destroyed then.
    for (int last = 0; isDestroyed; ++last)
    {
        SCOPED_TRACE(last);
        isDestroyed = false;
        std::string after;
        LoadingListener listener;
        Host host;
        // The function is copied into both listeners, so the count is held by a shared pointer:
        // each copy then goes on from the same number, and last means a place in the whole
        // sequence.
        listener.hear = host.listener.react = [&, count = std::make_shared<int>(0)](const std::string& words)
        {
            // Nothing may be heard once the facade is destroyed, not even the rest of the
            // notification round that was under way.
            if (isDestroyed)
                after += words + " ";
            if ((*count)++ != last)
                return;
            isDestroyed = true;
            vxRovanFacade::Destroy();
            // Even rounds make a new facade at once, so the interrupted call finds one that isn't
            // its own. Odd rounds leave none, which is checked with code 118 below.
            if (last % 2 == 0) // and goes on with another one
                vxRovanFacade::Create(0, WithoutChecks(), 0);
        };
        host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
        // The interrupted calls may raise an error, which only matters in the last round, where
        // nothing was destroyed.
        const std::string error = GetError(
            [&]
            {
                host.facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
                host.Load(mill3);
                host.facade.GoToNextOperation();
                host.facade.RestartSimulation();
                host.facade.RunSimulation(true);
                EXPECT_TRUE(host.HandleMessages());
            });
        EXPECT_EQ(after, "");
        if (!isDestroyed)
        {
            // Shows that the scenario has really offered many places, and that the rounds before
            // didn't end early.
            EXPECT_GT(last, 50);
            EXPECT_EQ(error, "");
        }
        else if (last % 2 != 0)
        {
            EXPECT_EQ(GetError([&] { static_cast<void>(host.facade.GetOperations()); }).substr(0, 3), "118");
        }
    }
}

/// Whatever a handler does once within a load, the state tells what there is afterwards, and the next job runs as ever.
TEST(vxRovanFacade, FollowsWhatHandlersDoWithinALoad)
{
    using Call = std::function<void(vxRovanFacade&)>;
    const auto job = MakeOperations(mill3);
    // Holds the first of the two operations. Its length tells it from the full job later, when the
    // units are compared.
    const vxRovanOperationsProgramme::Operations shortJob(job.begin(), std::next(job.begin())); // in inches
    const Call load = [&](vxRovanFacade& facade)
    { facade.LoadOperations(job, measures::vxUnitsFactory::Metric, nullptr, nullptr); };
    // Each of these changes the job, the machine or the mode while the facade is still in the
    // middle of LoadOperations, or makes the handler fail there.
    const std::pair<const char*, Call> reactions[] = {
        {"another job that runs",
         [&](auto& facade)
         {
             load(facade);
             facade.RunSimulation(true);
         }},
        {"a job in inches",
         [&](auto& facade) { facade.LoadOperations(shortJob, measures::vxUnitsFactory::Inch, nullptr, nullptr); }},
        {"another machine",
         [](auto& facade) { facade.LoadMachineDefinition(Host::GetMachineFile("wireedm"), nullptr); }},
        {"no job", [](auto& facade) { facade.UnloadSimulation(); }},
        {"manual mode", [](auto& facade) { facade.SetManualMode(true); }},
        {"an error", [](auto&) { throw misc::vxException(7, u"No"); }},
    };
    for (const auto& [name, react] : reactions)
    {
        LoadingListener listener; // outlives the simulation, which tells it of its end
        Host host("mill3");
        vxRovanFacade& facade = host.facade;
        facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
        bool hasReacted = true;
        // The place moves on by one notification each round, on the same host. The loop ends when
        // the load has no notification with that number left.
        for (int place = 0; hasReacted; ++place)
        {
            SCOPED_TRACE(std::string(name) + " at notification " + std::to_string(place));
            hasReacted = false;
            // Copied into both listeners, so the shared count numbers their notifications
            // together. It goes on counting after the reaction, so a load made by the reaction
            // itself can't set off another.
            const auto hear = [&, &react = react, count = std::make_shared<int>(0)](const std::string&)
            {
                if ((*count)++ != place)
                    return;
                hasReacted = true;
                react(facade);
            };
            host.listener.react = listener.hear = hear;
            const std::string error = GetError([&] { load(facade); });
            // Silences both listeners before the checks, which themselves cause notifications. The
            // second one gets an empty function body, as it calls hear without looking whether it
            // is set.
            host.listener.react = nullptr;
            listener.hear = [](const std::string&) {};

            // Read before manual mode is left, so that the status is the one in which the load and
            // the reaction have ended.
            const vxRovanSimulationStatus status = facade.GetSimulationStatus();
            if (facade.IsInManualMode())
                facade.SetManualMode(false);
            else if (!facade.IsMoveListEmpty())
            {
                // Indexed by the status, so the order of the names follows the values of
                // vxRovanSimulationStatus: stopped, paused, running.
                constexpr const char* States[] = {
                    "vxRovanToolPathLoadedState", "vxRovanStateSimulationPaused", "vxRovanAutoRunState"};
                EXPECT_EQ(GetState(), States[static_cast<std::size_t>(status)]) << error;
                // One step from the first operation to the end means that the job with one
                // operation has won. The units must then be its inches, so that units and job
                // never come from different loads.
                const bool isShort = ++facade.GetOperationsBegin() == facade.GetOperationsEnd();
                EXPECT_EQ(facade.GetCurrentMachineDefinitionUnits(),
                          isShort ? measures::vxUnitsFactory::Inch : measures::vxUnitsFactory::Metric);
            }
            // A run or a pause would refuse the machine that is loaded next, as the table of
            // states says.
            if (facade.GetSimulationStatus() != vxRovanSimulationStatus::Stopped)
                facade.StopSimulation(false);

            facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
            load(facade);
            host.listener.Take();
            facade.RunSimulation(true);
            ASSERT_TRUE(host.HandleMessages());
            // The same words as for a job on a new host, so nothing of the reaction is left
            // behind. It stops the test at the first place that fails.
            ASSERT_EQ(host.listener.Take(), "running, move, move, tools, operation, move, move, end, stopped");
        }
    }
}

/// A handler that hears of a new machine may bring another one, with a job. Nothing of these is left when the first one
/// takes its place after all.
TEST(vxRovanFacade, ForgetsJobsThatHandlersLoadWithinTheLoadOfAMachine)
{
    const auto wireJob = std::ranges::find(
        tests::sampleJobs, std::string_view("wireedm"), [](const SampleJob& job) { return job.machine; });
    // Declared before the host, so it is still there when the host ends and tells its handlers.
    LoadingListener listener;
    Host host("mill3");
    vxRovanFacade& facade = host.facade;
    facade.EnableVerification(true);
    facade.EnableToolpath(true);
    facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    bool hasReacted = true;
    for (int place = 0; hasReacted; ++place)
    {
        SCOPED_TRACE("notification " + std::to_string(place));
        hasReacted = false;
        // Answers one notification of the outer load with another machine and a job for it. The
        // shared count goes on during that inner load, so the reaction comes once in each round.
        listener.hear = [&, count = std::make_shared<int>(0)](const std::string&)
        {
            if ((*count)++ != place)
                return;
            hasReacted = true;
            facade.LoadMachineDefinition(Host::GetMachineFile("wireedm"), nullptr);
            host.Load(*wireJob);
        };
        facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
        listener.hear = [](const std::string&) {};
        // Either the outer machine has won, and then there must be no moves, or the inner one has
        // stayed together with its job. Moves of the wire job on the mill would be wrong.
        EXPECT_EQ(facade.IsMoveListEmpty(), facade.GetMachineFileName() == Host::GetMachineFile("mill3"));
        // Draws what is there, with verification and toolpath switched on, so leftovers of the
        // inner job would have to show up here.
        facade.GetViewService().RenderScene();

        facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
        host.Load(mill3);
        facade.RunSimulation(true);
        ASSERT_TRUE(host.HandleMessages());
        facade.GetViewService().RenderScene();
    }
}

TEST(vxRovanFacade, KeepsTheSizeOfToolsInOtherUnits)
{
    SampleJob descent = mill3;
    descent.operations = {{}};
    // Goes down in steps of 5 from -200 to -335, which makes 28 moves, with the tool coming nearer
    // to a contact.
    for (float z = -200; z > -340; z -= 5)
        descent.operations[0].push_back({0, 0, z});
    Host host("mill3", vxRovanStartUpParams());
    std::string heard[2];
    for (const bool isInInches : {false, true})
    {
        auto operations = MakeOperations(descent);
        // Works on a copy, so that the change of units doesn't reach the tool of the operations
        // that were made.
        const auto tool = operations.front().GetTools().front().GetTool()->Copy();
        if (isInInches)
            tool->SetUnits(measures::vxUnitsFactory::Inch);
        operations.front().SetTools({cadcam::vxEnrichedTool(tool, u"tool", 1)});
        host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
        host.facade.RunSimulation(true);
        ASSERT_TRUE(host.HandleMessages());
        // The flag serves as the index: 0 for the tool as it was, 1 for the one in inches. Both
        // runs must tell the same, contacts included.
        heard[isInInches] = host.listener.Take();
    }
    EXPECT_EQ(heard[1], heard[0]);
    EXPECT_GT(heard[0].find("collision"), heard[0].find("move")) << "not where it begins";
}

TEST(vxRovanFacade, SaysWhichMachineIsMissing)
{
    Host host;
    // The message shows the path with slashes in place of the backslashes that were given.
    EXPECT_EQ(GetError([&] { host.facade.LoadMachineDefinition(u"\\nowhere\\mill.xml", nullptr); }),
              "175 File does not exist:  /nowhere/mill.xml");
    EXPECT_EQ(GetError([&] { host.facade.LoadMachineDefinition(misc::vxstring(), nullptr); }),
              "8 Machine Definition file path is not determined in the settings file.\n"
              "Machine definition could not be loaded!");
}

/// The last check of a load tells of the contacts where the machine stands.
TEST(vxRovanFacade, LeavesNoJobWhenALoadFailsAtItsEnd)
{
    SampleJob crash = mill3;
    // The job already starts at a depth where the tool touches something, so the contact is there
    // when the load puts the machine at its first move.
    crash.operations[0][0][2] = -340;
    Host host("mill3", vxRovanStartUpParams());
    // Fails in the very notification that the last check sends, when the job is otherwise in
    // place. The load must then take it out again and go back to the state with a machine alone.
    host.listener.react = [](const std::string& words)
    {
        if (words.starts_with("collision"))
            throw misc::vxException(7, u"No");
    };
    EXPECT_EQ(GetError([&] { host.Load(crash); }), "7 No");
    EXPECT_TRUE(host.facade.IsMoveListEmpty());
    EXPECT_EQ(GetState(), "vxRovanStateMachDefLoaded");
}

/// As it was with the job before, which has gone. All that a host may call then does nothing, or says that it can't.
TEST(vxRovanFacade, KeepsItsStateWhenAJobIsRefused)
{
    Host host("mill3");
    host.Load(mill3);
    SampleJob wrong = mill3;
    // One coordinate of the last move is not a number, which is enough to refuse the whole job.
    wrong.operations.back().back()[1] = std::numeric_limits<float>::quiet_NaN();
    EXPECT_NE(GetError([&] { host.Load(wrong); }), "");
    EXPECT_TRUE(host.facade.IsMoveListEmpty());
    vxRovanFacade& facade = host.facade;
    EXPECT_FALSE(facade.IsNextMoveAvailable() || facade.IsPrevMoveAvailable());
    EXPECT_FALSE(facade.IsNextOpAvailable() || facade.IsPrevOpAvailable());
    host.listener.Take();
    // From here to the pause the calls must do nothing: the state still allows them, but there are
    // no moves, and nothing may be heard.
    facade.GoToNextMove();
    facade.GoToPrevMove();
    facade.GoToNextOperation();
    facade.GoToPrevOperation();
    facade.SetCurrentOperation(facade.GetOperationsBegin());
    facade.RunSimulation(true);
    facade.PauseSimulation();
    EXPECT_EQ(host.listener.Take(), "");
    // A report and an export can't do without a job, so unlike the calls above they say so.
    EXPECT_NE(GetError([&] { static_cast<void>(facade.SimulateAllAndCreateReport(nullptr)); }), "");
    const TemporaryFolder folder;
    EXPECT_NE(GetError([&] { facade.SaveAsExe(misc::vxstring((folder.Path() / "job").string()), false, u""); }), "");
    // The state keeps its name although the list of moves is empty, so IsMoveListEmpty is the one
    // to ask whether there is a job.
    EXPECT_EQ(GetState(), "vxRovanToolPathLoadedState");
    facade.UnloadSimulation();
    EXPECT_EQ(GetState(), "vxRovanToolPathUnloadedState");
}

TEST(vxRovanFacade, LetsHandlersGoOnFromAChangeOfState)
{
    Host host("mill3");
    host.Load(mill3);
    int runs = 0;
    host.listener.react = [&](const std::string& words)
    {
        // Counts the stops alone, as ++runs is reached for no other words. The first two start a
        // new run from within the notification, and the third leaves it at rest.
        if (words == "stopped" && ++runs < 3)
            host.facade.RunSimulation(true);
    };
    host.facade.RunSimulation(true);
    ASSERT_TRUE(host.HandleMessages());
    EXPECT_EQ(runs, 3);
    EXPECT_EQ(GetState(), "vxRovanToolPathLoadedState");

    // One that fails leaves a run that can be stopped.
    host.listener.react = [&](const std::string& words)
    {
        if (words == "running")
            throw misc::vxException(7, u"No");
    };
    // The error of the handler comes out of RunSimulation, but the run has begun by then. It has
    // to be stopped, which must work as usual.
    EXPECT_EQ(GetError([&] { host.facade.RunSimulation(true); }), "7 No");
    host.facade.StopSimulation(true);
    EXPECT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Stopped);
    EXPECT_EQ(GetState(), "vxRovanToolPathLoadedState");
}

TEST(vxRovanFacade, EndsARunWhoseJobGoes)
{
    // A paused run is taken into manual mode, and editing begins there, where the state stays
    // manual. Leaving that mode must end in the state with a job at rest, not in the pause.
    Host host("mill3");
    host.Load(mill3);
    host.facade.RunSimulation(true);
    host.facade.PauseSimulation();
    host.facade.SetManualMode(true);
    host.facade.EditMachineDefinition(true); // which can't stop it now
    host.facade.SetManualMode(false);
    EXPECT_EQ(GetState(), "vxRovanToolPathLoadedState");

    host.facade.EditMachineDefinition(false);
    host.Load(mill3);
    host.listener.react = [&](const std::string& words)
    {
        // The old job has just gone and the new one isn't there yet, so a run asked for now has
        // nothing to run. It must not start by itself when the load is complete.
        if (words == "no job")
            host.facade.RunSimulation(true);
    };
    host.Load(mill3);
    EXPECT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Stopped);
    EXPECT_EQ(GetState(), "vxRovanToolPathLoadedState");
}

TEST(vxRovanFacade, TellsOfTheLogOnItsOwnThreadOnly)
{
    struct Reader final : vxRovanPluginNotificationHandler
    {
        void OnLog(const misc::vxstring& text) override
        {
            // Text may be written on other threads, but this must be called on the one that made
            // the reader, which is also the one of the host.
            EXPECT_EQ(std::this_thread::get_id(), thread);
            heard += text.ToAscii();
            if (destroys)
                vxRovanFacade::Destroy();
        }

        std::thread::id thread = std::this_thread::get_id();
        std::string heard;
        bool destroys = false;
    } reader;
    Host host;
    host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&reader));
    // Waits for the thread to end, so the text has been written before the next check, and any
    // delay after that comes from the facade.
    const auto writeElsewhere = [](const char16_t* text) { std::thread([&] { vxRovanFacade::Log() << text; }).join(); };

    writeElsewhere(u"1");
    // The text waits for the thread of the host, and is handed over when that one handles its
    // messages.
    EXPECT_EQ(reader.heard, "");
    platform::HandleMessages();
    EXPECT_EQ(reader.heard, "1");
    writeElsewhere(u"2");
    // Writing on the own thread first hands over what still waits, so the 2 comes before the 3 and
    // the order of writing is kept.
    vxRovanFacade::Log() << u"3";
    EXPECT_EQ(reader.heard, "123");

    reader.destroys = true;
    // The handler destroys the facade while it hears the 4. The second part of the same statement
    // then goes nowhere, and must not fail.
    vxRovanFacade::Log() << u"4" << u"5";
    EXPECT_EQ(reader.heard, "1234");
}

/// Its steps follow each other without looking for messages each time.
TEST(vxRovanFacade, HandlesMessagesBetweenTheStepsOfAFastRun)
{
    Host host("mill3");
    SampleJob::Moves moves;
    // X goes from 0 to 99 and starts again, so the 4000 moves stay within a short stretch of the
    // axis.
    for (int count = 0; count < 4000; ++count)
        moves.push_back({static_cast<float>(count % 100), 0, 0});
    host.Load({"mill3", {u"X", u"Y", u"Z"}, {moves}});

    int steps = 0;
    int stepsBefore = 0; // the message that waits
    std::vector<int> delays;
    // Notes how many steps have passed since the message was posted. The comma operator lets the
    // one return statement add the delay and answer with 0.
    const platform::MessageWindow window([&](const platform::Message&) -> std::int64_t
                                         { return delays.push_back(steps - stepsBefore), 0; });
    host.listener.react = [&](const std::string& words)
    {
        // Only moves are counted, as ++steps isn't reached for other words. Every thousandth goes
        // on: the first two post a message, and the third pauses.
        if (words != "move" || ++steps % 1000 != 0)
            return;
        stepsBefore = steps;
        if (steps == 3000)
            return host.facade.PauseSimulation();
        // Posted from another thread, and joined, so that the message is already waiting when this
        // step ends.
        std::thread([&] { window.GetHandle().Post({1}); }).join();
    };
    host.facade.SetSimulationMetrics(vxRovanFacade::Metrics::MoveBased);
    // With a speed of 0 the run goes through its moves without waiting, which is the case where
    // messages could be left lying.
    host.facade.SetSimulationSpeed(0);
    host.facade.RunSimulation(false);
    ASSERT_TRUE(host.HandleMessages());
    // Two messages, at steps 1000 and 2000, and each was handled before another step was made.
    EXPECT_EQ(delays, (std::vector{0, 0}));
    EXPECT_EQ(steps, 3000) << "and it pauses at once";
}

TEST(vxRovanFacade, MovesAxesInManualMode)
{
    Host host("mill3");
    host.facade.SetManualMode(true);
    EXPECT_TRUE(host.facade.IsInManualMode());
    host.facade.SetAxisValue(12, u"X", false);
    EXPECT_EQ(host.facade.GetAxisValue(u"X"), 12);
    // One move is told for the new value, though there is no job and so no move of a list.
    EXPECT_EQ(host.listener.Take(), "move");
    // An unknown axis is refused by its name with 83, the same code that GetAxisValue gives.
    EXPECT_EQ(GetError([&] { host.facade.SetAxisValue(12, u"Q", false); }).substr(0, 2), "83");
    host.facade.SetManualMode(false);
    EXPECT_FALSE(host.facade.IsInManualMode());
}
