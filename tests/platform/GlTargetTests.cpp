/*
 * Checks drawing into off-screen targets and reading them back, with and without multisampling.
 * The fixtures make a context current for the length of a test; the tests then resize a target,
 * draw with plain OpenGL and compare single pixels through GetColor. They also watch the state
 * around a target: bindings, the scissor test, the current context and the error flag.
 */
#include <platform/GlTarget.h>

#include <platform/GlContextScope.h>
#include <platform/GlTargetScope.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <system_error>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace
{

using namespace platform;
using Color = std::array<std::uint8_t, 3>;

// Counts x and y from the upper left corner, with three bytes a pixel. In an image 33 wide, {32,
// 0} starts at byte 96. The place must lie within the image, as nothing is checked here.
Color GetColor(const Image& image, const PixelPoint& place)
{
    Color color{};
    const std::size_t first =
        static_cast<std::size_t>(place.y) * image.GetRowLength() + static_cast<std::size_t>(place.x) * 3;
    std::copy_n(image.pixels.begin() + static_cast<std::ptrdiff_t>(first), 3, color.begin());
    return color;
}

/// Red on black, above the diagonal from the upper left to the lower right corner, half way into the depth.
void DrawTriangle(const GlTarget& target)
{
    target.Bind();
    glViewport(0, 0, target.GetSize().width, target.GetSize().height);
    // OpenGL writes no depth while the depth test is off, and ReadDepth would then find nothing of
    // the triangle.
    glEnable(GL_DEPTH_TEST);
    glColor3f(1, 0, 0);
    // The corners have z = 0, which the usual depth range maps to 0.5. Nothing is cleared before,
    // so the black and the depth of 1 around the triangle must come from Resize.
    glBegin(GL_TRIANGLES);
    glVertex2f(-1, 1);
    glVertex2f(1, -1);
    glVertex2f(1, 1);
    glEnd();
}

class GlTargetWithSamples : public testing::TestWithParam<int>
{
protected:
    // Declared before the scope, so that it is made first and outlives it.
    const GlContext m_context = GlContext::Create();
    const GlContextScope m_scope{m_context};
};

TEST_P(GlTargetWithSamples, IsReadTopRowFirst)
{
    GlTarget target;
    target.Resize({33, 21}, GetParam()); // rows that need a gap, for those who ask for one
    EXPECT_EQ(target.GetSamples() > 0, GetParam() > 0);
    DrawTriangle(target);
    // A scissor box also cuts what is copied between framebuffers. Reading must get round it and
    // still leave it enabled, as checked at the end.
    glScissor(0, 0, 1, 1); // of another view
    glEnable(GL_SCISSOR_TEST);

    const Image image = target.ReadPixels();
    ASSERT_EQ(image.pixels.size(), 33U * 21 * 3);
    EXPECT_EQ(GetColor(image, {32, 0}), (Color{255, 0, 0}));
    EXPECT_EQ(GetColor(image, {0, 20}), (Color{0, 0, 0}));
    // The triangle is pure red on black, so values in between come from averaged samples.
    const bool hasSmoothEdge = std::ranges::any_of(image.pixels, [](int value) { return value > 0 && value < 255; });
    EXPECT_EQ(hasSmoothEdge, GetParam() > 0);

    // Here y counts from the bottom. Index 1 is the pixel (32, 19), in the second row from the top
    // and inside the triangle. Index 2 has x = 33 and index 6 has y = 21, both beyond the 33 by 21
    // pixels, where the depth reads as 1.
    const std::vector<float> depths = target.ReadDepth({31, 19}, {3, 3}); // the lowest row first, and partly outside
    EXPECT_NEAR(depths[1], 0.5, 1e-6);
    EXPECT_EQ(depths[2], 1);
    EXPECT_EQ(depths[6], 1);
    EXPECT_TRUE(glIsEnabled(GL_SCISSOR_TEST));
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

TEST_P(GlTargetWithSamples, CanBeReadWithOpenGlOnceResolved)
{
    GlTarget target;
    target.Resize({16, 16}, GetParam());
    DrawTriangle(target);
    target.Resolve();
    float depth = 0;
    // OpenGL refuses glReadPixels on a multisampled framebuffer, so Resolve must leave one bound
    // for reading that has single samples. (15, 15) is the upper right pixel, as OpenGL counts
    // from the bottom.
    glReadPixels(15, 15, 1, 1, GL_DEPTH_COMPONENT, GL_FLOAT, &depth);
    EXPECT_NEAR(depth, 0.5, 1e-6);
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});

    glClearColor(0, 0, 1, 1); // still drawn into
    glClear(GL_COLOR_BUFFER_BIT);
    EXPECT_EQ(GetColor(target.ReadPixels(), {0, 0}), (Color{0, 0, 255}));
}

INSTANTIATE_TEST_SUITE_P(GlTarget, GlTargetWithSamples, testing::Values(0, 4), testing::PrintToStringParamName());

class GlTargetTest : public testing::Test
{
protected:
    const GlContext m_context = GlContext::Create();
    const GlContextScope m_scope{m_context};
};

TEST_F(GlTargetTest, GetsNoMoreSamplesThanThereAre)
{
    GlTarget target;
    target.Resize({8, 8}, 1000);
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    EXPECT_EQ(target.GetSamples(), most);
}

TEST_F(GlTargetTest, IsEmptyAfterARefusedSize)
{
    GlTarget target;
    target.Resize({8, 8});
    // A width of 1048576 pixels is meant to be more than OpenGL grants. The target must then be
    // empty, but usable again with a proper size.
    EXPECT_THROW(target.Resize({1 << 20, 8}), std::system_error);
    EXPECT_TRUE(target.GetSize().IsEmpty());
    EXPECT_TRUE(target.ReadPixels().IsEmpty());
    target.Resize({8, 8});
    EXPECT_EQ(GetColor(target.ReadPixels(), {7, 7}), (Color{0, 0, 0}));
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

TEST_F(GlTargetTest, StaysBoundWhenItGetsAnotherSize)
{
    GlTarget target;
    target.Resize({8, 8});
    const GlTargetScope frame(target);
    for (const int samples : {0, 4, 0})
    {
        {
            // Notes the binding before Resize and restores it after. The outer target must then be
            // bound with its new framebuffer, though its size or samples changed in between.
            const GlTargetScope frameWithin;
            target.Resize({16, 8 + samples}, samples);
        }
        glClearColor(0, 0, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        EXPECT_EQ(GetColor(target.ReadPixels(), {15, 7}), (Color{0, 0, 255})) << samples;
        EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    }
}

TEST_F(GlTargetTest, GoesWithItsFramebuffersWhileAnotherContextIsCurrent)
{
    GLuint framebuffer = 0;
    const GlContext other = GlContext::Create();
    {
        GlTarget target;
        target.Resize({8, 8});
        target.Bind();
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, reinterpret_cast<GLint*>(&framebuffer));
        ASSERT_TRUE(glIsFramebuffer(framebuffer));
        // The target now ends while a foreign context is current. Framebuffers are not shared
        // between contexts, so it has to delete them in its own and then bring back the other.
        ASSERT_TRUE(other.MakeCurrent());
    }
    EXPECT_EQ(GlContext::GetCurrent(), other);
    // The name means something in its own context only, so the question must be asked there.
    ASSERT_TRUE(m_context.MakeCurrent());
    EXPECT_FALSE(glIsFramebuffer(framebuffer));
}

TEST_F(GlTargetTest, GivesBackWhatWasDrawnInto)
{
    GlTarget window;
    GlTarget offScreen;
    window.Resize({4, 4});
    offScreen.Resize({4, 4}, 4);
    window.Bind();
    glClearColor(0, 1, 0, 1);
    {
        const GlTargetScope scope(offScreen);
        // The clear colour belongs to the context, so the green set before the scope holds for
        // this target too.
        glClear(GL_COLOR_BUFFER_BIT);
        EXPECT_EQ(GetColor(offScreen.ReadPixels(), {0, 0}), (Color{0, 255, 0}));
    }
    // Still black, so the clear within the scope did not reach this target. The next clear does,
    // which shows that the scope and both ReadPixels left it bound for drawing.
    EXPECT_EQ(GetColor(window.ReadPixels(), {0, 0}), (Color{0, 0, 0}));
    glClear(GL_COLOR_BUFFER_BIT);
    EXPECT_EQ(GetColor(window.ReadPixels(), {0, 0}), (Color{0, 255, 0}));
}

} // namespace
