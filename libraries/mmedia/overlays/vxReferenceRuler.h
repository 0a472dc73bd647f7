#pragma once

#include <mmedia/overlays/DiscShape.h>

namespace mmedia
{

/// A bar of fixed length on the screen that says which length of the scene it stands for. Views are zoomed within its
/// limits.
class vxReferenceRuler
{
public:
    using Point = vxOpenGLScene::Point;

    explicit vxReferenceRuler(const OverlayTools& tools) : m_tools(tools) {}

    /// The length in the scene that the ruler stands for, in the scene's units.
    [[nodiscard]] float GetReading() const;

    /// The greatest reading up to which a view zooms out.
    [[nodiscard]] float GetMaximum() const;
    /// Derives the maximum from the size of the scene. An empty scene leaves it as it was.
    void UpdateMaximum();
    /// Makes a factor by which the visible width is multiplied smaller when the reading would pass the maximum.
    [[nodiscard]] float ClampZoomFactor(float factor) const;

    /// What one millimetre on the screen stands for, or one inch when the units are inches.
    [[nodiscard]] float GetZoom() const;

    /// Whether the eye may be moved: by less than 1 when zoomed far out, by 1 or more when far in.
    [[nodiscard]] bool IsMoveAllowed(const Point& from, const Point& displacement) const;

    void Draw();

private:
    OverlayTools m_tools;
    float m_sceneLimit = 0; ///< 0 until there is a scene
};

} // namespace mmedia
