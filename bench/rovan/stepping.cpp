#include <rovan/control/modes/vxRovanMoveBasedMode.h>

#include <benchmark/benchmark.h>

#include <tests/rovan/control/SmallSimulation.h>

// What the controller itself takes for a million moves, of a simulation that does nothing.

namespace
{

constexpr int MoveCount = 1'000'000;

void RunMoves(benchmark::State& state)
{
    tests::SmallSimulation simulation;
    simulation.Load(tests::LoadProgramme(std::string(MoveCount, 'm')));
    simulation.keepsVisits = false;
    simulation.Use<vxRovanMoveBasedMode>().SetSimulationSpeed(static_cast<short>(state.range(0)));
    for (auto _ : state)
    {
        simulation.position.move = simulation.position.operation->moves.begin();
        simulation.RunToEnd(MoveCount);
    }
    state.SetItemsProcessed(state.iterations() * MoveCount);
}
BENCHMARK(RunMoves)->ArgName("speed")->Arg(0)->Arg(10)->Unit(benchmark::kMillisecond);

} // namespace
