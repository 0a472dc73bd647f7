#pragma once

#include <mmedia/overlays/OverlayTools.h>

#include <functional>

namespace mmedia
{

/// Shows how the view is turned: a cross in a corner, and axes where objects, the scene and the centre of rotation are.
class CoordinateCross
{
public:
    using Point = vxOpenGLScene::Point;
    using Colors = std::vector<misc::vxColor>;

    explicit CoordinateCross(const OverlayTools& tools) : m_tools(tools) {}

    /// The colours of the x, y and z axis.
    /// @throws misc::vxException "Invalid coordinate cross color's array!" unless there are three
    void SetColors(const Colors& colors);
    [[nodiscard]] const Colors& GetColors() const noexcept { return m_colors; }

    /// Drawn within the cross, in its projection, while the settings show the cube.
    void SetCubeDrawing(std::function<void()> drawCube) { m_drawCube = std::move(drawCube); }

    /// The axes of the objects, those of the scene unless an object has its own there, and the cross: each as the
    /// settings say.
    void DrawMarkers();

    /// Places the cross and reserves its room.
    /// @throws misc::vxException "Unknown cross position setting!"
    void DrawCross();
    /// The cross alone, about the origin of the current projection, in pixels.
    void DrawCrossContent();
    /// The arrow leads from the origin along z, in the current colour.
    void DrawAxisArrow();

    /// @returns whether one of them stands at the origin of the scene
    bool DrawCoordinateSystems();
    void DrawOriginCoordinateSystem();
    /// Where the model-view matrix stands. It keeps its size on the screen.
    void DrawAxisTriad(const misc::vxColor& color, bool isHighlighted);

    /// Marks a centre of rotation that stays where it is.
    void DrawRotationCenterAxes(const Point& center);
    /// Marks one that was just used.
    void DrawRotationCenterDot(const Point& center);

private:
    void DrawLetters();

    OverlayTools m_tools;
    Colors m_colors{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    std::function<void()> m_drawCube;
};

} // namespace mmedia
