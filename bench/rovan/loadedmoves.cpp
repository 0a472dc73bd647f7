/*
 * Measures the time and memory needed to turn twenty toolpaths into a list of operations, then the
 * time to read all axis values and to find moves by number. LoadMoves makes and drops its own list
 * in each round. The other benchmarks, except for the plain array, share the list that GetLoaded
 * fills at its first call and keeps until the program ends. They call it before their loops, so
 * filling it is not in their times.
 */
#include <rovan/operations/moves/vxRovanMoveNumbering.h>
#include <rovan/operations/store/vxRovanOperationList.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <benchmark/benchmark.h>

#include <bench/rovan/ProcessMemory.h>

#include <array>
#include <random>

// What ten million moves of a five-axis machine cost once they are loaded.

namespace
{

// Has to be a multiple of OperationCount, here 500000 moves for each, or fewer moves are loaded
// than FindMoves draws numbers for.
constexpr std::uint32_t MoveCount = 10'000'000;
constexpr std::size_t AxisCount = 5;
constexpr std::size_t OperationCount = 20;

std::vector<cadcam::vxEnrichedPostedTP> MakeToolpaths()
{
    std::vector<cadcam::vxEnrichedPostedTP> toolpaths(OperationCount);
    for (cadcam::vxEnrichedPostedTP& toolpath : toolpaths)
        for (std::uint32_t number = 0; number < MoveCount / OperationCount; ++number)
        {
            vxEnrichedPostedMove move(AxisCount);
            // Small whole numbers that differ between the axes: move 1234 gets 236 on axis 2.
            for (std::size_t axis = 0; axis < AxisCount; ++axis)
                move.SetAxisValue(axis, static_cast<float>(number % 1000 + axis));
            move.SetTime(0.01F);
            toolpath.push_back(move);
        }
    return toolpaths;
}

void Load(std::vector<cadcam::vxEnrichedPostedTP>& toolpaths, bool isConsumed,
          opCollection::vxRovanOperationListImpl& operations)
{
    // One numbering for all toolpaths, so the numbers run on from one operation to the next.
    // FindMoves counts on finding each one from 1 to MoveCount.
    opCollection::vxRovanMoveNumbering numbering;
    for (cadcam::vxEnrichedPostedTP& toolpath : toolpaths)
        operations.AppendOperation().moves = numbering.CreateMoves(toolpath, isConsumed);
    operations.Build();
}

opCollection::vxRovanOperationListImpl& GetLoaded()
{
    static opCollection::vxRovanOperationListImpl operations;
    if (operations.Empty())
    {
        // The toolpaths go at the end of this block, and only the list stays.
        std::vector<cadcam::vxEnrichedPostedTP> toolpaths = MakeToolpaths();
        Load(toolpaths, true, operations);
    }
    return operations;
}

/// Peak: the most memory that loading takes beyond what the host's moves have taken before.
void LoadMoves(benchmark::State& state)
{
    const bool isConsumed = state.range(0) != 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        {
            // The inner block ends while the clock stands still, so freeing the toolpaths and the
            // list is not timed.
            std::vector<cadcam::vxEnrichedPostedTP> toolpaths = MakeToolpaths();
            opCollection::vxRovanOperationListImpl operations;
            // Taken with the toolpaths in memory and the list still empty. Forgetting the peak
            // afterwards leaves out any higher use while the toolpaths were made.
            const double before = GetMemory("VmRSS");
            ForgetPeak();
            state.ResumeTiming();
            Load(toolpaths, isConsumed, operations);
            state.PauseTiming();
            state.counters["peak bytes/move"] = (GetMemory("VmHWM") - before) / MoveCount;
            // Clear drops only the list, so the difference is its share, whatever is left of the
            // toolpaths. If 400 MB go, that is 40 bytes a move. Both counters are overwritten in
            // the second round.
            const double both = GetMemory("VmRSS");
            operations.Clear();
            state.counters["bytes/move"] = (both - GetMemory("VmRSS")) / MoveCount;
        }
        state.ResumeTiming();
    }
}
BENCHMARK(LoadMoves)->ArgName("consumed")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(2);

template <class Moves>
float AddValues(const Moves& moves)
{
    float sum = 0;
    for (const auto& move : moves)
        for (const float value : move)
            sum += value;
    return sum;
}

void WalkPlainArray(benchmark::State& state)
{
    // The yardstick for the walks: five floats side by side, 20 bytes a move and 200 MB in all,
    // with nothing between them.
    const std::vector<std::array<float, AxisCount>> moves(MoveCount, {1, 2, 3, 4, 5});
    for (auto _ : state)
        benchmark::DoNotOptimize(AddValues(moves));
}
BENCHMARK(WalkPlainArray)->Unit(benchmark::kMillisecond);

void WalkMoves(benchmark::State& state)
{
    const opCollection::vxRovanOperationListImpl& operations = GetLoaded();
    for (auto _ : state)
    {
        // The same additions as over the plain array, so the difference in time comes from how the
        // moves are kept and reached.
        float sum = 0;
        for (const auto& operation : operations.GetOperations())
            for (const opCollection::vxRovanCoreMove& move : operation->moves)
                for (const float value : move.GetAxisValues())
                    sum += value;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(WalkMoves)->Unit(benchmark::kMillisecond);

/// As a host does it.
void WalkThroughHandles(benchmark::State& state)
{
    const opCollection::vxRovanOperationList operations(misc::Borrow(&std::as_const(GetLoaded())));
    for (auto _ : state)
    {
        float sum = 0;
        for (auto operation = operations.GetOperationListBegin(); operation != operations.GetOperationListEnd();
             ++operation)
            for (auto move = operation->GetComplexMoveListBegin(); move.IsValid(); move++)
                for (std::size_t axis = 0; axis < AxisCount; ++axis)
                    sum += move->GetAxisValue(axis);
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(WalkThroughHandles)->Unit(benchmark::kMillisecond);

/// A million numbers in each round.
template <auto Find>
void FindMoves(benchmark::State& state)
{
    const opCollection::vxRovanOperationListImpl& operations = GetLoaded();
    // Not seeded, so both searches get the same numbers in each run. Their random order keeps a
    // search from profiting from the one before.
    std::mt19937 random;
    std::uniform_int_distribution<std::uint32_t> distribution(1, MoveCount);
    std::vector<std::uint32_t> numbers(1'000'000);
    for (std::uint32_t& number : numbers)
        number = distribution(random);

    // Reading the time makes each search touch the move it found. The result is used unchecked, so
    // each number drawn has to exist.
    for (auto _ : state)
        for (const std::uint32_t number : numbers)
            benchmark::DoNotOptimize((operations.*Find)(number).move->GetTime());
}
BENCHMARK(FindMoves<&opCollection::vxRovanOperationListImpl::GetMoveByNciNumber>)
    ->Name("FindMillionNciNumbers")
    ->Unit(benchmark::kMillisecond);
BENCHMARK(FindMoves<&opCollection::vxRovanOperationListImpl::GetMoveByBlockNumber>)
    ->Name("FindMillionBlockNumbers")
    ->Unit(benchmark::kMillisecond);

} // namespace
