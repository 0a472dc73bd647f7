#pragma once

#include <mmedia/overlays/OverlayTools.h>

#include <array>
#include <optional>

namespace mmedia
{

/// A small cube within the coordinate cross that turns with the view. A click on a side looks straight at it, one on a
/// corner looks from there.
///
/// Points on the screen are in pixels from the lower left corner of the window, and are compared with the cube as it
/// was last drawn.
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
    using Labels = std::array<misc::vxstring, FaceCount>;

    /// A side or a corner. Those on the side of greater x, y and z have the bits 4, 2 and 1 in their number.
    struct Part
    {
        bool isFace = true;
        std::uint32_t number = 0;

        bool operator==(const Part&) const = default;
    };

    /// How a click turns the view.
    struct View
    {
        Point direction; ///< from what is looked at to the eye; of any length
        Point up;
        bool isRemembered = true; ///< whether the view before it belongs into the history

        bool operator==(const View&) const = default;
    };

    explicit vxViewCube(const OverlayTools& tools) : m_tools(tools) {}

    /// The labels have the order of Face.
    void SetFaceLabels(const Labels& labels) { m_labels = labels; }

    /// Draws within the coordinate cross: see CoordinateCross::SetCubeDrawing.
    void Draw();

    /// What a user sees at that point. Corners are a little larger than a pixel.
    [[nodiscard]] std::optional<Part> FindPart(std::int32_t x, std::int32_t y) const;

    /// Nothing beside the cube. A side that is nearly in front keeps the way up, turned to the nearest axis; one that
    /// is quite in front gets its own.
    [[nodiscard]] std::optional<View> Click(std::int32_t x, std::int32_t y) const;

    /// The next frame shows the part.
    void Highlight(const std::optional<Part>& part) noexcept { m_highlighted = part; }
    [[nodiscard]] const std::optional<Part>& GetHighlighted() const noexcept { return m_highlighted; }

    /// While it is, the view turns four times as fast.
    void SetGrabbed(bool isGrabbed) noexcept { m_isGrabbed = isGrabbed; }
    [[nodiscard]] bool IsGrabbed() const noexcept { return m_isGrabbed; }

    /// @throws misc::vxException "Invalid cube side."
    [[nodiscard]] static View GetFaceView(std::uint32_t face);

private:
    /// A pixel of an ordinary screen.
    [[nodiscard]] float GetUnit() const;
    [[nodiscard]] float GetSize() const;
    /// To the eye, of a direction of the scene.
    [[nodiscard]] Point TurnToEye(const Point& direction) const;
    [[nodiscard]] bool IsFacingViewer(std::uint32_t face) const;
    [[nodiscard]] bool IsHighlighted(std::uint32_t face) const;
    /// The place on the screen of a corner with that number.
    [[nodiscard]] cadcam::vxTPoint2d<float> GetCornerPixel(std::uint32_t corner) const;
    [[nodiscard]] bool IsWithinFace(std::uint32_t face, const cadcam::vxTPoint2d<float>& pixel) const;

    void DrawFace(std::uint32_t face) const;
    void DrawHighlightedCorner() const;
    void DrawLabels(bool areFacingViewer) const;

    OverlayTools m_tools;
    Labels m_labels{u"Front", u"Back", u"Top", u"Bottom", u"Left", u"Right"};
    std::optional<ProjectionState> m_drawn; ///< of a cube from (0, 0, 0) to (1, 1, 1)
    std::optional<Part> m_highlighted;
    bool m_isGrabbed = false;
};

} // namespace mmedia
