/*
 * Checks in a real OpenGL context that a picture wider than the largest texture is shrunk to fit,
 * while the texture object still reports the size of the picture, and that an empty picture is not
 * bound.
 */
#include <mmedia/drawing/ImageTexture.h>
#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>

#include <gtest/gtest.h>

namespace
{

TEST(ImageTexture, TakesPicturesThatAreLargerThanATexture)
{
    const platform::GlContext context = platform::GlContext::Create();
    const platform::GlContextScope current(context);
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);

    constexpr std::uint8_t grey = 100;
    platform::Image image{.size = {largest + 5, 3}, .channels = 3, .pixels = {}};
    image.pixels.assign(image.GetRowLength() * 3, grey);
    mmedia::ImageTexture texture(image);
    EXPECT_TRUE(texture.Bind());
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    EXPECT_EQ(texture.GetSize(), image.size);

    GLint width = 0;
    glGetTexLevelParameteriv(GL_TEXTURE_2D, 0, GL_TEXTURE_WIDTH, &width);
    EXPECT_EQ(width, largest);
    // Three rows are read back as RGBA, with 4 bytes for each pixel.
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(largest) * 3 * 4);
    glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // The red byte of the last pixel shows that the picture fills the texture to its far corner.
    EXPECT_EQ(pixels[pixels.size() - 4], grey);
}

TEST(ImageTexture, BindsNothingForAnEmptyPicture)
{
    mmedia::ImageTexture texture{platform::Image()};
    EXPECT_FALSE(texture.Bind());
}

} // namespace
