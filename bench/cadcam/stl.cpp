// STL files of closed meshes, beside reading their bytes into a fresh buffer. Counters are in megabytes: the most that
// a read takes while it runs, and what the finished mesh and the file have.

#include <cadcam/stl/vxTSTLTranslator.h>

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <map>
#include <memory>
#include <new>
#include <numbers>
#include <string>
#include <utility>
#include <vector>

/// Of all that the program gets from new, in bytes.
namespace Memory
{
// Bytes held at the moment, by the usable size of the blocks, which may be more than was asked
// for.
std::size_t now = 0;
// The highest that now has been since ReadMesh last set it back.
std::size_t most = 0;
} // namespace Memory

// Replaces the global operator for the whole program, so containers and the default array form of
// new are counted too. What is taken straight from malloc isn't.
void* operator new(std::size_t size)
{
    void* const memory = std::malloc(size);
    if (memory == nullptr)
        throw std::bad_alloc();
    // Counts the usable size rather than the requested one, because delete may get nothing but the
    // pointer and has to subtract the same number.
    Memory::now += malloc_usable_size(memory);
    Memory::most = std::max(Memory::most, Memory::now);
    return memory;
}

void operator delete(void* memory) noexcept
{
    // Must come before free, as the block can't be asked for its size afterwards. For null the
    // size is 0 and free does nothing.
    Memory::now -= malloc_usable_size(memory);
    std::free(memory);
}

// Ignores the size it is given, which is the requested one, and goes by the usable size as
// operator new did. Otherwise now would drift upwards.
void operator delete(void* memory, std::size_t) noexcept
{
    operator delete(memory);
}

namespace
{

using Mesh = cadcam::vxTSTLTranslator<>::Mesh;

/// A ring with a thousand points around.
Mesh MakeRing(std::size_t facets)
{
    constexpr std::size_t Around = 1000;
    // A ring of rows and columns has two triangles per cell: a million facets give 1,000,000 /
    // 1000 / 2 = 500 rows. The division rounds down, so a count that isn't a multiple of 2000
    // yields fewer facets.
    const std::size_t across = facets / Around / 2;
    std::vector<Mesh::Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (std::size_t i = 0; i < across; ++i)
        for (std::size_t j = 0; j < Around; ++j)
        {
            const double tilt = 2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(across);
            const double turn = 2 * std::numbers::pi * static_cast<double>(j) / Around;
            // Runs from 200 on the inside of the ring to 400 on its outside.
            const double radius = 300 + 100 * std::cos(tilt);
            points.push_back({static_cast<float>(radius * std::cos(turn)),
                              static_cast<float>(radius * std::sin(turn)),
                              static_cast<float>(100 * std::sin(tilt))});
            // Wraps both ways, so that the ring closes without doubled points: with 500 rows, row
            // 500 and column 1000 lead back to index 0.
            const auto getIndex = [&](std::size_t row, std::size_t column)
            { return static_cast<std::uint32_t>(row % across * Around + column % Around); };
            // Both triangles share the diagonal from (i, j) to (i + 1, j + 1), and their corner
            // order makes them face outwards. They may name points that are pushed later, which is
            // fine as the mesh is put together after the loops.
            triangles.push_back({.points = {getIndex(i, j), getIndex(i, j + 1), getIndex(i + 1, j + 1)}, .normal = {}});
            triangles.push_back({.points = {getIndex(i, j), getIndex(i + 1, j + 1), getIndex(i + 1, j)}, .normal = {}});
        }
    Mesh mesh(std::move(points), std::move(triangles), Mesh::Units::Metric);
    mesh.ComputeTriangleNormals();
    return mesh;
}

/// The file of such a ring, as long as the program runs.
class RingFile
{
public:
    RingFile(std::size_t facets, bool isBinary)
        : path(std::filesystem::temp_directory_path() /
               ("rovan-bench-" + std::to_string(facets) + (isBinary ? "-binary.stl" : "-ascii.stl"))),
          name(path.string(), false)
    {
        // The ring is a temporary and is freed at the end of this statement, so it doesn't weigh
        // on later memory counts.
        cadcam::vxTSTLTranslator<>::WriteSTLFile(name, MakeRing(facets), isBinary, false);
    }
    ~RingFile() { std::filesystem::remove(path); }

    static const RingFile& Get(const benchmark::State& state, bool isBinary)
    {
        // Static, so the files outlive the single benchmark call and are removed when the program
        // ends.
        static std::map<std::pair<std::size_t, bool>, RingFile> files;
        const auto facets = static_cast<std::size_t>(state.range());
        // The library may call a benchmark several times to find its number of iterations.
        // try_emplace makes a RingFile, and so writes the file, just for a new key; for a known
        // one it builds no temporary whose destructor would remove the file in use.
        return files.try_emplace({facets, isBinary}, facets, isBinary).first->second;
    }

    // Has to stay before name, which is made from it: members are initialized in the order of
    // their declaration.
    const std::filesystem::path path;
    const misc::vxFileName name;
};

void ReadBytes(benchmark::State& state)
{
    const RingFile& file = RingFile::Get(state, true);
    const std::size_t size = std::filesystem::file_size(file.path);
    for (auto _ : state)
    {
        // Plain new leaves the buffer unset, whereas make_unique would fill it with zeros first
        // and add that to the time.
        const std::unique_ptr<char[]> buffer(new char[size]);
        std::ifstream(file.path, std::ios::binary).read(buffer.get(), static_cast<std::streamsize>(size));
        benchmark::DoNotOptimize(buffer.get());
    }
}

void ReadMesh(benchmark::State& state, bool isBinary)
{
    constexpr double Megabyte = 1 << 20;
    const RingFile& file = RingFile::Get(state, isBinary);
    // Taken after RingFile::Get, which may have built a whole ring. Setting most back to the same
    // number keeps that ring out of the peak.
    const std::size_t before = Memory::now;
    Memory::most = before;
    for (auto _ : state)
    {
        Mesh mesh(Mesh::Units::Metric);
        cadcam::vxSTLColorInfo colors;
        cadcam::vxTSTLTranslator<>::ReadSTLFile(file.name, mesh, colors, false, true);
        // Read while the mesh is still alive; at the end of the iteration it is freed. The last
        // iteration's number stays.
        state.counters["mesh"] = static_cast<double>(Memory::now - before) / Megabyte;
    }
    state.counters["peak"] = static_cast<double>(Memory::most - before) / Megabyte;
    state.counters["file"] = static_cast<double>(std::filesystem::file_size(file.path)) / Megabyte;
}

void ReadBinary(benchmark::State& state)
{
    ReadMesh(state, true);
}

void ReadASCII(benchmark::State& state)
{
    ReadMesh(state, false);
}

/// Long runs, for a virtual machine may have to fetch the first memory from its host, which takes longer than reading.
void RunLong(benchmark::internal::Benchmark* benchmark)
{
    benchmark->MinTime(3)->MinWarmUpTime(2)->Unit(benchmark::kMillisecond);
}

constexpr int Million = 1'000'000;
BENCHMARK(ReadBytes)->Apply(RunLong)->Arg(Million)->Arg(5 * Million);
BENCHMARK(ReadBinary)->Apply(RunLong)->Arg(Million)->Arg(5 * Million);
BENCHMARK(ReadASCII)->Apply(RunLong)->Arg(Million);

} // namespace
