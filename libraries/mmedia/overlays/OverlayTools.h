#pragma once

#include <mmedia/overlays/ScreenAnchors.h>
#include <mmedia/text/ArenaFonts.h>

namespace mmedia
{

/// What everything that is drawn over a view, or behind it, works with. The view owns all of it.
struct OverlayTools
{
    vxOpenGLScene& scene; ///< with the settings, the camera, the window's size and the viewport
    ArenaFonts& fonts;    ///< with the resolution of the screen
    ScreenAnchors& anchors;
};

} // namespace mmedia
