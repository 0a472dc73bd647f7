#pragma once

#include <mmedia/overlays/OverlayTools.h>

namespace mmedia
{

/// A bar of fixed length on the screen that says which length of the scene it stands for. Views are zoomed within its
/// limits.
class vxReferenceRuler
{
public:
    using Point = vxOpenGLScene::Point;

    explicit vxReferenceRuler(const OverlayTools& tools) : m_tools(tools) {}

    /// The length in the scene that the bar stands for.
    [[nodiscard]] float GetReading() const;

    /// Views aren't zoomed out beyond this reading.
    [[nodiscard]] float GetMaximum() const;
    /// Derives the maximum from the size of the scene. An empty one, and one without extent, leaves it as it was.
    /// @param placedSize how far the objects reach where they stand, if that is known: the scene's box doesn't tell
    void UpdateMaximum(float placedSize = 0);
    /// Lowers a factor by which the visible width shall be multiplied where the reading would pass the maximum.
    [[nodiscard]] float ClampZoomFactor(float factor) const;

    /// What one millimetre on the screen stands for, or one inch when the units are inches.
    [[nodiscard]] float GetZoom() const;

    /// Near the limits of zooming, whether an eye or a centre may be moved. It depends on how far apart the place and
    /// the displacement are, taken as two points: far out less than 1, far in 1 or more.
    [[nodiscard]] bool IsMoveAllowed(const Point& place, const Point& displacement) const;

    void Draw();

private:
    /// Of the viewport, in the scene.
    [[nodiscard]] float GetVisibleWidth() const;

    OverlayTools m_tools;
    float m_sceneLimit = 0; ///< 0 until there was a scene
};

} // namespace mmedia
