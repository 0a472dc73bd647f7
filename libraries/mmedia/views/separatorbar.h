#pragma once

#include <mmedia/views/vxOpenGLViewGraphSeparatorNode.h>

namespace mmedia
{

/// Draws the bar with its grip into what OpenGL draws into. Of OpenGL's state nothing is changed afterwards.
void DrawSeparatorBar(const vxOpenGLViewGraphSeparatorNode& separator);

} // namespace mmedia
