#include <mmedia/text/MatrixScope.h>

#include <GL/gl.h>

namespace mmedia
{
namespace
{

GLenum GetMode(MatrixScope::Stack stack)
{
    return stack == MatrixScope::Stack::Projection ? GL_PROJECTION : GL_MODELVIEW;
}

std::int32_t GetDepth(MatrixScope::Stack stack)
{
    GLint depth = 0;
    glGetIntegerv(stack == MatrixScope::Stack::Projection ? GL_PROJECTION_STACK_DEPTH : GL_MODELVIEW_STACK_DEPTH,
                  &depth);
    return depth;
}

} // namespace

MatrixScope::MatrixScope(Stack stack) : m_stack(stack), m_depth(GetDepth(stack))
{
    glMatrixMode(GetMode(stack));
    glPushMatrix();
}

MatrixScope::~MatrixScope()
{
    glMatrixMode(GetMode(m_stack));
    for (std::int32_t depth = GetDepth(m_stack); depth > m_depth; --depth)
        glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
}

} // namespace mmedia
