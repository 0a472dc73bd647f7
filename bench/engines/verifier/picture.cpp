/*
 * Measures what a user waits for between frames while a block is being milled. MilledBlock holds
 * an OpenGL context with a target to draw into, and a verifier with many cuts already made. Its
 * Cut continues the path and its Draw finishes one frame. The benchmarks differ in what happens
 * before a frame: nothing new, some cuts, a mesh taken from the verifier, or a refined area.
 */
#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/tools/revolved/vxSpherMill.h>

#include <mmedia/drawing/GlMesh.h>
#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <tests/support/Meshes.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <memory>
#include <optional>
#include <vector>

/// Shows a block of 200 x 200 x 50 mm in 1000 x 700 pixels while a ball mill of 6 mm makes a wavy surface of it. The
/// size of the cells is given in hundredths of a millimetre. Time is that of a user who waits.
namespace
{

constexpr auto Metric = measures::vxMeasurable::Units::Metric;
constexpr std::size_t FirstCuts = 50000;
constexpr std::size_t NextCuts = 50;

class MilledBlock
{
public:
    explicit MilledBlock(float cell)
    {
        // The target gets its size before the scope makes it the current one, which is why the
        // scope is optional and filled in here.
        m_target.Resize({1000, 700});
        m_targetScope.emplace(m_target);
        glViewport(0, 0, 1000, 700);
        glMatrixMode(GL_PROJECTION);
        // 300 x 210 mm on 1000 x 700 pixels, so 0.3 mm for each pixel in both directions.
        glOrtho(-150, 150, -105, 105, -500, 500);
        glMatrixMode(GL_MODELVIEW);
        // Applies to the block from the last call to the first: its centre (100, 100, -25) moves
        // to the origin, then it turns about Z and tilts about X. Turned by 30 degrees it is 200 *
        // (cos 30 + sin 30) = 273 mm wide, which fits into the 300.
        glRotated(-55, 1, 0, 0);
        glRotated(30, 0, 0, 1);
        glTranslated(-100, -100, 25);
        for (const GLenum setting : {GL_DEPTH_TEST, GL_LIGHTING, GL_LIGHT0})
            glEnable(setting);

        verifier->SetPrecision(cell);
        verifier->SetStockModel(tests::Block({200, 200, 50}, {0, 0, -50}), 0.01F);
        const cadcam::MillBody body = {.diameter = 6,
                                       .fluteLength = 20,
                                       .shoulderLength = 40,
                                       .holder = cadcam::vxHolderDefinition(30, 30, Metric),
                                       .arbor = cadcam::vxArborDefinition(Metric),
                                       .units = Metric};
        verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxSpherMill>(body), 1}});
        verifier->SetCheckedParts({.edge = false});
        Cut(FirstCuts);
    }

    void Cut(std::size_t count)
    {
        // The step outlives the call, so the next cuts go on where these end. With a count of 0,
        // ExecuteCuts still runs, and Frame includes that.
        for (; count > 0; --count, ++m_step)
            verifier->Cut(GetPose(m_step), GetPose(m_step + 1));
        verifier->ExecuteCuts();
    }

    void Draw(const auto& draw)
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        draw();
        // Waits until the drawing is done; otherwise only the handing over of commands would be
        // timed.
        glFinish();
    }

private:
    static vxRigidFrame GetPose(std::size_t step)
    {
        constexpr std::size_t stepsInRow = 401;
        const std::size_t row = step / stepsInRow;
        const std::size_t inRow = step % stepsInRow;
        // Even rows run up in x, odd ones back. Step 400 ends row 0 at x = 200, and step 401
        // starts row 1 there too, so only y and the height change between them.
        const float x = 0.5F * static_cast<float>(row % 2 == 0 ? inRow : stepsInRow - 1 - inRow);
        const float y = 0.4F * static_cast<float>(row);
        return {x, y, -6 + 3 * std::sin(x / 15) * std::cos(y / 20), 1, 0, 0, 0};
    }

    // The order of the members matters: the context must be current before the target and the
    // verifier are made, and as members are destroyed in reverse, it still is when they go.
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_contextScope{m_context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;
    std::size_t m_step = 0;

public:
    const std::unique_ptr<vxRovanVerifier> verifier{CreateVerifier()};
};

/// @param cuts before each frame
void Show(benchmark::State& state, std::size_t cuts)
{
    MilledBlock block(static_cast<float>(state.range(0)) / 100);
    const auto draw = [&] { block.verifier->Draw(); };
    // The first frame is drawn before the clock runs, so what only it has to prepare isn't
    // counted.
    block.Draw(draw);
    for (auto _ : state)
    {
        block.Cut(cuts);
        block.Draw(draw);
    }
}
void Frame(benchmark::State& state)
{
    Show(state, 0);
}
void FrameAfterCuts(benchmark::State& state)
{
    Show(state, NextCuts);
}

/// What a host without Draw would do: take the mesh after the cuts, and show that.
void MeshAfterCuts(benchmark::State& state)
{
    MilledBlock block(static_cast<float>(state.range(0)) / 100);
    // Gets the first mesh out of the way, so that the loop times only meshes taken after a few
    // more cuts.
    static_cast<void>(block.verifier->GetStockMesh());
    for (auto _ : state)
    {
        block.Cut(NextCuts);
        const mmedia::GlMesh mesh(mmedia::MakeFlatBuffers(*block.verifier->GetStockMesh()),
                                  mmedia::GlMesh::Sides::Alike);
        block.Draw([&] { mesh.Draw(0, 0); });
    }
}

/// The user has zoomed in until cells cover 13 pixels, and gets a frame with smaller ones.
void CloserLook(benchmark::State& state)
{
    const float cell = static_cast<float>(state.range(0)) / 100;
    MilledBlock block(cell);
    // 1000 pixels show 1000 / 13 = 77 cells. With cells of 0.1 mm that is a width of 7.7 mm, so
    // half is 3.85.
    const float half = 1000 * cell / 13 / 2;
    glMatrixMode(GL_PROJECTION);
    // glOrtho multiplies the current matrix, so the projection set by the constructor has to go
    // first.
    glLoadIdentity();
    glOrtho(-half, half, -0.7F * half, 0.7F * half, -500, 500);
    const auto draw = [&] { block.verifier->Draw(); };
    block.Draw(draw);
    for (auto _ : state)
    {
        // Clears the areas, so that each iteration asks for the same one anew.
        block.verifier->RefineAreas({});
        // Lies about y = 20, in rows that are already milled: the first 50000 moves reach y =
        // 49.6. The heights from -10 to 0 take in the whole wave, which stays between -9 and -3.
        const VerifierUtil::RefineRegion area = {{{100 - half, 20 - half, -10}, {100 + half, 20 + half, 0}}, 4, 0};
        block.verifier->RefineAreas(std::span(&area, 1));
        block.Draw(draw);
    }
}

constexpr std::array<std::int64_t, 3> Cells = {10, 20, 40};
void UseCells(benchmark::internal::Benchmark* benchmark)
{
    for (const std::int64_t cell : Cells)
        benchmark->Arg(cell);
    benchmark->Unit(benchmark::kMillisecond)->UseRealTime();
}
BENCHMARK(Frame)->Apply(UseCells);
BENCHMARK(FrameAfterCuts)->Apply(UseCells);
BENCHMARK(MeshAfterCuts)->Apply(UseCells);
BENCHMARK(CloserLook)->Apply(UseCells);

} // namespace
