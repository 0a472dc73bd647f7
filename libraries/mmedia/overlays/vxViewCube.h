#pragma once

#include <mmedia/overlays/OverlayTools.h>

#include <array>

namespace mmedia
{

/// A small cube within the coordinate cross that turns with the scene. A click on a side looks straight at it, one on a
/// corner looks from there.
class vxViewCube
{
public:
    using Point = vxOpenGLScene::Point;

    enum Face : std::uint32_t
    {
        Front,
        Back,
        Top,
        Bottom,
        Left,
        Right
    };
    static constexpr std::size_t FaceCount = 6;

    /// How a view has to be turned.
    struct View
    {
        Point direction; ///< from what is looked at to the eye; of any length
        Point up;
        bool isFace = true; ///< whether the view before it belongs into the history
    };

    explicit vxViewCube(const OverlayTools& tools);

    /// In the order of Face.
    void SetFaceLabels(const std::array<misc::vxstring, FaceCount>& labels);

    /// Within the coordinate cross: CoordinateCross::SetCubeDrawing.
    void Draw();

    /// Whether a point lies on the cube as it was last drawn; highlights what lies there. Points are in pixels from the
    /// lower left corner of the window.
    bool HitTest(std::int32_t x, std::int32_t y);

    /// Where to look from after a click; nothing beside the cube.
    [[nodiscard]] std::optional<View> Click(std::int32_t x, std::int32_t y);

    /// @throws misc::vxException "Invalid cube side."
    [[nodiscard]] static View GetFaceView(std::uint32_t face);

    /// While it is, the view turns four times as fast.
    void SetGrabbed(bool isGrabbed) noexcept { m_isGrabbed = isGrabbed; }
    [[nodiscard]] bool IsGrabbed() const noexcept { return m_isGrabbed; }

private:
    OverlayTools m_tools;
    bool m_isGrabbed = false;
};

} // namespace mmedia
