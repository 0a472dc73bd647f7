/*
 * Times the milling of a wavy surface with several kinds of tools, upright, tilting or with a
 * checked holder. CutWave hands over the whole path, which GetPose derives from the step number
 * alone, so all tools get the same positions. In Mill this happens while the clock is paused, and
 * only ExecuteCuts is timed; Mesh has the cuts done beforehand too and times only the mesh. Each
 * iteration needs a new verifier, as the old block is already milled.
 */
#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/tools/revolved/vxBullMill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <tests/support/Meshes.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <memory>
#include <vector>

/// Mills a wavy surface into a block of 200 x 200 x 50 mm, with a tool of 6 mm, cells of 0.1 mm, and moves of 0.5 mm in
/// rows 0.4 mm apart. Processor time of all threads counts, so that a busy machine matters little.
namespace
{

constexpr auto Metric = measures::vxMeasurable::Units::Metric;
// 401 steps make a row, so this is a little more than 249 rows and reaches y = 99.6, about half of
// the block.
constexpr std::size_t MoveCount = 100000;

using Tool = misc::vxAutoPointer<cadcam::vxTool>;

cadcam::MillBody GetBody()
{
    return {.diameter = 6,
            .fluteLength = 20,
            .shoulderLength = 40,
            .holder = cadcam::vxHolderDefinition(30, 30, Metric),
            .arbor = cadcam::vxArborDefinition(Metric),
            .units = Metric};
}

vxRigidFrame GetPose(std::size_t step, float lean)
{
    constexpr std::size_t stepsInRow = 401;
    const std::size_t row = step / stepsInRow;
    const std::size_t inRow = step % stepsInRow;
    // Odd rows run back. Step 400 ends row 0 at x = 200 and step 401 begins row 1 at the same x,
    // so the path has no long way back.
    const float x = 0.5F * static_cast<float>(row % 2 == 0 ? inRow : stepsInRow - 1 - inRow);
    const float y = 0.4F * static_cast<float>(row);
    // The tilt depends on x alone, so neighbouring rows have the same tilt side by side although
    // they run in opposite directions. With a lean of 0.3 it swings between -17 and 17 degrees;
    // with 0 the tool stays upright.
    const float angle = lean * std::sin(x / 10);
    // The last four numbers are a quaternion for a turn about X, hence the half angles.
    return {x, y, -6 + 3 * std::sin(x / 15) * std::cos(y / 20), std::cos(angle / 2), std::sin(angle / 2), 0, 0};
}

std::unique_ptr<vxRovanVerifier> MakeVerifier(const Tool& tool, const vxRovanVerifier::Parts& checked)
{
    std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(0.1F);
    verifier->SetStockModel(tests::Block({200, 200, 50}, {0, 0, -50}), 0.01F);
    verifier->SetTools({{tool, 1}});
    verifier->SetCheckedParts(checked);
    return verifier;
}

void CutWave(vxRovanVerifier& verifier, float lean)
{
    // Each move starts exactly where the one before ended, since both poses come from the same
    // step number.
    for (std::size_t i = 0; i < MoveCount; ++i)
        verifier.Cut(GetPose(i, lean), GetPose(i + 1, lean));
}

void Mill(benchmark::State& state, const Tool& tool, float lean,
          const vxRovanVerifier::Parts& checked = {.edge = false})
{
    // Declared outside the loop, so that a verifier is destroyed when the next one replaces it,
    // with the clock paused, or after the loop. Its end is never part of the measured time.
    std::unique_ptr<vxRovanVerifier> verifier;
    for (auto _ : state)
    {
        state.PauseTiming();
        verifier = MakeVerifier(tool, checked);
        CutWave(*verifier, lean);
        state.ResumeTiming();
        benchmark::DoNotOptimize(verifier->ExecuteCuts());
    }
    // Gives moves for each second of measured time, which here is the time of ExecuteCuts.
    state.counters["moves"] = benchmark::Counter(MoveCount, benchmark::Counter::kIsIterationInvariantRate);
}

void Ball(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxSpherMill>(GetBody()), 0);
}
void BullNose(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxBullMill>(GetBody(), 1), 0);
}
void Flat(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxEndMill>(GetBody()), 0);
}
void TiltingBall(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxSpherMill>(GetBody()), 0.3F);
}
void TiltingFlat(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxEndMill>(GetBody()), 0.3F);
}

/// The first mesh of what a ball mill has left.
void Mesh(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        const std::unique_ptr<vxRovanVerifier> verifier =
            MakeVerifier(misc::MakeAutoPointer<cadcam::vxSpherMill>(GetBody()), {.edge = false});
        CutWave(*verifier, 0);
        // The cuts are worked off before the clock goes on, so they don't count as part of the
        // mesh.
        verifier->ExecuteCuts();
        state.ResumeTiming();
        benchmark::DoNotOptimize(verifier->GetStockMesh());
    }
}

/// The holder passes 4 mm above the surface.
void CheckedHolder(benchmark::State& state, const cadcam::vxHolderDefinition& holder)
{
    // Apart from the holder and a shoulder of 20 mm instead of 40, this is the mill of Ball on the
    // same path. The difference to Ball shows what checking the holder costs.
    cadcam::MillBody body = GetBody();
    body.shoulderLength = 20;
    body.holder = holder;
    Mill(state, misc::MakeAutoPointer<cadcam::vxSpherMill>(body), 0, {.edge = false, .holder = true});
}
void RoundHolder(benchmark::State& state)
{
    // The holder belongs to a temporary body, which lives until CheckedHolder returns.
    CheckedHolder(state, GetBody().holder);
}
/// The same as triangles.
void MeshHolder(benchmark::State& state)
{
    // Radius and height, turned about the default axis: 15 and 30 match the holder of 30 x 30 in
    // GetBody, so RoundHolder and MeshHolder differ only in how the shape is given.
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 0}, {15, 0}, {15, 30}, {0, 30}};
    const auto mesh = cadcam::CreateRevolvedMesh<double>(cadcam::vx2dPolyLine<double>(half), 0.002, Metric);
    CheckedHolder(state, cadcam::vxHolderDefinition(cadcam::vxMeshSolidDefinition(mesh)));
}
BENCHMARK(Ball)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BullNose)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Flat)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(TiltingBall)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(TiltingFlat)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(RoundHolder)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Mesh)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(MeshHolder)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
