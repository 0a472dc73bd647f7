/*
 * Binds a picture as a texture and uploads it the first time it is needed in a share group. Bind
 * looks for a texture of the current group, as names from another one mean nothing here, and
 * otherwise has Upload make one, after Shrink if the picture is too large. Each texture is kept
 * for later calls. Without a picture Bind returns false and leaves the binding alone.
 */
#include <mmedia/drawing/ImageTexture.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/text/PackedRowsScope.h>

#include <platform/GlContext.h>

#include <algorithm>

namespace mmedia
{
namespace
{

GLenum GetFormat(const platform::Image& image)
{
    return image.channels == 4 ? GL_RGBA : GL_RGB;
}

/// A smaller copy of a picture that OpenGL can't take as it is.
platform::Image Shrink(const platform::Image& image, const platform::PixelSize& size)
{
    platform::Image result{.size = size, .channels = image.channels, .pixels = {}};
    result.pixels.resize(result.GetRowLength() * static_cast<std::size_t>(size.height));
    const PackedRowsScope packedRows;
    // Rows are written without padding: five RGB pixels take 15 bytes, which an alignment of 4
    // would fill up to 16.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    gluScaleImage(GetFormat(image),
                  image.size.width,
                  image.size.height,
                  GL_UNSIGNED_BYTE,
                  image.pixels.data(),
                  size.width,
                  size.height,
                  GL_UNSIGNED_BYTE,
                  result.pixels.data());
    return result;
}

Texture Upload(const platform::Image& image)
{
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    // Each side is limited by itself, so with a largest size of 4096 a picture of 8000 x 1000
    // becomes 4096 x 1000. Texture coordinates run from 0 to 1 anyway, so it still covers the same
    // surface. The second call finds both sides within the limit and goes no deeper.
    if (image.size.width > largest || image.size.height > largest)
        return Upload(Shrink(image, {std::min(image.size.width, largest), std::min(image.size.height, largest)}));

    Texture texture;
    // The default filter expects mipmaps, and without them the texture would count as incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    const PackedRowsScope packedRows;
    glTexImage2D(GL_TEXTURE_2D,
                 0,
                 GL_RGBA8,
                 image.size.width,
                 image.size.height,
                 0,
                 GetFormat(image),
                 GL_UNSIGNED_BYTE,
                 image.pixels.data());
    return texture;
}

} // namespace

bool ImageTexture::Bind(Wrap wrap)
{
    if (IsEmpty())
        return false;

    const std::uint64_t shareGroup = platform::GlContext::GetCurrent().GetShareGroup();
    const auto known = std::ranges::find(m_textures, shareGroup, &Texture::GetShareGroup);
    if (known != m_textures.end())
        known->Bind();
    else
        m_textures.push_back(Upload(m_image));

    // Set at each call, because the mode is stored in the texture and the last caller may have
    // wanted the other one.
    const GLint mode = wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, mode);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, mode);
    return true;
}

} // namespace mmedia
