#include <mmedia/text/MatrixScope.h>

#include <GL/gl.h>

namespace mmedia
{
namespace
{

struct StackNames
{
    GLenum mode;
    GLenum depth;
};

StackNames GetNames(MatrixScope::Stack stack)
{
    switch (stack)
    {
    case MatrixScope::Stack::Projection:
        return {GL_PROJECTION, GL_PROJECTION_STACK_DEPTH};
    case MatrixScope::Stack::Texture:
        return {GL_TEXTURE, GL_TEXTURE_STACK_DEPTH};
    default:
        return {GL_MODELVIEW, GL_MODELVIEW_STACK_DEPTH};
    }
}

std::int32_t GetDepth(MatrixScope::Stack stack)
{
    GLint depth = 0;
    glGetIntegerv(GetNames(stack).depth, &depth);
    return depth;
}

} // namespace

MatrixScope::MatrixScope(Stack stack) : m_stack(stack), m_depth(GetDepth(stack))
{
    glMatrixMode(GetNames(stack).mode);
    glPushMatrix();
}

MatrixScope::~MatrixScope()
{
    glMatrixMode(GetNames(m_stack).mode);
    for (std::int32_t depth = GetDepth(m_stack); depth > m_depth; --depth)
        glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
}

} // namespace mmedia
