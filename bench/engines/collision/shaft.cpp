/*
 * Turns a shaft in a bore that stands still and times each step, once with the collision engine
 * and once with FCL. Both benchmarks take the same meshes, the same three plays and the same 300
 * poses, so their touching counters can be compared.
 */
#include "Fcl.h"
#include "Scene.h"

#include <engines/collision/core/Body.h>
#include <engines/collision/core/PairWatch.h>

#include <benchmark/benchmark.h>

/// A shaft turns in its bore, 0.3 degrees a step: 20,000 triangles each, and all around as close as can be. The play is
/// given in tenths of a millimetre.
namespace
{

constexpr std::size_t StepCount = 300;

scene::Mesh MakeShaft()
{
    return scene::MakeCylinder(25, -100, 100);
}

scene::Mesh MakeBore(double play)
{
    const double radius = 25 + play;
    // The outline ends where it began, away from the axis, which makes a ring with an inner wall.
    // Argument 21 gives a play of 2.1 mm and so an inner radius of 27.1.
    return scene::Revolve(scene::Along({{radius, -60}, {50, -60}, {50, 60}, {radius, 60}, {radius, -60}}), {});
}

collision::Pose GetPlace(std::size_t step)
{
    // Worked out from the step number and not added up, so rounding errors don't grow. Step 300 is
    // a turn of 90 degrees.
    return scene::Turn(2, 0.3 * std::numbers::pi / 180 * static_cast<double>(step));
}

void AllAnswers(benchmark::State& state)
{
    const collision::Body shaft(MakeShaft());
    const collision::Body bore(MakeBore(0.1 * static_cast<double>(state.range())));
    const std::array<double, 1> depths = {0};
    collision::Way shaftWay;
    const collision::Way boreWay;
    collision::PairWatch watch;
    std::size_t step = 0;
    std::size_t touching = 0;
    std::size_t near = 0;
    for (auto _ : state)
    {
        // Each move starts from the pose that the way has reached, and the step is raised first,
        // so the first iteration already turns the shaft by 0.3 degrees.
        shaftWay.Move(shaftWay.GetPose(), GetPlace(++step), 0, shaft.GetTree().GetBall());
        const collision::PairAnswer answer =
            watch.Ask(shaft.GetTree(), shaftWay, bore.GetTree(), boreWay, {depths, scene::NearDistance, true});
        shaftWay.Forget();
        touching += answer.isColliding;
        near += answer.isNear;
    }
    state.counters["touching"] = static_cast<double>(touching);
    state.counters["near"] = static_cast<double>(near);
}
BENCHMARK(AllAnswers)->Arg(10)->Arg(21)->Arg(50)->Iterations(StepCount)->Unit(benchmark::kMicrosecond);

void FclTouching(benchmark::State& state)
{
    const auto shaft = MakeFclModel(MakeShaft());
    const auto bore = MakeFclModel(MakeBore(0.1 * static_cast<double>(state.range())));
    const fcl::Transform3d borePlace = ToFcl({});
    std::size_t step = 0;
    std::size_t touching = 0;
    for (auto _ : state)
    {
        const fcl::CollisionRequestd request;
        fcl::CollisionResultd result;
        touching += fcl::collide(shaft.get(), ToFcl(GetPlace(++step)), bore.get(), borePlace, request, result) != 0;
    }
    state.counters["touching"] = static_cast<double>(touching);
}
BENCHMARK(FclTouching)->Arg(10)->Arg(21)->Arg(50)->Iterations(StepCount)->Unit(benchmark::kMicrosecond);

} // namespace
