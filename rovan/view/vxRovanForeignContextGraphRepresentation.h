#pragma once

#include <rovan/view/MachinePicture.h>

/// The machine in an OpenGL context of the host, who sets the viewport, the projection and the lights, clears before
/// and shows the picture afterwards. There is no camera, and nothing is drawn but the machine.
///
/// It is drawn only while the host's context is current, else "Critical error - rendering context has changed !" is
/// raised. All changes can be made at any time, and are seen with the next frame.
class vxRovanForeignContextGraphRepresentation final : public MachinePicture
{
public:
    /// Takes the context that is current on this thread.
    /// @throws mmedia::vxServiceInitializationException when there is none
    vxRovanForeignContextGraphRepresentation(const vxRovanStartUpParams& params,
                                             const vxRovanNotificationDispatcher& dispatcher);

    /// They would need a camera.
    void SetAxisArrows(AxisArrows) override {}

    // The host draws what it wants to show beside the machine itself.

    void AddCustomGraphic(const misc::vxstring&, const CustomMesh&, const ImagePoints&) override {}
    void RemoveCustomGraphic(const misc::vxstring&) override {}
    void ClearCustomGraphics() override {}
    void SetCustomGraphicTexture(const misc::vxstring&, const misc::vxstring&, const misc::vxstring&) override {}
    void SetCustomGraphicVisible(const misc::vxstring&, bool) override {}
    void SetCustomGraphicsVisible(bool) override {}

    void SetViewsFrozen(bool) override {}

    [[nodiscard]] bool IsMultiView() const override { return false; }
    [[nodiscard]] std::uint32_t GetFocusedView() const override { return 0xFFFFFFFF; }
    void FocusView(std::uint32_t) override {}
    void FitAll() override {}
    void ResetViewsContent() override {}
    [[nodiscard]] Box GetSceneBoundingBox() const override { return m_scene.GetWorldBoundingBox(); }

    void Render() override;

private:
    mmedia::vxOpenGLScene m_scene;
    bool m_isDrawing = false;
};
