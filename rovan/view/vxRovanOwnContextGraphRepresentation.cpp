/*
 * Draws the machine in a window of its own, or without any window at a size that is set, in one
 * view or in up to four. Each view has an arena, a scene of the machine and spindle arrows, which
 * are matched by their index. Render is the usual way to a frame: it brings the scenes up to date,
 * lets changes fade in, draws all views and settles the changes. Handlers may call back in the
 * middle of this, so flags and IsDrawing keep frames from nesting. The manager holds the tree of
 * views for the chosen layout, and separator positions are kept for each layout.
 */
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/view/PictureHost.h>
#include <rovan/view/viewactions.h>
#include <rovan/view/viewlayout.h>

#include <mmedia/arena/CameraWay.h>
#include <mmedia/arena/vxServiceInitializationException.h>
#include <mmedia/input/duZAPluginInteractor.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <cadcam/values/vectors.h>

#include <misc/core/ValueScope.h>

#include <algorithm>
#include <chrono>
#include <limits>

using Arena = mmedia::vxOpenGLInteractiveArena;

namespace
{

/// @param number 0 for none
std::unique_ptr<platform::ViewWindow> OpenWindow(std::uint32_t number)
{
    // Null is a valid result and means a picture without a window; a number that leads to no
    // window throws instead, so the constructor fails and no half-made picture is left.
    if (number == 0)
        return nullptr;
    auto window = platform::ViewWindow::OpenInside(number);
    if (window == nullptr)
        throw mmedia::vxServiceInitializationException(0, u"There is no such window.");
    return window;
}

/// Where a view begins, before it is fitted to a machine.
const mmedia::vxOpenGLCamera FirstCamera({{0, 0, 10}, {0, 0, 0}, {0, 1, 0}}, -200, 200, -150, 150, -100000, 100000);

/// One that goes along with the viewer, and three that stay with the machine.
void AddLights(Arena& arena)
{
    // The ambient part is black for all, so light comes from diffuse and specular alone. The last
    // coordinate 0 makes a position a direction in OpenGL, as if the light were infinitely far
    // away. Diffuse parts add up to 0.4 + 3 * 0.1 = 0.7 at most, which leaves colours below full
    // brightness.
    const auto add = [&](float diffuse, float specular, const mmedia::vxOpenGLLight::Position& direction, bool follows)
    {
        mmedia::vxOpenGLLight light({0, 0, 0}, {diffuse, diffuse, diffuse}, {specular, specular, specular});
        light.position = direction;
        light.followsCamera = follows;
        arena.AddLight(light);
    };
    add(0.4F, 0.6F, {2, 1, 2, 0}, true);
    add(0.1F, 0.2F, {200, 200, 500, 0}, false);
    add(0.1F, 0.2F, {-200, 200, 200, 0}, false);
    add(0.1F, 0.2F, {0, -200, -300, 0}, false);
}

/// What only views of our own have; MachinePicture sets the rest.
void ApplyArenaSettings(Arena& arena, const vxRovanStartUpParams& params)
{
    arena.SetBgColor(params.GetBgColor());
    arena.SetBgGradient(params.GetBgGradient());
    arena.SetBgType(params.GetBgType());
    arena.SetBgImage(params.GetBgImage());
    arena.SetBgImagePos(params.GetBgImagePos());
    const auto& colors = params.GetCoordinateSystemColor();
    arena.SetCoordinateCrossColors({colors.at(0), colors.at(1), colors.at(2)});
    // Animate reads this time again for each animation; 0 turns all of them off.
    arena.SetAnimationTime(params.GetAnimationEffectsLength());
}

/// In the user's language.
void NameCubeSides(Arena& arena)
{
    // Position counts here: the text at each index goes to the cube face with the same index, so
    // the numbers can't be sorted.
    constexpr std::array<std::uint32_t, mmedia::vxViewCube::FaceCount> Texts{33, 100, 32, 98, 99, 34};
    mmedia::vxViewCube::Labels labels;
    std::ranges::transform(
        Texts, labels.begin(), [](std::uint32_t text) { return rovan::Messages::GetMsg(u"RovCommand", text); });
    arena.GetViewCube().SetFaceLabels(labels);
}

// Views are counted from 0, but their names from 1: view 0 is "1". The name is both what the user
// reads and the key by which the manager finds a view, so all callers must go through here.
misc::vxstring GetViewName(std::uint32_t view)
{
    return misc::vxstring(std::to_string(view + 1));
}

} // namespace

/// Hears when the views are drawn, and when the user turns from one to another.
class vxRovanOwnContextGraphRepresentation::ViewObserver final : public Manager::NotificationHandler
{
public:
    explicit ViewObserver(const vxRovanOwnContextGraphRepresentation& picture) : m_picture(picture) {}
    // Counts the views of the layout before the first is drawn. Outside such a frame the count is
    // 0, which marks an arena that is drawn alone.
    void OnBeforeViewsDraw() override { m_viewsToCome = m_picture.GetLayoutViews(m_picture.m_layout).size(); }
    void OnAfterViewsDraw() override { m_viewsToCome = 0; }
    /// Tables lie over the whole window: each view draws its part, and the last one, or one alone, all of them.
    void OnArenaDraw(Arena& arena) override
    {
        // Without this test an arena that is drawn alone would make the unsigned count wrap to a
        // huge number, and it would never draw the tables whole.
        if (m_viewsToCome > 0)
            --m_viewsToCome;
        // With three views the count goes 2, 1, 0 here: the first two keep to their own part, and
        // the third draws the tables over all.
        arena.SetKeepScissorForSheets(m_viewsToCome > 0);
        if (m_picture.m_showsViewNames)
            m_picture.PlaceViewName(arena);
    }
    void OnActiveArenaChanged(Arena&) override
    {
        if (IsTurning())
            m_picture.TellOfNextView();
    }
    void OnFocusedArenaChanged(Arena&) override
    {
        if (IsTurning())
            m_picture.TellOfNewView();
    }

private:
    // Silent while a layout is being built, since the focus then moves without the user, and while
    // a host has switched the marking off.
    [[nodiscard]] bool IsTurning() const noexcept { return m_picture.m_marksFocus && !m_picture.m_isDividing; }

    const vxRovanOwnContextGraphRepresentation& m_picture;
    std::size_t m_viewsToCome = 0; ///< in the frame that is being drawn
};

// The order matters. Arenas come first because the rest reaches for the one at index 0, then the
// container, which SetMultiViewLayout dereferences, then the default ratios that it applies. The
// observer is added last, so it hears nothing of the set-up. A layout number out of range ends as
// 0, the single view.
vxRovanOwnContextGraphRepresentation::vxRovanOwnContextGraphRepresentation(
    std::uint32_t window, const vxRovanStartUpParams& params, const vxRovanNotificationDispatcher& dispatcher)
    : MachinePicture(params, dispatcher),
      m_window(OpenWindow(window)),
      m_size(800, 600),
      m_isMultiView(params.IsMultiviewEnabled()),
      m_imageModule(params.GetResourceFileName())
{
    for (std::uint32_t view = 0; view < (m_isMultiView ? ViewCount : 1); ++view)
        AddArena(view, params);
    m_manager.SetViewGraphContainer(misc::MakeAutoPointer<mmedia::vxOpenGLViewGraphContainer>());
    for (Layout layout = 1; layout < rovan::ViewLayoutCount; ++layout)
        m_sliderPositions[layout] = rovan::GetDefaultRatios(layout);
    SetMultiViewLayout(m_isMultiView ? static_cast<Layout>(params.GetViewsLayout()) : 0);
    m_manager.AddNotificationHandler(misc::MakeAutoPointer<ViewObserver>(*this));
}

vxRovanOwnContextGraphRepresentation::~vxRovanOwnContextGraphRepresentation()
{
    // The handler from AcceptInput captures this picture, so it must not stay in a window that
    // lives longer.
    if (m_window != nullptr)
        m_window->SetHandler(nullptr); // whoever shares a view keeps its window, too
}

void vxRovanOwnContextGraphRepresentation::AcceptInput(rovan::PictureHost& host,
                                                       const misc::vxAutoPointer<misc::vxKeyMappingService>& keys)
{
    if (m_window == nullptr)
        return;
    // Every event holds the host while it is handled. The host is captured by reference and has to
    // outlive the handlers.
    const auto hold = [&host] { return host.Hold(); };
    // Must exist before the two handlers below are set, as both pass events to it without a test
    // for null.
    m_interactor = std::make_unique<mmedia::duZAPluginInteractor>(m_window, m_manager, keys, hold);
    AddMachineCommands(m_interactor->GetCommands(), host);
    m_window->SetHandler(
        [this, hold](const platform::WindowEvent& event)
        {
            const auto held = hold();
            HandleWindow(event);
        });
    m_spaceMouse = platform::SpaceMouse::Open(
        [this, hold](const platform::SpaceMouseEvent& event)
        {
            const auto held = hold();
            m_interactor->Handle(event);
        });
}

// Input goes straight to the interactor. Only a change of size or a request to paint is dealt with
// here, and it is answered with as little drawing as will do: the finished frame if that still
// fits, else a new one.
void vxRovanOwnContextGraphRepresentation::HandleWindow(const platform::WindowEvent& event)
{
    using enum platform::WindowEvent::Kind;
    if (event.kind != Resize && event.kind != Paint)
        return m_interactor->Handle(event);
    rovan::LogErrors(
        [&]
        {
            const Arena::Canvas canvas = m_arenas[0]->GetCanvas();
            const bool isSameSize = canvas->GetTarget().GetSize() == GetSceneSize();
            // Render does nothing while views are frozen, so a new size has to go to DrawViews
            // directly; otherwise the old frame would stay in a window that it no longer fits.
            if (AreViewsFrozen() && !isSameSize)
                DrawViews();
            else if (!IsImmediateUpdate() || (event.kind == Paint && isSameSize))
                canvas->Present(); // while changes wait, the last frame has to do
            else
                Render();
        });
}

void vxRovanOwnContextGraphRepresentation::OpenEngineWindow(const Engine& engine, const vxRovanStartUpParams& params,
                                                            const rovan::PictureHost& host,
                                                            const misc::vxAutoPointer<misc::vxKeyMappingService>& keys)
{
    if (m_window == nullptr)
        return;
    const std::shared_ptr<platform::ViewWindow> window = platform::ViewWindow::Open(m_size, u"Simulation engine");
    if (window == nullptr)
        return;
    // The number of scenes before AddScene is the index that the new one gets: 1 with a single
    // view, 4 with four. It therefore has to be read before the scene is added.
    DrawFromEngine(engine, GetMachines().size());
    m_engineWindow = std::make_unique<rovan::EngineWindow>(
        MakeArena(window, params), keys, [&host] { return host.Hold(); }, [this] { CloseEngineWindow(); });
    AddScene(m_engineWindow->GetArena(), params);
}

/// Not in the middle of a frame, where a handler may let the user work.
void vxRovanOwnContextGraphRepresentation::CloseEngineWindow()
{
    // The request is dropped, not put off: the window stays open and the user has to close it
    // again.
    if (m_isAnimating || IsDrawing() || m_engineWindow->GetArena().IsDrawing())
        return;
    // Relies on the engine's scene being the last one, which holds because the views add theirs in
    // the constructor. The arena goes only after its scene.
    RemoveLastScene();
    DrawFromEngine(nullptr);
    m_engineWindow.reset();
}

/// All share their meshes.
vxRovanOwnContextGraphRepresentation::Manager::Arena
vxRovanOwnContextGraphRepresentation::MakeArena(const Arena::Window& window, const vxRovanStartUpParams& params) const
{
    const auto arena = misc::MakeAutoPointer<Arena>(window);
    // Zero or less means no multisampling. The lower bound of 0 matters for the cast, since -1
    // would become more than four billion samples.
    const int samples = params.GetMultisample();
    arena->SetMultisampleRequested(samples > 0);
    arena->SetMultisampleCount(static_cast<std::uint32_t>(std::max(samples, 0)));
    // Still empty while the very first arena is made; that one starts its own cache and canvas.
    const Manager::Arena& first = m_arenas[0];
    if (first)
        arena->SetDisplayListCache(first->GetDisplayListCache());
    // Views in the same window share one canvas. The engine's window is another one, so its arena
    // gets null here and shares only the cache.
    arena->InitializeContextState(first && first->GetWindow() == window ? first->GetCanvas() : nullptr);
    ApplyArenaSettings(*arena, params);
    AddLights(*arena);
    NameCubeSides(*arena);
    arena->SetCamera(FirstCamera, false);
    return arena;
}

// Arena, arrows and scene must get the same index, because DrawViews pairs them by it. Arrows and
// scenes are appended, so views have to be added in ascending order from 0.
void vxRovanOwnContextGraphRepresentation::AddArena(std::uint32_t view, const vxRovanStartUpParams& params)
{
    const Manager::Arena arena = MakeArena(m_window, params);
    m_arenas[view] = arena;
    m_spindleArrows.emplace_back(*arena, m_imageModule);
    AddScene(*arena, params);
}

// Drawing

void vxRovanOwnContextGraphRepresentation::Render()
{
    // During an animation the loop in Animate draws the frames, and frozen views keep the one they
    // have.
    if (m_isAnimating || AreViewsFrozen())
        return;
    PrepareScenes();
    if (IsDrawing())
        return; // a handler asks for what is on its way
    // Has to come before the changes are settled, because it asks the machine whether there are
    // any. The frame after it shows the end of the fade, which the animation itself doesn't reach.
    DrawFades();
    DrawViews();
    for (rovan::MachineView& machine : GetMachines())
        machine.SettleChanges();
}

void vxRovanOwnContextGraphRepresentation::DrawViews()
{
    // Runs over the arrows and not over the machines, which may be one more: with four views and
    // the engine's window there are five machines but four sets of arrows.
    for (std::size_t view = 0; view < m_spindleArrows.size(); ++view)
        m_spindleArrows[view].Update(GetMachines()[view], GetDisplayWorkpieceSpindleDirection());
    // Only here do the views take on a new window size, so it must happen before they are drawn.
    FollowWindowSize();
    m_manager.DrawViews();
    // The engine's window isn't in the manager's tree and needs a call of its own.
    if (m_engineWindow != nullptr)
        m_engineWindow->Draw();
}

/// Nobody waits for what nobody sees.
/// @param step is told which part of the time has gone
template <class Step>
void vxRovanOwnContextGraphRepresentation::Animate(float speed, const Step& step)
{
    using Clock = std::chrono::steady_clock;
    // A greater speed shortens the time: 600 ms at a speed of 2.5 take 240 ms.
    const std::chrono::duration<float, std::milli> duration(static_cast<float>(m_arenas[0]->GetAnimationTime()) /
                                                            speed);
    const bool isBusy = m_isAnimating || IsDrawing(); // a handler asks for it
    // Leaves without a single step, so callers can't rely on the step having been called and must
    // set the final state themselves.
    if (isBusy || !IsImmediateUpdate() || AreViewsFrozen() || m_window == nullptr || m_window->GetSize().IsEmpty() ||
        duration.count() == 0)
        return;
    // As long as this is set, Render and further animations return at once, and the engine's
    // window can't be closed.
    const misc::ValueScope animating(m_isAnimating, true);
    const Clock::time_point start = Clock::now();
    // Begins at 0 and goes by the clock, so slow drawing means fewer steps, not a longer
    // animation. With 240 ms, a frame that ends after 60 ms makes the next step 0.25. It ends as
    // soon as the part reaches 1, so the step never gets 1 itself.
    for (float time = 0; time < 1; time = (Clock::now() - start) / duration)
    {
        PrepareScenes(); // a handler may have changed the machine
        step(time);
        DrawViews();
    }
    PrepareScenes();
}

void vxRovanOwnContextGraphRepresentation::DrawFades()
{
    constexpr float Speed = 2.5F; // a camera takes more time on its way
    rovan::MachineView& machine = GetMachines().front();
    // With several views changes appear at once, without a fade. The first machine is the one of
    // the only view.
    if (!m_isMultiView && machine.HasChanges())
        Animate(Speed, [&machine](float time) { machine.ShowChanges(time); });
}

bool vxRovanOwnContextGraphRepresentation::IsDrawing() const
{
    // Places for views that weren't made are empty and must be skipped. The arena of the engine's
    // window isn't covered, which is why CloseEngineWindow asks it separately.
    return std::ranges::any_of(m_arenas, [](const auto& arena) { return arena && arena->IsDrawing(); });
}

bool vxRovanOwnContextGraphRepresentation::AreViewsFrozen() const
{
    return std::ranges::any_of(m_arenas, [](const auto& arena) { return arena && arena->IsImageFrozen(); });
}

void vxRovanOwnContextGraphRepresentation::SetViewsFrozen(bool areFrozen)
{
    // Applies to freezing only; a release always goes on, or else views could stay frozen for
    // good.
    if (areFrozen && !IsImmediateUpdate() && !vxRovanUtilsForAutomation::IsAutomationEnabled())
        return;
    const bool wereFrozen = AreViewsFrozen();
    // Brings in the latest changes first, since the frame that stays has to show them. If changes
    // are to wait, they aren't taken over here either.
    if (areFrozen && !wereFrozen && IsImmediateUpdate())
        PrepareScenes();
    {
        // The views share this canvas, so the inner block makes them appear together rather than
        // one after another. It ends before the flush below, which draws anew.
        const platform::GlCanvas::PresentOnce presentOnce(*m_arenas[0]->GetCanvas());
        ForEachArena(
            [&](Arena& arena)
            {
                // Views outside the present layout are frozen as well, but are told that nobody
                // sees them.
                const bool isSeen = m_window != nullptr && m_manager.FindViewByArena(arena) != nullptr;
                arena.SetFrozenImage(areFrozen, isSeen);
            });
    }
    // Catches up on what happened meanwhile, but only after a real release, not when nothing was
    // frozen.
    if (!areFrozen && wereFrozen)
        FlushPendingObjectUpdates(false);
}

void vxRovanOwnContextGraphRepresentation::FollowWindowSize()
{
    const platform::PixelSize size = GetSceneSize();
    const platform::PixelSize before = m_manager.GetViewsSize();
    // An empty size, as of a minimised window, keeps the last one, so the views don't collapse and
    // their separators stay.
    if (size.IsEmpty() || size == before)
        return;
    ForEachArena([&](Arena& arena) { arena.Resize(size.width, size.height); });
    m_manager.SetViewsRectangle({0, 0, size.width, size.height});
    // The first real size is the first chance to place the separators. Later changes of size leave
    // them to the manager.
    if (before.IsEmpty())
        ApplySliderPositions();
}

void vxRovanOwnContextGraphRepresentation::SetSceneSize(const platform::PixelSize& size)
{
    // Never below 1 in either direction, so {0, -5} becomes {1, 1}; an empty size would be ignored
    // by FollowWindowSize. With a window its own size counts, and this one only serves the
    // engine's window.
    m_size = {std::max(size.width, 1), std::max(size.height, 1)};
    FollowWindowSize();
}

platform::PixelSize vxRovanOwnContextGraphRepresentation::GetSceneSize() const
{
    return m_window != nullptr ? m_window->GetSize() : m_size;
}

// Views

mmedia::vxOpenGLInteractiveArena& vxRovanOwnContextGraphRepresentation::GetFocusedArena() const
{
    const Manager::Arena focused = m_manager.GetFocusedArena();
    // Nothing may have the focus yet, as during construction; the first view then stands in, so
    // callers always get an arena.
    return focused ? *focused : *m_arenas[0];
}

std::uint32_t vxRovanOwnContextGraphRepresentation::GetAnimationLength() const
{
    return GetFocusedArena().GetAnimationTime();
}

std::uint32_t vxRovanOwnContextGraphRepresentation::GetFocusedView() const
{
    // A single view isn't reported as 0 but as NoView, so callers must not use the result as an
    // index without a test.
    return m_isMultiView ? GetNumber(GetFocusedArena()) : NoView;
}

std::uint32_t vxRovanOwnContextGraphRepresentation::GetDrawnView() const
{
    const auto drawn = std::ranges::find_if(m_arenas, [](const auto& arena) { return arena && arena->IsDrawing(); });
    return drawn != m_arenas.end() ? static_cast<std::uint32_t>(drawn - m_arenas.begin()) : GetFocusedView();
}

std::uint32_t vxRovanOwnContextGraphRepresentation::GetNumber(const Arena& arena) const
{
    // An arena that isn't among the views gives the number of places, one past the last valid
    // index.
    const auto found = std::ranges::find(m_arenas, &arena, [](const auto& each) { return each.Get(); });
    return static_cast<std::uint32_t>(found - m_arenas.begin());
}

void vxRovanOwnContextGraphRepresentation::FocusView(std::uint32_t view)
{
    if (m_isMultiView)
        m_manager.SetFocusedView(GetViewName(view));
}

void vxRovanOwnContextGraphRepresentation::FitAll()
{
    // Without this the view would be fitted to the extent from before the pending changes.
    PrepareScenes();
    GetFocusedArena().FitToScene(IsImmediateUpdate());
}

void vxRovanOwnContextGraphRepresentation::ResetViewsContent()
{
    PrepareScenes();
    // Stops at the first empty place, which is enough because views are filled from 0 without
    // gaps.
    for (std::uint32_t view = 0; view < ViewCount && m_arenas[view]; ++view)
        ResetView(*m_arenas[view], view);
    if (m_engineWindow != nullptr)
        ResetView(m_engineWindow->GetArena(), 0);
    FlushPendingObjectUpdates(false);
}

// Does the reset at once and works out the way backwards: it remembers each camera, resets the
// view, and then lets the camera travel from the old place to the new one. Nothing is drawn
// between, so the jump isn't seen.
void vxRovanOwnContextGraphRepresentation::ResetShownViews()
{
    PrepareScenes();
    std::vector<std::pair<Manager::Arena, mmedia::CameraWay>> ways;
    for (const std::uint32_t view : GetLayoutViews(m_layout))
    {
        const Manager::Arena& arena = m_arenas[view];
        const mmedia::vxOpenGLCamera before = arena->GetCamera();
        ResetView(*arena, view);
        // If the eye looked along the up direction, there would be no telling which way is up, and
        // no way could be found. Such views, and those with perspective, simply stand at their
        // goal.
        const bool isUpright = !cadcam::AreParallel(
            before.GetEyePosition() - before.GetCenter(), before.GetUpDirection(), std::numeric_limits<float>::min());
        if (before.IsOrthographic() && isUpright)
            ways.emplace_back(arena, mmedia::CameraWay(before, arena->GetCamera()));
    }
    Animate(1,
            [&ways](float time)
            {
                for (const auto& [arena, way] : ways)
                    arena->SetCamera(way.GetCamera(mmedia::GetEasedPart(time)), false);
            });
    // Needed since Animate stops short of 1, or may not run at all; without it views would stay
    // just before their goal, or at it only by chance.
    for (const auto& [arena, way] : ways)
        arena->SetCamera(way.GetCamera(1), false);
    FlushPendingObjectUpdates(false);
}

// The first vector points from the scene to the viewer, the second one up. They are at right
// angles: 1 * -1 + -1 * 1 + 1 * 2 = 0. Views 0 and 1 thus look from a corner above, 2 and 3
// straight down.
void vxRovanOwnContextGraphRepresentation::ResetView(Arena& arena, std::uint32_t view)
{
    using Point = mmedia::vxOpenGLCamera::Point;
    constexpr std::uint32_t IsometricViews = 2; // the others look from above
    if (view < IsometricViews)
        arena.LookAlongDirection(Point{1, -1, 1}, Point{-1, 1, 2}, false);
    else
        arena.LookAlongDirection(Point{0, 0, 1}, Point{0, 1, 0}, false);
    arena.FitToScene(false);
}

vxRovanGraphRepresentation::Box vxRovanOwnContextGraphRepresentation::GetSceneBoundingBox() const
{
    return GetFocusedArena().GetWorldBoundingBox();
}

// Beside the machine

void vxRovanOwnContextGraphRepresentation::ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles)
{
    MachinePicture::ShowTurningSpindles(spindles);
    // Only hands over the list; the arrows themselves follow in DrawViews.
    for (rovan::SpindleArrows& arrows : m_spindleArrows)
        arrows.Set(spindles);
}

void vxRovanOwnContextGraphRepresentation::AddCustomGraphic(const misc::vxstring& name, const CustomMesh& mesh,
                                                            const ImagePoints& points)
{
    static_cast<void>(*mesh); // or else each frame would fail
    static_cast<void>(*points);
    ForEachArena(
        [&](Arena& arena)
        {
            // Each arena gets a graphic of its own, while mesh and image points are the same
            // objects for all.
            const auto graphic = misc::MakeAutoPointer<mmedia::vxMeshGraphic>(mesh);
            graphic->SetTextureCoordinates(points);
            arena.AddTexturedObject(name, graphic);
        });
}

void vxRovanOwnContextGraphRepresentation::RemoveCustomGraphic(const misc::vxstring& name)
{
    ForEachArena([&](Arena& arena) { arena.RemoveTexturedObject(name); });
}

void vxRovanOwnContextGraphRepresentation::ClearCustomGraphics()
{
    ForEachArena([](Arena& arena) { arena.ClearTexturedObjects(); });
}

void vxRovanOwnContextGraphRepresentation::SetCustomGraphicTexture(const misc::vxstring& name,
                                                                   const misc::vxstring& image,
                                                                   const misc::vxstring& module)
{
    ForEachArena([&](Arena& arena) { arena.SetObjectTexture(name, image, module); });
}

void vxRovanOwnContextGraphRepresentation::SetCustomGraphicVisible(const misc::vxstring& name, bool isVisible)
{
    GetFocusedArena().ShowTexturedObject(name, isVisible);
}

void vxRovanOwnContextGraphRepresentation::SetCustomGraphicsVisible(bool areVisible)
{
    ForEachArena([&](Arena& arena) { arena.ShowTexturedObjects(areVisible); });
}

// Several views

mmedia::vxOpenGLViewGraphContainer::Root vxRovanOwnContextGraphRepresentation::MakeViewGraph(Layout layout) const
{
    using View = Manager::View;
    const auto make = [this](std::uint32_t view, bool showsSelection)
    {
        const auto made = misc::MakeAutoPointer<View>(m_arenas[view], GetViewName(view), showsSelection);
        // Draws one view alone when the manager asks for it. While changes wait, only a frozen
        // view may do so, as it shows no unfinished state.
        made->SetRedrawCallback(
            [this](Arena& arena)
            {
                const bool isWanted = IsImmediateUpdate() || arena.IsImageFrozen();
                if (isWanted && !m_isDividing) // or else each view that gets the focus is drawn
                    arena.Draw(true);
            });
        return made;
    };
    if (layout != 0)
        return rovan::MakeDividedViews(layout, [&](std::uint32_t view) { return make(view, m_marksFocus); });
    // Reads the focus from the manager, so it has to run while the old tree is still in place.
    // NoView, as from a picture with one view, becomes view 0.
    const std::uint32_t focused = GetFocusedView();
    return make(focused < ViewCount ? focused : 0, false);
}

void vxRovanOwnContextGraphRepresentation::SetMultiViewLayout(Layout layout)
{
    // An unknown layout, or any with only one arena, falls back to the single view, as the other
    // arenas would be empty.
    if (!m_isMultiView || layout >= rovan::ViewLayoutCount)
        layout = 0;
    // Silences the observer and the redraw callbacks while the focus moves about in the new tree.
    const misc::ValueScope dividing(m_isDividing, true);
    // Must come before the new root and before m_layout changes, or the old separators would be
    // lost or filed under the wrong layout.
    StoreSliderPositions();
    const Manager::Arena focused = m_manager.GetFocusedArena();
    const auto container = m_manager.GetViewGraphContainer();
    container->SetRoot(MakeViewGraph(layout));
    ForEachArena([](Arena& arena) { arena.SetFrameBorderShown(false); });
    m_manager.SetViewGraphContainer(container, focused);
    m_layout = layout;

    const platform::PixelSize size = GetSceneSize();
    m_manager.SetViewsRectangle({0, 0, size.width, size.height});
    // Ratios need a size to act on, so they follow the rectangle. If there is none yet,
    // FollowWindowSize applies them later.
    ApplySliderPositions();
}

std::vector<std::uint32_t> vxRovanOwnContextGraphRepresentation::GetLayoutViews(Layout layout) const
{
    if (layout != 0)
        return rovan::GetViewsOfLayout(layout);
    // Layout 0 has one view, the focused one, so the result is never empty here.
    return {m_isMultiView ? GetFocusedView() : 0};
}

void vxRovanOwnContextGraphRepresentation::SetViewsUpdateFlag(bool isOn)
{
    // Kept also in the single view, where the loop does nothing: the next call of MakeViewGraph
    // passes it to the new views.
    m_marksFocus = isOn;
    for (std::uint32_t number = 0; m_layout != 0 && number < ViewCount; ++number)
        if (Manager::View* const view = m_manager.FindView(GetViewName(number)))
        {
            view->SetUpdateFlag(isOn);
            // The focus may have moved while marking was off, so the frames are set afresh from
            // the selection.
            if (isOn)
                view->GetArena()->SetFrameBorderShown(view->IsSelected());
        }
}

/// Before the window has a size, no separator can stand where it is wanted.
void vxRovanOwnContextGraphRepresentation::StoreSliderPositions()
{
    if (m_isMultiView && !m_manager.GetViewsSize().IsEmpty())
        m_sliderPositions[m_layout] = rovan::GetRatios(*m_manager.GetViewGraphContainer());
}

void vxRovanOwnContextGraphRepresentation::ApplySliderPositions()
{
    rovan::SetRatios(*m_manager.GetViewGraphContainer(), m_sliderPositions[m_layout]);
}

void vxRovanOwnContextGraphRepresentation::SetMultiViewSliderPositions(const SliderPositions& positions)
{
    // Replaces the positions of all layouts, but only those of the present one take effect now;
    // the others wait until their layout is chosen.
    m_sliderPositions = positions;
    ApplySliderPositions();
}

vxRovanOwnContextGraphRepresentation::SliderPositions
vxRovanOwnContextGraphRepresentation::GetMultiViewSliderPositions()
{
    // The user may have dragged separators since they were last stored, so the present ones are
    // read first.
    StoreSliderPositions();
    return m_sliderPositions;
}

void vxRovanOwnContextGraphRepresentation::ResetMultiViewSliderPositions()
{
    m_sliderPositions[m_layout] = rovan::GetDefaultRatios(m_layout);
    ApplySliderPositions();
    // Forced, because moved separators aren't a change of the machine and might otherwise not be
    // drawn.
    FlushPendingObjectUpdates(true);
}

void vxRovanOwnContextGraphRepresentation::DisplayViewNames(bool areShown)
{
    if (!m_isMultiView)
        return;
    m_showsViewNames = areShown;
    // Clears the texts in both cases. If names are wanted, the observer puts them back as each
    // view is drawn; if not, they are gone with the next frame.
    ForEachArena([](Arena& arena) { arena.SetScreenTexts({}); });
    FlushPendingObjectUpdates(true);
}

/// Views change their size, also while a picture is saved.
void vxRovanOwnContextGraphRepresentation::PlaceViewName(Arena& arena) const
{
    mmedia::ScreenText name;
    // Worked out anew for each frame: a view of 400 by 300 has its name at 200, 150.
    name.x = static_cast<float>(arena.GetViewport().width) / 2;
    name.y = static_cast<float>(arena.GetViewport().height) / 2;
    name.color = misc::vxColor(50 / 255.0F, 50 / 255.0F, 50 / 255.0F);
    name.text = GetViewName(GetNumber(arena));
    name.isCentered = name.isLarge = name.isHighlighted = true;
    arena.SetScreenTexts({name});
}

std::optional<MachinePicture::Point>
vxRovanOwnContextGraphRepresentation::PickStockPoint(const cadcam::vxTPoint2d<double>& position)
{
    const Arena& arena = GetFocusedArena();
    const mmedia::ProjectionState state =
        mmedia::GetProjectionState(arena.GetCamera(), arena.GetViewport(), arena.GetSceneTransformation());
    // Positions count from the top of the window, OpenGL counts from the bottom: with a height of
    // 600, a y of 100 becomes 500.
    const auto getPoint = [&](double depth)
    { return Point(state.Unproject({position.x, arena.GetWindowSize().height - position.y, depth})); };
    // Depth 0 lies on the near plane and 1 on the far one, so the two points span the line under
    // the cursor along which the stock is searched.
    return PickStockPoint(getPoint(0), getPoint(1));
}
