/*
 * Measures cutting on a turning bar, from handing over the moves to the separation into pieces.
 * Each iteration gets a new verifier from MakeVerifier while the clock is paused, since a bar that
 * has been cut would leave less to do. Then the moves go in through Cut, ExecuteCuts works them
 * off and BeginPieces ends the run. Mill sends a revolved tool along the bar, Turn cuts grooves
 * with an insert, and Rough takes the bar down in layers. The moves counter is a rate: moves for
 * each second of measured time.
 */
#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/turning/vxDiamondTurningTool.h>
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>

/// Cuts a bar of 40 x 100 mm that turns about its axis, with cells of 0.1 mm: with a mill of 10 mm that stands beside
/// that axis, or with an insert whose holder is checked. Processor time of all threads counts, until the stock is cut
/// on all sides, as BeginPieces wants it.
namespace
{

constexpr auto Metric = measures::vxMeasurable::Units::Metric;

using Tool = misc::vxAutoPointer<cadcam::vxTool>;

std::unique_ptr<vxRovanVerifier> MakeVerifier(const Tool& tool)
{
    // Half of the section: the first coordinate runs along the X axis, the second is the radius.
    // Turned about X, the 20 gives a bar 40 mm thick.
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 0}, {100, 0}, {100, 20}, {0, 20}, {0, 0}};
    const auto bar = cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X});
    std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(0.1F);
    verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(bar), 0.01F);
    verifier->SetTools({{tool, 1}});
    verifier->SetTurningRotaryAxis(0);
    verifier->SetTurningSpindleMode(1);
    verifier->SetCheckedParts({.edge = false});
    return verifier;
}

/// @param moves along the bar, in a wave
void Mill(benchmark::State& state, const Tool& tool, int moves)
{
    // Both arguments of the benchmark follow the same wave from x = 5 to x = 95, only in pieces of
    // different length: 4 moves are 22.5 mm long in x, 200 moves 0.45 mm. Since z stays between 17
    // and 19 and the bar has a radius of 20, the tool is in the material all the way.
    const auto getPose = [&](int i)
    {
        const auto part = static_cast<float>(i) / static_cast<float>(moves);
        return vxRigidFrame{5 + 90 * part, 4, 18 - std::sin(6 * part)}; // 4 mm beside the axis, above it
    };
    for (auto _ : state)
    {
        state.PauseTiming();
        const std::unique_ptr<vxRovanVerifier> verifier = MakeVerifier(tool);
        state.ResumeTiming();
        for (int i = 0; i < moves; ++i)
            verifier->Cut(getPose(i), getPose(i + 1));
        benchmark::DoNotOptimize(verifier->ExecuteCuts());
        verifier->BeginPieces();
        // The mesh is taken only to count its triangles, so the clock is paused for it.
        state.PauseTiming();
        const double cut = static_cast<double>(verifier->GetStockMesh()->GetNumberOfTriangles());
        state.counters["triangles"] = cut;
        state.ResumeTiming();
    }
    state.counters["moves"] = benchmark::Counter(moves, benchmark::Counter::kIsIterationInvariantRate);
}

// Shared by the flat and the ball mill, so that the two benchmarks differ only in the kind of
// tool.
cadcam::MillBody GetBody()
{
    return {.diameter = 10,
            .fluteLength = 30,
            .shoulderLength = 40,
            .holder = cadcam::vxHolderDefinition(30, 30, Metric),
            .arbor = cadcam::vxArborDefinition(Metric),
            .units = Metric};
}

void Flat(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxEndMill>(GetBody()), static_cast<int>(state.range(0)));
}
void Ball(benchmark::State& state)
{
    Mill(state, misc::MakeAutoPointer<cadcam::vxSpherMill>(GetBody()), static_cast<int>(state.range(0)));
}
/// Turns grooves, layer by layer. On its way back, the holder goes ahead of the insert.
/// @param swing of the tool on its way, in radians
void Turn(benchmark::State& state, double swing)
{
    const auto extrude = [](const std::vector<cadcam::vxTPoint2d<double>>& corners, double thickness)
    {
        cadcam::vxExtrudedSolidDefinition::Profile outline;
        outline.elements.emplace_back(corners);
        return cadcam::vxExtrudedSolidDefinition(outline, {0, 0, -thickness}, Metric);
    };
    // The tip is at 0 and the sides draw in from 3 mm to 2.8 mm. The holder begins 2 mm above the
    // tip and is 2.4 mm wide, so it is narrower than the insert, but 20 mm thick instead of 3.
    const auto insert = extrude({{-1.5, 0}, {1.5, 0}, {1.4, 4}, {-1.4, 4}, {-1.5, 0}}, 3);
    const auto holder = extrude({{-1.2, 2}, {1.2, 2}, {1.2, 30}, {-1.2, 30}, {-1.2, 2}}, 20);
    const Tool tool = misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(
        cadcam::vxCuttingPartDefinition(insert), cadcam::vxHolderDefinition(holder), Metric);
    int moves = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        const std::unique_ptr<vxRovanVerifier> verifier = MakeVerifier(tool);
        // Replaces what MakeVerifier has set. The edge must be named again, as a new set of parts
        // begins with the defaults.
        verifier->SetCheckedParts({.edge = false, .holder = true});
        state.ResumeTiming();
        // Starts anew in each iteration, so that the counter below gets the moves of a single one:
        // 8 grooves * 10 layers * 4 moves = 320.
        moves = 0;
        vxRigidFrame last = {10, 0, 21};
        const auto go = [&](double x, double z)
        {
            // Half the angle, as a quaternion needs it. Odd moves end tilted by the whole swing
            // about Y, even ones upright, so with a swing of 0.02 every move also turns the tool
            // by 0.02 radians. A layer has four moves, so each layer repeats the same pattern.
            const double half = ++moves % 2 == 0 ? 0 : swing / 2;
            const vxRigidFrame next(static_cast<float>(x),
                                    0,
                                    static_cast<float>(z),
                                    static_cast<float>(std::cos(half)),
                                    0,
                                    static_cast<float>(std::sin(half)),
                                    0);
            verifier->Cut(last, next);
            last = next;
        };
        for (int groove = 0; groove < 8; ++groove)
            for (int layer = 1; layer <= 10; ++layer)
            {
                // The tool travels 6 mm with an insert 3 mm wide, which makes a groove of 9 mm;
                // the next one starts 10 mm further on. The tenth layer reaches a radius of 15.
                const double x = 10 + 10 * groove;
                go(x, 20 - 0.5 * layer);
                go(x + 6, 20 - 0.5 * layer);
                go(x + 6, 21);
                go(x, 21);
            }
        benchmark::DoNotOptimize(verifier->ExecuteCuts());
        verifier->BeginPieces();
    }
    state.counters["moves"] = benchmark::Counter(moves, benchmark::Counter::kIsIterationInvariantRate);
}
void Insert(benchmark::State& state)
{
    Turn(state, 0);
}
void SwingingInsert(benchmark::State& state)
{
    Turn(state, 0.02);
}

/// Roughs the bar, layer by layer. A simulation has a hundredth of the moves cut at a time.
void Rough(benchmark::State& state)
{
    constexpr int layers = 142;
    int moves = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        const std::unique_ptr<vxRovanVerifier> verifier =
            MakeVerifier(misc::MakeAutoPointer<cadcam::vxDiamondTurningTool>(Metric));
        verifier->SetCheckedParts({.edge = false, .holder = true});
        state.ResumeTiming();
        moves = 0;
        vxRigidFrame last = {105, 0, 25};
        const auto go = [&](double x, double z)
        {
            const vxRigidFrame next(static_cast<float>(x), 0, static_cast<float>(z));
            verifier->Cut(last, next);
            last = next;
            // With 5, the cuts are worked off after every fifth move, about a hundredth of the 142
            // * 4 = 568. With 1000, the count is never reached and the call after the layers does
            // everything at once.
            if (++moves % state.range(0) == 0)
                benchmark::DoNotOptimize(verifier->ExecuteCuts());
        };
        for (int layer = 1; layer <= layers; ++layer)
        {
            // The radius goes from 19.9 down to 5.8. Each layer ends 0.2 mm earlier than the one
            // before, at x = 10.2 first and 38.4 last, so a slope remains. The way back is 1 mm
            // higher, and x = 105 lies beyond the end of the bar.
            const double z = 20 - 0.1 * layer;
            go(105, z);
            go(10 + 0.2 * layer, z);
            go(11 + 0.2 * layer, z + 1);
            go(105, z + 1);
        }
        // Needed for the rest: 568 moves in groups of 5 leave 3 that haven't been worked off.
        benchmark::DoNotOptimize(verifier->ExecuteCuts());
        verifier->BeginPieces();
    }
    state.counters["moves"] = benchmark::Counter(moves, benchmark::Counter::kIsIterationInvariantRate);
}
BENCHMARK(Rough)->Arg(5)->Arg(1000)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Insert)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(SwingingInsert)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Flat)->Arg(4)->Arg(200)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Ball)->Arg(4)->Arg(200)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
