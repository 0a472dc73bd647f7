/*
 * Checks that a scope begun on a full attribute stack leaves the enabled states alone when it
 * ends.
 */
#include <mmedia/text/AttributeScope.h>

#include <tests/mmedia/overlays/OverlayView.h>

#include <gtest/gtest.h>

namespace
{

TEST(AttributeScope, ChangesNothingWhenTheStackIsFull)
{
    const tests::OverlayView view({8, 8});
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_SCISSOR_TEST);
    const mmedia::AttributeScope outer;
    GLint capacity = 0;
    glGetIntegerv(GL_MAX_ATTRIB_STACK_DEPTH, &capacity);
    // Counts from 1 because the outer scope holds an entry already.
    for (GLint depth = 1; depth < capacity; ++depth)
        glPushAttrib(GL_CURRENT_BIT);
    {
        const mmedia::AttributeScope inner;
    }
    EXPECT_TRUE(glIsEnabled(GL_DEPTH_TEST));
    EXPECT_TRUE(glIsEnabled(GL_SCISSOR_TEST));
}

} // namespace
