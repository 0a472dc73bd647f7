/*
 * Draws the same scene at once and aside, and compares the pixels byte by byte. The fixture holds
 * an arena with overlays and two cubes; its Draw sets the canvas aside for a single frame, and
 * GetPixels reads what has come out. Thread ids gathered in callbacks show where the code of hosts
 * runs. Further tests let two views share a canvas and let a noted command fail.
 */
#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/drawaside.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <thread>

// Frames that another thread draws, and what happens around them.

namespace
{

using Arena = mmedia::vxOpenGLInteractiveArena;

/// May be drawn aside, and colours itself by the state of OpenGL.
class NotedGraphic final : public tests::CustomGraphic
{
public:
    using CustomGraphic::CustomGraphic;
    // The callback given to such a graphic may run on another thread, so it should do without the
    // variables of a test; drawLine below captures nothing.
    [[nodiscard]] bool CanBeNoted() const override { return true; }
};

misc::vxAutoPointer<mmedia::vxMeshGraphic> MakeCube(float x, const misc::vxColor& color, float transparency = 0)
{
    auto cube = misc::MakeAutoPointer<mmedia::vxMeshGraphic>(
        misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>({x, 0, 0})));
    cube->GetAppearance().SetColor(color);
    cube->GetAppearance().SetTransparency(transparency);
    return cube;
}

/// With all that a view shows.
class NotedFrames : public testing::Test
{
public:
    // The fit comes last because it has to take in both cubes. The green one is half transparent
    // and reaches from x = 0.5 into the red one, so blending is compared, too.
    NotedFrames()
    {
        arena.InitializeContextState();
        arena.Resize(640, 480);
        arena.SetBgColor({0, 0, 1});
        arena.AddLight({});
        arena.ShowCompass(true);
        arena.ShowRuler(true);
        arena.ShowOriginTriad(true);
        arena.AddGraphicObject(MakeCube(0, tests::Red), u"red", {});
        arena.AddGraphicObject(MakeCube(0.5F, tests::Green, 0.5F), u"green", {});
        arena.FitToScene(false);
    }

    void Draw(bool isAside)
    {
        platform::GlCanvas& canvas = *arena.GetCanvas();
        canvas.SetAside(isAside);
        {
            // The inner scope ends this object while the canvas is still set as wanted. Without
            // the braces it would live on until after SetAside(false).
            const platform::GlCanvas::PresentOnce presentOnce(canvas);
            arena.Draw(true);
        }
        canvas.SetAside(false);
    }

    [[nodiscard]] std::vector<std::uint8_t> GetPixels() const
    {
        // Pixels are read through OpenGL, so the canvas's context must be current until they have
        // been copied.
        const platform::GlContextScope context(arena.GetCanvas()->GetContext());
        return arena.GetCanvas()->GetTarget().ReadPixels().pixels;
    }

    Arena arena;
};

/// Draws a triangle beside the cubes, before them.
class DrawingHandler final : public mmedia::vxOpenGLSceneNotificationHandler
{
public:
    void OnSceneDraw(mmedia::vxOpenGLScene&) override
    {
        // The list has no lock. That is enough as long as the calls come from the test's own
        // thread, which the test checks at its end.
        threads.push_back(std::this_thread::get_id());
        DrawTriangle(0);
    }

    // Static, so that callbacks without a handler can draw it, too. The height is the z of its
    // three corners.
    static void DrawTriangle(float height)
    {
        glBegin(GL_TRIANGLES);
        glVertex3f(-1, 0, height);
        glVertex3f(0, 0, height);
        glVertex3f(-1, 1, height);
        glEnd();
    }

    std::vector<std::thread::id> threads;
};

TEST_F(NotedFrames, LookAsIfTheyWereDrawnAtOnce)
{
    const auto handler = misc::MakeAutoPointer<DrawingHandler>();
    arena.AddNotificationHandler(handler);
    const auto drawLine = []
    {
        glBegin(GL_LINES);
        glVertex3f(-1, -1, 2);
        glVertex3f(2, 2, 2);
        glEnd();
    };
    std::vector<std::thread::id> threads;
    const auto drawTriangle = [&]
    {
        threads.push_back(std::this_thread::get_id());
        DrawingHandler::DrawTriangle(1);
    };
    // The changes add up: after "smaller" the pictures have 300 x 200 pixels, and what one case
    // adds is still there in the next. Their order therefore matters.
    const struct
    {
        const char* name;
        std::function<void()> change;
    } cases[] = {
        {"meshes", [] {}},
        {"turned", [&] { arena.RotateView(20, 30, 0); }},
        {"smaller", [&] { arena.Resize(300, 200); }},
        {"a line", [&] { arena.AddGraphicObject(misc::MakeAutoPointer<NotedGraphic>(drawLine, true), {}, {}); }},
        {"a host's object",
         [&] { arena.AddGraphicObject(misc::MakeAutoPointer<tests::CustomGraphic>(drawTriangle, true), {}, {}); }},
        {"fewer objects", [&] { arena.RemoveGraphicObject(arena.GetGraphicObjectAt(0), false); }},
    };
    for (const auto& [name, change] : cases)
    {
        change(); // while the last frame is being drawn
        Draw(false);
        const std::vector<std::uint8_t> atOnce = GetPixels();
        // A green frame in between replaces the pixels to be compared. Otherwise a frame drawn
        // aside that didn't arrive would pass, as the old picture would still be there.
        arena.SetBgColor({0, 1, 0});
        Draw(false);
        ASSERT_NE(GetPixels(), atOnce) << name;
        arena.SetBgColor({0, 0, 1});
        Draw(true);
        EXPECT_EQ(GetPixels(), atOnce) << name;
        // Leaves a frame in work for the change of the next case to run into.
        Draw(true);
    }
    for (const auto& each : {handler->threads, threads})
        EXPECT_EQ(std::ranges::count(each, std::this_thread::get_id()), std::ssize(each)) << "hosts hear of no other";
    // The arena outlives this function, but drawTriangle refers to its local list of threads. No
    // graphic with that reference may stay behind.
    arena.RemoveAllGraphicObjects();
}

/// Of two views, one can't be noted. Its texts lie over both.
TEST_F(NotedFrames, ShareTheirWindow)
{
    Arena right;
    right.InitializeContextState(arena.GetCanvas());
    right.Resize(640, 480);
    // The halves meet at x = 320 without a gap or an overlap: 320 + 320 = 640.
    right.SetViewportRectangle({320, 0, 320, 480});
    arena.SetViewportRectangle({0, 0, 320, 480});
    right.AddLight({});
    right.AddGraphicObject(MakeCube(0, tests::Blue), {}, {});
    right.AddGraphicObject(
        misc::MakeAutoPointer<tests::CustomGraphic>([] { DrawingHandler::DrawTriangle(1); }, true), {}, {});
    right.FitToScene(false);
    std::vector<std::uint8_t> atOnce;
    // The first round gives the picture to compare with, the second the one that is compared after
    // the loop.
    for (const bool isAside : {false, true})
    {
        platform::GlCanvas& canvas = *arena.GetCanvas();
        canvas.SetAside(isAside);
        {
            // One object spans both draws, so the two halves belong to the same frame.
            const platform::GlCanvas::PresentOnce presentOnce(canvas);
            arena.Draw(true);
            right.Draw(true);
        }
        canvas.SetAside(false);
        if (!isAside)
            atOnce = GetPixels();
    }
    EXPECT_EQ(GetPixels(), atOnce);
}

TEST_F(NotedFrames, AreDrawnAtOnceAfterAFailure)
{
    platform::GlCanvas& canvas = *arena.GetCanvas();
    canvas.SetAside(true);
    // Begins a frame in the canvas's context and tells whether its commands are noted rather than
    // run at once.
    const auto begin = [&]
    {
        const platform::GlContextScope context(canvas.GetContext());
        EXPECT_TRUE(canvas.Begin());
        return canvas.IsNoting();
    };
    ASSERT_TRUE(begin());
    // The exception arises where the noted command is run, not here, and Present doesn't pass it
    // on either. It shows in the next frame, which is not noted; the one after that is noted
    // again.
    canvas.Note([] { throw std::bad_alloc(); });
    canvas.Present();
    EXPECT_FALSE(begin()) << "so that somebody hears of it";
    EXPECT_TRUE(begin());
}

} // namespace
