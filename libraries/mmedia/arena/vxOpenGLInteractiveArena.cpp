/*
 * Draws a scene with its markers and overlays into a window's canvas or an off-screen target, and
 * moves the camera for users, fits and animations. On the screen a frame goes from Draw, which
 * only notes the wish while m_works is above zero, through DrawNow to DrawFrame; DrawOffScreen
 * calls DrawFrame with sizes and camera that are put back afterwards. Work that needs OpenGL runs
 * inside Guarded. InitializeContextState has to supply a canvas before anything shows on the
 * screen. While there is a recorder, DrawFrame also fills m_frames, whose errors are raised at the
 * start of the next frame.
 */
#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <mmedia/arena/ViewTurn.h>
#include <mmedia/arena/fitting.h>
#include <mmedia/arena/pictures.h>
#include <mmedia/arena/vx3dSceneFrustumCalc.h>
#include <mmedia/arena/vxServiceInitializationException.h>
#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/ImageTextureCache.h>
#include <mmedia/drawing/OverlayScope.h>
#include <mmedia/drawing/SceneFrame.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/objects/vx3dCustomGraphic.h>

#include <platform/GlTargetScope.h>

#include <cadcam/values/vectors.h>

#include <misc/core/ValueScope.h>

#include <algorithm>
#include <chrono>

namespace mmedia
{

namespace
{

using Point = vxOpenGLScene::Point;

/// Of a view before it is told another one.
constexpr WindowSize DefaultSize{800, 600};

/// Milliseconds of a camera's way.
constexpr std::uint32_t DefaultAnimationTime = 600;

/// The code of failures that have none of their own.
constexpr std::uint32_t UnnamedFailure = 0xFFFFFFFF;

/// Near and far lie this many diagonals of the scene away, so whatever is seen has a depth near the middle.
constexpr float DepthRange = 100;

// Pixels that the ruler and the grid's numbers take at the edges.
constexpr std::int32_t RulerHeight = 55;
constexpr std::int32_t GridHeight = 20;
constexpr std::int32_t OverlayGap = 15;

/// But for roundings, which show in no picture.
bool ShowsTheSame(const vxOpenGLCamera& first, const vxOpenGLCamera& second)
{
    // Any one of the four differences can make the views differ. Right edges 0.03 apart give
    // 0.0009 and count as the same, 0.04 apart give 0.0016 and don't.
    constexpr float Tolerance = 0.001f; // of squared lengths
    const auto getSize = [](const vxOpenGLCamera& camera)
    { return Point{camera.GetOrthoRight(), camera.GetOrthoTop(), 0}; };
    const Point differences[] = {first.GetEyePosition() - second.GetEyePosition(),
                                 first.GetCenter() - second.GetCenter(),
                                 first.GetUpDirection() - second.GetUpDirection(),
                                 getSize(first) - getSize(second)};
    return std::ranges::all_of(differences, [](const Point& way) { return GetSquaredLength(way) < Tolerance; });
}

/// Puts the sizes of a view back.
class SizeScope
{
public:
    explicit SizeScope(vxOpenGLScene& scene)
        : m_scene(scene), m_window(scene.GetWindowSize()), m_viewport(scene.GetViewport())
    {
    }
    ~SizeScope()
    {
        // The scene's own setters are used, not Resize, which would also change the camera, the
        // history and the canvas.
        m_scene.SetWindowSize(m_window);
        m_scene.SetViewport(m_viewport);
    }
    SizeScope(const SizeScope&) = delete;
    SizeScope& operator=(const SizeScope&) = delete;

private:
    vxOpenGLScene& m_scene;
    WindowSize m_window;
    ViewportRectangle m_viewport;
};

/// For what nobody needs to hear of. Says whether it went well.
template <class Action>
bool Attempt(const Action& action) noexcept
{
    // Swallowing everything is what keeps the promise of noexcept, on which the destructor and
    // AbandonRecording rely.
    try
    {
        action();
        return true;
    }
    catch (...)
    {
        return false;
    }
}

/// Whether the view has an up direction on the screen.
bool IsUpright(const vxOpenGLCamera::LookAt& view)
{
    // When the line of sight runs along the up direction, nothing tells which way is up on the
    // screen. The tiny tolerance rejects hardly more than exact parallels.
    return !cadcam::AreParallel(view.eye - view.center, view.up, std::numeric_limits<float>::min());
}

} // namespace

vxOpenGLInteractiveArena::vxOpenGLInteractiveArena(Window window)
    : m_window(std::move(window)),
      m_history(m_camera),
      m_background({*this, m_fonts, m_anchors}),
      m_cross({*this, m_fonts, m_anchors}),
      m_cube({*this, m_fonts, m_anchors}),
      m_ruler({*this, m_fonts, m_anchors}),
      m_grid({*this, m_fonts, m_anchors}),
      m_sheets({*this, m_fonts, m_anchors}),
      m_labels({*this, m_fonts, m_anchors}),
      m_texts({*this, m_fonts, m_anchors}),
      m_zoomWindow({*this, m_fonts, m_anchors}),
      m_mover(m_camera, *this, m_ruler)
{
    // The cube is drawn from within the cross, so DrawMarkers has no call of its own for it.
    m_cross.SetCubeDrawing([this] { m_cube.Draw(); });
    const platform::PixelSize size = m_window ? m_window->GetSize() : platform::PixelSize();
    // Without a window, or with an empty one, the view still gets a size, so that the camera never
    // starts from a viewport of zero.
    if (size.IsEmpty())
        Resize(DefaultSize.width, DefaultSize.height);
    else
        Resize(size.width, size.height);
}

/// OpenGL counts its objects from 1 in every context, so whatever would be deleted later might be the host's.
vxOpenGLInteractiveArena::~vxOpenGLInteractiveArena()
{
    // The recording ends first, while everything it may use still exists. It has an attempt of its
    // own, so that a recorder that fails to stop doesn't keep the OpenGL objects from being
    // deleted.
    Attempt([this] { EndRecording(); });
    Attempt(
        [this]
        {
            Guarded(
                [this]
                {
                    vxOpenGLScene::RemoveAllGraphicObjects();
                    ImageTextureCache::Get().Clear();
                    m_pickTarget.reset();
                });
        });
}

// What it draws into

void vxOpenGLInteractiveArena::InitializeContextState(Canvas canvas)
{
    const auto attempt = [](const misc::vxstring& failure, const auto& action)
    {
        // Only system errors are turned into the exception with a code and a message; others pass
        // through unchanged.
        try
        {
            action();
        }
        catch (const std::system_error& error)
        {
            throw vxServiceInitializationException(static_cast<std::uint32_t>(error.code().value()), failure);
        }
    };
    if (!canvas)
        attempt(u"Couldn't create a new OpenGL context.",
                [&]
                {
                    // The wanted samples count only for a canvas made here. One that the caller
                    // brings is used as it is.
                    const int samples = m_wantsSamples ? static_cast<int>(m_sampleCount) : 0;
                    canvas = std::make_shared<platform::GlCanvas>(m_window, samples);
                });
    attempt(u"Couldn't switch to the current OpenGL context.",
            [&]
            {
                // The context is made current once as a trial. m_canvas is set only after that, so
                // when the switch fails the former canvas stays in use.
                const platform::GlContextScope context(canvas->GetContext());
                SetRenderingContext(canvas->GetContext());
            });
    m_canvas = std::move(canvas);
    if (!m_window)
        m_window = m_canvas->GetWindow();
    // The view may have got its size before there was a canvas, so the size is handed on now.
    m_canvas->SetSize({GetWindowSize().width, GetWindowSize().height});
    m_animationTime = DefaultAnimationTime;
}

std::uint32_t vxOpenGLInteractiveArena::GetMaxMultisample() const
{
    // Remains 0 without a canvas, and also when OpenGL doesn't know the value, since a failed
    // query leaves it untouched.
    GLint count = 0;
    if (m_canvas)
        Guarded([&count] { glGetIntegerv(GL_MAX_SAMPLES, &count); });
    return static_cast<std::uint32_t>(count);
}

bool vxOpenGLInteractiveArena::IsExtensionSupported(std::string_view name) const
{
    const auto* const list = Guarded([] { return reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS)); });
    // Blanks around the list and the name make only whole names match: "GL_EXT_texture" isn't
    // found in "GL_EXT_texture3D". OpenGL returns null when it has no such list, which then counts
    // as an empty one.
    const std::string names = " " + std::string(list != nullptr ? list : "") + " ";
    return names.find(" " + std::string(name) + " ") != std::string::npos;
}

void vxOpenGLInteractiveArena::Resize(std::int32_t width, std::int32_t height)
{
    SetWindowSize({width, height});
    SetViewportRectangle({0, 0, width, height});
    // Asked for at each resize, since the density can change during the life of a window.
    if (m_window)
        m_fonts.SetPixelsPerInch(m_window->GetPixelsPerInch());
    if (m_canvas)
        m_canvas->SetSize({width, height});
}

void vxOpenGLInteractiveArena::SetViewportRectangle(const ViewportRectangle& viewport)
{
    SetViewport(viewport);
    const auto width = static_cast<float>(viewport.width);
    const auto height = static_cast<float>(viewport.height);
    m_camera.AdaptToViewport(width, height);
    // Stored views follow the viewport too, so that going back to one doesn't bring the
    // proportions of an earlier size.
    m_history.AdaptToViewport(width, height);
}

// Frames

bool vxOpenGLInteractiveArena::CanDraw() const noexcept
{
    // m_isDrawing keeps a handler that asks for a frame during a frame from starting a second one
    // inside the first.
    return m_canvas && !m_isDrawing && GetViewport().width > 0 && GetViewport().height > 0;
}

void vxOpenGLInteractiveArena::Draw(bool drawLabels)
{
    // However many calls come in meanwhile, they leave just one flag, and drawLabels isn't kept.
    if (m_works > 0)
        m_isDrawWaiting = true;
    else
        DrawNow(drawLabels);
}

void vxOpenGLInteractiveArena::DrawNow(bool drawLabels)
{
    if (!CanDraw())
        return;
    // Both steps come before the frame: an error of the recording is raised instead of drawing,
    // and the depth range has to fit the objects that are left.
    RaiseRecordingError();
    UpdateAfterRemovals();

    // Stores the failure and tells whether it differs from the last one, so a view that fails in
    // each frame reports it once. With code 5 twice in a row, the first is thrown and the second
    // swallowed; after a frame that DrawFrame completes, 5 is thrown again.
    const auto isNews = [this](std::uint32_t failure) { return std::exchange(m_lastFailure, failure) != failure; };
    try
    {
        Guarded(
            [&]
            {
                const platform::GlTargetScope target;
                if (!m_canvas->Begin())
                    return; // nobody would see it
                DrawFrame(drawLabels);
            });
    }
    catch (const misc::vxException& failure)
    {
        if (isNews(failure.GetErrorCode()))
            throw;
    }
    catch (...)
    {
        if (isNews(UnnamedFailure))
            throw;
    }
}

void vxOpenGLInteractiveArena::DrawOffScreen(const platform::GlTarget& target)
{
    // Unlike DrawNow, which just returns, this has to fail: the caller would otherwise take an
    // empty target for a picture.
    if (m_isDrawing)
        throw misc::vxException(0, u"A view can't be drawn while it is being drawn.");
    // DrawFrame would otherwise show the frozen image in place of the scene.
    SetFrozenImage(false, false);
    // Done before the camera is saved below, so that the new depth range outlives the scope.
    UpdateAfterRemovals();

    const SizeScope sizes(*this);
    const misc::ValueScope camera(m_camera, m_camera);
    const misc::ValueScope offScreen(m_isOffScreen, true);
    const platform::PixelSize& size = target.GetSize();
    SetWindowSize({size.width, size.height});
    // SetViewportRectangle isn't used here, because it would adapt the history as well, and no
    // scope puts that back.
    SetViewport({0, 0, size.width, size.height});
    m_camera.AdaptToViewport(static_cast<float>(size.width), static_cast<float>(size.height));
    Guarded(
        [&]
        {
            const platform::GlTargetScope scope(target);
            DrawFrame(true);
        });
}

void vxOpenGLInteractiveArena::DrawFrame(bool drawLabels)
{
    // Reset on the way out even when a step throws; otherwise CanDraw would refuse every later
    // frame.
    const misc::ValueScope drawing(m_isDrawing, true);
    const DrawingScope state;
    // Space at the edges is handed out anew in each frame, in the order in which things are drawn
    // below.
    m_anchors.Reset(GetWindowSize(), m_fonts);
    SetUpFrame();
    if (IsImageFrozen())
    {
        // Markers, overlays and recording are all skipped, and m_lastFailure keeps its value.
        DrawFrozenImage();
        Present();
        return;
    }

    m_background.Draw();
    m_lights.Apply(m_camera);
    vxOpenGLScene::Draw(drawLabels);
    DrawMarkers();
    DrawOverlays();
    // Taken after the overlays, so the frozen image holds them, but before the recording
    // indicator, which it must not hold.
    if (GetFrozenImage().isCapturePending && !m_isOffScreen)
        CaptureFrozenImage();
    if (m_recorder && !m_isOffScreen)
        RecordFrame();
    // m_recorder is asked again, because RecordFrame ends the recording when a frame can't be
    // read.
    if ((m_recorder || m_isTakingSnapshot) && !m_isOffScreen)
        DrawRecordingIndicator(); // after the frame was recorded, which so doesn't show it
    Present();
    // Reached only when nothing above has thrown, so the same failure counts as news the next
    // time.
    m_lastFailure.reset();
}

void vxOpenGLInteractiveArena::DrawMarkers()
{
    const ViewMover::RotationCenter& center = m_mover.GetRotationCenter();
    // A pinned centre gets axes instead of the dot, and gets them whether or not isMarkerShown is
    // set.
    if (center.isMarkerShown && !center.isPinned)
        m_cross.DrawRotationCenterDot(center.point);
    m_texturedObjects.Draw(*this);
    m_cross.DrawMarkers();
    if (center.isPinned)
        m_cross.DrawRotationCenterAxes(center.point);
    m_zoomWindow.Draw();
}

void vxOpenGLInteractiveArena::DrawOverlays()
{
    const auto reserve = [this](Position position, std::int32_t height)
    {
        // Heights and gap are given in unscaled pixels and scaled here in the same way as the
        // fonts.
        m_anchors.ReserveAnchorSpace(position,
                                     static_cast<std::uint32_t>(m_fonts.ScaleLength(height)),
                                     static_cast<std::uint32_t>(m_fonts.ScaleLength(OverlayGap)));
    };
    // The grid wins when both are switched on; the ruler itself is then not drawn.
    if (IsShowGrid())
    {
        m_grid.Draw();
        for (const Position position : {vxScreenPosition::TopLeft,
                                        vxScreenPosition::TopRight,
                                        vxScreenPosition::BottomLeft,
                                        vxScreenPosition::BottomRight,
                                        vxScreenPosition::TopCenter,
                                        vxScreenPosition::BottomCenter})
            reserve(position, GridHeight);
    }
    else if (IsShowRuler())
        m_ruler.Draw();

    // The ruler's place stays taken while the grid stands in for it. A cross in the same corner has taken it already.
    const bool hasPlace = !IsShowCompass() || GetRulerPosition() != GetCoordinateSystemPosition();
    // With the grid on and the ruler's place at the bottom left, that corner is reserved twice,
    // with 20 and then with 55 pixels before scaling.
    if (hasPlace && (IsShowGrid() || IsShowRuler()))
        reserve(GetRulerPosition(), RulerHeight);

    if (m_showsFrame)
        DrawViewportFrame({*this, m_fonts, m_anchors});
    // Sheets and texts come after the reservations, so that the space taken by grid, ruler and
    // cross is already known to m_anchors.
    m_sheets.Draw();
    m_texts.Draw();
}

/// What a frame begins with, whatever was drawn in this context before.
void vxOpenGLInteractiveArena::SetUpFrame() const
{
    for (const GLenum capability : {GL_NORMALIZE, GL_LIGHTING, GL_LINE_STIPPLE, GL_DEPTH_TEST, GL_MULTISAMPLE})
        glEnable(capability);
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    // Something drawn later at exactly the same depth still shows, which GL_LESS would prevent.
    glDepthFunc(GL_LEQUAL);
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, GL_FALSE);

    const auto [x, y, width, height] = GetViewport();
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
    // Clearing ignores the viewport, so without the scissor it would wipe the whole target.
    glEnable(GL_SCISSOR_TEST);
    const ProjectionState state = GetProjectionState(m_camera, GetViewport());
    glMatrixMode(GL_PROJECTION);
    glLoadMatrixd(state.projection.data());
    // The model view mode is chosen last and stays on, so that the transformations of objects
    // during the frame don't land in the projection.
    glMatrixMode(GL_MODELVIEW);
    glLoadMatrixd(state.modelView.data());
}

void vxOpenGLInteractiveArena::Present()
{
    if (m_isOffScreen)
        return;
    try
    {
        m_canvas->Present();
    }
    catch (const std::exception&)
    {
        // The code is 0 whatever the cause, so DrawNow treats repeated failures to present as one
        // and the same.
        throw misc::vxException(0, u"swap failed");
    }
}

// Recording

void vxOpenGLInteractiveArena::StartVideoCapture(const Recorder& recorder)
{
    // An earlier recording is stopped in any case; with a null recorder that is all this does.
    EndRecording();
    if (!recorder)
        return;
    try
    {
        m_frames = std::make_unique<FrameSource>(GetViewport(), recorder->GetBytesPerPixel());
        // Set before drawing, since DrawFrame reads pixels only while there is a recorder. A
        // viewport that can't be read thus shows before Start is called.
        m_recorder = recorder;
        Draw(true);
        if (m_recorder != recorder) // the frame couldn't be read, or a handler has ended the recording
            throw misc::vxException(0, u"Unknown exception on StartCapture");
        recorder->Start(*m_frames);
    }
    catch (const misc::vxException&)
    {
        // The recording is given up before the exception goes on, so the caller is left with a
        // view that isn't recording.
        AbandonRecording();
        throw;
    }
    catch (...)
    {
        AbandonRecording();
        throw misc::vxException(0, u"Unknown exception on StartCapture");
    }
}

void vxOpenGLInteractiveArena::StopVideoCapture()
{
    if (!m_recorder)
        misc::ThrowNullAccess();
    EndRecording();
    // Draws once more to take the recording indicator off the screen.
    Draw(true);
}

void vxOpenGLInteractiveArena::EndRecording()
{
    const std::unique_ptr<FrameSource> frames = std::move(m_frames); // which the recorder uses until it has stopped
    // Both members are emptied before Stop runs, so a call that comes back here from the recorder
    // finds nothing left to end. The local frames are destroyed after Stop, also when it throws.
    if (const Recorder recorder = std::exchange(m_recorder, nullptr))
        recorder->Stop();
}

/// After a failure, which the caller raises: nothing that goes wrong here may take its place.
void vxOpenGLInteractiveArena::AbandonRecording() noexcept
{
    Attempt([this] { EndRecording(); });
    if (!Attempt([this] { Draw(true); }))
        m_lastFailure.reset(); // so that the next frame tells of it
}

void vxOpenGLInteractiveArena::RaiseRecordingError()
{
    const misc::vxAutoPointer<misc::vxException> error = m_frames ? m_frames->TakeError() : nullptr;
    if (!error)
        return;
    // This draws a frame, which comes through here again. That ends at once, because EndRecording
    // has already emptied m_frames. The error is held locally and so survives it.
    AbandonRecording();
    error->Throw();
}

void vxOpenGLInteractiveArena::RecordFrame()
{
    try
    {
        // The pixels of a multisampled target can't be read directly; its samples have to be
        // merged first.
        m_canvas->GetTarget().Resolve();
        m_frames->ReadFrame(GetViewport());
    }
    catch (...)
    {
        // The exception goes no further. StartVideoCapture recognises the failure by the recorder
        // that is gone.
        EndRecording(); // the view goes on without
    }
}

void vxOpenGLInteractiveArena::TakeSnapshot(std::int32_t width, std::int32_t height, bool toFile,
                                            const misc::vxstring& fileName)
{
    {
        // The flag lets this one frame show the indicator. It is down again before the picture is
        // made, and the last Draw clears the indicator from the window.
        const misc::ValueScope snapshot(m_isTakingSnapshot, true);
        Draw(true);
    }
    if (toFile)
        SaveFramebufferImage(*this, fileName, {width, height}, u"image/bmp");
    else
        CopyViewToClipboard(*this, {width, height});
    Draw(true);
}

void vxOpenGLInteractiveArena::DrawRecordingIndicator()
{
    constexpr float marginToCenter = 20;
    constexpr std::int32_t radiiPerInch = 10;
    const OverlayScope overlay(*this, OverlayScope::Area::Viewport);
    glColor3f(1, 0, 0);
    // The radius is a tenth of an inch, cut to whole pixels: 9 at 96 pixels per inch.
    DiscShape(static_cast<std::uint32_t>(GetPixelsPerInch() / radiiPerInch))
        .DrawFill({static_cast<float>(GetViewport().width) - marginToCenter,
                   static_cast<float>(GetViewport().height) - marginToCenter});
}

void vxOpenGLInteractiveArena::DrawIf(bool isChanged)
{
    if (isChanged)
        Draw(true);
}

// Objects

void vxOpenGLInteractiveArena::UpdateAfterSceneChange()
{
    m_hasLostObjects = false;
    // A camera with a fixed range keeps it, whatever the scene holds.
    if (!m_camera.IsFixedDepthRange())
        UpdateDepthRange();
    m_ruler.UpdateMaximum(m_placedSize);
}

/// Many objects may go at once, and the rest has to be measured for that.
void vxOpenGLInteractiveArena::UpdateAfterRemovals()
{
    if (m_hasLostObjects)
        UpdateAfterSceneChange();
}

void vxOpenGLInteractiveArena::UpdateDepthRange()
{
    const Box& box = GetBoundingBox();
    if (!box.IsInitialized())
        return;
    // The larger of the two sizes counts, as objects may be placed further apart than the box
    // tells. With a box diagonal of 50 and a placed size of 200, the depth is 20000 and the range
    // goes from -20000 to 20000.
    const float depth = DepthRange * std::max(GetLength(box.max - box.min), m_placedSize);
    // A range of no depth or without end would leave no usable projection, so the former one
    // stays.
    if (depth == 0 || !std::isfinite(depth))
        return;
    m_camera.SetOrthoFar(depth);
    m_camera.SetOrthoNear(-depth);

    // A view that was fitted to a small part shows a machine as soon as it is there, too.
    if (m_camera.IsOrthographic() && m_camera.GetOrthoRight() != m_camera.GetOrthoLeft())
        m_camera.SetOrtho(m_camera.GetOrthoLeft(),
                          m_camera.GetOrthoRight(),
                          m_camera.GetOrthoBottom(),
                          m_camera.GetOrthoTop(),
                          -depth,
                          depth);
}

void vxOpenGLInteractiveArena::AddGraphicObject(const Object& object, const misc::vxstring& name,
                                                const misc::vxstring& graphicObjectId)
{
    Guarded([&] { vxOpenGLScene::AddGraphicObject(object, name, graphicObjectId); });
    UpdateAfterSceneChange();
}

void vxOpenGLInteractiveArena::AddGraphicObjectCollection(const vx3dGraphicObjectCollection& collection,
                                                          const misc::vxstring& name)
{
    Guarded([&] { vxOpenGLScene::AddGraphicObjectCollection(collection, name); });
    UpdateAfterSceneChange();
}

void vxOpenGLInteractiveArena::RemoveAllGraphicObjects()
{
    Guarded([&] { vxOpenGLScene::RemoveAllGraphicObjects(); });
    m_texturedObjects.Clear();
    // Otherwise the size of the old scene would go on widening the depth range of whatever is
    // added next.
    m_placedSize = 0;
}

void vxOpenGLInteractiveArena::RemoveGraphicObject(const vx3dGraphicObject& object, bool redraw)
{
    // The scene is told not to redraw, since the flag has to be set before a frame is drawn.
    Guarded([&] { vxOpenGLScene::RemoveGraphicObject(object, false); });
    // Measuring is left to the next frame, so removing a thousand objects in a row costs one
    // measurement.
    m_hasLostObjects = true;
    DrawIf(redraw);
}

// The scene's own operations

void vxOpenGLInteractiveArena::DrawGraphicObjectImmediately(vx3dGraphicObject& object)
{
    // Here and in the wrappers below, naming the base class matters: without it the method would
    // call itself.
    Guarded([&] { vxOpenGLScene::DrawGraphicObjectImmediately(object); });
}

std::uint32_t vxOpenGLInteractiveArena::CompileGraphicObject(vx3dGraphicObject& object)
{
    return Guarded([&] { return vxOpenGLScene::CompileGraphicObject(object); });
}

void vxOpenGLInteractiveArena::RecompileAll()
{
    Guarded([&] { vxOpenGLScene::RecompileAll(); });
}

void vxOpenGLInteractiveArena::RecompileAndDraw()
{
    RecompileAll();
    Draw(true);
}

void vxOpenGLInteractiveArena::PushTransformation(const Matrix& matrix)
{
    Guarded([&] { vxOpenGLScene::PushTransformation(matrix); });
}

void vxOpenGLInteractiveArena::PopTransformation()
{
    Guarded([&] { vxOpenGLScene::PopTransformation(); });
}

void vxOpenGLInteractiveArena::PopAllTransformations()
{
    Guarded([&] { vxOpenGLScene::PopAllTransformations(); });
}

void vxOpenGLInteractiveArena::SetTransformation(const Matrix& matrix)
{
    Guarded([&] { vxOpenGLScene::SetTransformation(matrix); });
}

void vxOpenGLInteractiveArena::LoadIdentityTransformation()
{
    Guarded([&] { vxOpenGLScene::LoadIdentityTransformation(); });
}

void vxOpenGLInteractiveArena::PushTranslation(const Point& translation)
{
    Guarded([&] { vxOpenGLScene::PushTranslation(translation); });
}

void vxOpenGLInteractiveArena::PushRotation(const Point& axis, double angle)
{
    Guarded([&] { vxOpenGLScene::PushRotation(axis, angle); });
}

void vxOpenGLInteractiveArena::PushScaling(double x, double y, double z)
{
    Guarded([&] { vxOpenGLScene::PushScaling(x, y, z); });
}

vxOpenGLScene::Matrix vxOpenGLInteractiveArena::GetModelViewMatrix()
{
    // Between frames OpenGL holds whatever matrix was left there last, so the answer is worked out
    // from the camera.
    if (!m_isDrawing)
        return Matrix(mmedia::GetViewMatrix(m_camera.GetLookAt())); // what the next frame begins with
    return vxOpenGLScene::GetModelViewMatrix();
}

void vxOpenGLInteractiveArena::AcceptConstSceneVisitor(vx3dSceneVisitor& visitor) const
{
    Guarded([&] { vxOpenGLScene::AcceptConstSceneVisitor(visitor); });
}

void vxOpenGLInteractiveArena::AcceptSceneVisitor(vx3dSceneVisitor& visitor)
{
    Guarded([&] { vxOpenGLScene::AcceptSceneVisitor(visitor); });
}

// The camera

void vxOpenGLInteractiveArena::SetCamera(const vxOpenGLCamera& camera, bool animate)
{
    // The way covers only the eye and the up direction, about the present centre. Another centre
    // or size takes effect at once with the assignment below.
    if (animate)
        AnimateToLookAt(camera.GetEyePosition(), camera.GetUpDirection(), m_animationTime);
    m_camera = camera;
    // The camera that was handed in may bring a depth range from elsewhere, so it is measured
    // again for this scene.
    if (!m_camera.IsFixedDepthRange())
        UpdateDepthRange();
    DrawIf(animate);
}

void vxOpenGLInteractiveArena::FitToScene(bool animate)
{
    if (!m_camera.IsOrthographic())
    {
        FitToBoundingBox(animate);
        return;
    }
    // Comes first because it may change the depth range of m_camera, from which the fitted camera
    // is made.
    UpdatePlacedSize();
    const ScreenAxes axes(m_camera.GetLookAt());
    // Measuring along the axes of the screen fits closer than the scene's box. A ball 10 across
    // needs 10 from any side, while a box around it with sides of 10 can reach 17.3 along its
    // diagonal.
    vx3dSceneFrustumCalc extent(Matrix::Multiply(axes.GetRotation(), GetSceneTransformation()));
    for (std::size_t index = 0; index < GetNumberOfGraphicObjects(); ++index)
        extent.Add(GetGraphicObjectAt(index));
    ShowFitted(FitToView(m_camera, axes, extent.GetBox(), GetViewport()), animate);
}

void vxOpenGLInteractiveArena::FitToBoundingBox(bool animate)
{
    UpdatePlacedSize();
    ShowFitted(FitToBox(m_camera, GetWorldBoundingBox(), GetViewport()), animate);
}

/// The box of the scene doesn't tell how far apart its objects were placed.
void vxOpenGLInteractiveArena::UpdatePlacedSize()
{
    const Box box = GetWorldBoundingBox();
    if (!box.IsInitialized())
        return;
    // Set before the update, which reads it for both the depth range and the ruler. When there is
    // no box, the former size stays.
    m_placedSize = GetLength(box.max - box.min);
    UpdateAfterSceneChange();
}

void vxOpenGLInteractiveArena::ShowFitted(const std::optional<vxOpenGLCamera>& fitted, bool animate)
{
    if (!fitted)
        return; // there is nothing to be seen
    if (animate)
        AnimateToCamera(*fitted, m_animationTime);
    // Needed after an animation too, as its last step may stop short of the goal.
    m_camera = *fitted;
    DrawIf(animate);
}

void vxOpenGLInteractiveArena::LookAlongDirection(const Point& direction, const Point& up, bool animate)
{
    const Point& center = m_camera.GetCenter();
    // Only the direction changes, the distance to the centre stays: with the eye 10 away, a
    // direction of (0, 0, 2) puts it at the centre plus (0, 0, 10).
    const Point toEye = GetLength(m_camera.GetEyePosition() - center) * cadcam::GetNormalized(direction);
    if (!m_ruler.IsMoveAllowed(center, toEye))
        return;
    // Put together before the animation starts to move m_camera, from which the centre is taken.
    const vxOpenGLCamera::LookAt view{center + toEye, center, up};
    if (animate)
        AnimateToLookAt(view.eye, up, m_animationTime);
    m_camera.SetLookAt(view);
    DrawIf(animate);
}

/// Nobody waits for the way to a view that nobody sees.
template <class Step>
void vxOpenGLInteractiveArena::Animate(std::uint32_t duration, const Step& step)
{
    // Returning early is harmless to the result, because the callers set the final view
    // themselves.
    if (!CanDraw() || !m_window || m_window->GetSize().IsEmpty() || IsImageFrozen())
        return;
    using Clock = std::chrono::steady_clock;
    const std::chrono::duration<float, std::milli> whole(static_cast<float>(duration));
    const Clock::time_point start = Clock::now();
    // Time runs from 0 to 1 as a share of the duration: 150 of 600 milliseconds are 0.25. Slow
    // drawing gives fewer steps, not a longer way. The first step is always the start, and there
    // is none for 1. A duration of 0 must be kept out by the callers, as it is divided by.
    for (float time = 0; time < 1; time = (Clock::now() - start) / whole)
    {
        step(GetEasedPart(time));
        // Draw would only note the wish while m_works is above zero, and the way would stay
        // unseen.
        DrawNow(true);
    }
}

void vxOpenGLInteractiveArena::AnimateToLookAt(const Point& eye, const Point& up, std::uint32_t duration)
{
    const vxOpenGLCamera::LookAt from = m_camera.GetLookAt();
    const vxOpenGLCamera::LookAt to{eye, from.center, up};
    constexpr float sameEye = 1e-6f;
    // Without a way for the eye there is nothing to turn, and without an up direction on the
    // screen at either end the turn isn't defined. The caller then goes straight to the goal.
    if (duration == 0 || GetLength(eye - from.eye) <= sameEye || !IsUpright(from) || !IsUpright(to))
        return;
    const ViewTurn turn(from, to);
    Animate(duration, [&](float part) { m_camera.SetLookAt(turn.GetView(part)); });
}

void vxOpenGLInteractiveArena::AnimateToCamera(const vxOpenGLCamera& camera, std::uint32_t duration)
{
    if (duration == 0 || m_camera.GetOrthoRight() == m_camera.GetOrthoLeft() || ShowsTheSame(m_camera, camera))
        return; // also a view that showed nothing yet has no way to go
    // A copy, because each step overwrites m_camera and every part is reckoned from the same
    // start.
    const vxOpenGLCamera from = m_camera;
    Animate(duration, [&](float part) { m_camera = GetCameraBetween(from, camera, part); });
}

// Moving the view by hand

void vxOpenGLInteractiveArena::Pan(const WindowPoint& delta, bool redraw, bool isInPixels)
{
    // The move has to stand before redraw, here and in the methods below: the other way round, a
    // false redraw would skip the move itself.
    DrawIf(m_mover.Pan(delta, isInPixels) && redraw);
}

void vxOpenGLInteractiveArena::Zoom(float factor, bool redraw)
{
    DrawIf(m_mover.Zoom(factor) && redraw);
}

void vxOpenGLInteractiveArena::ZoomToWidth(float width, bool redraw)
{
    DrawIf(m_mover.ZoomToWidth(width) && redraw);
}

void vxOpenGLInteractiveArena::ZoomAtPoint(const WindowPoint& point, float factor)
{
    const platform::PixelPoint corner = m_window ? m_window->GetPosition() : platform::PixelPoint();
    // The point counts from the corner of the screen, the mover wants it from that of the window.
    // With the window at (100, 50), the point (500, 300) becomes (400, 250).
    const WindowPoint inWindow{point.x - static_cast<float>(corner.x), point.y - static_cast<float>(corner.y)};
    ZoomAtWindowPoint(inWindow, factor);
}

void vxOpenGLInteractiveArena::ZoomAtWindowPoint(const WindowPoint& point, float factor)
{
    DrawIf(m_mover.ZoomAtPoint(point, factor));
}

void vxOpenGLInteractiveArena::ZoomAtCursor(float factor)
{
    // Without a cursor position nothing is zoomed.
    if (const std::optional<platform::PixelPoint> cursor = GetCursor())
        ZoomAtWindowPoint({static_cast<float>(cursor->x), static_cast<float>(cursor->y)}, factor);
}

void vxOpenGLInteractiveArena::ZoomToScreenRectangle(const WindowPoint& corner, const WindowPoint& opposite)
{
    // Hidden first, so that the frame drawn after the zoom no longer shows the rectangle.
    m_zoomWindow.Hide();
    DrawIf(m_mover.ZoomToRectangle(corner, opposite));
}

void vxOpenGLInteractiveArena::ShowZoomWindowRectangle(const WindowPoint& corner, const WindowPoint& opposite)
{
    m_zoomWindow.Show(corner, opposite);
    Draw(true);
}

void vxOpenGLInteractiveArena::RotateView(float aboutSide, float aboutUp, float aboutView)
{
    constexpr float grabbedCubeSpeed = 4;
    // While the cube is held, the same movement turns the view four times as far: 5 becomes 20.
    const float speed = m_cube.IsGrabbed() ? grabbedCubeSpeed : 1;
    DrawIf(m_mover.Rotate(speed * aboutSide, speed * aboutUp, speed * aboutView));
}

void vxOpenGLInteractiveArena::RotateAboutViewAxis(const Point& axis, double angle)
{
    DrawIf(m_mover.RotateAboutViewAxis(axis, angle));
}

void vxOpenGLInteractiveArena::Manipulate(const Point& push, const Point& turn)
{
    // Push and turn of one event share a single frame, which is drawn even when neither moved the
    // view.
    m_mover.Translate(push);
    m_mover.RotateByDevice(turn);
    Draw(true);
}

void vxOpenGLInteractiveArena::AlignUpToNearestAxis()
{
    DrawIf(m_mover.AlignUpToNearestAxis());
}

void vxOpenGLInteractiveArena::AlignUpToNearestAxisIfNeeded()
{
    // The mover decides whether there is a need; without one nothing is drawn.
    DrawIf(m_mover.AlignUpToNearestAxisIfNeeded());
}

} // namespace mmedia
