/*
 * Times the milling of a block along a generated toolpath, first by calling the verifier directly
 * and then through a whole simulation. A Job joins a tool with a function that hands out places
 * one by one: MillAlone turns neighbouring places into cuts, while MakeOperations turns the same
 * places into moves of three axes for Run. Run sets up the facade once, then restarts the
 * simulation in each iteration and handles messages until it stops, while a Listener sets the
 * precision and counts events. Handler and facade are taken down at the end of Run, so that the
 * next benchmark can create its own.
 */
#include <rovan/host/vxRovanFacade.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <platform/ViewWindow.h>
#include <platform/messages.h>

#include <tests/support/Meshes.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>
#include <functional>
#include <memory>
#include <numbers>
#include <optional>
#include <string>

// A whole run that mills a mould into the stock of the small mill, layer by layer, with cells of 0.1 mm: beside what
// the verifier alone takes for the same cuts, by moves, by length and by time, with a picture at 30 frames a second,
// and with a film of it. Processor time of all threads counts. What comes before the run and after it doesn't.
//
// Roughing clears a pocket with a flat mill whose shank follows its flutes down between the walls, and may touch them.

namespace
{

constexpr auto Metric = measures::vxUnitsFactory::Metric;
// MillAlone sets this precision itself and Listener sets it for the simulated run, so that both
// cut equally fine and their times can be compared.
constexpr float Cell = 0.1F;
constexpr float StockTop = 108;
constexpr float TipHeight = 420; ///< of the tool's tip when all axes stand at 0

using Point = vxRovanVerifier::Point;

template <class Mill>
cadcam::vxEnrichedTool MakeTool(double diameter)
{
    // The flutes are 12 long and the pocket goes 25 deep, so at its last level 13 of what follows
    // the flutes is below the top of the stock.
    const cadcam::MillBody body{.diameter = diameter,
                                .fluteLength = 12,
                                .shoulderLength = 40,
                                .holder = cadcam::vxHolderDefinition(30, 30, Metric),
                                .arbor = cadcam::vxArborDefinition(Metric),
                                .units = Metric};
    return cadcam::vxEnrichedTool(misc::MakeAutoPointer<Mill>(body), u"tool", 1);
}

using PlaceFunction = std::function<void(const Point&)>;

// The function passes its places to a callback, so no list of a million places has to be kept
// within the measured time. A plain pointer is enough, since the generators capture nothing.
struct Job
{
    cadcam::vxEnrichedTool tool;
    /// Where the tip goes, as seen from the stock.
    void (*forEachPlace)(std::size_t count, const PlaceFunction& go);
};

/// Of the mould, with steep walls and a wavy ground.
float GetDepth(float x, float y)
{
    // The wall term is almost 0 inside the mould and grows steeply at its edge. At the centre the
    // depth is 25 / 1 + 0 = 25; at x = 42, y = 0 the wall is 1 and the depth 12.5 + sin(8.4),
    // about 13.4. Far outside only the wave is left, which can be negative and lift the tip up to
    // 1 mm above the stock.
    const float wall = std::pow(x / 42, 4.0F) + std::pow(y / 32, 4.0F);
    return 25 / (1 + std::pow(wall, 4.0F)) + std::sin(x / 5) * std::cos(y / 6);
}

constexpr std::size_t LayerCount = 5;

/// Rows to and fro.
void ForEachPlaceInMould(std::size_t count, const PlaceFunction& go)
{
    constexpr std::size_t inRow = 401;
    const std::size_t inLayer = count / LayerCount;
    // A count of 10,000 gives 2,000 places in a layer, so 2000 / 401 + 1 = 5 rows, 16 mm apart,
    // the last with only 396 places. A million places give 499 rows, 0.16 mm apart. Adding 1 also
    // keeps the divisor above 0.
    const float rowDistance = 80.0F / static_cast<float>(inLayer / inRow + 1);
    for (std::size_t i = 0; i < LayerCount * inLayer; ++i)
    {
        const std::size_t row = i % inLayer / inRow;
        const std::size_t step = i % inLayer % inRow;
        // Even rows run from -50 to 0.25 * 400 - 50 = 50 and odd rows back, so a row starts at the
        // x where the one before it ended.
        const float x = 0.25F * static_cast<float>(row % 2 == 0 ? step : inRow - 1 - step) - 50;
        const float y = rowDistance * static_cast<float>(row) - 40;
        const float part = static_cast<float>(i / inLayer + 1) / LayerCount;
        go({x, y, StockTop - part * GetDepth(x, y)});
    }
}

/// Rings from the middle outwards, in levels of 5 mm.
void ForEachPlaceInPocket(std::size_t count, const PlaceFunction& go)
{
    constexpr std::size_t ringCount = 5;
    // 10,000 places give 400 for a ring. The angle is divided by inRing - 1, so a ring needs at
    // least 2 places, which takes a count of 50 or more.
    const std::size_t inRing = count / LayerCount / ringCount;
    for (std::size_t i = 0; i < LayerCount * ringCount * inRing; ++i)
    {
        const float size = static_cast<float>(i / inRing % ringCount + 1) / ringCount;
        // Dividing by inRing - 1 puts the last place of a ring at a full turn, on top of its
        // first, so the ring closes before the tool goes on.
        const float angle =
            2 * std::numbers::pi_v<float> * static_cast<float>(i % inRing) / static_cast<float>(inRing - 1);
        // The levels lie at z = 103, 98, 93, 88 and 83. The tool gets down to the next one in a
        // single slanting move, from x = 40 on the widest ring to x = 8 on the smallest.
        go({40 * size * std::cos(angle),
            30 * size * std::sin(angle),
            StockTop - 5 * static_cast<float>(i / (ringCount * inRing) + 1)});
    }
}

Job MakeMould()
{
    return {MakeTool<cadcam::vxSpherMill>(6), ForEachPlaceInMould};
}
Job MakePocket()
{
    return {MakeTool<cadcam::vxEndMill>(10), ForEachPlaceInPocket};
}

/// The machine's table moves in X and Y, the head in Z.
vxRovanOperationsProgramme::Operations MakeOperations(const Job& job, std::size_t moveCount)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    const auto go = [&](const Point& place)
    {
        vxEnrichedPostedMove move(3);
        move.SetAxisValue(0, place.x);
        move.SetAxisValue(1, place.y);
        // The tip stands at 420 when the axis is at 0, so a tip at the stock's top needs 108 - 420
        // = -312.
        move.SetAxisValue(2, place.z - TipHeight);
        move.SetTime(0.005F);
        move.SetSpindleSpeed(10000);
        toolpath->push_back(move);
    };
    job.forEachPlace(moveCount, go);
    return {vxRovanCADCAMInputOperation({}, {u"X", u"Y", u"Z"}, {job.tool}, {}, toolpath, u"Milling", 10)};
}

void MillAlone(benchmark::State& state, const Job& job)
{
    for ([[maybe_unused]] const auto step : state)
    {
        state.PauseTiming();
        const std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
        verifier->SetPrecision(Cell);
        verifier->SetStockModel(tests::Block({100, 80, 48}, {-50, -40, StockTop - 48}), 0.01F);
        verifier->SetTools({{job.tool.GetTool(), 1}});
        state.ResumeTiming();
        // Empty until the first place, which only sets where cutting starts: 10,000 places make
        // 9,999 cuts.
        std::optional<vxRigidFrame> before;
        const auto go = [&](const Point& place)
        {
            const vxRigidFrame frame = {place.x, place.y, place.z, 1, 0, 0, 0};
            if (before)
                verifier->Cut(*before, frame);
            before = frame;
        };
        job.forEachPlace(static_cast<std::size_t>(state.range(0)), go);
        state.counters["contacts"] = static_cast<double>(verifier->ExecuteCuts().size() - 1);
    }
}
void MillAlone(benchmark::State& state)
{
    MillAlone(state, MakeMould());
}
void RoughAlone(benchmark::State& state)
{
    MillAlone(state, MakePocket());
}

class Listener final : public vxRovanPluginNotificationHandler
{
public:
    void OnVerificationStarted(vxRovanVerifier* verifier, unsigned long long /*index*/) override
    {
        verifier->SetPrecision(Cell);
    }
    void OnVerificationFailed(OperationIterator /*operation*/, MoveIterator /*move*/, const misc::vxstring& /*tool*/,
                              const misc::vxstring& /*stock*/, const double& /*fraction*/,
                              unsigned int /*flags*/) override
    {
        ++contacts;
    }
    void OnRender() override { ++frames; }
    void OnLastSimulationStepCompleted() override { ++ends; }

    std::size_t contacts = 0;
    std::size_t frames = 0;
    std::size_t ends = 0;
};

enum class Picture
{
    None,
    Small,
    SmallInWindow,
    FullHD,
    FilmInFullHD
};

void Run(benchmark::State& state, vxRovanFacade::Metrics metrics, short speed, Picture picture = Picture::None,
         const Job& job = MakeMould())
{
    const std::string film = (std::filesystem::temp_directory_path() / "bench.mp4").string();
    vxRovanStartUpParams settings;
    settings.SetCollControlEnabled(false);
    settings.SetMaxFrameRate(30);
    // The facade takes the window's number, so the window has to be opened first. It closes when
    // Run returns, which is after the facade has been destroyed.
    const std::unique_ptr<platform::ViewWindow> window =
        picture == Picture::SmallInWindow ? platform::ViewWindow::Open({1200, 900}, u"bench") : nullptr;
    if (picture == Picture::SmallInWindow && !window)
        return state.SkipWithError("needs a screen");
    vxRovanFacade& simulation = *vxRovanFacade::Create(window ? window->GetNumber() : 0, settings, 0);
    Listener listener;
    simulation.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    simulation.EnableVerification(true);
    simulation.LoadMachineDefinition(misc::vxFileName("samples/machines/mill3/mill3.xml", false).GetFullPath(),
                                     nullptr); // from the repository
    if (picture == Picture::Small)
        simulation.GetViewService().SetSceneSize(1200, 900);
    else if (picture == Picture::FullHD || picture == Picture::FilmInFullHD)
        simulation.GetViewService().SetSceneSize(1920, 1080);
    simulation.LoadOperations(MakeOperations(job, static_cast<std::size_t>(state.range(0))), Metric, nullptr, nullptr);
    simulation.SetSimulationMetrics(metrics);
    simulation.SetSimulationSpeed(speed);
    for ([[maybe_unused]] const auto step : state)
    {
        state.PauseTiming();
        simulation.RestartSimulation();
        simulation.GetVerificationService()->GetVerifier(0)->EnableDeviationCheck(false); // once, at the end
        // Reset after the restart, so that the counters show what this iteration's run brings.
        listener.contacts = listener.frames = 0;
        if (picture == Picture::FilmInFullHD)
            simulation.GetViewService().StartVideoCapture(film.c_str(), 30, 4294967295U);
        state.ResumeTiming();
        simulation.RunSimulation(false);
        // The run goes on while messages are handled, so the loop has to keep handling them until
        // the status changes.
        while (simulation.GetSimulationStatus() == vxRovanSimulationStatus::Running)
        {
            platform::WaitForMessages();
            platform::HandleMessages();
        }
        simulation.GetVerificationService()->GetVerifier(0)->CheckCollision(); // needs all that has waited to be cut
        state.PauseTiming();
        if (picture == Picture::FilmInFullHD)
            simulation.GetViewService().EndVideoCapture();
        state.ResumeTiming();
    }
    std::filesystem::remove(film);
    state.counters["contacts"] = static_cast<double>(listener.contacts);
    state.counters["frames"] = static_cast<double>(listener.frames);
    // The listener is a local that is only lent to the facade, so it has to be taken out before
    // Run returns.
    simulation.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    vxRovanFacade::Destroy();
}

void RunByMoves(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::MoveBased, 0);
}
void RunByMovesWithPicture(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::MoveBased, 0, Picture::Small);
}
void RunByMovesInWindow(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::MoveBased, 0, Picture::SmallInWindow);
}
void RunInFullHD(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::MoveBased, 0, Picture::FullHD);
}
void RunWithFilm(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::MoveBased, 0, Picture::FilmInFullHD);
}
/// Each step stops within a move.
void RunByLength(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::LengthBased, 0);
}
/// 32 moves in a step.
void RunFastByLength(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::LengthBased, 5);
}
/// So fast that it never waits for the clock.
void RunByTime(benchmark::State& state)
{
    // Speeds are powers of two: 2^14 = 16,384, so a million moves of 0.005 seconds, 5,000 seconds
    // in all, shrink to about 0.3 seconds.
    Run(state, rovan::SharedSettings::TimeBased, 14);
}
/// 256 times as fast as the machine, which takes 20 seconds for a million moves.
void RunByClock(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::TimeBased, 8);
}
void RoughByMoves(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::MoveBased, 0, Picture::None, MakePocket());
}
void RoughByLength(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::LengthBased, 0, Picture::None, MakePocket());
}
void RoughByTime(benchmark::State& state)
{
    Run(state, rovan::SharedSettings::TimeBased, 14, Picture::None, MakePocket());
}

// The counts arrive as state.range(0). Fixing one iteration keeps the library from repeating a
// long run until its time is steady.
void Measure(benchmark::internal::Benchmark* benchmark)
{
    benchmark->Arg(10'000)->Arg(100'000)->Arg(1'000'000)->Iterations(1)->MeasureProcessCPUTime()->Unit(
        benchmark::kMillisecond);
}
BENCHMARK(MillAlone)->Apply(Measure);
BENCHMARK(RunByMoves)->Apply(Measure);
BENCHMARK(RunByMovesWithPicture)->Apply(Measure);
BENCHMARK(RunByMovesInWindow)->Apply(Measure);
BENCHMARK(RunInFullHD)->Apply(Measure);
BENCHMARK(RunWithFilm)->Apply(Measure);
BENCHMARK(RunByLength)->Apply(Measure);
BENCHMARK(RunFastByLength)->Apply(Measure);
BENCHMARK(RunByTime)->Apply(Measure);
BENCHMARK(RunByClock)->Apply(Measure);
BENCHMARK(RoughAlone)->Apply(Measure);
BENCHMARK(RoughByMoves)->Apply(Measure);
BENCHMARK(RoughByLength)->Apply(Measure);
BENCHMARK(RoughByTime)->Apply(Measure);

} // namespace
