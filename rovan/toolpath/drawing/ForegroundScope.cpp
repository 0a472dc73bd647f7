#include <rovan/toolpath/drawing/ForegroundScope.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace tpgraphic
{

/// Takes something off the depth alone, so that all stays in its place on the screen.
ForegroundScope::ForegroundScope(float distance)
{
    constexpr double Pixels = 3; // on a slope, lines and surfaces are as much apart as they are wide
    std::array<GLint, 4> viewport{};
    glGetIntegerv(GL_VIEWPORT, viewport.data());
    std::array<GLdouble, 16> matrix{}; // column by column
    glGetDoublev(GL_PROJECTION_MATRIX, matrix.data());
    const auto getRowLength = [&](std::size_t row)
    { return std::hypot(matrix[row], matrix[4 + row], matrix[8 + row]); };
    const double depthPerLength = getRowLength(2);
    const double depthPerPixel = depthPerLength * 2 / (getRowLength(0) * std::max(viewport[2], 1));
    for (std::size_t column = 0; column < 16; column += 4)
        matrix[column + 2] -= Pixels * depthPerPixel * matrix[column + 3];
    matrix[14] -= depthPerLength * distance;
    glLoadMatrixd(matrix.data());
    glMatrixMode(GL_MODELVIEW);
}

} // namespace tpgraphic
