/*
 * Draws one generated toolpath into an OpenGL target, either through vxTpDrawChain or, as the
 * measure to compare with, from a single vertex buffer. A View has to live as long as OpenGL is
 * called, since it holds the context and the target. DrawFrames holds the timed loop for both
 * ways. DrawToolpath adds a change that runs before each drawing, which is where the benchmarks of
 * the chain differ besides their settings, and then measures memory by taking the toolpath away
 * from the chain.
 */
#include <rovan/toolpath/drawing/vxTpDrawChain.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <bench/rovan/ProcessMemory.h>

#include <benchmark/benchmark.h>

#include <malloc.h>

#include <cmath>
#include <optional>

/// Frames of a toolpath of a million moves in 100 operations, beside the least that they take: one glDrawArrays of the
/// same lines.

namespace
{

using namespace tpgraphic;
using Toolpath = rovan::vxToolPathGraphic<float>;
using Keeper = Toolpath::OpKeeper;

constexpr std::size_t OperationCount = 100;
constexpr std::size_t MoveCount = 10000; ///< of each operation

// The order of the members matters: the context and its scope come first, as the target needs
// them, and destruction goes the other way round, so the target is gone before the context.
class View
{
public:
    View()
    {
        constexpr int Width = 1600;
        constexpr int Height = 1000;
        m_target.Resize({Width, Height});
        // Entered only once the target has its size, which is why the scope is optional and not
        // built with the other members.
        m_targetScope.emplace(m_target);
        glViewport(0, 0, Width, Height);
        glMatrixMode(GL_PROJECTION);
        // 320 by 200 units on 1600 by 1000 pixels are 5 pixels a unit in both directions, so
        // circles are not stretched. The toolpath, with a radius up to 70, fits in.
        glOrtho(-160, 160, -100, 100, -1000, 1000);
        glMatrixMode(GL_MODELVIEW);
        glRotatef(-60, 1, 0, 0);
        glEnable(GL_DEPTH_TEST);
    }

private:
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_contextScope{m_context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;
};

/// Layers of waves. Every tenth move is a link, and colours change as often.
misc::vxAutoPointer<Toolpath> MakeToolpath()
{
    auto toolpath = misc::MakeAutoPointer<Toolpath>(measures::vxMeasurable::Units::Metric);
    for (std::size_t layer = 0; layer < OperationCount; ++layer)
    {
        Keeper operation;
        for (std::size_t move = 0; move < MoveCount; ++move)
        {
            // 10,000 moves of 0.01 radians make about 16 turns in each layer, while the radius
            // swings between 50 and 70.
            const double turn = 0.01 * static_cast<double>(move);
            const double radius = 60 + 10 * std::sin(7.1 * turn);
            operation.GetPointsPtr()->push_back({static_cast<float>(radius * std::cos(turn)),
                                                 static_cast<float>(radius * std::sin(turn)),
                                                 static_cast<float>(layer) - 50});
            // The maps get an entry only where the kind of move changes: 0 contour, 9 link, 10
            // contour, 19 link and so on. That is 2000 entries for the 10,000 moves of an
            // operation.
            const bool isLink = move % 10 == 9;
            if (isLink || move % 10 == 0)
            {
                operation.GetMoveMapPtr()->emplace(
                    move, isLink ? vxEnrichedPostedMoveN::RETRACT_MOVE : vxEnrichedPostedMoveN::CONTOUR_MOVE);
                operation.GetColorMapPtr()->emplace(
                    move, Keeper::vxColor{{isLink ? 1.0F : 0.0F, static_cast<float>(layer) / OperationCount, 1}});
            }
        }
        // The first and the last move have an entry, 0 and 9999, both free of contact.
        operation.GetObjectInterferenceMapPtr()->insert(
            {{0, Keeper::ObjectInterferenceType::Free}, {MoveCount - 1, Keeper::ObjectInterferenceType::Free}});
        toolpath->AddOperation(operation);
    }
    return toolpath;
}

template <class Action>
void DrawFrames(benchmark::State& state, const Action& draw)
{
    // The first drawing is not timed, so what is prepared once does not count as part of a frame.
    draw();
    for (auto step : state)
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        draw();
        // Waits until the frame is really drawn. Without it, the time would be that of handing
        // over the commands.
        glFinish();
    }
}

void BM_DrawArrays(benchmark::State& state)
{
    // The pointers below rely on this layout: three floats, directly followed by four bytes of
    // colour.
    struct Vertex
    {
        Keeper::Point place;
        std::uint32_t color;
    };
    const View view;
    std::vector<Vertex> vertices;
    const auto toolpath = MakeToolpath();
    // A tenth point in the colour of links, as in the colour maps of MakeToolpath. All operations
    // go into one array, one after the other.
    for (const Keeper& operation : *toolpath->GetOperationsVectorPtr())
        for (std::size_t point = 0; point < MoveCount; ++point)
            vertices.push_back({operation.GetPoint(point), point % 10 == 9 ? 0xFF0000FF : 0xFFFF8000});
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(
        GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STATIC_DRAW);
    glVertexPointer(3, GL_FLOAT, sizeof(Vertex), nullptr);
    // With a buffer bound, the pointer is an offset into it, here past the point. It has to be set
    // while the buffer is bound.
    glColorPointer(4, GL_UNSIGNED_BYTE, sizeof(Vertex), static_cast<const char*>(nullptr) + sizeof(Keeper::Point));
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_COLOR_ARRAY);
    // A segment takes the colour of its end point, not a blend of both: the one from point 8 to
    // point 9 looks like a link.
    glShadeModel(GL_FLAT);
    glLineWidth(vxToolpathGraphicIniParams().GetNormalSegmentWidth());
    // One strip through all points, so a segment also joins the end of a layer to the start of the
    // next.
    DrawFrames(state, [&] { glDrawArrays(GL_LINE_STRIP, 0, static_cast<GLsizei>(vertices.size())); });
    glDeleteBuffers(1, &buffer);
}

/// Counts the memory that the picture takes beside the toolpath.
/// @param change of the toolpath before each frame
template <class Change>
void DrawToolpath(benchmark::State& state, const vxToolpathGraphicIniParams& settings, const Change& change)
{
    const View view;
    vxTpDrawChain chain;
    const auto toolpath = MakeToolpath();
    chain.SetGraphic(toolpath);
    DrawnSituation situation{.settings = settings};
    DrawFrames(state,
               [&]
               {
                   // The change is part of the timed frame. It also runs before the first, untimed
                   // drawing.
                   change(chain, situation.current);
                   const mmedia::DrawingScope scope;
                   chain.Draw(situation);
               });
    // Memory that is free already goes back first, so that the difference shows what the chain
    // gives up and not what lay unused.
    malloc_trim(0);
    const double all = GetMemory("VmRSS");
    // The variable toolpath still holds the graphic, so only what the chain made for it can be
    // freed.
    chain.SetGraphic(nullptr);
    glRecti(0, 0, 1, 1); // OpenGL keeps what was drawn last
    glFinish();
    malloc_trim(0);
    // Divided by all 1,000,000 moves: 40 million bytes less after the release would show as 40.
    state.counters["bytes/move"] = (all - GetMemory("VmRSS")) / (OperationCount * MoveCount);
}

void BM_Toolpath(benchmark::State& state)
{
    // Nothing changes between frames, so the benchmarks with a change can be compared with this
    // one.
    DrawToolpath(state, vxToolpathGraphicIniParams(), [](vxTpDrawChain&, ToolpathPlace&) {});
}

void BM_ToolpathWithoutLinks(benchmark::State& state)
{
    vxToolpathGraphicIniParams settings;
    settings.SetLinkEnabled(false);
    DrawToolpath(state, settings, [](vxTpDrawChain&, ToolpathPlace&) {});
}

void BM_ToolpathWithNewColors(benchmark::State& state)
{
    // Asks for the colours of the whole toolpath in each frame, unlike the benchmark of contacts,
    // which names a place.
    DrawToolpath(
        state, vxToolpathGraphicIniParams(), [](vxTpDrawChain& chain, ToolpathPlace&) { chain.UpdateColors(); });
}

/// The simulation goes on move by move, and each of them is a contact or none.
void BM_ToolpathWithNewContacts(benchmark::State& state)
{
    vxToolpathGraphicIniParams settings;
    settings.SetDrawMode(vxToolpathColorScheme::ObjectInterference);
    DrawToolpath(state,
                 settings,
                 [](vxTpDrawChain& chain, ToolpathPlace& current)
                 {
                     // Stays within operation 0 and starts again after its last point: 9999 is
                     // followed by 0. Points divisible by 3 become collisions and the others free,
                     // so neighbours often differ.
                     current.point = (current.point + 1) % MoveCount;
                     chain.GetGraphic()->GetOperationByIndex(0).SetObjectInterferenceType(
                         current.point,
                         current.point % 3 == 0 ? Keeper::ObjectInterferenceType::Collision
                                                : Keeper::ObjectInterferenceType::Free);
                     // Names just the current point and the one after it, so the cost is that of a
                     // small change and not of a new colouring.
                     chain.UpdateColors({current, {0, current.point + 1}});
                 });
}

BENCHMARK(BM_DrawArrays)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(BM_Toolpath)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(BM_ToolpathWithoutLinks)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(BM_ToolpathWithNewColors)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(BM_ToolpathWithNewContacts)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
