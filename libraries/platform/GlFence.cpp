/*
 * Puts a fence behind the commands given so far and asks about it with a timeout of zero, so the
 * question returns at once.
 */
#include <platform/GlFence.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace platform
{

GlFence::GlFence() : m_sync(glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0))
{
    glFlush(); // or it might never pass
}

GlFence::~GlFence()
{
    glDeleteSync(static_cast<GLsync>(m_sync));
}

bool GlFence::HasPassed() const
{
    return m_sync == nullptr || glClientWaitSync(static_cast<GLsync>(m_sync), 0, 0) != GL_TIMEOUT_EXPIRED;
}

} // namespace platform
