/*
 * Plays the same steps of one scene through the collision engine and through FCL, and counts the
 * pairs that touch or come near. Scene, bodies and FCL models are built once, at first use, and
 * shared by the benchmarks, which fetch them before their loops so that building isn't timed.
 * Parts, bodies, ways and models share one index, and the pairs of the scene hold two such
 * indices. Every iteration is one step, so the counters of different benchmarks cover the same
 * work and can be compared.
 */
#include "Fcl.h"
#include "Scene.h"

#include <engines/collision/core/PairWatch.h>
#include <engines/collision/core/Tree.h>
#include <engines/collision/core/pairs.h>

#include <benchmark/benchmark.h>

/// One step of a machine: do its parts touch, pass each other too closely, or touch on the way? All times are those of
/// a step with 60 pairs. FCL is asked for one answer at a time; it doesn't see a part that lies wholly inside another.
namespace
{

const scene::Scene& GetScene()
{
    static const scene::Scene scene = scene::Build();
    return scene;
}

const std::vector<collision::Body>& GetBodies()
{
    // The initializer calls GetScene, so the scene is complete before the bodies are, and is
    // destroyed after them. The order of the parts must be kept, since pairs find their bodies by
    // index.
    static const std::vector<collision::Body> bodies = []
    {
        std::vector<collision::Body> made;
        for (const scene::Part& part : GetScene().parts)
            made.emplace_back(part.mesh);
        return made;
    }();
    return bodies;
}

// The counters are totals over all steps, not averages: with 60 pairs, one step adds at most 60 to
// either. A benchmark that doesn't ask one of the two questions reports 0 for it.
void Report(benchmark::State& state, std::size_t touching, std::size_t near = 0)
{
    state.counters["touching"] = static_cast<double>(touching);
    state.counters["near"] = static_cast<double>(near);
}

void AllAnswers(benchmark::State& state)
{
    const scene::Scene& scene = GetScene();
    const std::vector<collision::Body>& bodies = GetBodies();
    const std::array<double, 1> depths = {0};
    const collision::PairQuestion question = {depths, scene::NearDistance, true};
    std::vector<collision::Way> ways(scene.parts.size());
    // One watch for each pair, kept outside the loop, so that whatever it holds passes from step
    // to step. Watch i must therefore meet the same pair every time.
    std::vector<collision::PairWatch> watches(scene.pairs.size());
    std::size_t step = 0;
    std::size_t touching = 0;
    std::size_t near = 0;
    for (auto _ : state)
    {
        // The first step has none before it and starts where it ends, so nothing moves in it. Step
        // 1 then leads from steps[0] to steps[1].
        const scene::Step& from = scene.steps[step == 0 ? 0 : step - 1];
        const scene::Step& to = scene.steps[step++];
        // All ways are set before the first pair asks, because a part can belong to several pairs
        // and its way is shared by them.
        for (std::size_t i = 0; i < ways.size(); ++i)
            ways[i].Move(from.*scene.parts[i].place, to.*scene.parts[i].place, 0, bodies[i].GetTree().GetBall());
        for (std::size_t i = 0; i < watches.size(); ++i)
        {
            const auto [a, b] = scene.pairs[i];
            const collision::PairAnswer answer =
                watches[i].Ask(bodies[a].GetTree(), ways[a], bodies[b].GetTree(), ways[b], question);
            touching += answer.isColliding;
            near += answer.isNear;
        }
        // Only after the last pair has been asked, for the same reason.
        for (collision::Way& way : ways)
            way.Forget();
    }
    Report(state, touching, near);
}
// The step index is never wrapped, so the number of iterations must not exceed the number of steps
// in the scene. That's why it is fixed here and below, and not left to the library.
BENCHMARK(AllAnswers)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

void Touching(benchmark::State& state)
{
    const scene::Scene& scene = GetScene();
    const std::vector<collision::Body>& bodies = GetBodies();
    std::size_t step = 0;
    std::size_t touching = 0;
    for (auto _ : state)
    {
        // Looks only at the place where the step ends; what happens on the way there isn't asked.
        const scene::Step& to = scene.steps[step++];
        for (const auto& [a, b] : scene.pairs)
            touching += AreTouching(bodies[a], to.*scene.parts[a].place, bodies[b], to.*scene.parts[b].place);
    }
    Report(state, touching);
}
BENCHMARK(Touching)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

const std::vector<std::unique_ptr<FclModel>>& GetFclModels()
{
    static const std::vector<std::unique_ptr<FclModel>> models = []
    {
        std::vector<std::unique_ptr<FclModel>> made;
        for (const scene::Part& part : GetScene().parts)
            made.push_back(MakeFclModel(part.mesh));
        return made;
    }();
    return models;
}

/// Where the parts stand, worked out before the clock runs.
std::vector<std::vector<fcl::Transform3d>> GetFclPlaces()
{
    const scene::Scene& scene = GetScene();
    std::vector<std::vector<fcl::Transform3d>> places;
    for (const scene::Step& step : scene.steps)
    {
        // The reference holds while this step is filled, as the outer vector grows only with the
        // next step. The result is read as places[step][part].
        std::vector<fcl::Transform3d>& own = places.emplace_back();
        for (const scene::Part& part : scene.parts)
            own.push_back(ToFcl(step.*part.place));
    }
    return places;
}

void FclTouching(benchmark::State& state)
{
    const scene::Scene& scene = GetScene();
    const auto& models = GetFclModels();
    const auto places = GetFclPlaces();
    std::size_t step = 0;
    std::size_t touching = 0;
    for (auto _ : state)
    {
        const auto& own = places[step++];
        for (const auto& [a, b] : scene.pairs)
        {
            const fcl::CollisionRequestd request;
            // A new result for each pair: FCL adds contacts to the one it is given, so a contact
            // of an earlier pair would count again.
            fcl::CollisionResultd result;
            touching += fcl::collide(models[a].get(), own[a], models[b].get(), own[b], request, result) != 0;
        }
    }
    Report(state, touching);
}
BENCHMARK(FclTouching)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

void FclNear(benchmark::State& state)
{
    const scene::Scene& scene = GetScene();
    const auto& models = GetFclModels();
    const auto places = GetFclPlaces();
    std::size_t step = 0;
    std::size_t near = 0;
    for (auto _ : state)
    {
        const auto& own = places[step++];
        for (const auto& [a, b] : scene.pairs)
        {
            const fcl::DistanceRequestd request;
            fcl::DistanceResultd result;
            result.min_distance =
                scene::NearDistance; // looks no further; without it a step takes a thousand times as long
            // Must be strictly less: if nothing nearer turns up, the bound set above is what
            // remains, and that isn't near.
            near +=
                fcl::distance(models[a].get(), own[a], models[b].get(), own[b], request, result) < scene::NearDistance;
        }
    }
    Report(state, 0, near);
}
BENCHMARK(FclNear)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

/// Ten places on the way; what is thinner than the steps between them is missed.
void FclTouchingOnTheWay(benchmark::State& state)
{
    constexpr std::size_t Places = 10;
    const scene::Scene& scene = GetScene();
    const auto& models = GetFclModels();
    std::size_t step = 0;
    std::size_t touching = 0;
    for (auto _ : state)
    {
        const scene::Step& from = scene.steps[step == 0 ? 0 : step - 1];
        const scene::Step& to = scene.steps[step++];
        // Worked out once for each part and not for each pair, but within the measured time,
        // unlike the places that GetFclPlaces prepares.
        std::array<std::vector<fcl::Transform3d>, Places> places;
        for (const scene::Part& part : scene.parts)
        {
            const collision::Screw motion(from.*part.place, to.*part.place);
            // Takes the fractions 0.1, 0.2 and so on up to 1. The start is left out, as it was the
            // end of the step before.
            for (std::size_t i = 0; i < Places; ++i)
                places[i].push_back(ToFcl(motion.GetPose(static_cast<double>(i + 1) / Places)));
        }
        for (const auto& [a, b] : scene.pairs)
        {
            bool isTouching = false;
            // Stops at the first place that touches, so a pair that stays apart costs the most,
            // with ten queries.
            for (std::size_t i = 0; i < Places && !isTouching; ++i)
            {
                const fcl::CollisionRequestd request;
                fcl::CollisionResultd result;
                isTouching =
                    fcl::collide(models[a].get(), places[i][a], models[b].get(), places[i][b], request, result) != 0;
            }
            touching += isTouching;
        }
    }
    Report(state, touching);
}
BENCHMARK(FclTouchingOnTheWay)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

} // namespace
