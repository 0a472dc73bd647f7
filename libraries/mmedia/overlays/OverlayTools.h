#pragma once

#include <mmedia/overlays/ScreenAnchors.h>
#include <mmedia/text/ArenaFonts.h>

namespace mmedia
{

/// What everything that is drawn over a view, or behind it, works with. The view owns all of it, and it outlives them.
///
/// They draw within a frame: the context is current, the camera applied and the anchors are reset. None relies on what
/// an earlier frame has left in OpenGL, and each puts back what it changes.
struct OverlayTools
{
    vxOpenGLScene& scene; ///< with the settings, the camera, the window's size and the viewport
    ArenaFonts& fonts;    ///< with the resolution of the screen
    ScreenAnchors& anchors;
};

} // namespace mmedia
