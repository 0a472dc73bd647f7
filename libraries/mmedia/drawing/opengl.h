#pragma once

/// OpenGL with all functions of its compatibility profile, and its utilities.

#ifndef GL_GLEXT_PROTOTYPES
#define GL_GLEXT_PROTOTYPES
#endif

#include <GL/gl.h>
#include <GL/glext.h>
#include <GL/glu.h>

namespace mmedia
{

/// A state of OpenGL that is one whole number.
[[nodiscard]] inline GLint GetInteger(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

} // namespace mmedia
