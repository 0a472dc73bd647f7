/*
 * Sets the OpenGL state that flat drawing depends on, so that nothing left by earlier drawing
 * affects it.
 */
#include <mmedia/overlays/PlainOverlay.h>

#include <mmedia/drawing/opengl.h>

namespace mmedia
{

PlainOverlay::PlainOverlay(vxOpenGLScene& scene, OverlayScope::Area area, bool switchOffScissor)
    : m_overlay(scene, area, switchOffScissor)
{
    // Left on, these could drop faces or fragments, tint or combine colours, or break up lines.
    for (const GLenum capability : {GL_CULL_FACE, GL_TEXTURE_2D, GL_COLOR_LOGIC_OP, GL_ALPHA_TEST, GL_LINE_STIPPLE})
        glDisable(capability);
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    glLineWidth(1);
    glPointSize(1);
    glEnable(GL_POINT_SMOOTH);
    glEnable(GL_BLEND);
    // The picture itself stays opaque, for whoever saves it.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void SetDrawingColor(const misc::vxColor& color, float alpha)
{
    glColor4f(color.GetRed(), color.GetGreen(), color.GetBlue(), alpha);
}

} // namespace mmedia
