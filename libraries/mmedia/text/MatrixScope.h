#pragma once

#include <cstdint>

namespace mmedia
{

/// Puts a matrix of OpenGL back when it ends, together with what was left pushed meanwhile. The matrix that is worked
/// on is then the model-view matrix.
class MatrixScope
{
public:
    enum class Stack
    {
        ModelView,
        Projection,
        Texture
    };

    /// From here on the matrix of this stack is worked on.
    explicit MatrixScope(Stack stack = Stack::ModelView);
    ~MatrixScope();
    MatrixScope(const MatrixScope&) = delete;
    MatrixScope& operator=(const MatrixScope&) = delete;

private:
    Stack m_stack;
    std::int32_t m_depth;
};

} // namespace mmedia
