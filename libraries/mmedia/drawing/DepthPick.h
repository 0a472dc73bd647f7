#pragma once

#include <mmedia/drawing/vxOpenGLScene.h>

namespace mmedia
{

/// Finds out while a frame is drawn which object is the nearest in a small square of the window.
///
/// The depths of the square are read after each object, so an object wins when it brings a pixel of it nearer.
class DepthPick
{
public:
    using Request = vxOpenGLScene::PickRequest;

    DepthPick(Request& request, std::int32_t windowHeight);

    /// Only the square is drawn from now on.
    void DrawNothingElse() const;

    /// False for an object that can't be in the square, or has another name than is looked for.
    [[nodiscard]] bool IsCandidate(const vx3dGraphicObject& object, const misc::vxstring& name) const;

    void Read(std::int32_t pickName);

private:
    struct Pixel
    {
        double x = 0;
        double y = 0;
    };

    /// Nothing for a point that doesn't lie before the eye.
    [[nodiscard]] std::optional<Pixel> Project(const std::array<float, 3>& point) const;
    [[nodiscard]] bool MayBeInSquare(const vx3dGraphicObject::Box& box) const;

    Request& m_request;
    cadcam::vxMatrix<double, 4, 4> m_projection; ///< from the scene to the viewport, whose sides lie at -1 and 1
    std::array<std::int32_t, 4> m_viewport{};
    ViewportRectangle m_square; ///< from the lower left corner of the window
};

} // namespace mmedia
