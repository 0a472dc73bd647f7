#pragma once

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/OverlayTools.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>

namespace tests
{

/// A view without a screen, in which overlays can be drawn one by one.
class OverlayView
{
public:
    /// The scene with a camera, as a view has it.
    class Scene : public mmedia::vxOpenGLScene
    {
    public:
        mmedia::vxOpenGLCamera camera;

        [[nodiscard]] mmedia::vxOpenGLCamera GetCamera() const override { return camera; }
    };

    explicit OverlayView(const platform::PixelSize& size, std::int32_t pixelsPerInch = 96) : fonts(pixelsPerInch)
    {
        scene.SetRenderingContext(m_context);
        m_target.Resize(size);
        m_target.Bind();
        scene.SetWindowSize({size.width, size.height});
        SetViewport({0, 0, size.width, size.height});
    }

    /// Of several views in one window. One pixel stands for one unit of the scene.
    void SetViewport(const mmedia::ViewportRectangle& viewport)
    {
        scene.SetViewport(viewport);
        const float right = static_cast<float>(viewport.width) / 2;
        const float top = static_cast<float>(viewport.height) / 2;
        scene.camera.SetOrtho(-right, right, -top, top, -10000, 10000);
    }

    /// Clears the picture and applies the camera.
    void BeginFrame(const misc::vxColor& background = {1, 1, 1})
    {
        const mmedia::ViewportRectangle& viewport = scene.GetViewport();
        anchors.Reset(scene.GetWindowSize(), fonts.GetPixelFactor());
        glViewport(viewport.x, viewport.y, viewport.width, viewport.height);
        glScissor(viewport.x, viewport.y, viewport.width, viewport.height);
        glEnable(GL_SCISSOR_TEST);
        glClearColor(background.GetRed(), background.GetGreen(), background.GetBlue(), 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glMatrixMode(GL_PROJECTION);
        glLoadTransposeMatrixf(scene.camera.GetProjectionMatrix().GetData());
        glMatrixMode(GL_MODELVIEW);
        glLoadIdentity();
        const auto& [eye, center, up] = scene.camera.GetLookAt();
        gluLookAt(eye.x, eye.y, eye.z, center.x, center.y, center.z, up.x, up.y, up.z);
    }

    [[nodiscard]] platform::Image GetPicture() const { return m_target.ReadPixels(); }

private:
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_current{m_context};
    platform::GlTarget m_target;

public:
    Scene scene;
    mmedia::ArenaFonts fonts;
    mmedia::ScreenAnchors anchors;
    mmedia::OverlayTools tools{scene, fonts, anchors};
};

} // namespace tests
