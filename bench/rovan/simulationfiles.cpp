// Saving and loading a job of ten million moves, and meshes of ten million triangles, beside writing and reading as
// many bytes. "peak" is the most memory that it takes beyond what was there before, as a part of the file's size.
//
// The file takes 0.7 GB in the folder for temporary files.

#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <benchmark/benchmark.h>

#include <bench/rovan/ProcessMemory.h>

#include <cstdio>
#include <filesystem>
#include <memory>

#include <malloc.h>
#include <unistd.h>

namespace
{

using Simulation = vxRovanSimulation;
using Mesh = cadcam::vxTMesh<float>;

// Shared by all benchmarks here: what one of them leaves in it decides how many bytes the next one
// writes or reads.
const std::filesystem::path File = std::filesystem::temp_directory_path() / "rovan-bench-simulationfile";

Simulation MakeMoves()
{
    constexpr std::size_t AxisCount = 5;
    // 20 operations of 500,000 moves make the ten million.
    constexpr std::uint32_t MovesPerOperation = 500'000;
    vxRovanOperationsProgramme::Operations operations;
    for (std::int32_t number = 0; number < 20; ++number)
    {
        const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        for (std::uint32_t index = 0; index < MovesPerOperation; ++index)
        {
            vxEnrichedPostedMove move(AxisCount);
            // Values repeat after 1000 moves and differ by one from axis to axis: move 1234 gets
            // 234, 235, 236, 237 and 238.
            for (std::size_t axis = 0; axis < AxisCount; ++axis)
                move.SetAxisValue(axis, static_cast<float>(index % 1000 + axis));
            move.SetTime(0.01F);
            toolpath->push_back(move);
        }
        operations.emplace_back(u"X Y Z B C",
                                vxRovanCADCAMInputOperation::Texts{u"X", u"Y", u"Z", u"B", u"C"},
                                vxRovanCADCAMInputOperation::Tools(),
                                vxRovanCADCAMInputOperation::Transforms(),
                                toolpath,
                                u"Mill",
                                number);
    }
    return Simulation(vxRovanOperationsProgramme(operations));
}

Simulation MakeMeshes()
{
    constexpr std::uint32_t PointCount = 500'000;
    Simulation::NamedMeshes meshes;
    // 10 meshes of 500,000 points, with two triangles for each point, make the ten million
    // triangles.
    for (int number = 0; number < 10; ++number)
    {
        std::vector<Mesh::Point> points;
        std::vector<Mesh::Triangle> triangles;
        for (std::uint32_t index = 0; index < PointCount; ++index)
        {
            points.push_back({static_cast<float>(index), static_cast<float>(number), 1});
            // The remainder closes the ring, so an index never passes the last point: index
            // 499,999 with next = 2 gives the points 499,999, 1 and 3.
            for (const std::uint32_t next : {1U, 2U})
                triangles.push_back(
                    {.points = {index, (index + next) % PointCount, (index + 2 * next) % PointCount}, .normal = {}});
        }
        meshes.emplace_back(u"part",
                            misc::MakeAutoPointer<Mesh>(std::move(points), std::move(triangles), Mesh::Units::Metric));
    }
    Simulation simulation;
    simulation.SetFixtures(meshes);
    return simulation;
}

template <Simulation (*Make)()>
void Save(benchmark::State& state)
{
    // Made before the memory is read, so the simulation itself is not part of the peak.
    const Simulation simulation = Make();
    const double before = GetMemory("VmRSS");
    ForgetPeak();
    for (auto _ : state)
        vxRovanSerializationServices::SaveSimulationObject(simulation, File.string());
    // The highest resident size since ForgetPeak, less the size before, divided by the size of the
    // file: 70 MB more for a file of 700 MB gives 0.1.
    state.counters["peak"] = (GetMemory("VmHWM") - before) / static_cast<double>(file_size(File));
}

template <Simulation (*Make)()>
void Load(benchmark::State& state)
{
    // Writes its own file, because WriteBytes may have replaced the last one with plain letters.
    // The simulation is a temporary and is destroyed at the end of this statement.
    vxRovanSerializationServices::SaveSimulationObject(Make(), File.string());
    // Gives the memory of that simulation back to the system. Otherwise it would count as used
    // before, loading would fill it again, and the peak would look too small.
    malloc_trim(0);
    const double before = GetMemory("VmRSS");
    ForgetPeak();
    // The loaded simulation is destroyed at the end of the statement, so two of them are never
    // held at once.
    for (auto _ : state)
        benchmark::DoNotOptimize(vxRovanSerializationServices::RetrieveSimulationObject(File.string()));
    state.counters["peak"] = (GetMemory("VmHWM") - before) / static_cast<double>(file_size(File));
}

/// As saving does, until they are on the disk.
void WriteBytes(benchmark::State& state)
{
    const std::vector<char> block(1 << 20, 'a');
    // Has to be read before the loop, since opening with "wb" cuts the file to nothing. The file
    // must exist already, or file_size throws.
    const auto size = file_size(File);
    for (auto _ : state)
    {
        const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(File.c_str(), "wb"), std::fclose);
        // Writes whole blocks of 1 MiB, so the size is rounded up: 2.5 MiB become 3 MiB.
        for (std::uintmax_t written = 0; written < size; written += block.size())
            std::fwrite(block.data(), 1, block.size(), file.get());
        // First the buffer of the C library goes to the system, then fsync waits for the disk. The
        // other way round, the last buffered bytes would be missed.
        std::fflush(file.get());
        fsync(fileno(file.get()));
    }
}

void ReadBytes(benchmark::State& state)
{
    for (auto _ : state)
    {
        // The memory is allocated and set to zero inside the timed part, in each iteration.
        std::vector<char> bytes(file_size(File));
        const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(File.c_str(), "rb"), std::fclose);
        benchmark::DoNotOptimize(std::fread(bytes.data(), 1, bytes.size(), file.get()));
    }
}

// They run in the order of registration, which matters: Save leaves the file whose size WriteBytes
// takes, and Load writes it anew for ReadBytes. Then the same follows with the meshes.
BENCHMARK(Save<MakeMoves>)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteBytes)->Name("write as many bytes")->Unit(benchmark::kMillisecond);
BENCHMARK(Load<MakeMoves>)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadBytes)->Name("read as many bytes")->Unit(benchmark::kMillisecond);
BENCHMARK(Save<MakeMeshes>)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteBytes)->Name("write as many bytes")->Unit(benchmark::kMillisecond);
BENCHMARK(Load<MakeMeshes>)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadBytes)->Name("read as many bytes")->Unit(benchmark::kMillisecond);

// Defined after File, so it is destroyed before it at exit, while the path is still valid. It is
// no error if the file does not exist.
const struct Cleaner
{
    ~Cleaner() { std::filesystem::remove(File); }
} Cleaner;

} // namespace
