#pragma once

#include <mmedia/drawing/vxOpenGLScene.h>

/// The geometry of moving a camera. Nothing here needs OpenGL.
namespace mmedia
{

/// The directions of the screen as they lie in the scene, each of length 1.
struct ScreenAxes
{
    using Point = vxOpenGLCamera::Point;

    Point right;
    Point up;
    Point toViewer;

    /// @throws vxcadcamException NullVector when the view has no up direction, or looks along it
    explicit ScreenAxes(const vxOpenGLCamera::LookAt& view);

    /// Turns the scene as the viewer sees it: x to the right, y up, z towards him.
    [[nodiscard]] vxOpenGLCamera::Matrix GetRotation() const noexcept;
};

/// Turns clockwise, seen from the tip of the axis.
/// @param angle radians
/// @throws vxcadcamException NullVector for an axis without a length
[[nodiscard]] vxOpenGLCamera::Point RotateVectorAboutAxis(const vxOpenGLCamera::Point& vector,
                                                          const vxOpenGLCamera::Point& axis, float angle);

/// The same for a whole view, about a line through the point.
[[nodiscard]] vxOpenGLCamera::LookAt TurnView(const vxOpenGLCamera::LookAt& view, const vxOpenGLCamera::Point& center,
                                              const vxOpenGLCamera::Point& axis, float angle);

/// From the scene to the viewer, who looks along -z. A view that has no up direction is flattened to a line.
[[nodiscard]] cadcam::vxMatrix<double, 4, 4> GetViewMatrix(const vxOpenGLCamera::LookAt& view);

/// What is in force while this camera draws into the viewport.
/// @param placement of what is drawn: the scene's own transformation, and those of its objects
[[nodiscard]] ProjectionState GetProjectionState(const vxOpenGLCamera& camera, const ViewportRectangle& viewport,
                                                 const vxOpenGLScene::Matrix& placement = {});

/// The length in the scene that one pixel stands for, at the near plane.
[[nodiscard]] float GetPixelSize(const vxOpenGLCamera& camera, const ViewportRectangle& viewport);

} // namespace mmedia
