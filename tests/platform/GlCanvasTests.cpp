/*
 * Has a canvas draw noted frames aside while the window is resized, read back and closed.
 * DrawAside begins a frame under the context, gives the drawing to Note and presents it; the test
 * then reads the target, which must show the frame noted last in the window's present size.
 */
#include <platform/GlCanvas.h>

#include <platform/GlContextScope.h>
#include <platform/ViewWindow.h>
#include <platform/messages.h>

#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>

namespace
{

/// Notes a frame of one colour.
void DrawAside(platform::GlCanvas& canvas, float red)
{
    {
        // The scope ends before Note, as a context can be current in one thread at a time.
        const platform::GlContextScope context(canvas.GetContext());
        ASSERT_TRUE(canvas.Begin());
        ASSERT_TRUE(canvas.IsNoting());
    }
    canvas.Note(
        [red]
        {
            // Keeps the frame unfinished for a while, so that the caller's next step meets it
            // still being drawn.
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            glClearColor(red, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        });
    canvas.Present();
}

/// While another thread draws, the window changes its size and is closed, and others want to see what it shows.
TEST(GlCanvas, ShowsWhatAnotherThreadHasDrawn)
{
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    const std::shared_ptr<platform::ViewWindow> window = platform::ViewWindow::Open({40, 30}, u"test");
    ASSERT_NE(window, nullptr);
    auto canvas = std::make_unique<platform::GlCanvas>(window);
    canvas->SetAside(true);
    for (const int width : {40, 60, 50})
    {
        DrawAside(*canvas, 0);
        window->SetSize({width, 30});
        platform::HandleMessages();
        DrawAside(*canvas, 1);
        const platform::GlContextScope context(canvas->GetContext());
        const platform::Image image = canvas->GetTarget().ReadPixels();
        EXPECT_EQ(image.size, window->GetSize());
        // The first byte is red: 0 would be the frame before the resize.
        EXPECT_EQ(image.pixels.front(), 255);
    }
    DrawAside(*canvas, 0);
    // The canvas goes while its last frame may still be drawn.
    canvas.reset();
    platform::HandleMessages();
}

} // namespace
