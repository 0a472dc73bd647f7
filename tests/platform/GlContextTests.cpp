/*
 * Checks which OpenGL context is current after scopes, exceptions, refusals and the end of a
 * context, and that a host's own context is left as it was found. The first tests use contexts
 * made by GlContext::Create, which share their objects. The last two build a host's context by
 * hand, with EGL and with GLX, and run the same ExpectToComeBack on it before they take it down.
 */
#include <platform/GlContext.h>

#include <platform/GlCanvas.h>
#include <platform/GlContextScope.h>
#include <platform/GlTargetScope.h>

#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <future>

#define GL_GLEXT_PROTOTYPES
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/gl.h>
#include <GL/glext.h>
#include <GL/glx.h>

namespace
{

using namespace platform;

TEST(GlContext, SharesWhatIsMadeInTheOthers)
{
    const GlContext first = GlContext::Create();
    const GlContext second = GlContext::Create();
    EXPECT_FALSE(first == second);
    EXPECT_NE(first.GetShareGroup(), 0U);
    EXPECT_EQ(first.GetShareGroup(), second.GetShareGroup());

    // A display list belongs to the share group, so one compiled in the first context must be
    // known in the second.
    GLuint list = 0;
    {
        const GlContextScope scope(first);
        list = glGenLists(1);
        glNewList(list, GL_COMPILE);
        glEndList();
    }
    const GlContextScope scope(second);
    EXPECT_TRUE(glIsList(list));
    glDeleteLists(list, 1);
}

TEST(GlContext, ComesBackOnEveryWayOut)
{
    const GlContext first = GlContext::Create();
    const GlContext second = GlContext::Create();
    ASSERT_FALSE(GlContext::GetCurrent());
    {
        const GlContextScope outer(first);
        try
        {
            const GlContextScope inner(second);
            EXPECT_EQ(GlContext::GetCurrent(), second);
            // A scope with an empty context makes none current, so there are three levels to undo
            // when the exception leaves the block.
            const GlContextScope none{GlContext()};
            EXPECT_FALSE(GlContext::GetCurrent());
            throw 1;
        }
        catch (int)
        {
            // Both inner scopes have been unwound before the handler runs, while the outer one
            // still holds.
            EXPECT_EQ(GlContext::GetCurrent(), first);
        }
    }
    EXPECT_FALSE(GlContext::GetCurrent());
}

TEST(GlContext, IsRefusedWhileAnotherThreadHasIt)
{
    const GlContext context = GlContext::Create();
    const GlContext other = GlContext::Create();
    const GlContextScope scope(context);
    // Runs in a thread of its own while the caller's scope keeps the context current there. The
    // attempt must fail and leave the thread with the context it had before.
    const auto tryElsewhere = [&]
    {
        const GlContextScope former(other);
        const bool isCurrent = context.MakeCurrent();
        return !isCurrent && GlContext::GetCurrent() == other;
    };
    EXPECT_TRUE(std::async(std::launch::async, tryElsewhere).get());
}

TEST(GlContext, LeavesNothingCurrentAtItsEnd)
{
    GlContext context = GlContext::Create();
    ASSERT_TRUE(context.MakeCurrent());
    // Replaces the context while it is current in this thread, which must leave none current
    // instead of a dead one.
    context = {};
    EXPECT_FALSE(GlContext::GetCurrent());
}

/// Draws with ours in between, as the simulation does within a host's frame.
void ExpectToComeBack(const GlContext& host)
{
    // The caller must have made the host's context current; an empty one would make the
    // comparisons below meaningless.
    ASSERT_TRUE(host);
    EXPECT_FALSE(host.IsOwn());
    EXPECT_EQ(GlContext::GetCurrent(), host);
    const GlContext own = GlContext::Create();
    EXPECT_NE(host.GetShareGroup(), own.GetShareGroup());
    // Creating a context of our own must not change which one is current.
    EXPECT_EQ(GlContext::GetCurrent().GetShareGroup(), host.GetShareGroup());
    {
        const GlContextScope scope(own);
        EXPECT_EQ(GlContext::GetCurrent(), own);
        EXPECT_FALSE(own == host);
    }
    EXPECT_EQ(GlContext::GetCurrent(), host);

    GlCanvas canvas(nullptr, 4, host);
    canvas.SetSize({4, 4});
    {
        // Remembers the host's framebuffer, as Begin binds that of the canvas. At the end of the
        // block the binding is back at 0, which is checked below.
        const GlTargetScope hostTarget;
        ASSERT_TRUE(canvas.Begin());
        glClearColor(0, 1, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        canvas.Present();
    }
    // Byte 1 is the green of the first pixel, which the clear set to 1.
    EXPECT_EQ(canvas.GetTarget().ReadPixels().pixels[1], 255);
    // Begins with -1, so that a query that writes nothing is not taken for the window's
    // framebuffer 0.
    GLint framebuffer = -1;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer);
    EXPECT_EQ(framebuffer, 0) << "the host goes on in its window";
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

TEST(GlContext, KnowsThatOfAHostWithEgl)
{
    // The surfaceless platform needs no display server, so this test runs without the virtual
    // screen.
    const EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    ASSERT_TRUE(eglInitialize(display, nullptr, nullptr));
    constexpr EGLint Wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    ASSERT_TRUE(eglChooseConfig(display, Wanted, &config, 1, &count));
    // EGL creates contexts for OpenGL ES unless told otherwise, so this must come before
    // eglCreateContext.
    eglBindAPI(EGL_OPENGL_API);
    const EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, nullptr);
    constexpr EGLint Size[] = {EGL_WIDTH, 8, EGL_HEIGHT, 8, EGL_NONE};
    const EGLSurface surface = eglCreatePbufferSurface(display, config, Size);
    ASSERT_TRUE(eglMakeCurrent(display, surface, surface, context));

    ExpectToComeBack(GlContext::GetCurrent());
    // A host needs its surface back as well as its context; comparing contexts alone would not
    // show a lost surface.
    EXPECT_EQ(eglGetCurrentSurface(EGL_DRAW), surface);

    // EGL puts off destroying what is current, so the context and surface are released first.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroySurface(display, surface);
    eglDestroyContext(display, context);
}

TEST(GlContext, KnowsThatOfAHostWithGlx)
{
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    Display* const display = XOpenDisplay(nullptr);
    ASSERT_NE(display, nullptr);
    // GLX_RGBA and GLX_DOUBLEBUFFER are switches without a value in this list, unlike the pairs
    // that EGL takes.
    int wanted[] = {GLX_RGBA, GLX_DOUBLEBUFFER, None};
    XVisualInfo* const visual = glXChooseVisual(display, DefaultScreen(display), wanted);
    ASSERT_NE(visual, nullptr);
    XSetWindowAttributes settings{};
    // The visual may differ from that of the root window. X then refuses a window without a
    // colormap and border pixel of its own; the latter is 0 from the initialiser.
    settings.colormap = XCreateColormap(display, DefaultRootWindow(display), visual->visual, AllocNone);
    const Window window = XCreateWindow(display,
                                        DefaultRootWindow(display),
                                        0,
                                        0,
                                        40,
                                        40,
                                        0,
                                        visual->depth,
                                        InputOutput,
                                        visual->visual,
                                        CWColormap | CWBorderPixel,
                                        &settings);
    const GLXContext context = glXCreateContext(display, visual, nullptr, True);
    ASSERT_TRUE(glXMakeCurrent(display, window, context));

    ExpectToComeBack(GlContext::GetCurrent());
    EXPECT_EQ(glXGetCurrentDrawable(), window);

    glXMakeCurrent(display, None, nullptr);
    glXDestroyContext(display, context);
    XFree(visual);
    // Closing the connection also frees the window and the colormap.
    XCloseDisplay(display);
}

} // namespace
