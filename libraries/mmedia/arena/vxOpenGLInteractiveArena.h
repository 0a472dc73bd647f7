#pragma once

#include <mmedia/arena/ArenaLights.h>
#include <mmedia/arena/EdgePicker.h>
#include <mmedia/arena/TexturedObjects.h>
#include <mmedia/arena/ViewMover.h>
#include <mmedia/arena/ViewRecorder.h>
#include <mmedia/overlays/CoordinateCross.h>
#include <mmedia/overlays/LabelOverlay.h>
#include <mmedia/overlays/SceneBackground.h>
#include <mmedia/overlays/ScreenTexts.h>
#include <mmedia/overlays/SheetOverlay.h>
#include <mmedia/overlays/ZoomWindow.h>
#include <mmedia/overlays/vxDynamicGrid.h>
#include <mmedia/overlays/vxReferenceRuler.h>
#include <mmedia/overlays/vxViewCube.h>
#include <mmedia/values/vxViewHistory.h>

#include <platform/GlCanvas.h>
#include <platform/GlContextScope.h>
#include <platform/ViewWindow.h>

#include <misc/core/ValueScope.h>
#include <misc/core/floatfaults.h>
#include <misc/core/statederrors.h>

namespace mmedia
{

struct vxPickLine
{
    cadcam::vx3dLine<float> line;
    misc::vxstring name;
};

/// The scene of one view: a camera that its user moves, lights, a background, and all that is written over the picture.
///
/// It draws into a canvas, which may show itself in a window, be shared with other views of that window, or be seen by
/// nobody. Every call sees to the right context itself and leaves the caller's current.
///
///     vxOpenGLInteractiveArena arena;          // or with a window
///     arena.InitializeContextState();
///     arena.Resize(800, 600);                  // a window tells its own size
///     arena.AddLight({{0.3F, 0.3F, 0.3F}, {0.7F, 0.7F, 0.7F}, {}}); // ambient, diffuse, specular
///     arena.AddGraphicObject(part, u"part");
///     arena.FitToScene(false);
///     arena.Draw(true);
class vxOpenGLInteractiveArena final : public vxOpenGLScene
{
public:
    using Canvas = std::shared_ptr<platform::GlCanvas>;
    using Window = std::shared_ptr<platform::ViewWindow>;
    using WindowPoint = ViewMover::WindowPoint;

    /// @param window null for a view that nobody sees; its size is 800 x 600 until Resize
    explicit vxOpenGLInteractiveArena(Window window = nullptr);
    ~vxOpenGLInteractiveArena() override;

    // What it draws into.

    /// Comes before the first object and the first frame.
    /// @param canvas that of another view of the same window, or one for a context of the host; null for a new one,
    /// with the samples that were asked for
    /// @throws vxServiceInitializationException when there is no OpenGL here
    void InitializeContextState(Canvas canvas = nullptr);
    [[nodiscard]] const Canvas& GetCanvas() const noexcept { return m_canvas; }
    [[nodiscard]] const Window& GetWindow() const noexcept { return m_window; }

    /// The whole word, in the list of what OpenGL here can do.
    [[nodiscard]] bool IsExtensionSupported(std::string_view name) const;

    /// The window has a new size, all of which the view fills.
    void Resize(std::int32_t width, std::int32_t height);
    /// The view's part of the window, in pixels from its lower left corner.
    void SetViewportRectangle(const ViewportRectangle& viewport);
    [[nodiscard]] std::int32_t GetPixelsPerInch() const noexcept { return m_fonts.GetPixelsPerInch(); }

    /// Samples smooth the edges. Both count when InitializeContextState makes a canvas.
    void SetMultisampleRequested(bool isRequested) noexcept { m_wantsSamples = isRequested; }
    [[nodiscard]] bool IsMultisampleRequested() const noexcept { return m_wantsSamples; }
    void SetMultisampleCount(std::uint32_t count) noexcept { m_sampleCount = count; }
    [[nodiscard]] std::uint32_t GetMultisampleCount() const noexcept { return m_sampleCount; }
    /// The limit of what is drawn with; 0 before InitializeContextState.
    [[nodiscard]] std::uint32_t GetMaxMultisample() const;

    // Frames.

    /// Draws a frame and shows it. Within a frame, as from a handler, it does nothing.
    ///
    /// What goes wrong in frame after frame is raised once, and again only after a good one.
    void Draw(bool drawLabels) override;
    /// Draws one frame after the work, if anything in it asks for some. On the way, only animations are seen.
    template <class Work>
    void DrawOnceAfter(const Work& work);
    [[nodiscard]] bool IsDrawing() const noexcept { return m_isDrawing; }

    /// Draws one live frame, as if the window had the size of the target. Afterwards the view is as it was.
    void DrawOffScreen(const platform::GlTarget& target);

    // Objects. Beside those of the scene, the view has textured ones of its own.

    using vxOpenGLScene::AddGraphicObject;
    void AddGraphicObject(const Object& object, const misc::vxstring& name) { AddGraphicObject(object, name, {}); }
    void AddGraphicObject(const Object& object, const misc::vxstring& name,
                          const misc::vxstring& graphicObjectId) override;
    void AddGraphicObjectCollection(const vx3dGraphicObjectCollection& collection, const misc::vxstring& name) override;
    void RemoveAllGraphicObjects() override;
    void RemoveGraphicObject(const vx3dGraphicObject& object, bool redraw) override;

    void AddTexturedObject(const misc::vxstring& name, const Object& object) { m_texturedObjects.Add(name, object); }
    void RemoveTexturedObject(const misc::vxstring& name) { m_texturedObjects.Remove(name); }
    void ClearTexturedObjects() noexcept { m_texturedObjects.Clear(); }
    void ShowTexturedObject(const misc::vxstring& name, bool isShown) { m_texturedObjects.Show(name, isShown); }
    void ShowTexturedObjects(bool areShown) { m_texturedObjects.ShowAll(areShown); }
    void SetObjectTexture(const misc::vxstring& name, const misc::vxstring& fileName, const misc::vxstring& moduleName)
    {
        m_texturedObjects.SetTexture(name, fileName, moduleName);
    }

    // The scene's own operations, in the view's context.

    void DrawLabels(const misc::vxstring& name) override { m_labels.Draw(name); }
    void DrawGraphicObjectImmediately(vx3dGraphicObject& object) override;
    std::uint32_t CompileGraphicObject(vx3dGraphicObject& object) override;
    void RecompileAll() override;
    void RecompileAndDraw() override;
    void PushTransformation(const Matrix& matrix) override;
    void PopTransformation() override;
    void PopAllTransformations() override;
    void SetTransformation(const Matrix& matrix) override;
    void LoadIdentityTransformation() override;
    void PushTranslation(const Point& translation) override;
    void PushRotation(const Point& axis, double angle) override;
    void PushScaling(double x, double y, double z) override;
    [[nodiscard]] Matrix GetModelViewMatrix() override;
    void AcceptConstSceneVisitor(vx3dSceneVisitor& visitor) const override;
    void AcceptSceneVisitor(vx3dSceneVisitor& visitor) override;

    // The camera.

    [[nodiscard]] vxOpenGLCamera GetCamera() const override { return m_camera; }
    /// @param animate whether the view goes there in steps, and is drawn; so with the others
    void SetCamera(const vxOpenGLCamera& camera, bool animate);
    [[nodiscard]] vxViewHistory& GetViewHistory() noexcept { return m_history; }

    /// Shows all that is visible as large as possible, seen from where the viewer is.
    void FitToScene(bool animate);
    /// The same for the box of the scene, from whatever side: it may be turned without leaving the view.
    void FitToBoundingBox(bool animate);
    /// @param direction from what is looked at to the viewer
    void LookAlongDirection(const Point& direction, const Point& up, bool animate);

    /// The duration is in milliseconds.
    void SetAnimationTime(std::uint32_t duration) noexcept { m_animationTime = duration; }
    [[nodiscard]] std::uint32_t GetAnimationTime() const noexcept { return m_animationTime; }
    /// Both draw on the way, and return when the time is over.
    void AnimateToLookAt(const Point& eye, const Point& up, std::uint32_t duration);
    void AnimateToCamera(const vxOpenGLCamera& camera, std::uint32_t duration);

    // Moving the view by hand: see ViewMover. Without a flag the view is drawn when it has changed.

    void Pan(const WindowPoint& delta, bool redraw, bool isInPixels = false);
    [[nodiscard]] const WindowPoint& GetPan() const noexcept { return m_mover.GetPan(); }
    void Zoom(float factor, bool redraw);
    void ZoomToWidth(float width, bool redraw);
    /// What one millimetre on the screen stands for, or one inch when the units are inches.
    [[nodiscard]] float GetZoom() const { return m_ruler.GetZoom(); }
    /// @param point on the screen, not in the window
    void ZoomAtPoint(const WindowPoint& point, float factor);
    /// @param point in pixels from the upper left corner of the window
    void ZoomAtWindowPoint(const WindowPoint& point, float factor);
    /// Nothing while the cursor is elsewhere.
    void ZoomAtCursor(float factor);
    /// @param corner in pixels from the upper left corner of the window, as the opposite one
    void ZoomToScreenRectangle(const WindowPoint& corner, const WindowPoint& opposite);
    /// Always draws, except in a mode that leaves the view as it is.
    void RotateView(float aboutSide, float aboutUp, float aboutView) override;
    void RotateAboutViewAxis(const Point& axis, double angle);

    /// What a 3D mouse does, in its own units. The first two don't draw.
    void Translate(float x, float y, float z) { m_mover.Translate({x, y, z}); }
    void Rotate(float x, float y, float z) { m_mover.RotateByDevice({x, y, z}); }
    void Manipulate(const Point& push, const Point& turn);

    void AlignUpToNearestAxis();
    void AlignUpToNearestAxisIfNeeded();
    /// The next locked rotation chooses its vertical axis anew.
    void ClearAlignAxis() noexcept { m_mover.ClearHorizonAxis(); }
    /// The same for continuous rotation.
    void ClearSnapAxis() noexcept { m_mover.ClearContinuousAxis(); }

    // The centre about which the view turns.

    [[nodiscard]] const ViewMover::RotationCenter& GetRotationCenter() const noexcept
    {
        return m_mover.GetRotationCenter();
    }
    /// What is seen at a point of the window, or the middle of the scene.
    void SetRotationCenterAtPoint(std::int32_t x, std::int32_t y);
    void SetRotationCenterAtCursor();
    void SetRotationCenterToViewCenter() noexcept { m_mover.GetRotationCenter().point = m_camera.GetCenter(); }
    /// Nothing while the centre is pinned.
    void ResetRotationCenterToScene();
    void SetRotationCenterPinned(bool isPinned);
    void ShowRotationCenterMarker() noexcept { m_mover.GetRotationCenter().isMarkerShown = true; }
    void HideCenterMarkerAndDraw();

    // What is seen at a point of the window, in pixels from its upper left corner.

    /// The point of a surface, as the last frame shows it.
    [[nodiscard]] std::optional<Point> UnprojectWindowPoint(std::int32_t x, std::int32_t y) const;
    /// From the viewer to what is seen there, or to where the view ends. With a name only when it is a surface, and
    /// without a length while the view has no volume.
    [[nodiscard]] vxPickLine GetPickLine(std::int32_t x, std::int32_t y) const;
    /// Draws all surfaces without transparency, so that the others find them. Nothing is shown.
    void DrawOpaqueForPicking();
    /// Empty when there is none.
    [[nodiscard]] misc::vxstring GetObjectNameUnderCursor();
    [[nodiscard]] bool IsObjectAtPoint(std::int32_t x, std::int32_t y, const misc::vxstring& name);
    [[nodiscard]] bool IsObjectUnderCursor(const misc::vxstring& name);

    /// The nearest visible edge of the lines that custom objects carry. Draws a frame first.
    [[nodiscard]] std::optional<EdgePicker::Edge> PickEdge(std::int32_t x, std::int32_t y);

    // Lights and background.

    void AddLight(const vxOpenGLLight& light) { m_lights.Add(light); }
    void RemoveLight(const vxOpenGLLight& light) { m_lights.Remove(light); }

    void SetBgColor(const misc::vxColor& color) { m_background.SetColor(color); }
    [[nodiscard]] const misc::vxColor& GetBgColor() const { return m_background.GetColor(); }
    void SetBgGradient(const vxColorGradient& gradient) { m_background.SetGradient(gradient); }
    [[nodiscard]] const vxColorGradient& GetBgGradient() const { return m_background.GetGradient(); }
    void SetBgType(SceneBackground::Type type) { m_background.SetType(type); }
    [[nodiscard]] const SceneBackground::Type& GetBgType() const { return m_background.GetType(); }
    void SetBgImage(const misc::vxstring& fileName) { m_background.SetImage(fileName); }
    [[nodiscard]] const misc::vxstring& GetBgImage() const { return m_background.GetImage(); }
    void SetBgImagePos(Position position) { m_background.SetImagePosition(position); }
    [[nodiscard]] const Position& GetBgImagePos() const { return m_background.GetImagePosition(); }
    void SetBrandImage(const platform::ResourceModule& module, std::uint16_t identifier)
    {
        m_background.SetBrandImage(module, identifier);
    }
    void SetBrandImagePos(Position position) { m_background.SetBrandImagePosition(position); }
    [[nodiscard]] const Position& GetBrandImagePos() const { return m_background.GetBrandImagePosition(); }
    void SetBrandingEnabled(bool isEnabled) { m_background.SetBrandingEnabled(isEnabled); }

    // What is drawn over the scene.

    void SetCoordinateCrossColors(const CoordinateCross::Colors& colors) { m_cross.SetColors(colors); }
    [[nodiscard]] const CoordinateCross::Colors& GetCoordinateCrossColors() const { return m_cross.GetColors(); }
    [[nodiscard]] vxViewCube& GetViewCube() noexcept { return m_cube; }

    void SetScreenTexts(std::vector<ScreenText> texts) { m_texts.Set(std::move(texts)); }
    [[nodiscard]] bool ContainsScreenText(const ScreenText& text) const { return m_texts.Contains(text); }
    void RemoveScreenText(const ScreenText& text) { m_texts.Remove(text); }

    /// Labels can be added and changed without a redraw.
    [[nodiscard]] LabelOverlay& GetLabels() noexcept { return m_labels; }

    /// Draws; see ZoomWindow.
    void ShowZoomWindowRectangle(const WindowPoint& corner, const WindowPoint& opposite);
    void HideZoomWindowRectangle() noexcept { m_zoomWindow.Hide(); }
    /// Marks the view as the chosen one among several.
    void SetFrameBorderShown(bool isShown) noexcept { m_showsFrame = isShown; }
    void SetKeepScissorForSheets(bool keepsScissor) noexcept { m_sheets.SetKeepScissor(keepsScissor); }

    // Recording. Without a recorder nothing is recorded.

    using Recorder = misc::vxAutoPointer<ViewRecorder>;

    /// Ends the recording before. A red dot in the window, which isn't recorded, tells the user.
    /// @throws misc::vxException what the recorder raised; nothing is recorded then
    void StartVideoCapture(const Recorder& recorder);
    /// @throws misc::vxException "Accessing VX_NULL pointer" when nothing is recorded
    void StopVideoCapture();
    [[nodiscard]] bool IsVideoCaptureRunning() const noexcept { return !m_recorder.IsNull(); }

    /// One picture, as a bitmap file or on the clipboard. The red dot shows for a moment.
    /// @throws misc::vxException as SaveFramebufferImage and CopyViewToClipboard
    void TakeSnapshot(std::int32_t width, std::int32_t height, bool toFile, const misc::vxstring& fileName);

private:
    /// Calls in the context of the view, if it has one yet.
    template <class Call>
    decltype(auto) Guarded(const Call& call) const;
    void UpdateAfterSceneChange();
    void UpdateAfterRemovals();
    void UpdateDepthRange();
    void UpdatePlacedSize();
    [[nodiscard]] bool IsTransparencyEnabled() const override { return !m_isPicking; }

    [[nodiscard]] bool CanDraw() const noexcept;
    void DrawNow(bool drawLabels);
    void DrawFrame(bool drawLabels);
    void DrawMarkers();
    void DrawOverlays();
    void SetUpFrame() const;
    void Present();
    void RecordFrame();
    void DrawRecordingIndicator();
    void EndRecording();
    void AbandonRecording() noexcept;
    void RaiseRecordingError();

    void ShowFitted(const std::optional<vxOpenGLCamera>& fitted, bool animate);
    template <class Step>
    void Animate(std::uint32_t duration, const Step& step);
    void DrawIf(bool isChanged);

    [[nodiscard]] std::optional<platform::PixelPoint> GetCursor() const;
    [[nodiscard]] std::vector<float> ReadDepthAround(std::int32_t x, std::int32_t y, std::int32_t distance) const;
    [[nodiscard]] std::optional<Point> FindSurfacePointNear(std::int32_t x, std::int32_t y) const;
    [[nodiscard]] misc::vxstring PickObjectName(std::int32_t x, std::int32_t y, std::int32_t size,
                                                const misc::vxstring& name);

    Window m_window;
    Canvas m_canvas;
    std::unique_ptr<platform::GlTarget> m_pickTarget; ///< so that picks don't spoil the picture
    bool m_wantsSamples = false;
    std::uint32_t m_sampleCount = 2;

    vxOpenGLCamera m_camera;
    vxViewHistory m_history;
    std::uint32_t m_animationTime = 0;
    float m_placedSize = 0;        ///< of the scene when it was fitted last: from corner to corner
    bool m_hasLostObjects = false; ///< since the scene was measured
    ArenaLights m_lights;

    ArenaFonts m_fonts;
    ScreenAnchors m_anchors;
    SceneBackground m_background;
    CoordinateCross m_cross;
    vxViewCube m_cube;
    vxReferenceRuler m_ruler;
    vxDynamicGrid m_grid;
    SheetOverlay m_sheets;
    LabelOverlay m_labels;
    ScreenTexts m_texts;
    ZoomWindow m_zoomWindow;
    ViewMover m_mover;
    TexturedObjects m_texturedObjects;

    Recorder m_recorder;
    std::unique_ptr<FrameSource> m_frames; ///< for the recorder

    bool m_isTakingSnapshot = false;
    bool m_showsFrame = false;
    bool m_isDrawing = false;
    bool m_isOffScreen = false;
    bool m_isPicking = false;
    int m_works = 0;                            ///< within DrawOnceAfter
    bool m_isDrawWaiting = false;               ///< for the end of the outermost one
    std::optional<std::uint32_t> m_lastFailure; ///< the code of what went wrong in the last frame
};

template <class Work>
void vxOpenGLInteractiveArena::DrawOnceAfter(const Work& work)
{
    {
        const misc::ValueScope scope(m_works, m_works + 1);
        work();
    }
    if (m_works == 0 && std::exchange(m_isDrawWaiting, false))
        DrawNow(true);
}

template <class Call>
decltype(auto) vxOpenGLInteractiveArena::Guarded(const Call& call) const
{
    const misc::vxScopedFPExceptionMask noTraps; // drivers set them off in ordinary work
    return misc::WithStatedErrors(
        [&]() -> decltype(auto)
        {
            std::optional<platform::GlContextScope> context;
            if (m_canvas)
                context.emplace(GetRenderingContext());
            return call();
        });
}

} // namespace mmedia
