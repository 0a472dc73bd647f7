/*
 * Checks that a scene gets along with an OpenGL context that belongs to somebody else. A host
 * context gets display lists and buffers first; then a scene works in a context of its own, or
 * outlives the host, and the objects of the current host must still exist afterwards. Such objects
 * are known by plain numbers that start afresh in an unshared context, so a deletion in the wrong
 * one would hit objects of the host.
 */
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>

#include <platform/GlContextScope.h>

#include <tests/mmedia/drawing/SampleObjects.h>

#include <tests/support/HostGlContext.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <vector>

namespace
{

using namespace mmedia;
using Host = tests::HostGlContext;

/// Lists and buffers in the current context, with the names that everybody gets first.
class FirstObjects
{
public:
    // The context to be checked must already be current, as the lists are reserved before this
    // body runs.
    FirstObjects()
    {
        glGenBuffers(Count, m_buffers.data());
        for (GLsizei object = 0; object < Count; ++object)
        {
            glNewList(m_firstList + static_cast<GLuint>(object), GL_COMPILE);
            glEndList();
            // A name from glGenBuffers counts as a buffer for glIsBuffer only once it has been
            // bound.
            glBindBuffer(GL_ARRAY_BUFFER, m_buffers[static_cast<std::size_t>(object)]);
        }
        glBindBuffer(GL_ARRAY_BUFFER, 0);
    }

    // Asks whichever context is current, so the one from construction has to be current again.
    [[nodiscard]] bool AreThere() const
    {
        bool areThere = true;
        for (GLsizei object = 0; object < Count; ++object)
            areThere = areThere && glIsList(m_firstList + static_cast<GLuint>(object)) == GL_TRUE &&
                       glIsBuffer(m_buffers[static_cast<std::size_t>(object)]) == GL_TRUE;
        return areThere;
    }

private:
    static constexpr GLsizei Count = 100;

    GLuint m_firstList = glGenLists(Count);
    std::array<GLuint, Count> m_buffers{};
};

TEST(HostContext, KeepsItsObjectsWhenAViewOfOursIsClosed)
{
    const Host host;
    const FirstObjects objects;
    const platform::GlContext own = platform::GlContext::Create();
    GLuint list = 0;
    {
        vxOpenGLScene scene;
        const auto plate = tests::Plate({0, 0, 1, 1}, tests::Red);
        {
            const platform::GlContextScope scope(own);
            scene.SetRenderingContext(own);
            scene.AddGraphicObject(plate, {}, {});
            list = scene.CompileGraphicObject(*plate);
        }
        EXPECT_TRUE(objects.AreThere());
    }
    // The scene has ended outside the scope of its own context, yet its list must be deleted there
    // and not here.
    EXPECT_TRUE(objects.AreThere());
    const platform::GlContextScope scope(own);
    EXPECT_FALSE(glIsList(list));
}

TEST(HostContext, MayGoBeforeTheScene)
{
    vxOpenGLScene scene;
    {
        const Host host;
        scene.SetRenderingContext(platform::GlContext::GetCurrent());
        scene.AddGraphicObject(tests::Plate({0, 0, 1, 1}, tests::Red), {}, {});
        platform::GlContext().MakeCurrent();
    }
    const Host next;
    const FirstObjects objects;
    scene.SetRenderingContext(platform::GlContext::GetCurrent());
    EXPECT_TRUE(objects.AreThere());
    // The plate was added under the earlier host, so its removal must not touch equal names in the
    // new context.
    scene.RemoveAllGraphicObjects();
    EXPECT_TRUE(objects.AreThere());
    platform::GlContext().MakeCurrent();
}

/// The system likes to keep a new context where an old one was.
TEST(HostContext, IsNotTakenForAnEarlierOne)
{
    std::vector<platform::GlContext> earlier;
    for (int host = 0; host < 50; ++host)
    {
        const Host next;
        const platform::GlContext current = platform::GlContext::GetCurrent();
        // Two handles of one context must be equal, or the count below would prove nothing.
        EXPECT_EQ(current, platform::GlContext::GetCurrent());
        EXPECT_EQ(std::ranges::count(earlier, current), 0) << host;
        earlier.push_back(current);
        platform::GlContext().MakeCurrent();
    }
}

} // namespace
