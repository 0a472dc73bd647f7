/*
 * Provides an offscreen GL context and target together with the scene, fonts and anchors that
 * overlays need, so that a test can draw one overlay and look at its pixels. A test calls
 * BeginFrame, draws, and then asks for a colour or for the rectangle that was drawn. Coordinates
 * count from the lower left corner of the window, also where several viewports share it.
 */
#pragma once

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/OverlayTools.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>

#include <algorithm>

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

    // The target gets its size before it is bound, and the camera is set last through SetViewport,
    // which derives it from the size.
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
        // The origin of the scene lies in the middle of the viewport: a width of 400 gives x from
        // -200 to 200.
        const float right = static_cast<float>(viewport.width) / 2;
        const float top = static_cast<float>(viewport.height) / 2;
        scene.camera.SetOrtho(-right, right, -top, top, -10000, 10000);
    }

    /// Clears the picture and applies the camera.
    void BeginFrame(const misc::vxColor& background = {1, 1, 1})
    {
        const mmedia::ViewportRectangle& viewport = scene.GetViewport();
        anchors.Reset(scene.GetWindowSize(), fonts);
        glViewport(viewport.x, viewport.y, viewport.width, viewport.height);
        // glClear ignores the viewport but obeys the scissor, so a scissor left from the last
        // frame would leave the rest of the window uncleared. It is switched on again afterwards
        // to keep drawing inside the viewport.
        glDisable(GL_SCISSOR_TEST);
        glClearColor(background.GetRed(), background.GetGreen(), background.GetBlue(), 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glEnable(GL_SCISSOR_TEST);
        glScissor(viewport.x, viewport.y, viewport.width, viewport.height);
        glMatrixMode(GL_PROJECTION);
        glLoadTransposeMatrixf(scene.camera.GetProjectionMatrix().GetData());
        // Stays the current matrix mode, so callers can multiply further transformations onto the
        // camera.
        glMatrixMode(GL_MODELVIEW);
        glLoadIdentity();
        const auto& [eye, center, up] = scene.camera.GetLookAt();
        gluLookAt(eye.x, eye.y, eye.z, center.x, center.y, center.z, up.x, up.y, up.z);
    }

    [[nodiscard]] platform::Image GetPicture() const { return m_target.ReadPixels(); }

    /// From the lower left corner of the window.
    [[nodiscard]] misc::vxColor GetColor(std::int32_t x, std::int32_t y) const { return GetColor(GetPicture(), x, y); }

    /// The smallest rectangle with all pixels that aren't white.
    [[nodiscard]] mmedia::ViewportRectangle FindDrawing() const
    {
        return FindDrawing([](const misc::vxColor& color) { return color != misc::vxColor(1, 1, 1); });
    }

    /// That of the pixels whose colour is wanted; without width when there are none.
    template <class Predicate>
    [[nodiscard]] mmedia::ViewportRectangle FindDrawing(const Predicate& isWanted) const
    {
        // Read once for the whole search, since the public GetColor fetches the picture anew for
        // each pixel.
        const platform::Image picture = GetPicture();
        std::int32_t left = picture.size.width;
        std::int32_t bottom = picture.size.height;
        std::int32_t right = 0;
        std::int32_t top = 0;
        for (std::int32_t y = 0; y < picture.size.height; ++y)
            for (std::int32_t x = 0; x < picture.size.width; ++x)
                if (isWanted(GetColor(picture, x, y)))
                {
                    left = std::min(left, x);
                    bottom = std::min(bottom, y);
                    // Right and top lie one past the last pixel, so a single pixel at x = 5 gives
                    // 5 and 6, a width of 1.
                    right = std::max(right, x + 1);
                    top = std::max(top, y + 1);
                }
        // If no pixel was wanted, left is still the picture's width and right still 0.
        if (left >= right)
            return {};
        return {left, bottom, right - left, top - bottom};
    }

private:
    [[nodiscard]] static misc::vxColor GetColor(const platform::Image& picture, std::int32_t x, std::int32_t y)
    {
        // The rows are stored from the top, so in a picture 300 high y = 0 is row 299.
        const auto row = static_cast<std::size_t>(picture.size.height - 1 - y);
        const std::size_t pixel = row * picture.GetRowLength() + static_cast<std::size_t>(x * picture.channels);
        const auto get = [&](std::size_t component)
        { return static_cast<float>(picture.pixels[pixel + component]) / 255; };
        return {get(0), get(1), get(2)};
    }

    platform::GlContext m_context = platform::GlContext::Create();
    // The context must be current before the target, scene and fonts below are constructed and
    // until they are destroyed, which the order of the members ensures.
    platform::GlContextScope m_current{m_context};
    platform::GlTarget m_target;

public:
    Scene scene;
    mmedia::ArenaFonts fonts;
    mmedia::ScreenAnchors anchors;
    // Comes last because it is built from the three members above.
    mmedia::OverlayTools tools{scene, fonts, anchors};
};

} // namespace tests
