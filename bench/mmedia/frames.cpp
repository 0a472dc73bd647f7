/*
 * Builds a grid of rings and draws it again and again into an off-screen target, through
 * vxOpenGLScene or from buffers filled here. Both benchmarks make a View first, as its context has
 * to be current for each OpenGL call that follows. MakeMachine turns the arguments into the same
 * meshes for both, and DrawFrames times the frames. BM_Scene also reports the memory and the time
 * up to the first frame, both taken before the timed loop.
 */
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <bench/rovan/ProcessMemory.h>

#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>
#include <numbers>
#include <optional>

/// A frame of a machine beside the least that it takes: one glDrawElements for each part, with the same light on both
/// sides of the same triangles. Arguments are the number of parts, the thousands of triangles in each, and whether the
/// parts are closed, as those of a machine mostly are.

namespace
{

using namespace mmedia;
using Mesh = cadcam::vxTMesh<float>;

constexpr int Width = 1600;
constexpr int Height = 1000;

// The order of the members matters. The context is made and becomes current before the target
// exists, and at the end the target goes while the context is still current.
class View
{
public:
    View()
    {
        m_target.Resize({Width, Height});
        // The scope is optional so that it can begin here, after the target has its size, and not
        // with the other members.
        m_targetScope.emplace(m_target);
        glViewport(0, 0, Width, Height);
        glMatrixMode(GL_PROJECTION);
        // Shows 3200 by 2000 units on 1600 by 1000 pixels, so a pixel is two units wide and high.
        glOrtho(-1600, 1600, -1000, 1000, -10000, 10000);
        glMatrixMode(GL_MODELVIEW);
        // OpenGL applies the last rotation to the points first: they turn by 20 degrees about z
        // and are then tilted by 60 about x.
        glRotatef(-60, 1, 0, 0);
        glRotatef(20, 0, 0, 1);
        for (const GLenum setting : {GL_DEPTH_TEST, GL_NORMALIZE, GL_LIGHTING, GL_LIGHT0})
            glEnable(setting);
        glLightModeli(GL_LIGHT_MODEL_COLOR_CONTROL, GL_SEPARATE_SPECULAR_COLOR);
        glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, 1);
    }

    platform::GlContext context = platform::GlContext::Create();

private:
    platform::GlContextScope m_contextScope{context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;
};

/// A ring, or one without its last row of triangles.
misc::vxAutoPointer<Mesh> MakePart(std::uint32_t triangles, bool isClosed, const Mesh::Point& place)
{
    // Makes the grid about twice as fine around the ring as across it. Rounding down loses a few
    // triangles: 20,000 give 141 around and 70 across, so 2 * 141 * 70 = 19,740.
    const auto around = static_cast<std::uint32_t>(std::sqrt(triangles));
    const std::uint32_t across = triangles / 2 / around;
    std::vector<Mesh::Point> points;
    std::vector<Mesh::Triangle> faces;
    points.reserve(std::size_t{around} * across);
    faces.reserve(2 * points.capacity());
    // The remainders join the last row and column to the first, so a closed ring has no doubled
    // points at its seams. With 141 around, row 141 is row 0 again.
    const auto getPoint = [&](std::uint32_t i, std::uint32_t j) { return i % around * across + j % across; };
    for (std::uint32_t i = 0; i < around; ++i)
        for (std::uint32_t j = 0; j < across; ++j)
        {
            const double turn = 2 * std::numbers::pi / around * i;
            const double tilt = 2 * std::numbers::pi / across * j;
            // The ring has a radius of 200 and its tube one of 80, so it reaches 280 from its
            // centre. At a distance of 600, neighbours in the grid keep 40 between them.
            const double radius = 200 + 80 * std::cos(tilt);
            points.push_back(place + Mesh::Point{static_cast<float>(radius * std::cos(turn)),
                                                 static_cast<float>(radius * std::sin(turn)),
                                                 static_cast<float>(80 * std::sin(tilt))});
            // Skips the triangles only after the point is added. All points are thus there in the
            // order that getPoint counts on, and an open ring merely lacks its last 2 * across
            // triangles.
            if (!isClosed && i + 1 == around)
                continue;
            // Splits a cell of the grid along its diagonal. Both triangles list their corners in
            // the same sense, so their normals point to the same side.
            for (const auto& corners : {std::array{getPoint(i, j), getPoint(i + 1, j), getPoint(i + 1, j + 1)},
                                        std::array{getPoint(i, j), getPoint(i + 1, j + 1), getPoint(i, j + 1)}})
                faces.push_back({.points = corners, .normal = {}});
        }
    auto mesh = misc::MakeAutoPointer<Mesh>(std::move(points), std::move(faces), Mesh::Units::Metric);
    mesh->ComputeTriangleNormals();
    return mesh;
}

// Places five parts in a row, 600 apart, with each part one unit higher than the one before. Part
// 7 is in column 2 of row 1 and so lies at (0, -600, 7).
std::vector<misc::vxAutoPointer<Mesh>> MakeMachine(const benchmark::State& state)
{
    constexpr std::uint32_t inRow = 5;
    std::vector<misc::vxAutoPointer<Mesh>> machine;
    for (std::uint32_t part = 0; part < state.range(0); ++part)
        machine.push_back(MakePart(static_cast<std::uint32_t>(state.range(1)) * 1000,
                                   state.range(2) != 0,
                                   {600 * (static_cast<float>(part % inRow) - 2),
                                    600 * (static_cast<float>(part / inRow) - 2),
                                    static_cast<float>(part)}));
    return machine;
}

template <class Action>
void DrawFrames(benchmark::State& state, const Action& draw)
{
    for (auto step : state)
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        draw();
        // Waits until the frame is really drawn. Without it the loop would mostly time the issuing
        // of commands.
        glFinish();
    }
}

// Bytes of the points and triangles in all meshes, to which BM_Scene relates the growth in memory.
double GetSize(const std::vector<misc::vxAutoPointer<Mesh>>& machine)
{
    std::size_t size = 0;
    for (const auto& mesh : machine)
        size += mesh->GetPoints().size() * sizeof(Mesh::Point) + mesh->GetTriangles().size() * sizeof(Mesh::Triangle);
    return static_cast<double>(size);
}

void BM_Scene(benchmark::State& state)
{
    const View view;
    {
        vxOpenGLScene first; // with all that OpenGL needs for any
        first.AddGraphicObject(misc::MakeAutoPointer<vxMeshGraphic>(MakePart(1000, true, {})), {}, {});
        first.Draw(true);
        glFinish();
    }
    const auto machine = MakeMachine(state);
    // Measured after the meshes are made, so the growth holds only what the scene and its graphic
    // objects add to them.
    const double before = GetMemory("VmRSS");
    vxOpenGLScene scene;
    scene.SetRenderingContext(view.context);
    // Starts before the objects are made, so the time of the first frame includes making them and
    // adding them to the scene.
    const auto start = std::chrono::steady_clock::now();
    for (const auto& mesh : machine)
    {
        auto part = misc::MakeAutoPointer<vxMeshGraphic>(mesh);
        // The bare loop draws triangles only, so the scene has to leave out the edges to be
        // comparable.
        part->SetShowEdges(false);
        scene.AddGraphicObject(part, {}, {});
    }
    // Read before the first frame, so memory that is taken only in drawing is not in it.
    state.counters["memory_by_meshes"] = (GetMemory("VmRSS") - before) / GetSize(machine);
    scene.Draw(true);
    glFinish();
    state.counters["first_frame_s"] = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    DrawFrames(state, [&] { scene.Draw(true); });
}

void BM_BareLoop(benchmark::State& state)
{
    struct Part
    {
        std::array<GLuint, 2> buffers{};
        GLsizei count = 0;
    };
    const View view;
    std::vector<Part> parts;
    // The meshes live until the end of this loop and are gone when the frames are drawn. OpenGL
    // has its own copy by then, as glBufferData copies what it is given.
    for (const auto& mesh : MakeMachine(state))
    {
        const MeshBuffers data = MakeSmoothBuffers(*mesh, 20, false);
        // Counts indices and not triangles, as glDrawElements expects: three for each triangle.
        Part part{{}, static_cast<GLsizei>(3 * data.triangles.size())};
        glGenBuffers(2, part.buffers.data());
        glBindBuffer(GL_ARRAY_BUFFER, part.buffers[0]);
        glBufferData(GL_ARRAY_BUFFER,
                     static_cast<GLsizeiptr>(data.vertices.size() * sizeof(MeshBuffers::Vertex)),
                     data.vertices.data(),
                     GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, part.buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                     static_cast<GLsizeiptr>(data.triangles.size() * 3 * sizeof(std::uint32_t)),
                     data.triangles.data(),
                     GL_STATIC_DRAW);
        parts.push_back(part);
    }
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    DrawFrames(state,
               [&]
               {
                   for (const Part& part : parts)
                   {
                       // Has to come before the two pointer calls, which refer to the buffer bound
                       // at that moment. Their last arguments are then offsets in that buffer and
                       // not addresses, so nullptr means its beginning.
                       glBindBuffer(GL_ARRAY_BUFFER, part.buffers[0]);
                       glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, part.buffers[1]);
                       glVertexPointer(3, GL_FLOAT, sizeof(MeshBuffers::Vertex), nullptr);
                       glNormalPointer(GL_FLOAT,
                                       sizeof(MeshBuffers::Vertex),
                                       reinterpret_cast<const void*>(offsetof(MeshBuffers::Vertex, normal)));
                       // Here nullptr is the start of the bound index buffer.
                       glDrawElements(GL_TRIANGLES, part.count, GL_UNSIGNED_INT, nullptr);
                   }
               });
    // The view was made first and is destroyed last, so its context is still current here.
    for (const Part& part : parts)
        glDeleteBuffers(2, part.buffers.data());
}

// The sizes come to about half a million triangles in 25 parts, two million in 2000 small parts
// and twenty million in 20 large ones. Both benchmarks take the same list, so their results can be
// compared line by line.
void Sizes(benchmark::internal::Benchmark* bench)
{
    bench->ArgNames({"parts", "thousands", "closed"})
        ->Args({25, 20, 1})
        ->Args({25, 20, 0})
        ->Args({2000, 1, 1})
        ->Args({20, 1000, 1})
        ->Args({20, 1000, 0})
        ->Unit(benchmark::kMillisecond)
        ->MeasureProcessCPUTime() // which tells more while others use the machine
        ->UseRealTime();
}
BENCHMARK(BM_Scene)->Apply(Sizes);
BENCHMARK(BM_BareLoop)->Apply(Sizes);

} // namespace
