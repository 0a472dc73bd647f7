#pragma once

#include <mmedia/overlays/OverlayTools.h>

namespace mmedia
{

/// The rectangle that a user drags to zoom into it.
class ZoomWindow
{
public:
    using Point = cadcam::vxTPoint2d<float>;

    explicit ZoomWindow(const OverlayTools& tools) : m_tools(tools) {}

    /// Two opposite corners, in pixels from the upper left corner of the window.
    void Show(const Point& corner, const Point& opposite);
    void Hide() noexcept { m_isShown = false; }
    [[nodiscard]] bool IsShown() const noexcept { return m_isShown; }

    /// Nothing while it is hidden.
    void Draw();

private:
    OverlayTools m_tools;
    Point m_corner; ///< from the lower left corner of the window, as is the other
    Point m_opposite;
    bool m_isShown = false;
};

/// How DrawScreenRectangle draws.
struct RectangleStyle
{
    misc::vxColor color;
    float alpha = 1; ///< of the inside; the outline is opaque
    float lineWidth = 1;
};

/// A filled rectangle with its outline, in pixels from the lower left corner of the window.
void DrawScreenRectangle(const OverlayTools& tools, const ZoomWindow::Point& corner, const ZoomWindow::Point& opposite,
                         const RectangleStyle& style);

/// Marks the view as the chosen one among several.
void DrawViewportFrame(const OverlayTools& tools);

} // namespace mmedia
