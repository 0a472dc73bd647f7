/*
 * Hands a programme of ten million moves in twenty operations to a shell that has a machine, and
 * records the time and the memory this takes. Host sets up the shell and its machine, and
 * MakeProgramme builds the input; both happen while the clock is stopped. Copying the same
 * toolpaths is timed beside it for comparison.
 */
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/verification/StockCutting.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/files/vxFileName.h>

#include <benchmark/benchmark.h>

#include <bench/rovan/ProcessMemory.h>

// What it takes until a job of ten million moves can be simulated.

namespace
{

constexpr std::size_t MoveCount = 10'000'000;
constexpr std::size_t OperationCount = 20;

struct Host final : vxRovanFacadeLink
{
    // The shell gets this object as its facade while it is still being made. The callbacks below
    // touch no member, so it does not matter how early they come.
    Host() : shell(*this, {}, false, {}, {})
    {
        shell.AttachGUI(nullptr, nullptr, nullptr);
        vxIMachineStream stream(
            misc::vxFileName("samples/machines/trunnion5/trunnion5.xml", false).GetFullPath()); // from the repository
        vxRovanProcLoadMachineDefinition loading(stream);
        shell.LoadMachineDefinition(loading);
    }

    void PauseSimulation() override {}
    void RunSimulation(bool /*pausesAtProgramStops*/) override {}
    void StopSimulation(bool /*rewinds*/) override {}

    vxRovanShell shell;
};

vxRovanOperationsProgramme MakeProgramme()
{
    const cadcam::vxEnrichedTool tool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"tool", 1);
    vxRovanOperationsProgramme::Operations operations;
    for (std::size_t operation = 0; operation < OperationCount; ++operation)
    {
        // Each operation has a toolpath of its own with 500000 moves, and the tool is the same for
        // all.
        const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        for (std::size_t number = 0; number < MoveCount / OperationCount; ++number)
        {
            vxEnrichedPostedMove move(5);
            // The values stay between 0 and 19: move 37 gets 1 on axis 4, as 41 % 20.
            for (std::size_t axis = 0; axis < 5; ++axis)
                move.SetAxisValue(axis, static_cast<float>((number + axis) % 20));
            move.SetTime(0.01F);
            toolpath->push_back(move);
        }
        operations.emplace_back(misc::vxstring(),
                                vxRovanCADCAMInputOperation::Texts{u"X", u"Y", u"Z", u"A", u"C"},
                                vxRovanCADCAMInputOperation::Tools{tool},
                                vxRovanCADCAMInputOperation::Transforms{},
                                toolpath,
                                u"Many moves",
                                static_cast<std::int32_t>(operation));
    }
    return vxRovanOperationsProgramme(operations);
}

/// Peak: the most memory that loading takes beyond what the host's moves have taken before, as a part of those.
void LoadProgramme(benchmark::State& state)
{
    const bool consumesInput = state.range(0) != 0;
    for ([[maybe_unused]] const auto step : state)
    {
        state.PauseTiming();
        Host host;
        // Read after the host is made, so "input MB" holds the programme alone.
        const double empty = GetMemory("VmRSS");
        // Made anew in each round, as loading may use it up.
        const vxRovanOperationsProgramme programme = MakeProgramme();
        const double full = GetMemory("VmRSS");
        // From here on the peak belongs to loading. With 900 MB full and a peak of 1300, "peak MB
        // more" is 400.
        ForgetPeak();
        state.ResumeTiming();
        host.shell.LoadOperationsProgramme(programme, nullptr, {}, consumesInput);
        state.PauseTiming();
        state.counters["input MB"] = (full - empty) / 1e6;
        state.counters["peak MB more"] = (GetMemory("VmHWM") - full) / 1e6;
        state.ResumeTiming();
    }
}
BENCHMARK(LoadProgramme)->ArgName("consumed")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond)->Iterations(1);

/// The least that can be done with them.
void CopyMoves(benchmark::State& state)
{
    // Made once before the loop, as copying leaves it as it was. Each copy is dropped before the
    // next, so the time includes freeing it.
    const vxRovanOperationsProgramme programme = MakeProgramme();
    for ([[maybe_unused]] const auto step : state)
        for (const vxRovanCADCAMInputOperation& operation : programme.GetOperations())
            benchmark::DoNotOptimize(cadcam::vxEnrichedPostedTP(*operation.GetEnrichedPostedTP()).size());
}
BENCHMARK(CopyMoves)->Unit(benchmark::kMillisecond);

} // namespace
