/*
 * Creates a buffer, fills it if there is data, and checks that OpenGL really made it.
 */
#include <rovan/toolpath/drawing/glbuffers.h>

#include <mmedia/drawing/opengl.h>

#include <misc/core/vxException.h>

namespace tpgraphic
{

std::uint32_t MakeBuffer(std::uint32_t target, std::size_t byteCount, const void* data)
{
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(target, buffer);
    const auto size = static_cast<GLsizeiptr>(byteCount);
    glBufferData(target, size, data, GL_STATIC_DRAW);
    GLint64 made = 0;
    // glBufferData returns nothing, so a lack of memory shows here, as a size other than the one
    // wanted.
    glGetBufferParameteri64v(target, GL_BUFFER_SIZE, &made);
    glBindBuffer(target, 0);
    if (buffer != 0 && made == size)
        return buffer;
    glDeleteBuffers(1, &buffer);
    throw misc::vxException(0, u"Failed to create OpenGL buffer objects.");
}

} // namespace tpgraphic
