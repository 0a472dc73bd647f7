/*
 * Pairs EnterOverlayMode with LeaveOverlayMode, so that the mode is also left when drawing throws.
 */
#pragma once

#include <mmedia/drawing/vxOpenGLScene.h>

namespace mmedia
{

/// Draws in pixels over the scene while it lives.
class OverlayScope
{
public:
    enum class Area
    {
        Viewport,
        Window
    };

    OverlayScope(vxOpenGLScene& scene, Area area, bool switchOffScissor = false) : m_scene(scene)
    {
        m_scene.EnterOverlayMode(area == Area::Window, switchOffScissor);
    }
    ~OverlayScope() { m_scene.LeaveOverlayMode(); }
    OverlayScope(const OverlayScope&) = delete;
    OverlayScope& operator=(const OverlayScope&) = delete;

private:
    // Must outlive the scope, since the destructor still calls it.
    vxOpenGLScene& m_scene;
};

} // namespace mmedia
