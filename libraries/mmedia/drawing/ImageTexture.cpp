#include <mmedia/drawing/ImageTexture.h>

#include <mmedia/text/PackedRowsScope.h>

#include <platform/GlContext.h>

#include <GL/gl.h>
#include <GL/glext.h>

#include <algorithm>

namespace mmedia
{
namespace
{

Texture Upload(const platform::Image& image)
{
    Texture texture;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    const PackedRowsScope packedRows;
    glTexImage2D(GL_TEXTURE_2D,
                 0,
                 GL_RGBA8,
                 image.size.width,
                 image.size.height,
                 0,
                 image.channels == 4 ? GL_RGBA : GL_RGB,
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

    const GLint mode = wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, mode);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, mode);
    return true;
}

} // namespace mmedia
