#include <cadcam/posted/vxEnrichedPostedTP.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cstddef>
#include <fstream>
#include <memory>
#include <vector>

/// Ten million moves of a five-axis machine, as a host fills them in and as others walk over them, beside plain arrays
/// of the same axis values.

namespace
{

constexpr std::size_t MoveCount = 10'000'000;
constexpr std::size_t AxisCount = 5;

using PlainMoves = std::vector<std::array<float, AxisCount>>;

void Fill(cadcam::vxEnrichedPostedTP& toolpath)
{
    vxEnrichedPostedMove move(AxisCount);
    for (std::size_t index = 0; index < MoveCount; ++index)
    {
        for (std::size_t axis = 0; axis < AxisCount; ++axis)
            move.SetAxisValue(axis, static_cast<float>(index + axis));
        toolpath.push_back(move);
    }
}

void Fill(PlainMoves& moves)
{
    moves.reserve(MoveCount);
    for (std::size_t index = 0; index < MoveCount; ++index)
    {
        std::array<float, AxisCount>& values = moves.emplace_back();
        for (std::size_t axis = 0; axis < AxisCount; ++axis)
            values[axis] = static_cast<float>(index + axis);
    }
}

float AddUp(const cadcam::vxEnrichedPostedTP& toolpath)
{
    float sum = 0;
    for (const vxEnrichedPostedMove& move : toolpath)
        for (const float value : move.GetAxisValues())
            sum += value;
    return sum;
}

float AddUp(const PlainMoves& moves)
{
    float sum = 0;
    for (const auto& values : moves)
        for (const float value : values)
            sum += value;
    return sum;
}

/// Of this process, in bytes.
double GetMemory()
{
    double pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * 4096;
}

template <class Moves>
void FillIn(benchmark::State& state)
{
    // Memory that nobody has used for a while can be slow to get, most of all in a virtual machine.
    Fill(*std::make_unique<Moves>());
    for (auto _ : state)
    {
        const double before = GetMemory();
        Moves moves;
        Fill(moves);
        benchmark::DoNotOptimize(moves);
        state.counters["bytes/move"] = (GetMemory() - before) / static_cast<double>(MoveCount);
    }
}
BENCHMARK(FillIn<cadcam::vxEnrichedPostedTP>)->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK(FillIn<PlainMoves>)->Unit(benchmark::kMillisecond)->MinTime(2);

template <class Moves>
void WalkOver(benchmark::State& state)
{
    Moves moves;
    Fill(moves);
    for (auto _ : state)
        benchmark::DoNotOptimize(AddUp(moves));
}
BENCHMARK(WalkOver<cadcam::vxEnrichedPostedTP>)->Unit(benchmark::kMillisecond)->MinTime(1);
BENCHMARK(WalkOver<PlainMoves>)->Unit(benchmark::kMillisecond)->MinTime(1);

} // namespace
