/*
 * Times welding, copying, moving, boxing and merging on a ring-shaped mesh, next to plain copies
 * and sorts as a yardstick. MakeRing delivers loose triangles and Weld turns them into a mesh. The
 * copying and boxing benchmarks share the one float mesh that GetMesh holds, while the others
 * prepare data of their own before their loops.
 */
#include <cadcam/mesh/welding.h>

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <tuple>

/// Meshes of a million facets, closed like the parts of a machine, beside what can't be avoided: to copy the bytes, or
/// to sort the points.

namespace
{

template <class T>
using Defines = cadcam::vxContainerMeshDefines<T>;
using Units = measures::vxMeasurable::Units;

/// A ring with a million facets in all, cut into pieces along its round; every facet has points of its own.
template <class T>
std::vector<Defines<T>> MakeRing(std::size_t pieces)
{
    // There are 1000 * 500 squares of two triangles each, hence the million facets. Their three
    // million corners fall on only 500,000 places.
    constexpr std::size_t Around = 1000;
    constexpr std::size_t Across = 500;
    const auto getPoint = [](std::size_t i, std::size_t j)
    {
        // The remainder makes i = 1000 give exactly the coordinates of i = 0. Without it, rounding
        // would make the two sides of the seam differ slightly, and the ring would not close
        // exactly.
        const double turn = 2 * std::numbers::pi / Around * static_cast<double>(i % Around);
        const double tilt = 2 * std::numbers::pi / Across * static_cast<double>(j % Across);
        const double radius = 300 + 100 * std::cos(tilt);
        return cadcam::vxTPoint3d<T>{static_cast<T>(radius * std::cos(turn)),
                                     static_cast<T>(radius * std::sin(turn)),
                                     static_cast<T>(100 * std::sin(tilt))};
    };

    std::vector<Defines<T>> ring(pieces, Defines<T>(Defines<T>::DefaultPrecision));
    for (std::size_t i = 0; i < Around; ++i)
        for (std::size_t j = 0; j < Across; ++j)
        {
            // Cuts the ring into even stretches. With 100 pieces, i from 0 to 9 goes to piece 0
            // and i = 999 to piece 99, which makes 10,000 triangles each. There must be at least
            // one piece.
            Defines<T>& piece = ring[i * pieces / Around];
            piece.AddTriangle(getPoint(i, j), getPoint(i + 1, j), getPoint(i + 1, j + 1));
            piece.AddTriangle(getPoint(i, j), getPoint(i + 1, j + 1), getPoint(i, j + 1));
        }
    return ring;
}

template <class T>
cadcam::vxTMesh<T> Weld(const Defines<T>& data)
{
    cadcam::vxTMesh<T> mesh(Units::Metric);
    mesh.SetWelded(data);
    return mesh;
}

const cadcam::vxTMesh<float>& GetMesh()
{
    // Built on the first call and kept for all later ones, so the callers must copy it before they
    // change anything.
    static const cadcam::vxTMesh<float> mesh = Weld(MakeRing<float>(1).front());
    return mesh;
}

void CopyBytes(benchmark::State& state)
{
    for (auto _ : state)
    {
        // Declaring a vector rather than a reference is what forces the copy.
        std::vector points = GetMesh().GetPoints();
        std::vector triangles = GetMesh().GetTriangles();
        benchmark::DoNotOptimize(points.data());
        benchmark::DoNotOptimize(triangles.data());
    }
}

void CopyMesh(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::vxTMesh<float>(GetMesh()));
}

void CopyAndMoveMesh(benchmark::State& state)
{
    const auto shift = cadcam::vxMatrix<float, 4, 4>::CreateTranslation({1, 2, 3});
    for (auto _ : state)
    {
        // Unlike CopyMesh, this also writes to the copy, so the time includes whatever it takes to
        // make the copy's points its own and to change them.
        cadcam::vxTMesh<float> copy = GetMesh();
        copy.Transform(shift);
        benchmark::DoNotOptimize(copy);
    }
}

/// What a box costs that also counts points without a triangle.
void BoxPoints(benchmark::State& state)
{
    for (auto _ : state)
    {
        cadcam::vx3dBoundingBox<float> box;
        for (const auto& point : GetMesh().GetPoints())
            box.Extend(point);
        benchmark::DoNotOptimize(box);
    }
}

void BoxMesh(benchmark::State& state)
{
    // A copy of its own, since the loop changes the mesh and the one from GetMesh is shared.
    cadcam::vxTMesh<float> mesh = GetMesh();
    const auto first = GetMesh().GetPoints().front();
    for (auto _ : state)
    {
        // Puts the first point back where it was: the shape and its box stay the same, but the
        // mesh has been written to before each question for the box.
        mesh.SetPoint(0, first, false);
        benchmark::DoNotOptimize(mesh.GetBoundingBox());
    }
}

template <class T>
void SortPoints(benchmark::State& state)
{
    const Defines<T> data = MakeRing<T>(1).front();
    for (auto _ : state)
    {
        // Copied anew in each pass, because sorting works in place and the next pass would
        // otherwise get points that are already sorted.
        std::vector points = data.GetPoints();
        // Ordering by x, then y, then z brings equal points next to each other. The tie holds
        // references, so no coordinates are copied for a comparison.
        std::ranges::sort(points, std::less(), [](const auto& point) { return std::tie(point.x, point.y, point.z); });
        benchmark::DoNotOptimize(points.data());
    }
}

template <class T>
void WeldMesh(benchmark::State& state)
{
    const Defines<T> data = MakeRing<T>(1).front();
    for (auto _ : state)
        benchmark::DoNotOptimize(Weld(data));
}

void MergeHundredMeshes(benchmark::State& state, auto merge)
{
    std::vector<misc::vxAutoPointer<cadcam::vxTMesh<double>>> meshes;
    // The pieces are welded one by one before the timing starts, so neighbouring pieces each hold
    // their own points along the cut between them.
    for (const Defines<double>& piece : MakeRing<double>(100))
        meshes.push_back(misc::MakeAutoPointer<cadcam::vxTMesh<double>>(Weld(piece)));
    for (auto _ : state)
    {
        cadcam::vxTMesh<double> merged(Units::Metric);
        merge(meshes, merged);
        benchmark::DoNotOptimize(merged);
    }
}

// The target grows through a hundred calls, whereas the other variant gets the whole list in a
// single call.
constexpr auto MergeOneByOne = [](const auto& meshes, cadcam::vxTMesh<double>& target)
{
    for (const auto& mesh : meshes)
        target.Merge(*mesh);
};

BENCHMARK(CopyBytes)->Unit(benchmark::kMillisecond);
BENCHMARK(CopyMesh)->Unit(benchmark::kNanosecond);
BENCHMARK(CopyAndMoveMesh)->Unit(benchmark::kMillisecond);
BENCHMARK(BoxPoints)->Unit(benchmark::kMillisecond);
BENCHMARK(BoxMesh)->Unit(benchmark::kMillisecond);
BENCHMARK(SortPoints<float>)->Unit(benchmark::kMillisecond);
BENCHMARK(WeldMesh<float>)->Unit(benchmark::kMillisecond);
BENCHMARK(SortPoints<double>)->Unit(benchmark::kMillisecond);
BENCHMARK(WeldMesh<double>)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MergeHundredMeshes, MergeMeshes, cadcam::MergeMeshes)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MergeHundredMeshes, OneByOne, MergeOneByOne)->Unit(benchmark::kMillisecond);

} // namespace
