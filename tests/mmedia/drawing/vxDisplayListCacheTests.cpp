/*
 * Follows OpenGL display lists through a cache that finds them by object and counts their uses.
 * One test takes a list from storing to its last release, the other changes the object's look and
 * then ends the cache. Whether a list still exists is asked of OpenGL itself, so a context must be
 * current throughout.
 */
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxDisplayListCache.h>

#include <platform/GlContextScope.h>

#include <tests/mmedia/drawing/SampleObjects.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;

class ListCacheTest : public testing::Test
{
protected:
    static std::uint32_t MakeList()
    {
        const GLuint list = glGenLists(1);
        glNewList(list, GL_COMPILE);
        glEndList();
        return list;
    }

    // The order of these members matters: the scope needs the context and must end before it.
    const platform::GlContext m_context = platform::GlContext::Create();
    const platform::GlContextScope m_scope{m_context};
    const tests::Object m_object = tests::Plate({}, tests::Red);
};

TEST_F(ListCacheTest, DeletesAListWithItsLastUse)
{
    vxDisplayListCache cache;
    const std::uint32_t list = MakeList();
    cache.Store(*m_object, list);
    EXPECT_EQ(cache.Lookup(*m_object, true), list);
    EXPECT_EQ(cache.Lookup(*m_object, false), list);
    // Storing and the lookup with true count as a use each, the lookup with false doesn't. So the
    // first release leaves one use, and the second deletes the list.
    EXPECT_TRUE(cache.ReleaseIfKnown(list));
    EXPECT_TRUE(glIsList(list));
    cache.Release(list);
    EXPECT_FALSE(glIsList(list));
    EXPECT_EQ(cache.Lookup(*m_object, false), std::nullopt);
    EXPECT_FALSE(cache.ReleaseIfKnown(list));
}

TEST_F(ListCacheTest, ForgetsAListWhenTheObjectLooksOtherwise)
{
    std::uint32_t first = 0;
    std::uint32_t second = 0;
    {
        vxDisplayListCache cache;
        first = MakeList();
        cache.Store(*m_object, first);
        m_object->GetAppearance().SetColor(tests::Blue);
        EXPECT_EQ(cache.Lookup(*m_object, true), std::nullopt);

        second = MakeList();
        cache.Store(*m_object, second);
        EXPECT_EQ(cache.Lookup(*m_object, false), second);
        EXPECT_TRUE(glIsList(first)) << "somebody may still draw it";
        const platform::GlContextScope none{platform::GlContext()};
    }
    // The end of the cache deletes its lists even though nobody released them, including the one
    // it no longer finds.
    EXPECT_FALSE(glIsList(first));
    EXPECT_FALSE(glIsList(second));
}

} // namespace
