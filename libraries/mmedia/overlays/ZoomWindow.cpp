/*
 * Draws the zoom rectangle and the frame of a chosen view as plain shapes over the scene. Show
 * stores two corners, and Draw passes them to DrawScreenRectangle, which works in window pixels
 * and can be used without a ZoomWindow. DrawViewportFrame works in the pixels of a single view.
 */
#include <mmedia/overlays/ZoomWindow.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/DiscShape.h>
#include <mmedia/overlays/PlainOverlay.h>

namespace mmedia
{

void ZoomWindow::Show(const Point& corner, const Point& opposite)
{
    const auto height = static_cast<float>(m_tools.scene.GetWindowSize().height);
    // OpenGL counts y from below: in a window 600 high, 100 from the top becomes 500. The height
    // is that at the time of the call, so the corners must be set again after a resize.
    m_corner = {corner.x, height - corner.y};
    m_opposite = {opposite.x, height - opposite.y};
    m_isShown = true;
}

void ZoomWindow::Draw()
{
    if (m_isShown)
        DrawScreenRectangle(
            m_tools, m_corner, m_opposite, {.color = m_tools.scene.GetGraphicsViewTextColor(), .alpha = 0.2f});
}

void DrawScreenRectangle(const OverlayTools& tools, const ZoomWindow::Point& corner, const ZoomWindow::Point& opposite,
                         const RectangleStyle& style)
{
    const PlainOverlay overlay(tools.scene, OverlayScope::Area::Window);
    SetDrawingColor(style.color, style.alpha);
    glRectf(corner.x, corner.y, opposite.x, opposite.y);

    glDisable(GL_MULTISAMPLE); // for a sharp line
    glLineWidth(style.lineWidth);
    SetDrawingColor(style.color);
    glBegin(GL_LINE_LOOP); // Mesa's software renderer may fill the window for a rectangle in lines
    glVertex2f(corner.x, corner.y);
    glVertex2f(opposite.x, corner.y);
    glVertex2f(opposite.x, opposite.y);
    glVertex2f(corner.x, opposite.y);
    glEnd();
}

void DrawViewportFrame(const OverlayTools& tools)
{
    const PlainOverlay overlay(tools.scene);
    const ViewportRectangle& view = tools.scene.GetViewport();
    const std::int32_t width = tools.fonts.Enlarge(2);
    SetDrawingColor(HighlightColor);
    // Four filled strips that lie wholly inside the view: at a width of 400 and a thickness of 2,
    // the right one spans 398 to 400.
    glRecti(0, 0, view.width, width);
    glRecti(0, view.height - width, view.width, view.height);
    glRecti(0, 0, width, view.height);
    glRecti(view.width - width, 0, view.width, view.height);
}

} // namespace mmedia
