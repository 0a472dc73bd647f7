/*
 * Compares the thread's context with the wanted one and switches only if they differ, remembering
 * this so that the destructor undoes just its own switch.
 */
#include <platform/GlContextScope.h>

#include <platform/systemerror.h>

namespace platform
{

GlContextScope::GlContextScope(const GlContext& context)
    : m_former(GlContext::GetCurrent()), m_isChanged(!(m_former == context))
{
    if (m_isChanged && !context.MakeCurrent())
        ThrowError(EBUSY, "The OpenGL context can't be used on this thread");
}

GlContextScope::~GlContextScope()
{
    if (m_isChanged)
        m_former.MakeCurrent();
}

} // namespace platform
