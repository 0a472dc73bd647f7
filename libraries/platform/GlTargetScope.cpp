#include <platform/GlTargetScope.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace platform
{
namespace
{

std::uint32_t GetFramebuffer(GLenum binding)
{
    GLint framebuffer = 0;
    glGetIntegerv(binding, &framebuffer);
    return static_cast<std::uint32_t>(framebuffer);
}

} // namespace

GlTargetScope::GlTargetScope()
    : m_drawn(GetFramebuffer(GL_DRAW_FRAMEBUFFER_BINDING)), m_read(GetFramebuffer(GL_READ_FRAMEBUFFER_BINDING))
{
}

GlTargetScope::GlTargetScope(const GlTarget& target) : GlTargetScope()
{
    target.Bind();
}

/// What was deleted meanwhile can't come back: then nothing is drawn into, or the host's window.
GlTargetScope::~GlTargetScope()
{
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_drawn);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_read);
}

} // namespace platform
