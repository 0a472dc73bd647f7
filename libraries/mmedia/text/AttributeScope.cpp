#include <mmedia/text/AttributeScope.h>

#include <GL/gl.h>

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

} // namespace

AttributeScope::AttributeScope(std::uint32_t mask) : m_depth(GetDepth())
{
    glPushAttrib(mask);
}

AttributeScope::~AttributeScope()
{
    for (std::int32_t depth = GetDepth(); depth > m_depth; --depth)
        glPopAttrib();
}

} // namespace mmedia
