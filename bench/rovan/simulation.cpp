/*
 * Loads a five-axis machine and one operation of a million moves into a shell, then calls Tick
 * until the shell no longer reports that it is running. Host is both the link that the shell calls
 * back to pause, run or stop, and the handler that counts the notifications. Run prepares each
 * iteration with the clock stopped and turns the counts into counters. Frame renders the picture
 * with no operations loaded, which gives the time to subtract from a run with a picture.
 */
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/files/vxFileName.h>

#include <benchmark/benchmark.h>

#include <cmath>

// What a move of a whole simulation costs, from the tick to the host's handler, also while there is a picture with 30
// frames a second. The time that these take on their own is to be taken off.

namespace
{

constexpr std::size_t MoveCount = 1'000'000;

using Picture = vxRovanOwnContextGraphRepresentation;

struct Host final : vxRovanFacadeLink, vxRovanPluginNotificationHandler
{
    explicit Host(bool checksCollisions) : shell(*this, {}, false, {}, {})
    {
        shell.GetSettings().maxFrameRate = 30;
        shell.GetNotificationDispatcher().AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
        shell.AttachGUI(nullptr, nullptr, nullptr);
        shell.GetCollisionControl().SetCollisionControlEnabled(checksCollisions);
        vxIMachineStream stream(
            misc::vxFileName("samples/machines/trunnion5/trunnion5.xml", false).GetFullPath()); // from the repository
        vxRovanProcLoadMachineDefinition loading(stream);
        shell.LoadMachineDefinition(loading);
    }

    // The view gets a bare pointer, while the host keeps the ownership. The picture uses the
    // shell's dispatcher, so the shell has to exist first, and the content is reset once the view
    // knows the picture.
    void ShowPicture()
    {
        picture = std::make_unique<Picture>(0, vxRovanStartUpParams(), shell.GetNotificationDispatcher());
        shell.GetView().SetGraphRepresentation(picture.get());
        picture->ResetViewsContent();
    }

    void PauseSimulation() override { shell.GetSimulationController()->Pause(); }
    void RunSimulation(bool pausesAtProgramStops) override { shell.RunSimulation(pausesAtProgramStops); }
    void StopSimulation(bool rewinds) override { shell.GetSimulationController()->Stop(rewinds); }

    void OnChangedToolPathPosition() override { ++heard; }
    void OnCollisionEvent(const vxRovCollisionEvent&) override { ++collisions; }
    void OnRender() override { ++frames; }

    std::size_t heard = 0;
    std::size_t frames = 0;
    std::unique_ptr<Picture> picture; ///< outlives what it shows
    std::size_t collisions = 0;
    // Declared last, so the counters exist before the shell can send its first notification, and
    // the shell is gone before the picture is.
    vxRovanShell shell;
};

/// The tool goes round above the part, and all five axes move.
vxRovanOperationsProgramme::Operations MakeOperations()
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (std::size_t number = 0; number < MoveCount; ++number)
    {
        // A step is 0.001 radians of the circle, so a turn takes about 6283 moves and the whole
        // path makes about 159 turns.
        const double angle = static_cast<double>(number) * 0.001;
        vxEnrichedPostedMove move(5);
        std::size_t axis = 0;
        // The order has to match the axis names given to the operation below: X, Y, Z, A, C. A
        // swings between -15 and -5, while C grows up to about 1000.
        for (const double value : {50 * std::cos(angle), 50 * std::sin(angle), -20.0, -10 + 5 * std::sin(angle), angle})
            move.SetAxisValue(axis++, static_cast<float>(value));
        move.SetTime(0.01F);
        move.SetSpindleSpeed(1000);
        toolpath->push_back(move);
    }
    const cadcam::vxEnrichedTool tool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"tool", 1);
    return {vxRovanCADCAMInputOperation({}, {u"X", u"Y", u"Z", u"A", u"C"}, {tool}, {}, toolpath, u"Round", 10)};
}

void Run(benchmark::State& state, bool checksCollisions, bool hasPicture = false)
{
    // A new host for each call, so nothing is carried over from another benchmark.
    Host host(checksCollisions);
    if (hasPicture)
        host.ShowPicture();
    host.shell.LoadOperations(MakeOperations(), measures::vxUnitsFactory::Metric, {}, nullptr);
    host.shell.BroadcastToolPathLoadedSignal(nullptr);
    for ([[maybe_unused]] const auto step : state)
    {
        // Rewinding, starting and setting the speed are not timed. The counts of moves and frames
        // start again here, so after the loop they are those of the last iteration, while
        // collisions are added up over all iterations.
        state.PauseTiming();
        host.shell.RestartSimulation();
        host.shell.RunSimulation(false);
        host.shell.SetSimulationSpeed(10);
        host.heard = host.frames = 0;
        state.ResumeTiming();
        // The loop ends as soon as the status is anything but Running, so RunSimulation has to
        // come before it.
        while (host.shell.GetSimulationStatus() == vxRovanSimulationStatus::Running)
            host.shell.Tick();
    }
    // An inverted rate is time divided by count, here the seconds for one notified move. With
    // 1,000,000 heard in each of 3 iterations and 6 s measured, it is 6 / 3,000,000 = 2
    // microseconds. The count of the last iteration stands for that of the others.
    state.counters["per move"] =
        benchmark::Counter(static_cast<double>(host.heard) * static_cast<double>(state.iterations()),
                           benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    state.counters["collisions"] = static_cast<double>(host.collisions);
    state.counters["frames"] = static_cast<double>(host.frames);
}

void RunWithoutChecks(benchmark::State& state)
{
    Run(state, false);
}
BENCHMARK(RunWithoutChecks)->Unit(benchmark::kMillisecond);

void RunWithPicture(benchmark::State& state)
{
    Run(state, false, true);
}
BENCHMARK(RunWithPicture)->Unit(benchmark::kMillisecond);

void Frame(benchmark::State& state)
{
    Host host(false);
    host.ShowPicture();
    // Multiplied by the "frames" counter of RunWithPicture, this time is the share that drawing
    // has in a run.
    for ([[maybe_unused]] const auto step : state)
        host.picture->Render();
}
BENCHMARK(Frame)->Unit(benchmark::kMillisecond);

} // namespace
