// Loading a machine of 20 million triangles in 200 files, beside reading the same files one after another, and beside
// their bytes alone. A simulation that takes the machine adds hardly anything to that. Saving it where it came from has
// only to find out that no mesh has changed.
//
// The files take 1 GB in the folder for temporary files.

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/shell/loading/MachineLoading.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>

#include <cadcam/stl/vxTSTLTranslator.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

#include <malloc.h>
#include <unistd.h>

namespace
{

using Mesh = cadcam::vxTMesh<float>;

/// A wavy sheet.
Mesh MakeSheet(std::uint32_t pointsPerSide)
{
    // Points lie row after row, so point (i, j) has the index i * pointsPerSide + j. With 225 a
    // side that makes 50625 points and 2 * 224 * 224 = 100352 triangles, and 200 sheets make the
    // 20 million.
    std::vector<Mesh::Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (std::uint32_t i = 0; i < pointsPerSide; ++i)
        for (std::uint32_t j = 0; j < pointsPerSide; ++j)
        {
            const auto x = static_cast<float>(i);
            const auto y = static_cast<float>(j);
            points.push_back({x, y, std::sin(x / 10) * std::cos(y / 10)});
            // The first row and column have no cell behind them. Their points are added all the
            // same, or the indices below would be wrong.
            if (i == 0 || j == 0)
                continue;
            // The far corner of a cell that reaches back by one row and one column. With 225 a
            // side, cell (1, 1) has corner 226 and gives the triangles 226, 225, 0 and 226, 0, 1.
            // They share the diagonal and are wound the same way.
            const std::uint32_t corner = i * pointsPerSide + j;
            triangles.push_back({.points = {corner, corner - 1, corner - pointsPerSide - 1}, .normal = {}});
            triangles.push_back({.points = {corner, corner - pointsPerSide - 1, corner - pointsPerSide}, .normal = {}});
        }
    return {std::move(points), std::move(triangles), Mesh::Units::Metric};
}

/// As long as the program runs.
class MachineFolder
{
public:
    MachineFolder()
    {
        std::filesystem::create_directories(path);
        std::ofstream document(path / "machine.xml");
        document << R"(<machine_definition><machine_data version="1.8" units="metric"/>)";
        for (int index = 0; index < 200; ++index)
        {
            const std::string name =
                "Part" + std::to_string(index) + ".STL"; // which the reader looks for in small letters
            files.push_back(path / name);
            cadcam::vxTSTLTranslator<>::WriteSTLFile(
                misc::vxFileName(files.back().string(), false), MakeSheet(225), true, false);
            document << "<geometry name=\"" << name << "\" geo=\"" << name
                     << R"(" clrr="1" clrg="1" clrb="1" objtype="geometry"/>)";
        }
        // The stream is closed at the end of the constructor, so the document is complete on disk
        // before Get returns the folder.
        document << "</machine_definition>";
    }
    ~MachineFolder() { std::filesystem::remove_all(path); }
    // A copy would delete the files in its destructor while the other object still names them.
    MachineFolder(const MachineFolder&) = delete;
    MachineFolder& operator=(const MachineFolder&) = delete;

    // The files are written at the first call. The benchmarks make it before their loops, so
    // writing is not timed.
    static const MachineFolder& Get()
    {
        static const MachineFolder folder;
        return folder;
    }

    // Set before the body of the constructor runs, which already writes there.
    const std::filesystem::path path = std::filesystem::temp_directory_path() / "rovan-bench-machine";
    std::vector<std::filesystem::path> files;
};

/// In bytes, without what was only kept for later.
double GetMemoryInUse()
{
    // Gives free heap memory back to the system, as it would otherwise still count as resident.
    malloc_trim(0);
    std::size_t all = 0;
    std::size_t resident = 0;
    // The first two fields are the whole size and the resident part, both in pages: 2560 pages of
    // 4096 bytes are about 10.5 MB.
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE));
}

double GetMeshSize(const rovan::vxRovanMachDef& machine)
{
    std::size_t size = 0;
    for (const auto& [object, parent] : machine.GetMainTreeTopDown())
    {
        // Expects nothing but geometry in the tree, as MachineFolder writes it. The cast to a
        // reference throws std::bad_cast for any other object, such as an axis.
        const Mesh& mesh = *dynamic_cast<const rovan::mkdPolygonalGeometry&>(*object).GetMesh();
        size += mesh.GetNumberOfTriangles() * sizeof(Mesh::Triangle) + mesh.GetPoints().size() * sizeof(Mesh::Point);
    }
    return static_cast<double>(size);
}

/// The memory of the machine is told as a multiple of what its triangles and points take.
void LoadMachine(benchmark::State& state)
{
    vxIMachineStream stream((MachineFolder::Get().path / "machine.xml").string());
    const double before = GetMemoryInUse();
    {
        const auto machine = rovan::vxV2XMLReader(stream).Read();
        // 1 would mean that nothing is kept but triangles and points, 2 as much again beside them.
        // The machine is still alive here and goes at the end of the block, before the timing.
        state.counters["memory/meshes"] = (GetMemoryInUse() - before) / GetMeshSize(*machine);
    }
    for (auto _ : state)
        benchmark::DoNotOptimize(rovan::vxV2XMLReader(stream).Read());
}

/// The machine of a simulation without a job.
struct Simulation
{
    // The loading refers to the three members before it, so it is declared last: made after them
    // and destroyed before them.
    vxRovanNotificationDispatcher dispatcher;
    vxRovanMachineDefinitionHolder holder;
    rovan::vxMachineKinematicsProcessor processor{true};
    MachineLoading loading{{holder, processor, dispatcher}};
};

void LoadMachineIntoSimulation(benchmark::State& state)
{
    vxIMachineStream stream((MachineFolder::Get().path / "machine.xml").string());
    const double before = GetMemoryInUse();
    {
        Simulation simulation;
        // The loaded machine ends up in the holder, from which its meshes are counted below.
        vxRovanProcLoadMachineDefinition(stream, &simulation.loading).Run(nullptr);
        state.counters["memory/meshes"] =
            (GetMemoryInUse() - before) / GetMeshSize(*simulation.holder.GetMachineDefinition());
    }
    for (auto _ : state)
    {
        // New in each round, so no machine is there when the loading begins. Making and destroying
        // it counts towards the time.
        Simulation simulation;
        vxRovanProcLoadMachineDefinition(stream, &simulation.loading).Run(nullptr);
    }
}

void ReadMeshesOneByOne(benchmark::State& state)
{
    const MachineFolder& folder = MachineFolder::Get();
    for (auto _ : state)
    {
        // Keeps all meshes until the round ends, as a loaded machine does, instead of dropping
        // each before the next file.
        std::vector<Mesh> meshes;
        cadcam::vxSTLColorInfo colors;
        for (const std::filesystem::path& file : folder.files)
            cadcam::vxTSTLTranslator<>::ReadSTLFile(
                misc::vxFileName(file.string(), false), meshes.emplace_back(Mesh::Units::Metric), colors, false, true);
        benchmark::DoNotOptimize(meshes.data());
    }
}

void ReadBytes(benchmark::State& state)
{
    const MachineFolder& folder = MachineFolder::Get();
    for (auto _ : state)
        for (const std::filesystem::path& file : folder.files)
        {
            const std::size_t size = std::filesystem::file_size(file);
            // Left uninitialised by new char[size], so that no time goes into clearing what is
            // overwritten at once.
            const std::unique_ptr<char[]> buffer(new char[size]);
            std::ifstream(file, std::ios::binary).read(buffer.get(), static_cast<std::streamsize>(size));
            benchmark::DoNotOptimize(buffer.get());
        }
}

void SaveUnchangedMachine(benchmark::State& state)
{
    vxIMachineStream stream((MachineFolder::Get().path / "machine.xml").string());
    // Read once and never altered, so each round writes the same machine to the stream it came
    // from.
    const auto machine = rovan::vxV2XMLReader(stream).Read();
    for (auto _ : state)
        rovan::vxV2XMLWriter(stream, *machine).Write();
}

// Real time decides, as this thread may only be waiting while others load. The processor time
// beside it shows the work of them together.
BENCHMARK(LoadMachine)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime(); // of all threads
BENCHMARK(LoadMachineIntoSimulation)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
BENCHMARK(ReadMeshesOneByOne)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ReadBytes)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SaveUnchangedMachine)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
