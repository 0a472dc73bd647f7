/*
 * Saves a matrix by pushing its stack and restores it by popping back to the depth noted before
 * the push. Matrices pushed inside the scope and left there go as well.
 */
#include <mmedia/text/MatrixScope.h>

#include <mmedia/text/recording.h>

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
    // While a list is recorded, the depth doesn't show pushes that are only recorded, so exactly
    // the scope's own push is undone.
    const std::int32_t pushed = IsRecording() ? 1 : GetDepth(m_stack) - m_depth;
    for (std::int32_t count = 0; count < pushed; ++count)
        glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
}

} // namespace mmedia
