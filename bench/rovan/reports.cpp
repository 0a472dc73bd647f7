/*
 * Times a simulation of many moves with and without a report, and then the writing of that report
 * beside the writing of plain bytes. Host stands in for the facade: it owns a shell, loads the
 * machine and then one operation into it, and passes the calls to run, pause and stop back to the
 * shell. Each benchmark builds its own Host ahead of the timed loop, so loading doesn't count.
 */
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/report/vxRovanSimulationReport.h>
#include <rovan/report/vxRovanSimulationReportXMLReader.h>
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/verification/StockCutting.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/files/filesystem.h>

#include <platform/file.h>

#include <benchmark/benchmark.h>

// What it costs to report a run of a million moves, of which each tenth takes an axis beyond its limit.

namespace
{

constexpr std::size_t MoveCount = 1'000'000;

// Gives the run without a report a count of events to set beside the number that the report holds.
struct Counter final : vxRovanPluginNotificationHandler
{
    void OnOutOfRangeEvent(const misc::vxstring& /*axis*/, const oorType& /*kind*/) override { ++count; }

    std::size_t count = 0;
};

struct Host final : vxRovanFacadeLink
{
    Host() : shell(*this, {}, false, {}, {})
    {
        shell.GetCollisionControl().SetCollisionControlEnabled(false);
        shell.GetNotificationDispatcher().AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&counter));
        shell.AttachGUI(nullptr, nullptr, nullptr);
        vxIMachineStream stream(
            misc::vxFileName("samples/machines/mill3/mill3.xml", false).GetFullPath()); // from the repository
        vxRovanProcLoadMachineDefinition loading(stream);
        shell.LoadMachineDefinition(loading);

        const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        for (std::size_t number = 0; number < MoveCount; ++number)
        {
            vxEnrichedPostedMove move(3);
            // X goes through 0 to 8 and then to 10,000, so 100,000 of the million moves go beyond
            // the limit. Each time X comes back within it before the next such move.
            move.SetAxisValue(0, number % 10 == 9 ? 10'000.0F : static_cast<float>(number % 10));
            move.SetTime(0.01F);
            toolpath->push_back(move);
        }
        vxRovanOperationsProgramme::Operations operations;
        operations.emplace_back(misc::vxstring(),
                                vxRovanCADCAMInputOperation::Texts{u"X", u"Y", u"Z"},
                                vxRovanCADCAMInputOperation::Tools{
                                    cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"tool", 1)},
                                vxRovanCADCAMInputOperation::Transforms{},
                                toolpath,
                                u"Many moves",
                                1);
        shell.LoadOperations(operations, measures::vxUnitsFactory::Metric, {}, nullptr);
    }

    void PauseSimulation() override { shell.GetSimulationController()->Pause(); }
    void RunSimulation(bool pausesAtProgramStops) override { shell.RunSimulation(pausesAtProgramStops); }
    void StopSimulation(bool rewinds) override { shell.GetSimulationController()->Stop(rewinds); }

    // Declared before the shell, so it is destroyed after it: the shell's dispatcher has only
    // borrowed this handler.
    Counter counter;
    vxRovanShell shell;
};

void RunWithoutReport(benchmark::State& state)
{
    Host host;
    for ([[maybe_unused]] const auto step : state)
    {
        // Set back for each iteration, so that the reported number is that of one run and not the
        // sum of three.
        host.counter.count = 0;
        host.shell.RestartSimulation();
        host.shell.RunSimulation(false);
        // With ticking switched off, the loop below drives the run itself and calls Tick without
        // waiting in between, until the status is no longer Running.
        host.shell.GetMeasures().SetTicking(false);
        while (host.shell.GetSimulationStatus() == vxRovanSimulationStatus::Running)
            host.shell.Tick();
    }
    state.counters["events"] = static_cast<double>(host.counter.count);
}
BENCHMARK(RunWithoutReport)->Unit(benchmark::kMillisecond)->Iterations(3);

void RunWithReport(benchmark::State& state)
{
    Host host;
    // A single call does the whole run and collects the report, so neither a restart nor a loop of
    // ticks is needed here. Destroying the report counts too, as it is a temporary within the
    // loop.
    for ([[maybe_unused]] const auto step : state)
        state.counters["events"] =
            static_cast<double>(host.shell.SimulateAllAndCreateReport(nullptr)->GetEventsCount());
}
BENCHMARK(RunWithReport)->Unit(benchmark::kMillisecond)->Iterations(3);

/// With a file of the same bytes, and the way back.
void WriteReport(benchmark::State& state)
{
    Host host;
    // Made once, outside the loop, so that only the writing is timed. All iterations write to the
    // same path.
    const auto report = host.shell.SimulateAllAndCreateReport(nullptr);
    const misc::vxstring path = misc::CreateUniqueTempFile(u"xml");
    for ([[maybe_unused]] const auto step : state)
        rovan::vxRovanSimulationReportXMLWriter(path, *report).Write();
    state.counters["MB"] = static_cast<double>(misc::GetFileLength(path)) / 1e6;
    misc::DeleteFile(path);
}
BENCHMARK(WriteReport)->Unit(benchmark::kMillisecond)->Iterations(3);

void WriteBytes(benchmark::State& state)
{
    // 20 million bytes show up as 20 MB in the counter, to be set beside the size that WriteReport
    // gives.
    const std::string bytes(std::size_t(20'000'000), 'x');
    const misc::vxstring path = misc::CreateUniqueTempFile(u"xml");
    for ([[maybe_unused]] const auto step : state)
    {
        platform::File file(path, platform::File::Access::Write);
        file.Write(bytes.data(), bytes.size());
        // Synchronizing and closing lie within the loop, so the time covers more than handing over
        // the bytes.
        file.Synchronize();
        file.Close();
    }
    state.counters["MB"] = static_cast<double>(bytes.size()) / 1e6;
    misc::DeleteFile(path);
}
BENCHMARK(WriteBytes)->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace
