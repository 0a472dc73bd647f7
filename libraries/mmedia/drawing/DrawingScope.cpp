/*
 * Saves the state of OpenGL that glPushAttrib doesn't cover, sets it to plain values for a drawing
 * and puts it back at the end. The constructor reads the former values before it changes any of
 * them. The destructor body runs before the attribute and matrix members are undone, and after an
 * exception it first closes a primitive that may still be open.
 */
#include <mmedia/drawing/DrawingScope.h>

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <exception>
#include <initializer_list>

namespace mmedia
{
namespace
{

void UsePlainPixels()
{
    // While a buffer is bound here, OpenGL takes pointers to pixels for offsets into it.
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    glBindBuffer(GL_PIXEL_UNPACK_BUFFER, 0);
    for (const GLenum alignment : {GL_PACK_ALIGNMENT, GL_UNPACK_ALIGNMENT})
        glPixelStorei(alignment, 4);
    for (const GLenum setting : {GL_PACK_SWAP_BYTES,
                                 GL_PACK_LSB_FIRST,
                                 GL_PACK_ROW_LENGTH,
                                 GL_PACK_SKIP_ROWS,
                                 GL_PACK_SKIP_PIXELS,
                                 GL_UNPACK_SWAP_BYTES,
                                 GL_UNPACK_LSB_FIRST,
                                 GL_UNPACK_ROW_LENGTH,
                                 GL_UNPACK_SKIP_ROWS,
                                 GL_UNPACK_SKIP_PIXELS})
        glPixelStorei(setting, 0);
}

} // namespace

DrawingScope::DrawingScope()
    : m_clientDepth(GetInteger(GL_CLIENT_ATTRIB_STACK_DEPTH)),
      m_program(GetInteger(GL_CURRENT_PROGRAM)),
      m_textureUnit(GetInteger(GL_ACTIVE_TEXTURE)),
      m_provokingVertex(GetInteger(GL_PROVOKING_VERTEX)),
      m_copiedBuffer(GetInteger(GL_COPY_READ_BUFFER_BINDING)),
      m_copyBuffer(GetInteger(GL_COPY_WRITE_BUFFER_BINDING)),
      m_exceptions(std::uncaught_exceptions())
{
    glPushClientAttrib(GL_CLIENT_ALL_ATTRIB_BITS);
    UsePlainPixels();
    glGenVertexArrays(1, &m_vertexArrays);
    glBindVertexArray(m_vertexArrays);
    // This binding isn't part of a vertex array object, so the new one doesn't reset it.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    if (m_program != 0)
        glUseProgram(0);
}

DrawingScope::~DrawingScope()
{
    // Compared with the count at the start, because the scope may itself be made while another
    // exception unwinds the stack. An open primitive must end first, for between glBegin and glEnd
    // the calls below are errors.
    if (std::uncaught_exceptions() > m_exceptions)
        EndFailedPrimitive();
    // A failed drawing may have left pushes of its own: from a depth of 3 back to 0 this pops
    // three times, the last for the push of the constructor.
    while (GetInteger(GL_CLIENT_ATTRIB_STACK_DEPTH) > m_clientDepth)
        glPopClientAttrib();
    glDeleteVertexArrays(1, &m_vertexArrays);
    glBindBuffer(GL_COPY_READ_BUFFER, static_cast<GLuint>(m_copiedBuffer));
    glBindBuffer(GL_COPY_WRITE_BUFFER, static_cast<GLuint>(m_copyBuffer));
    glProvokingVertex(static_cast<GLenum>(m_provokingVertex));
    if (GetInteger(GL_CURRENT_PROGRAM) != m_program)
        glUseProgram(static_cast<GLuint>(m_program));
    glActiveTexture(static_cast<GLenum>(m_textureUnit)); // has a stack of its own
}

void EndFailedPrimitive() noexcept
{
    glEnd();
    ForgetGLErrors();
}

} // namespace mmedia
