#pragma once

#include <mmedia/overlays/vxReferenceRuler.h>

#include <random>

namespace tests
{

using Point = mmedia::vxOpenGLCamera::Point;
using WindowPoint = cadcam::vxTPoint2d<float>;

/// A scene that is seen by a camera of its own, without OpenGL.
struct SeenScene : mmedia::vxOpenGLScene
{
    SeenScene()
    {
        SetWindowSize({1000, 700});
        SetViewport({200, 100, 800, 600});
    }
    [[nodiscard]] mmedia::vxOpenGLCamera GetCamera() const override { return camera; }

    mmedia::vxOpenGLCamera camera;
    mmedia::ArenaFonts fonts;
    mmedia::ScreenAnchors anchors;
    mmedia::vxReferenceRuler ruler{{*this, fonts, anchors}};
};

/// Where a point is seen: pixels from the upper left corner of the window, and the depth towards the viewer. Worked out
/// from the definition of a camera, not with the matrices that are to be judged.
inline Point GetPlace(const SeenScene& scene, const Point& point)
{
    using Exact = cadcam::vxTPoint3d<double>;
    const auto normalize = [](const Exact& v) { return 1 / std::sqrt(Dot(v, v)) * v; };
    const mmedia::vxOpenGLCamera& camera = scene.camera;
    const Exact eye(camera.GetEyePosition());
    const Exact forward = normalize(Exact(camera.GetCenter()) - eye);
    const Exact right = normalize(Cross(forward, Exact(camera.GetUpDirection())));
    const Exact up = Cross(right, forward);
    const Exact offset = Exact(point) - eye;

    const mmedia::ViewportRectangle& viewport = scene.GetViewport();
    const double x = (Dot(offset, right) - camera.GetOrthoLeft()) / (camera.GetOrthoRight() - camera.GetOrthoLeft());
    const double y = (Dot(offset, up) - camera.GetOrthoBottom()) / (camera.GetOrthoTop() - camera.GetOrthoBottom());
    return Point(Exact{viewport.x + x * viewport.width,
                       scene.GetWindowSize().height - (viewport.y + y * viewport.height),
                       -Dot(offset, forward)});
}

/// Repeats itself in every run.
class RandomViews
{
public:
    float Get(float from, float to) { return std::uniform_real_distribution<float>(from, to)(m_generator); }
    Point GetPoint(float reach) { return {Get(-reach, reach), Get(-reach, reach), Get(-reach, reach)}; }

    /// Looks from anywhere to anywhere, with an up direction that need not be square to the view.
    mmedia::vxOpenGLCamera GetCamera(float reach)
    {
        const Point center = GetPoint(reach);
        Point toEye = GetPoint(1);
        while (GetLength(toEye) < 0.2f)
            toEye = GetPoint(1);
        Point up = GetPoint(1);
        while (GetLength(Cross(up, toEye)) < 0.2f * GetLength(toEye))
            up = GetPoint(1);
        const float width = Get(10, reach);
        const float height = Get(10, reach);
        mmedia::vxOpenGLCamera camera(
            {center + Get(1, 10) * reach * toEye, center, up}, -width, width, -height, height, -10 * reach, 10 * reach);
        camera.AdaptToViewport(800, 600);
        return camera;
    }

private:
    std::mt19937 m_generator{1};
};

} // namespace tests
