#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/view/PictureHost.h>
#include <rovan/view/viewactions.h>
#include <rovan/view/viewlayout.h>

#include <mmedia/arena/cameramoves.h>
#include <mmedia/arena/vxServiceInitializationException.h>
#include <mmedia/drawing/ValueScope.h>
#include <mmedia/input/duZAPluginInteractor.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <algorithm>
#include <chrono>

using Arena = mmedia::vxOpenGLInteractiveArena;

namespace
{

/// @param number 0 for none
std::unique_ptr<platform::ViewWindow> OpenWindow(std::uint32_t number)
{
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

void ApplyParams(Arena& arena, const vxRovanStartUpParams& params)
{
    arena.SetSmoothingAngle(params.GetMeshSmoothAngle());
    arena.SetBgColor(params.GetBgColor());
    arena.SetBgGradient(params.GetBgGradient());
    arena.SetBgType(params.GetBgType());
    arena.SetBgImage(params.GetBgImage());
    arena.SetBgImagePos(params.GetBgImagePos());

    const auto& colors = params.GetCoordinateSystemColor();
    arena.SetCoordinateCrossColors({colors.at(0), colors.at(1), colors.at(2)});
    arena.ShowCompass(params.IsCoordinateSystemDisplayEnabled());
    arena.SetCoordinateSystemPosition(params.GetCoordinateSystemPosition());
    arena.ShowCube(params.IsCoordinateSystemCubeEnabled());
    arena.ShowRuler(params.IsReferenceRulerDisplayEnabled());
    arena.SetRulerPosition(params.GetReferenceRulerPosition());
    arena.ShowGrid(params.IsDynamicGridEnabled());
    arena.ShowGridAuto(params.IsDynamicGridAuto());
    arena.SetDynamicGridSpacing(params.GetDynamicGridSpacing());
    arena.SetScreenPositionForSimProgressEnabled(params.IsScreenPositionForSimProgressEnabled());
    arena.SetScreenPositionForSimProgress(params.GetScreenPositionForSimProgress());
    arena.SetGraphicsViewTextColor(params.GetGraphicsViewTextColor());
}

/// In the user's language.
void NameCubeSides(Arena& arena)
{
    constexpr std::array<std::uint32_t, mmedia::vxViewCube::FaceCount> Texts{33, 100, 32, 98, 99, 34};
    mmedia::vxViewCube::Labels labels;
    std::ranges::transform(
        Texts, labels.begin(), [](std::uint32_t text) { return rovan::Messages::GetMsg(u"RovCommand", text); });
    arena.GetViewCube().SetFaceLabels(labels);
}

misc::vxstring GetViewName(std::uint32_t view)
{
    return misc::vxstring(std::to_string(view + 1));
}

} // namespace

/// Hears when the user turns from one view to another.
class vxRovanOwnContextGraphRepresentation::ViewObserver final : public Manager::NotificationHandler
{
public:
    explicit ViewObserver(const vxRovanOwnContextGraphRepresentation& picture) : m_picture(picture) {}
    void OnActiveArenaChanged(Arena&) override
    {
        if (!m_picture.m_isDividing)
            m_picture.TellOfNextView();
    }
    void OnFocusedArenaChanged(Arena&) override
    {
        if (!m_picture.m_isDividing)
            m_picture.TellOfNewView();
    }

private:
    const vxRovanOwnContextGraphRepresentation& m_picture;
};

vxRovanOwnContextGraphRepresentation::vxRovanOwnContextGraphRepresentation(
    std::uint32_t window, const vxRovanStartUpParams& params, const vxRovanNotificationDispatcher& dispatcher)
    : MachinePicture(dispatcher),
      m_window(OpenWindow(window)),
      m_size(800, 600),
      m_isMultiView(params.IsMultiviewEnabled()),
      m_imageModule(params.GetResourceFileName())
{
    SetDisplayWorkpieceSpindleDirection(params.GetDisplayWorkpieceSpindleDirection());
    SetDisplayToolSpindleDirection(params.GetDisplayToolSpindleDirection());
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
    if (m_window != nullptr)
        m_window->SetHandler(nullptr); // whoever shares a view keeps its window, too
}

void vxRovanOwnContextGraphRepresentation::AcceptInput(rovan::PictureHost& host,
                                                       const misc::vxAutoPointer<misc::vxKeyMappingService>& keys)
{
    if (m_window == nullptr)
        return;
    const auto hold = [&host] { return host.Hold(); };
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

void vxRovanOwnContextGraphRepresentation::HandleWindow(const platform::WindowEvent& event)
{
    using enum platform::WindowEvent::Kind;
    if (event.kind != Resize && event.kind != Paint)
        return m_interactor->Handle(event);
    rovan::LogErrors(
        [&]
        {
            const Arena::Canvas canvas = m_arenas[0]->GetCanvas();
            if (event.kind == Paint && canvas->GetTarget().GetSize() == GetSceneSize())
                canvas->Present();
            else if (AreViewsFrozen())
                DrawViews();
            else
                Render();
        });
}

void vxRovanOwnContextGraphRepresentation::AddArena(std::uint32_t view, const vxRovanStartUpParams& params)
{
    const auto arena = misc::MakeAutoPointer<Arena>(m_window);
    const int samples = params.GetMultisample();
    arena->SetMultisampleRequested(samples > 0);
    arena->SetMultisampleCount(static_cast<std::uint32_t>(std::max(samples, 0)));
    if (view == 0)
        arena->InitializeContextState();
    else
    {
        arena->SetDisplayListCache(m_arenas[0]->GetDisplayListCache());
        arena->InitializeContextState(m_arenas[0]->GetCanvas());
    }
    ApplyParams(*arena, params);
    AddLights(*arena);
    NameCubeSides(*arena);
    arena->SetCamera(FirstCamera, false);
    m_arenas[view] = arena;
    m_spindleArrows.emplace_back(*arena, m_imageModule);
    AddScene(*arena);
}

// Drawing

void vxRovanOwnContextGraphRepresentation::Render()
{
    if (m_isFading || AreViewsFrozen())
        return;
    PrepareScenes();
    DrawFades();
    DrawViews();
    for (rovan::MachineView& machine : GetMachines())
        machine.SettleChanges();
}

void vxRovanOwnContextGraphRepresentation::DrawViews()
{
    for (std::size_t view = 0; view < m_spindleArrows.size(); ++view)
        m_spindleArrows[view].Update(GetMachines()[view], GetDisplayWorkpieceSpindleDirection());
    FollowWindowSize();
    m_manager.DrawViews();
}

/// Nobody waits for what nobody sees.
void vxRovanOwnContextGraphRepresentation::DrawFades()
{
    using Clock = std::chrono::steady_clock;
    constexpr float Speed = 2.5F; // a camera takes more time on its way
    const std::chrono::duration<float, std::milli> duration(static_cast<float>(m_arenas[0]->GetAnimationTime()) /
                                                            Speed);
    rovan::MachineView& machine = GetMachines().front();
    if (m_isMultiView || !IsImmediateUpdate() || m_window == nullptr || m_window->GetSize().IsEmpty() ||
        duration.count() == 0 || !machine.HasChanges())
        return;
    const mmedia::ValueScope fading(m_isFading, true);
    const Clock::time_point start = Clock::now();
    for (float time = 0; time < 1; time = (Clock::now() - start) / duration)
    {
        PrepareScenes(); // a handler may have changed the machine
        machine.ShowChanges(time);
        DrawViews();
    }
    PrepareScenes();
}

bool vxRovanOwnContextGraphRepresentation::AreViewsFrozen() const
{
    return std::ranges::any_of(m_arenas, [](const auto& arena) { return arena && arena->IsImageFrozen(); });
}

void vxRovanOwnContextGraphRepresentation::SetViewsFrozen(bool areFrozen)
{
    if (areFrozen && !IsImmediateUpdate())
        return;
    if (areFrozen && !AreViewsFrozen())
        PrepareScenes();
    ForEachArena([&](Arena& arena) { arena.SetFrozenImage(areFrozen, m_manager.FindViewByArena(arena) != nullptr); });
}

void vxRovanOwnContextGraphRepresentation::FollowWindowSize()
{
    const platform::PixelSize size = GetSceneSize();
    if (size.IsEmpty() || size == m_manager.GetViewsSize())
        return;
    ForEachArena([&](Arena& arena) { arena.Resize(size.width, size.height); });
    m_manager.SetViewsRectangle({0, 0, size.width, size.height});
}

void vxRovanOwnContextGraphRepresentation::SetSceneSize(const platform::PixelSize& size)
{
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
    return focused ? *focused : *m_arenas[0];
}

std::uint32_t vxRovanOwnContextGraphRepresentation::GetFocusedView() const
{
    if (!m_isMultiView)
        return NoView;
    const auto found = std::ranges::find(m_arenas, &GetFocusedArena(), [](const auto& arena) { return arena.Get(); });
    return static_cast<std::uint32_t>(found - m_arenas.begin());
}

void vxRovanOwnContextGraphRepresentation::FocusView(std::uint32_t view)
{
    if (m_isMultiView)
        m_manager.SetFocusedView(GetViewName(view));
}

void vxRovanOwnContextGraphRepresentation::FitAll()
{
    PrepareScenes();
    GetFocusedArena().FitToScene(IsImmediateUpdate());
}

void vxRovanOwnContextGraphRepresentation::ResetViewsContent()
{
    using Point = mmedia::vxOpenGLCamera::Point;
    constexpr std::size_t IsometricViews = 2; // the others look from above
    PrepareScenes();
    for (std::size_t view = 0; view < m_arenas.size() && m_arenas[view]; ++view)
    {
        if (view < IsometricViews)
            m_arenas[view]->LookAlongDirection(Point{1, -1, 1}, Point{-1, 1, 2}, false);
        else
            m_arenas[view]->LookAlongDirection(Point{0, 0, 1}, Point{0, 1, 0}, false);
        m_arenas[view]->FitToScene(false);
    }
    if (IsImmediateUpdate())
        Render();
}

vxRovanGraphRepresentation::Box vxRovanOwnContextGraphRepresentation::GetSceneBoundingBox() const
{
    return GetFocusedArena().GetWorldBoundingBox();
}

// Beside the machine

void vxRovanOwnContextGraphRepresentation::ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles)
{
    MachinePicture::ShowTurningSpindles(spindles);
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
        made->SetRedrawCallback(
            [this](Arena& arena)
            {
                if (IsImmediateUpdate()) // or else a view that gets the focus would be drawn at once
                    arena.Draw(true);
            });
        return made;
    };
    if (layout != 0)
        return rovan::MakeDividedViews(layout, [&](std::uint32_t view) { return make(view, true); });
    const std::uint32_t focused = GetFocusedView();
    return make(focused < ViewCount ? focused : 0, false);
}

void vxRovanOwnContextGraphRepresentation::SetMultiViewLayout(Layout layout)
{
    if (!m_isMultiView || layout >= rovan::ViewLayoutCount)
        layout = 0;
    const mmedia::ValueScope dividing(m_isDividing, true);
    StoreSliderPositions();
    const Manager::Arena focused = m_manager.GetFocusedArena();
    const auto container = m_manager.GetViewGraphContainer();
    container->SetRoot(MakeViewGraph(layout));
    m_manager.SetViewGraphContainer(container, focused);
    m_layout = layout;

    const platform::PixelSize size = GetSceneSize();
    m_manager.SetViewsRectangle({0, 0, std::max(size.width, 1), std::max(size.height, 1)});
    ForEachArena([](Arena& arena) { arena.SetFrameBorderShown(false); });
    ApplySliderPositions();
}

std::vector<std::uint32_t> vxRovanOwnContextGraphRepresentation::GetLayoutViews(Layout layout) const
{
    if (layout != 0 || !m_isMultiView)
        return m_isMultiView ? rovan::GetViewsOfLayout(layout) : std::vector<std::uint32_t>{};
    return {GetFocusedView()};
}

void vxRovanOwnContextGraphRepresentation::StoreSliderPositions()
{
    if (m_layout != 0)
        m_sliderPositions[m_layout] = rovan::GetRatios(*m_manager.GetViewGraphContainer());
}

void vxRovanOwnContextGraphRepresentation::ApplySliderPositions()
{
    rovan::SetRatios(*m_manager.GetViewGraphContainer(), m_sliderPositions[m_layout]);
}

void vxRovanOwnContextGraphRepresentation::SetMultiViewSliderPositions(const SliderPositions& positions)
{
    m_sliderPositions = positions;
    ApplySliderPositions();
}

vxRovanOwnContextGraphRepresentation::SliderPositions
vxRovanOwnContextGraphRepresentation::GetMultiViewSliderPositions()
{
    StoreSliderPositions();
    return m_sliderPositions;
}

void vxRovanOwnContextGraphRepresentation::ResetMultiViewSliderPositions()
{
    m_sliderPositions[m_layout] = rovan::GetDefaultRatios(m_layout);
    ApplySliderPositions();
    Render();
}

void vxRovanOwnContextGraphRepresentation::DisplayViewNames(bool areShown)
{
    if (!m_isMultiView)
        return;
    const misc::vxColor grey(50 / 255.0F, 50 / 255.0F, 50 / 255.0F);
    for (std::uint32_t view = 0; view < ViewCount; ++view)
    {
        const mmedia::ViewportRectangle& area = m_arenas[view]->GetViewport();
        mmedia::ScreenText name;
        name.x = static_cast<float>(area.width) / 2;
        name.y = static_cast<float>(area.height) / 2;
        name.color = grey;
        name.text = GetViewName(view);
        name.isCentered = name.isLarge = name.isHighlighted = true;
        m_arenas[view]->SetScreenTexts(areShown ? std::vector{name} : std::vector<mmedia::ScreenText>());
    }
    Render();
}

std::optional<MachinePicture::Point>
vxRovanOwnContextGraphRepresentation::PickStockPoint(const cadcam::vxTPoint2d<double>& position)
{
    const Arena& arena = GetFocusedArena();
    const mmedia::ProjectionState state =
        mmedia::GetProjectionState(arena.GetCamera(), arena.GetViewport(), arena.GetSceneTransformation());
    const auto getPoint = [&](double depth)
    { return Point(state.Unproject({position.x, arena.GetWindowSize().height - position.y, depth})); };
    return PickStockPoint(getPoint(0), getPoint(1));
}
