#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/drawaside.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

// Frames that another thread draws, and what happens around them.

namespace
{

using Arena = mmedia::vxOpenGLInteractiveArena;

/// May be drawn aside, and colours itself by the state of OpenGL.
class NotedGraphic final : public tests::CustomGraphic
{
public:
    using CustomGraphic::CustomGraphic;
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
    NotedFrames()
    {
        arena.InitializeContextState();
        arena.Resize(640, 480);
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
            const platform::GlCanvas::PresentOnce presentOnce(canvas);
            arena.Draw(true);
        }
        canvas.SetAside(false);
    }

    [[nodiscard]] std::vector<std::uint8_t> GetPixels() const
    {
        const platform::GlContextScope context(arena.GetCanvas()->GetContext());
        return arena.GetCanvas()->GetTarget().ReadPixels().pixels;
    }

    Arena arena;
};

TEST_F(NotedFrames, LookAsIfTheyWereDrawnAtOnce)
{
    const auto drawLine = []
    {
        glBegin(GL_LINES);
        glVertex3f(-1, -1, 2);
        glVertex3f(2, 2, 2);
        glEnd();
    };
    arena.AddGraphicObject(misc::MakeAutoPointer<NotedGraphic>(drawLine, true), {}, {});
    Draw(false);
    const std::vector<std::uint8_t> expected = GetPixels();
    arena.SetBgColor({0, 1, 0});
    Draw(false);
    ASSERT_NE(GetPixels(), expected);
    for (const bool isMoved : {false, true})
    {
        arena.SetBgColor(misc::vxColor());
        arena.SetBgColor({0, 0, 1});
        if (isMoved)
            arena.RotateView(20, 30, 0);
        Draw(false);
        const std::vector<std::uint8_t> atOnce = GetPixels();
        arena.SetBgColor({0, 1, 0});
        Draw(false);
        arena.SetBgColor({0, 0, 1});
        Draw(true);
        EXPECT_EQ(GetPixels(), atOnce);
    }
}

} // namespace
