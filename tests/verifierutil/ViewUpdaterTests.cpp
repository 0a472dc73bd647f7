/*
 * Tests how the updater waits until a view rests, draws it once by itself and then hands out
 * regions to refine. The fixture draws into an off-screen target in a context of its own.
 * DrawFrame plays the part of a program's paint routine: it shows the updater one view per zoom
 * and keeps the regions of the last one. A request for a redraw is counted and leads straight back
 * into DrawFrame, so Update is called again from within the handling of messages.
 */
#include <verifierutil/ViewUpdater.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>
#include <platform/messages.h>

#include <tests/support/HostGlContext.h>
#include <tests/verifierutil/FunctionNotifier.h>

#include <gtest/gtest.h>

#include <optional>
#include <thread>

namespace
{

using VerifierUtil::vxRefineHelpers::DrawCallback;
using VerifierUtil::vxRefineHelpers::ViewUpdater;
using Clock = std::chrono::steady_clock;

constexpr int Size = 64;
constexpr int Delay = 400; ///< ms

/// A sloped square in the middle of the picture.
class Square final : public DrawCallback
{
public:
    void Draw() override
    {
        ++count;
        glBegin(GL_QUADS);
        glVertex3d(-5, -5, -2);
        glVertex3d(5, -5, -1);
        glVertex3d(5, 5, 2);
        glVertex3d(-5, 5, 1);
        glEnd();
    }

    int count = 0;
};

/// Views of 20 by 20, and more the further they are zoomed out.
class UpdatedView : public testing::Test
{
protected:
    UpdatedView()
    {
        m_target.Resize({Size, Size});
        m_scope.emplace(m_target);
        glViewport(0, 0, Size, Size);
        updater.SetRedrawNotifier(misc::MakeAutoPointer<tests::FunctionNotifier>(
            [this]
            {
                ++requests;
                DrawFrame();
            }));
    }

    // Each zoom sets a projection of its own, so the updater meets several views in one frame. A
    // zoom of 2 shows -20 to 20.
    void DrawFrame()
    {
        for (const double zoom : zooms)
        {
            glMatrixMode(GL_PROJECTION);
            glLoadIdentity();
            glOrtho(-10 * zoom, 10 * zoom, -10 * zoom, 10 * zoom, -10, 10);
            regions = updater.Update(square, 5);
        }
    }

    void HandleMessagesFor(std::chrono::milliseconds time)
    {
        for (const auto end = Clock::now() + time; Clock::now() < end;)
        {
            // Waits 10 ms at most, so that the end is noticed even when no message comes.
            platform::WaitForMessages(std::chrono::milliseconds(10));
            platform::HandleMessages();
        }
    }

private:
    // The order of these members counts: the context is made first and goes last, so that the
    // target, its scope and the updater still have it when they are destroyed.
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_contextScope{m_context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_scope;

protected:
    ViewUpdater updater;
    Square square;
    std::vector<double> zooms = {1};
    std::vector<VerifierUtil::RefineRegion> regions;
    int requests = 0;
};

TEST_F(UpdatedView, IsLookedAtOnceItRests)
{
    updater.Start(Delay);
    // Five or six frames with 40 ms after each, a little over 200 ms in all. That is less than
    // Delay, so no view has rested yet.
    for (zooms = {2}; zooms[0] > 1; zooms[0] -= 0.2)
    {
        DrawFrame();
        HandleMessagesFor(std::chrono::milliseconds(Delay / 10));
    }
    EXPECT_EQ(requests, 0);
    EXPECT_EQ(square.count, 0);
    EXPECT_TRUE(regions.empty());

    zooms = {1, 1.5, 1.6, 1.7}; // four parts of a window
    DrawFrame();
    HandleMessagesFor(std::chrono::milliseconds(Delay + 500));
    EXPECT_EQ(requests, 2) << "one to look, and one that shows what was found";
    // One drawing for each of the four views, although DrawFrame has run three times by now and
    // has called Update twelve times.
    EXPECT_EQ(square.count, 4);
    EXPECT_FALSE(regions.empty());

    // What was found is dropped, so the next Update comes back empty and another round of two
    // requests follows: 2 + 2 = 4. After Stop, the same Forget starts no round.
    updater.Forget();
    EXPECT_TRUE(updater.Update(square, 5).empty());
    HandleMessagesFor(std::chrono::milliseconds(Delay + 500));
    EXPECT_EQ(requests, 4);
    EXPECT_FALSE(regions.empty());
    updater.Stop();
    updater.Forget();
    HandleMessagesFor(std::chrono::milliseconds(Delay + 200));
    EXPECT_EQ(requests, 4);
}

TEST_F(UpdatedView, KeepsItsPictureAndItsSettings)
{
    updater.Start(0);
    DrawFrame();
    // The picture is filled before the settings below are made, because glClear obeys the scissor
    // box and the depth mask.
    glClearColor(0.2F, 0.4F, 0.6F, 1);
    glClearDepth(0.5);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    // This box holds pixels 3 to 6 and misses the square, which covers about 16 to 48. With it in
    // force while the updater draws, there would be nothing to find.
    glScissor(3, 3, 4, 4);
    glDepthFunc(GL_GREATER);
    glDepthMask(GL_FALSE);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    DrawFrame();
    ASSERT_EQ(square.count, 1);
    ASSERT_FALSE(regions.empty());

    std::array<float, 4> pixel{};
    glReadPixels(Size / 2, Size / 2, 1, 1, GL_RGBA, GL_FLOAT, pixel.data());
    EXPECT_NEAR(pixel[1], 0.4, 0.01);
    glReadPixels(Size / 2, Size / 2, 1, 1, GL_DEPTH_COMPONENT, GL_FLOAT, pixel.data());
    EXPECT_NEAR(pixel[0], 0.5, 0.01);
    EXPECT_EQ(glIsEnabled(GL_SCISSOR_TEST), GL_TRUE);
    EXPECT_EQ(glIsEnabled(GL_DEPTH_TEST), GL_FALSE);
    std::array<GLint, 4> viewport{};
    glGetIntegerv(GL_VIEWPORT, viewport.data());
    EXPECT_EQ(viewport, (std::array<GLint, 4>{0, 0, Size, Size}));
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

/// A context that a host has made: nobody else knows when he draws.
TEST_F(UpdatedView, LeavesAHostInPeace)
{
    // The fixture's context has to be current again at the end, since the fixture's own target is
    // destroyed after the test body.
    const platform::GlContext former = platform::GlContext::GetCurrent();
    const tests::HostGlContext host;
    {
        // The block ends the target while the host's context, in which it was made, is still
        // current.
        platform::GlTarget target;
        target.Resize({Size, Size});
        const platform::GlTargetScope scope(target);
        glViewport(0, 0, Size, Size);
        updater.Start(Delay);
        DrawFrame();
        HandleMessagesFor(std::chrono::milliseconds(Delay + 300));
        EXPECT_EQ(requests, 0);
        // The view has rested for longer than Delay, so this very call returns regions, without a
        // request before or after it.
        DrawFrame();
        EXPECT_FALSE(regions.empty());
        HandleMessagesFor(std::chrono::milliseconds(300));
        EXPECT_EQ(requests, 0);
        EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    }
    former.MakeCurrent();
}

}
