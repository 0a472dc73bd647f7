/*
 * Checks that a texture destroyed while no context is current gives its name back when the next
 * texture is made.
 */
#include <mmedia/text/Texture.h>

#include <platform/GlContextScope.h>

#include <GL/gl.h>
#include <gtest/gtest.h>

#include <optional>

namespace
{

GLint GetBoundName()
{
    // A new texture stays bound, which reveals its name.
    GLint name = 0;
    glGetIntegerv(GL_TEXTURE_BINDING_2D, &name);
    return name;
}

TEST(Texture, IsDeletedThoughItsOwnerWentWithoutItsContext)
{
    const platform::GlContext context = platform::GlContext::Create();
    const platform::GlContextScope current(context);
    std::optional<mmedia::Texture> texture(std::in_place);
    const GLint name = GetBoundName();
    {
        const platform::GlContextScope none{platform::GlContext()};
        texture.reset();
    }
    EXPECT_TRUE(glIsTexture(static_cast<GLuint>(name)));
    const mmedia::Texture next;
    // OpenGL may hand the freed name straight to the new texture, so both outcomes are right.
    EXPECT_TRUE(GetBoundName() == name || !glIsTexture(static_cast<GLuint>(name)));
}

} // namespace
