#pragma once

#include <GL/gl.h>

namespace mmedia
{

/// Whether OpenGL records a display list. What it is told then happens later, and perhaps elsewhere, so its state tells
/// nothing of that.
[[nodiscard]] inline bool IsRecording() noexcept
{
    GLint list = 0;
    glGetIntegerv(GL_LIST_INDEX, &list);
    return list != 0;
}

} // namespace mmedia
