#pragma once

#include <mmedia/drawing/OverlayScope.h>
#include <mmedia/text/AttributeScope.h>

namespace mmedia
{

/// Draws flat and blended in pixels over the scene while it lives, whatever was drawn before it.
class PlainOverlay
{
public:
    explicit PlainOverlay(vxOpenGLScene& scene, OverlayScope::Area area = OverlayScope::Area::Viewport,
                          bool switchOffScissor = false);

private:
    AttributeScope m_attributes;
    OverlayScope m_overlay;
};

/// The colour of what is drawn without light.
void SetDrawingColor(const misc::vxColor& color, float alpha = 1);

} // namespace mmedia
