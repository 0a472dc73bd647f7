/*
 * Measures two uses of the same million moves on a machine with three axes and on one with five.
 * StepWithoutChecks runs the shell by calling Tick until it stops; RecordToolpath has the path
 * recorded and a graphic made of it, and also looks at the memory. Both start with a Host, which
 * loads the machine and the moves of one entry of jobs. The argument of the benchmark is the index
 * of that entry.
 */
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/toolpath/recording/maketoolpathgraphic.h>
#include <rovan/toolpath/recording/recordtoolpaths.h>
#include <rovan/verification/StockCutting.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/files/vxFileName.h>

#include <bench/rovan/ProcessMemory.h>

#include <benchmark/benchmark.h>

#include <cmath>

#include <malloc.h>

// What the toolpath of a million moves costs, beside a simulation that steps through them and looks at nothing.

namespace
{

constexpr std::size_t MoveCount = 1'000'000;

/// The tool goes round above the part, and all axes move.
vxRovanOperationsProgramme::Operations MakeOperations(const std::vector<misc::vxstring>& axes)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (std::size_t number = 0; number < MoveCount; ++number)
    {
        const double angle = static_cast<double>(number) * 0.001;
        // In the order X, Y, Z, A, C. A machine with fewer axes takes the first of them, so a job
        // has to name its axes in this order and can have five at most.
        const double values[] = {50 * std::cos(angle), 50 * std::sin(angle), -20.0, -10 + 5 * std::sin(angle), angle};
        vxEnrichedPostedMove move(axes.size());
        for (std::size_t axis = 0; axis < axes.size(); ++axis)
            move.SetAxisValue(axis, static_cast<float>(values[axis]));
        move.SetTime(0.01F);
        toolpath->push_back(move);
    }
    const cadcam::vxEnrichedTool tool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"tool", 1);
    return {vxRovanCADCAMInputOperation({}, axes, {tool}, {}, toolpath, u"Round", 10)};
}

// The axes have to be names that the machine knows, in the order in which MakeOperations fills
// their values.
struct Job
{
    const char* machine; ///< from the repository
    std::vector<misc::vxstring> axes;
};
// The benchmarks pick an entry by its index without a check, and register the range 0 to 1.
// Another entry needs a wider range, and a wider range another entry.
const Job jobs[] = {
    {"samples/machines/mill3/mill3.xml", {u"X", u"Y", u"Z"}},
    {"samples/machines/trunnion5/trunnion5.xml", {u"X", u"Y", u"Z", u"A", u"C"}},
};

struct Host final : private vxRovanFacadeLink
{
    explicit Host(const Job& job) : shell(*this, {}, false, {}, {})
    {
        shell.AttachGUI(nullptr, nullptr, nullptr);
        vxIMachineStream stream(misc::vxFileName(job.machine, false).GetFullPath());
        vxRovanProcLoadMachineDefinition loading(stream);
        shell.LoadMachineDefinition(loading);
        // The machine is loaded before the operations that move its axes, and the signal is sent
        // last, when both are there.
        shell.LoadOperations(MakeOperations(job.axes), measures::vxUnitsFactory::Metric, {}, nullptr);
        shell.BroadcastToolPathLoadedSignal(nullptr);
    }

    void PauseSimulation() override { shell.GetSimulationController()->Pause(); }
    void RunSimulation(bool pausesAtProgramStops) override { shell.RunSimulation(pausesAtProgramStops); }
    void StopSimulation(bool rewinds) override { shell.GetSimulationController()->Stop(rewinds); }

    vxRovanShell shell;
};

void StepWithoutChecks(benchmark::State& state)
{
    Host host(jobs[state.range(0)]);
    for ([[maybe_unused]] const auto step : state)
    {
        // Going back to the start and setting the speed are not timed. Each iteration thus steps
        // through the whole programme again.
        state.PauseTiming();
        host.shell.RestartSimulation();
        host.shell.RunSimulation(false);
        host.shell.SetSimulationSpeed(10);
        state.ResumeTiming();
        while (host.shell.GetSimulationStatus() == vxRovanSimulationStatus::Running)
            host.shell.Tick();
    }
}
BENCHMARK(StepWithoutChecks)->ArgName("job")->DenseRange(0, 1)->Unit(benchmark::kMillisecond);

void RecordToolpath(benchmark::State& state)
{
    Host host(jobs[state.range(0)]);
    const auto programme = host.shell.GetProgramme();
    // The tool job belongs to the first operation, the only one that MakeOperations returns.
    const auto job = vxRovanToolAssociation::GetToolJob(
        *programme->GetOperations().front(), *programme, host.shell.GetMachineDefinition());
    // Index 0 is that same operation. Both arrays are made before the loop and stay alive during
    // all recordings.
    const std::size_t operations[] = {0};
    const tpgraphic::RecordedTool tools[] = {{job, operations}};
    double bytes = 0;
    for ([[maybe_unused]] const auto step : state)
    {
        malloc_trim(0); // else it takes what others have given back
        // Read anew in each iteration, after the recording and graphic of the one before have been
        // destroyed.
        const double before = GetMemory("VmRSS");
        const auto recorded = tpgraphic::RecordToolpaths(host.shell, tools, tpgraphic::vxToolpathGraphicIniParams());
        // One tool was given, and its recording is the first.
        const auto graphic = tpgraphic::MakeToolpathGraphic(recorded.recordings.front());
        benchmark::DoNotOptimize(graphic->GetPointsCounter());
        // Read while the recording and the graphic both still exist, so the figure covers the two
        // together. The largest iteration counts, since a later one may find memory that the
        // process kept and seem to need less.
        bytes = std::max(bytes, GetMemory("VmRSS") - before);
    }
    // Divided by the moves that went in, not by the points that came out: 60 million bytes show as
    // 60.
    state.counters["bytes a point"] = bytes / MoveCount;
}
BENCHMARK(RecordToolpath)->ArgName("job")->DenseRange(0, 1)->Unit(benchmark::kMillisecond);

} // namespace
