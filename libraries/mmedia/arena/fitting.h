#pragma once

#include <mmedia/arena/cameramoves.h>

/// Cameras that show a whole scene.
namespace mmedia
{

/// How wide and high a view has to be at least, in units of the scene.
struct ViewExtent
{
    float width;
    float height;
};

/// Gives an orthographic camera the smallest volume that holds the extent and has the proportions of the viewport.
void FitVolume(vxOpenGLCamera& camera, const ViewExtent& extent, const ViewportRectangle& viewport);

/// The camera as it sees all that lies in the box, a little smaller than the viewport, from where it looks.
/// @param axes of the camera's screen; the sides of the box lie along them
/// @returns nothing for a box that has no width or no height on the screen
[[nodiscard]] std::optional<vxOpenGLCamera> FitToView(vxOpenGLCamera camera, const ScreenAxes& axes,
                                                      const vxOpenGLScene::Box& box, const ViewportRectangle& viewport);

/// The camera as it sees the whole box, from where it looks and however the view is turned afterwards.
/// @returns nothing for a box without a size
[[nodiscard]] std::optional<vxOpenGLCamera> FitToBox(vxOpenGLCamera camera, const vxOpenGLScene::Box& box,
                                                     const ViewportRectangle& viewport);

} // namespace mmedia
