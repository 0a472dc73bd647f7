#pragma once

#include <GL/gl.h>

namespace mmedia
{

/// Whether OpenGL only records a display list. What it is told then happens later, and perhaps elsewhere, so its state
/// tells nothing of that.
[[nodiscard]] inline bool IsRecording() noexcept
{
    GLint list = 0;
    glGetIntegerv(GL_LIST_INDEX, &list);
    if (list == 0)
        return false;
    GLint mode = 0;
    glGetIntegerv(GL_LIST_MODE, &mode);
    return mode == GL_COMPILE;
}

} // namespace mmedia
