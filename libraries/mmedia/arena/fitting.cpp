/*
 * Places a camera so that a box fills its view. FitToView takes a box measured along the axes of
 * the screen and fits it tightly for this one direction; FitToBox takes one in the scene's own
 * axes and leaves room for any later turn. Both keep the direction of the view, move a copy of the
 * camera, and leave the size of an orthographic volume to FitVolume.
 */
#include <mmedia/arena/fitting.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

namespace mmedia
{

void FitVolume(vxOpenGLCamera& camera, const ViewExtent& extent, const ViewportRectangle& viewport)
{
    const auto viewportWidth = static_cast<float>(std::max(viewport.width, 1));
    const auto viewportHeight = static_cast<float>(std::max(viewport.height, 1));
    // The side that is too short for the viewport's proportions grows, the other stays. An extent
    // of 10 x 10 in a viewport of 200 x 100 gets half sizes of 10 and 5, so it is seen 20 wide and
    // 10 high.
    const float halfWidth = std::max(extent.width, extent.height * viewportWidth / viewportHeight) / 2;
    const float halfHeight = std::max(extent.height, extent.width * viewportHeight / viewportWidth) / 2;
    camera.SetOrtho(-halfWidth, halfWidth, -halfHeight, halfHeight, camera.GetOrthoNear(), camera.GetOrthoFar());
}

std::optional<vxOpenGLCamera> FitToView(vxOpenGLCamera camera, const ScreenAxes& axes, const vxOpenGLScene::Box& box,
                                        const ViewportRectangle& viewport)
{
    constexpr float margin = 1.01f;
    // Depth isn't asked for: a flat box that faces the viewer can still be shown.
    if (box.min.x >= box.max.x || box.min.y >= box.max.y)
        return {};

    // From coordinates along the screen's axes back to those of the scene. Both systems share
    // their origin, so nothing is added.
    const auto place = [&axes](const vxOpenGLCamera::Point& inView)
    { return inView.x * axes.right + inView.y * axes.up + inView.z * axes.toViewer; };
    const vxOpenGLCamera::Point middle = box.min + 0.5f * (box.max - box.min);
    // Shares x and y with the middle, so the view looks straight along the axes that the box was
    // measured in.
    const vxOpenGLCamera::Point eye{middle.x, middle.y, box.max.z + 1}; // just before all that is seen
    camera.SetLookAt({place(eye), place(middle), camera.GetUpDirection()});
    FitVolume(camera, {margin * (box.max.x - box.min.x), margin * (box.max.y - box.min.y)}, viewport);
    return camera;
}

std::optional<vxOpenGLCamera> FitToBox(vxOpenGLCamera camera, const vxOpenGLScene::Box& box,
                                       const ViewportRectangle& viewport)
{
    if (!box.IsInitialized())
        return {};
    const float diagonal = GetLength(box.max - box.min);
    // Written as a negation so that NaN, which fails every comparison, is refused as well.
    if (!(diagonal > cadcam::RoundingOf<float>) || !std::isfinite(diagonal))
        return {};

    const vxOpenGLCamera::Point middle = box.min + 0.5f * (box.max - box.min);
    const vxOpenGLCamera::Point toViewer = cadcam::GetNormalized(camera.GetEyePosition() - camera.GetCenter());
    // No corner is farther from the middle than half the diagonal, however the box is turned. For
    // sides of 3, 4 and 0 the eye stands 5 away and the corners reach 2.5 towards it.
    camera.SetLookAt({middle + diagonal * toViewer, middle, camera.GetUpDirection()});
    if (camera.IsOrthographic())
        FitVolume(camera, {diagonal, diagonal}, viewport);
    return camera;
}

} // namespace mmedia
