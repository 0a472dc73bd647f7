#include <mmedia/text/AttributeScope.h>

#include <mmedia/text/recording.h>

#include <initializer_list>

namespace mmedia
{
namespace
{

std::int32_t GetDepth()
{
    GLint depth = 0;
    glGetIntegerv(GL_ATTRIB_STACK_DEPTH, &depth);
    return depth;
}

/// Mesa puts back only what was changed since the last glPushAttrib, and forgets changes that were made before others
/// were put back. So something of each kind is changed here; glPopAttrib then puts all of it back.
void ChangeEachKind()
{
    for (const GLenum setting : {GL_BLEND,
                                 GL_DEPTH_TEST,
                                 GL_LIGHTING,
                                 GL_LINE_STIPPLE,
                                 GL_CULL_FACE,
                                 GL_SCISSOR_TEST,
                                 GL_STENCIL_TEST,
                                 GL_FOG,
                                 GL_POINT_SMOOTH,
                                 GL_NORMALIZE,
                                 GL_TEXTURE_2D,
                                 GL_MULTISAMPLE,
                                 GL_AUTO_NORMAL})
    {
        glEnable(setting);
        glDisable(setting);
    }
    for (const GLuint value : {1U, 2U})
    {
        glDepthRange(0, 1.0 / value);
        glPixelZoom(static_cast<GLfloat>(value), 1);
        glListBase(value);
        glColor3ui(value, value, value);
    }
}

} // namespace

AttributeScope::AttributeScope(std::uint32_t mask) : m_depth(GetDepth()), m_isWhole(mask == GL_ALL_ATTRIB_BITS)
{
    glPushAttrib(mask);
}

AttributeScope::~AttributeScope()
{
    const std::int32_t pushed = IsRecording() ? 1 : GetDepth() - m_depth;
    if (pushed <= 0)
        return; // nothing was kept, as the stack was full
    for (std::int32_t count = 1; count < pushed; ++count)
        glPopAttrib();
    if (m_isWhole)
        ChangeEachKind();
    glPopAttrib();
}

} // namespace mmedia
