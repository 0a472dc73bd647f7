#include <misc/memory/vxMemoryPoolList.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cstddef>
#include <list>
#include <malloc.h>

/// Ten million elements appended to lists and freed again, beside std::list. A pool lets the system have its
/// memory back; a std::list leaves it with malloc, unless somebody tells malloc to return it.

namespace
{
template <std::size_t Size>
using Element = std::array<char, Size>;

constexpr std::size_t ElementCount = 10'000'000;
} // namespace

template <std::size_t Size>
struct vxMemoryPoolElement<Element<Size>>
{
    static vxMemoryPoolRegistry& GetRegistry() { return vxMemoryPoolRegistry::ForOperations(); }
};

namespace
{

template <std::size_t Size>
struct ReturningList : std::list<Element<Size>>
{
    ~ReturningList()
    {
        this->clear();
        malloc_trim(0);
    }
};

template <class List>
void FillAndFree(benchmark::State& state)
{
    const auto fillAndFree = [count = ElementCount / static_cast<std::size_t>(state.threads())]
    {
        List list;
        for (std::size_t index = 0; index < count; ++index)
            list.push_back({});
        benchmark::DoNotOptimize(list);
    };
    // Memory that nobody has used for a while can be slow to get, most of all in a virtual machine.
    fillAndFree();
    for (auto _ : state)
        fillAndFree();
}

void RunInOneThreadAndFour(benchmark::internal::Benchmark* benchmark)
{
    benchmark->Threads(1)->Threads(4)->MinTime(2)->UseRealTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK(FillAndFree<std::list<Element<8>>>)->Apply(RunInOneThreadAndFour);
BENCHMARK(FillAndFree<ReturningList<8>>)->MinTime(2)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(FillAndFree<vxMemoryPoolList<Element<8>>>)->Apply(RunInOneThreadAndFour);
BENCHMARK(FillAndFree<std::list<Element<100>>>)->Apply(RunInOneThreadAndFour);
BENCHMARK(FillAndFree<ReturningList<100>>)->MinTime(2)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(FillAndFree<vxMemoryPoolList<Element<100>>>)->Apply(RunInOneThreadAndFour);

} // namespace
