#pragma once

#include <mmedia/views/vxOpenGLSceneManager.h>

namespace mmedia
{

/// The mouse on the cubes of the views: a click on one turns its view, a drag from it turns that faster, and what the
/// mouse is over is highlighted.
class vxViewCubeInputHandler
{
public:
    using Arena = vxOpenGLSceneManager::Arena;
    using Point = platform::PixelPoint;

    // Points are in pixels from the upper left corner of the window, arenas those under the mouse; null for none.

    /// @param isButtonDown nothing is highlighted meanwhile
    void OnMouseMove(const Arena& arena, const Point& point, bool isButtonDown);
    void OnLButtonDown(const Arena& arena, const Point& point);
    void OnLButtonUp(const Point& point);

private:
    void Highlight(const Arena& arena, const std::optional<vxViewCube::Part>& part);

    Arena m_highlighted;
    Arena m_grabbed; ///< whose cube the button went down on
    Point m_pressed{};
    bool m_hasMoved = false;
};

} // namespace mmedia
