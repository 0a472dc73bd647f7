#include "Scene.h"

#include <engines/collision/core/Body.h>
#include <engines/collision/core/PairWatch.h>
#include <engines/collision/core/Tree.h>

#include <benchmark/benchmark.h>

/// A tool is dragged along a part in steps of 0.5 mm while the table turns, and touches it all the time: 0.2 to 1.1 mm
/// deep. Besides whether it touches, four depths matter, as they do in a simulation.
namespace
{

constexpr std::size_t StepCount = 2000;

/// @param swept 1 for the whole way, 0 for where the bodies stand
void Dragged(benchmark::State& state)
{
    const collision::Body tool(scene::MakeCylinder(10, 0, 60));
    const collision::Body part(scene::MakeBlock({-100, -100, -50}, {100, 100, 0}));
    const std::array<double, 4> depths = {0.1, 0.2, 0.3, 1};
    const collision::PairQuestion question = {depths, 0, state.range() != 0};
    collision::Way toolWay;
    collision::Way partWay;
    collision::PairWatch watch;
    std::size_t step = 0;
    std::size_t touching = 0;
    std::size_t exceeded = 0;
    for (auto _ : state)
    {
        const auto t = static_cast<double>(++step);
        collision::Pose place = scene::Turn(0, 0.001);
        place.position = {40 * std::cos(t / 80), 40 * std::sin(t / 80), -0.65 + 0.45 * std::sin(t / 150)};
        toolWay.Move(step == 1 ? place : toolWay.GetPose(), place, 0, tool.GetTree().GetBall());
        partWay.Move(partWay.GetPose(), scene::Turn(2, 0.002 * t), 0, part.GetTree().GetBall());
        const collision::PairAnswer answer = watch.Ask(tool.GetTree(), toolWay, part.GetTree(), partWay, question);
        toolWay.Forget();
        partWay.Forget();
        touching += answer.isColliding;
        exceeded += answer.exceededDepths;
    }
    state.counters["touching"] = static_cast<double>(touching);
    state.counters["exceeded"] = static_cast<double>(exceeded);
}
BENCHMARK(Dragged)->Arg(0)->Arg(1)->Iterations(StepCount)->Unit(benchmark::kMicrosecond);

} // namespace
