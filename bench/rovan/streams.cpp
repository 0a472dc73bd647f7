#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

#include <misc/core/numbertext.h>

#include <benchmark/benchmark.h>

#include <memory>
#include <random>

// What it costs to merge four streams on their way into the simulation, beside copying as many moves as come out.
// The arguments are how many moves and how many operations each stream has. The first repetition also pays for
// fresh memory, which can take longer than all else.

namespace
{

constexpr std::uint64_t StreamCount = 4;
constexpr std::size_t AxisCount = 3; ///< of each stream

using Operation = vxRovanCADCAMInputOperation;

std::vector<misc::vxstring> GetAxisNames(std::uint64_t stream)
{
    std::vector<misc::vxstring> names;
    for (const char16_t* const axis : {u"X", u"Y", u"Z"})
        names.push_back(axis + misc::ToString(stream));
    return names;
}

misc::vxAutoPointer<rovan::vxRovanMachDef> MakeMachine()
{
    constexpr auto Units = measures::vxUnitsFactory::Metric;
    auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Units, true);
    for (std::uint64_t stream = 0; stream < StreamCount; ++stream)
        for (const misc::vxstring& name : GetAxisNames(stream))
            machine->AddObject(
                misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(name, rovan::mkdAxis::Point{1, 0, 0}, Units), {});
    return machine;
}

/// Hardly ever do two streams end a move at the same time.
Operation MakeOperation(std::int32_t number, std::uint64_t stream, std::int64_t moveCount, std::mt19937& random)
{
    std::uniform_real_distribution<float> times(0.01F, 0.1F);
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (std::int64_t index = 0; index < moveCount; ++index)
    {
        vxEnrichedPostedMove move(AxisCount);
        for (std::size_t axis = 0; axis < AxisCount; ++axis)
            move.SetAxisValue(axis, static_cast<float>(index % 1000));
        move.SetTime(times(random));
        toolpath->push_back(move);
    }
    return {{}, GetAxisNames(stream), {}, {}, toolpath, {}, number};
}

vxRovanOperationsProgramme MakeProgramme(std::int64_t moveCount, std::int64_t operationCount)
{
    std::mt19937 random(1);
    vxRovanOperationsProgramme::Operations operations;
    vxRovanOperationsSynchronizationData::Streams streams;
    for (std::uint64_t stream = 0; stream < StreamCount; ++stream)
        for (std::int64_t index = 0; index < operationCount; ++index)
        {
            const auto number = static_cast<std::int32_t>(operations.size() + 1);
            operations.push_back(MakeOperation(number, stream, moveCount / operationCount, random));
            streams[stream].push_back(number);
        }
    vxRovanOperationsProgramme programme(operations);
    programme.SetSynchronizationData(misc::MakeAutoPointer<vxRovanOperationsSynchronizationData>(
        streams, vxRovanOperationsSynchronizationData::StreamsSyncMarkers()));
    return programme;
}

/// Returns how many moves come out.
std::size_t Merge(benchmark::State& state, const vxRovanOperationsProgramme& programme,
                  const misc::vxAutoPointer<rovan::vxRovanMachDef>& machine)
{
    const auto builder = std::make_unique<vxRovanMultiStreamOperationBuilder>(programme, machine, nullptr);
    builder->BuildMultiStreamOperations();
    state.PauseTiming(); // the simulation keeps what was built
    return builder->GetMultiplexedMovesDescriptors().size();
}

void MergeStreams(benchmark::State& state)
{
    const auto machine = MakeMachine();
    const vxRovanOperationsProgramme programme = MakeProgramme(state.range(0), state.range(1));
    std::size_t moveCount = 0;
    for (auto _ : state)
    {
        moveCount = Merge(state, programme, machine);
        state.ResumeTiming();
    }
    state.counters["merged"] = static_cast<double>(moveCount);
}
BENCHMARK(MergeStreams)
    ->Args({100'000, 1})
    ->Args({1'000'000, 1})
    ->Args({1'000'000, 100})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->Repetitions(5);

/// The least that it can cost.
void CopyMoves(benchmark::State& state)
{
    vxEnrichedPostedMove move(StreamCount * AxisCount);
    for (auto _ : state)
    {
        cadcam::vxEnrichedPostedTP moves;
        for (std::int64_t index = 0; index < state.range(0); ++index)
            moves.push_back(move);
        state.PauseTiming();
        moves.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(CopyMoves)->Arg(4'000'000)->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(5);

} // namespace
