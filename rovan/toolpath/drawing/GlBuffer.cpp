/*
 * Allocates a buffer object and asks OpenGL for the size it really has, so that a lack of memory
 * shows here as an exception and not later in a drawing.
 */
#include <rovan/toolpath/drawing/GlBuffer.h>

#include <mmedia/drawing/opengl.h>

#include <misc/core/vxException.h>

namespace tpgraphic
{

GlBuffer::GlBuffer(std::size_t byteCount, const void* data)
{
    const auto size = static_cast<GLsizeiptr>(byteCount);
    glGenBuffers(1, &m_name);
    glBindBuffer(GL_ARRAY_BUFFER, m_name);
    glBufferData(GL_ARRAY_BUFFER, size, data, GL_STATIC_DRAW);
    GLint64 made = 0;
    glGetBufferParameteri64v(GL_ARRAY_BUFFER, GL_BUFFER_SIZE, &made);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    if (m_name != 0 && made == size)
        return;
    // No destructor runs after a constructor that throws.
    glDeleteBuffers(1, &m_name);
    throw misc::vxException(0, u"Failed to create OpenGL buffer objects.");
}

} // namespace tpgraphic
