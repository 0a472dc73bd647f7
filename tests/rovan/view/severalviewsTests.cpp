/*
 * Drives the service for several views with random actions and compares it after each one with
 * Views, a plain model of what it should hold. Act changes the service and the model together, and
 * Compare checks the layout, the focus and the focused view. At the end, Repeat builds a second
 * host straight from the final state and compares the pictures, which shows that the way to a
 * state leaves no trace in it. A separate test covers a handler that asks for rendering while
 * being told of it.
 */
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <cadcam/values/vectors.h>

#include <platform/GlContextScope.h>

#include <tests/rovan/host/FrameCounter.h>
#include <tests/rovan/host/Host.h>
#include <tests/support/HostWindow.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace
{

using Group = ObjectGroupType;
using State = ObjectGroupVisualState;
using Service = vxIRovanViewService;
using Update = Service::MultiViewUpdate;

constexpr int ViewCount = 4;
constexpr platform::PixelSize WindowSize{800, 600};

vxRovanStartUpParams MakeParams()
{
    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetMultiviewEnabled(true);
    return params;
}

/// All views and the bars between them.
platform::Image GetWholePicture(Service& service)
{
    service.RenderScene();
    const auto& picture = dynamic_cast<const vxRovanOwnContextGraphRepresentation&>(*service.GetGraphRepresentation());
    const auto canvas = picture.GetFocusedArena().GetCanvas();
    // The canvas can be read only while its context is current, which the scope keeps up until the
    // pixels are returned.
    const platform::GlContextScope context(canvas->GetContext());
    return canvas->GetTarget().ReadPixels();
}

/// What the views should be after all that was asked of them.
struct Views
{
    struct View
    {
        // A group that is missing here has never been set, and Compare takes it as visible.
        std::map<Group, State> groups;
        // Empty means that the view should still have its default camera, whose exact place the
        // model doesn't know. Compare then checks the direction and fills this in.
        std::optional<vxRovanView> camera;
        std::optional<vxRovanView> savedCamera;
    };

    std::array<View, ViewCount> views;
    int layout = 0;
    int focus = 0;
    // These are the ratios in use for the current layout, with one for each separator. The stored
    // ones below are those asked for by layout, and they may include some that don't fit the
    // window.
    std::vector<float> ratios;
    std::map<int, std::vector<float>> storedRatios{
        {1, {0.5F}}, {2, {0.5F}}, {3, {0.5F, 0.5F}}, {4, {0.5F, 0.5F, 0.5F}}};
    bool showsGrid = false;

    [[nodiscard]] View& GetFocused() { return views.at(static_cast<std::size_t>(focus)); }
    [[nodiscard]] std::vector<int> GetShown(int ofLayout) const
    {
        // Indexed by the layout. The single view is whichever has the focus, so it isn't
        // necessarily view 0, and layout 1 shows views 0 and 2 while layout 2 shows 0 and 1.
        const std::vector<std::vector<int>> all{{focus}, {0, 2}, {0, 1}, {0, 1, 2}, {0, 1, 2, 3}};
        return all.at(static_cast<std::size_t>(ofLayout));
    }
    [[nodiscard]] bool IsShown(int view) const { return std::ranges::count(GetShown(layout), view) != 0; }

    void Divide(int newLayout)
    {
        // Must come before the layout changes, since it files the ratios in use under the old
        // layout. A stored ratio that didn't fit is thereby lost on leaving.
        storedRatios[layout] = ratios;
        layout = newLayout;
        // Going from four views to three with the focus on view 3 moves it to view 0. Going to the
        // single view keeps the focus, because that layout shows the focused view.
        if (!IsShown(focus))
            focus = 0;
        const std::vector<std::size_t> separators{0, 1, 1, 2, 3};
        // The separators start in the middle, and ApplyRatios then moves those whose stored ratio
        // fits.
        ratios.assign(separators.at(static_cast<std::size_t>(layout)), 0.5F);
        ApplyRatios();
    }

    void ApplyRatios()
    {
        // The room that a separator needs on each side, and the length that it divides.
        const std::vector<std::vector<std::pair<int, int>>> rooms{
            {},
            {{100, WindowSize.height}},
            {{100, WindowSize.width}},
            {{200, WindowSize.width}, {100, WindowSize.height}},
            {{200, WindowSize.height}, {100, WindowSize.width}, {100, WindowSize.width}}};
        const std::vector<float>& wanted = storedRatios[layout];
        // The lengths can differ, as a layout without stored ratios gets an empty list from the
        // lookup above. The separators without a wish keep their ratio.
        for (std::size_t separator = 0; separator < std::min(wanted.size(), ratios.size()); ++separator)
        {
            const auto [room, length] = rooms.at(static_cast<std::size_t>(layout)).at(separator);
            const float ratio = wanted[separator];
            // The smaller side, less 5 pixels, has to offer the room. With a height of 600 in
            // layout 1, a ratio of 0.25 leaves 150 - 5 = 145 and is taken, while 0.125 leaves 75 -
            // 5 = 70, which is below 100. A ratio that doesn't fit is ignored and not moved to the
            // nearest limit.
            if (static_cast<int>(static_cast<float>(length) * std::min(ratio, 1 - ratio)) - 5 >= room)
                ratios[separator] = ratio;
        }
    }
};

class SeveralViewsTest : public testing::TestWithParam<std::uint32_t>
{
protected:
    void SetUp() override { Begin("mill3"); }
    // Replaces the host but leaves the model alone, which Repeat needs in order to set up the
    // second host from it. Animations have no length, so that the camera can be compared right
    // after each action.
    void Begin(const std::string& machine)
    {
        host.reset();
        host.emplace(machine, MakeParams(), window ? window->GetNumber() : 0);
        GetService().SetSceneSize(WindowSize.width, WindowSize.height);
        GetService().SetAnimationLength(0);
    }
    vxIRovanViewService& GetService() { return host->facade.GetViewService(); }
    void Repeat();

    // Gives 0 up to count - 1, so count must be at least 1.
    int Choose(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    float ChooseShare() { return std::uniform_real_distribution(0.0F, 1.0F)(random); }
    State ChooseState() { return static_cast<State>(Choose(5)); }
    Group ChooseGroup()
    {
        constexpr Group Groups[] = {
            Group::Geometries, Group::Tools, Group::Workpiece, Group::Fixture, Group::TailStock};
        return Groups[Choose(std::size(Groups))];
    }

    void ChangeLook()
    {
        // Group and state are drawn in statements of their own, which fixes their order. As
        // arguments of one call they could be drawn in either order, and the same seed would give
        // different runs.
        const Group group = ChooseGroup();
        const State state = ChooseState();
        GetService().SetObjectGroupVisualState(group, state);
        model.GetFocused().groups[group] = state;
    }
    void ChangeAllLooks();
    void ChangeCamera();
    void ChangeSliders();
    void LoadMachine();
    void Act();
    void Compare();

    // Parameters 2 and 3 run in a window, and 0 and 2 draw after each step, so the four parameters
    // cover each combination once.
    const bool isInWindow = GetParam() % 4 > 1;
    const std::optional<tests::VirtualScreen> screen =
        isInWindow ? std::optional<tests::VirtualScreen>(std::in_place) : std::nullopt;
    // The order of these members matters: the window needs the screen, and the host is given the
    // window's number. Being destroyed in reverse, the host goes before the window and the window
    // before the screen. Without a virtual screen this stays null, and the host gets 0 instead.
    const std::unique_ptr<tests::HostWindow> window =
        screen && screen->IsThere() ? std::make_unique<tests::HostWindow>(WindowSize.width, WindowSize.height)
                                    : nullptr;
    // Seeded with the parameter, so a failing run can be repeated with the same actions.
    std::mt19937 random{GetParam()};
    std::optional<tests::Host> host;
    Views model;
};

// Sets one look in several views through an Update, whose iteration makes each chosen view in turn
// the one that ordinary calls of the service reach.
void SeveralViewsTest::ChangeAllLooks()
{
    Service& service = GetService();
    constexpr int Masks[] = {Update::FocusedView, Update::ShownViews, Update::HiddenViews, Update::AllViews};
    const int choice = Choose(4);
    const std::vector<int> shown = model.GetShown(model.layout);
    // The choice has the same order as the masks above. The hidden views are all four without
    // those shown: with three views shown, only view 3 is left.
    std::vector<int> expected = choice == 0 ? std::vector{model.focus} : choice == 1 ? shown : std::vector{0, 1, 2, 3};
    if (choice == 2)
        std::erase_if(expected, [&](int view) { return std::ranges::count(shown, view) != 0; });
    const Group group = ChooseGroup();
    const State state = ChooseState();
    std::vector<int> visited;
    {
        // Multiplying a flag by 0 or 1 sets it at random. The braces end the update before
        // anything is checked, so what its destructor does is over by then.
        Update update(&service, Masks[choice] | Choose(2) * Update::Queued | Choose(2) * Update::WithoutFrames);
        for (auto view = update.begin(); view != update.end(); ++view)
        {
            visited.push_back(*view);
            service.SetObjectGroupVisualState(group, state);
            model.views.at(static_cast<std::size_t>(*view)).groups[group] = state;
        }
    }
    EXPECT_EQ(visited, expected);
    // Hidden views are reached by way of the four views and back, and the model has to follow.
    // Both changes file the ratios in use, so stored ones that didn't fit are replaced. The focus
    // must come out unchanged.
    if (choice > 1)
    {
        const int before = model.focus;
        const int layout = model.layout;
        model.Divide(4);
        model.Divide(layout);
        model.focus = before;
    }
}

void SeveralViewsTest::ChangeCamera()
{
    Service& service = GetService();
    Views::View& view = model.GetFocused();
    switch (Choose(5))
    {
    case 0:
        service.SaveViewerStateBeforePreview();
        view.savedCamera = service.GetCurrentView();
        break;
    case 1:
        service.RestoreViewerStateBeforePreview();
        // The exchange empties the saved camera, so restoring again without saving first must
        // change nothing.
        if (const auto saved = std::exchange(view.savedCamera, std::nullopt))
            view.camera = saved;
        break;
    case 2:
        service.FitToScreen();
        // The model can't work out the fitted camera, so it takes over the service's answer. Later
        // comparisons then show whether the view keeps it.
        view.camera = service.GetCurrentView();
        break;
    case 3:
        service.ResetViewsContent();
        // All shown views lose their camera, not only the focused one, while hidden views keep
        // theirs.
        for (const int shown : model.GetShown(model.layout))
            model.views.at(static_cast<std::size_t>(shown)).camera.reset();
        break;
    default:
        // The offset in y is fixed at 100, so the line of sight never runs along the up direction
        // (0, 0, 1).
        vxRovanView camera = service.GetCurrentView();
        camera.SetViewPoint(camera.GetSceneCenter() +
                            vxRovanView::Point{100 * ChooseShare(), 100, 100 * ChooseShare()});
        camera.SetUpDirection({0, 0, 1});
        service.SetCurrentView(camera);
        view.camera = camera;
    }
}

void SeveralViewsTest::ChangeSliders()
{
    Service& service = GetService();
    switch (Choose(3))
    {
    case 0:
        service.ResetMultiViewSliderPositions();
        // Layouts 1 and 2 have one separator, layout 3 has two and layout 4 has three. The single
        // view gets three here as well, which does no harm because ApplyRatios stops at the
        // shorter list.
        model.storedRatios[model.layout].assign(model.layout == 1 || model.layout == 2 ? 1
                                                : model.layout == 3                    ? 2
                                                                                       : 3,
                                                0.5F);
        break;
    case 1:
        // Layout 2 is left out on purpose of the comparison: its stored ratios vanish, and if it
        // is the current layout, its separator has to stay where it is.
        model.storedRatios = {
            {1, {ChooseShare()}}, {3, {ChooseShare()}}, {4, {ChooseShare(), ChooseShare(), ChooseShare()}}};
        {
            Service::SliderPositions positions;
            for (const auto& [layout, ratios] : model.storedRatios)
                positions[static_cast<Service::MultiViewLayout>(layout)].assign(ratios.begin(), ratios.end());
            service.SetMultiViewSliderPositions(positions);
        }
        break;
    default:
        // The service reports the ratios in use for the current layout, so the model files its own
        // first. Nothing else changes, hence the return without ApplyRatios.
        model.storedRatios[model.layout] = model.ratios;
        std::map<int, std::vector<float>> positions;
        for (const auto& [layout, ratios] : service.GetMultiViewSliderPositions())
            positions[layout].assign(ratios.begin(), ratios.end());
        EXPECT_EQ(positions, model.storedRatios);
        return;
    }
    model.ApplyRatios();
}

void SeveralViewsTest::LoadMachine()
{
    const bool isMill = host->facade.GetMachineFileName().View().find(u"mill3") != std::u16string_view::npos;
    host->facade.LoadMachineDefinition(tests::Host::GetMachineFile(isMill ? "trunnion5" : "mill3"), nullptr);
    // A new machine concerns hidden views too. Their geometries and tail stock become visible
    // again unless they were hidden, the other groups keep their state, and the cameras go back to
    // the default.
    for (Views::View& view : model.views)
    {
        for (const Group group : {Group::Geometries, Group::TailStock})
            if (State& state = view.groups.try_emplace(group, State::Visible).first->second; state != State::Hidden)
                state = State::Visible;
        view.camera.reset();
    }
}

void SeveralViewsTest::Act()
{
    Service& service = GetService();
    // The number of cases sets how often an action comes: focus 4 times in 16, layout 3 times, and
    // sliders, cameras and single looks twice each.
    switch (Choose(16))
    {
    case 0:
        return LoadMachine();
    case 1:
    case 2:
    case 3:
        // A draw of 5 does nothing. Asking for the layout already in use must change nothing
        // either, so the model isn't divided in that case.
        if (const int layout = Choose(6); layout < 5)
        {
            service.SetMultiViewLayout(static_cast<Service::MultiViewLayout>(layout));
            if (layout != model.layout)
                model.Divide(layout);
        }
        return;
    case 4:
    case 5:
    case 6:
    case 7:
    {
        // Gives -1 to 4, of which -1 and 4 don't exist. The service has to refuse these and also
        // the views that aren't shown, and keep its focus.
        const int view = Choose(6) - 1;
        EXPECT_EQ(service.FocusView(view), model.IsShown(view));
        if (model.IsShown(view))
            model.focus = view;
        return;
    }
    case 8:
        model.showsGrid = Choose(2) != 0;
        return service.ShowGrid(model.showsGrid);
    case 9:
        return ChangeAllLooks();
    case 10:
    case 11:
        return ChangeSliders();
    case 12:
    case 13:
        return ChangeCamera();
    default:
        return ChangeLook();
    }
}

void SeveralViewsTest::Compare()
{
    Service& service = GetService();
    // Layout and focus are asserted, because the rest is compared with the model of the focused
    // view and would mean nothing for another one.
    ASSERT_EQ(service.GetMultiViewLayout(), model.layout);
    ASSERT_EQ(service.GetFocusedView(), model.focus);
    EXPECT_EQ(service.IsShowGrid(), model.showsGrid);
    Views::View& view = model.GetFocused();
    for (const Group group : {Group::Geometries, Group::Tools, Group::Workpiece, Group::Fixture, Group::TailStock})
        EXPECT_EQ(service.GetObjectGroupVisualState(group),
                  view.groups.try_emplace(group, State::Visible).first->second);
    const vxRovanView camera = service.GetCurrentView();
    const auto direction = cadcam::GetNormalized(camera.GetViewPoint() - camera.GetSceneCenter());
    if (!view.camera)
    {
        // Views 0 and 1 look by default from (1, -1, 1), and views 2 and 3 from straight above.
        // Only directions are compared, since the distance isn't known to the model.
        const auto expected =
            cadcam::GetNormalized(model.focus < 2 ? vxRovanView::Point{1, -1, 1} : vxRovanView::Point{0, 0, 1});
        EXPECT_LT(GetLength(direction - expected), 1e-4);
        // From now on the view has to keep exactly this camera until an action changes it.
        view.camera = camera;
    }
    EXPECT_EQ(camera.GetViewPoint(), view.camera->GetViewPoint());
    EXPECT_EQ(camera.GetSceneCenter(), view.camera->GetSceneCenter());
    EXPECT_EQ(camera.GetUpDirection(), view.camera->GetUpDirection());
}

/// Another picture that was told only how it is to be in the end.
void SeveralViewsTest::Repeat()
{
    // Taken before the loop below, which moves the focus.
    const platform::Image expected = GetWholePicture(GetService());
    std::map<int, vxRovanView> cameras;
    const int focus = model.focus;
    for (const int view : model.GetShown(model.layout))
    {
        GetService().FocusView(view);
        // The cameras come from the service, as the model may not know that of a view that hasn't
        // had the focus yet.
        cameras[view] = GetService().GetCurrentView();
    }
    // Has to be read before Begin, which replaces the host.
    const bool isMill = host->facade.GetMachineFileName().View().find(u"mill3") != std::u16string_view::npos;
    Begin(isMill ? "mill3" : "trunnion5");
    Service& service = GetService();
    service.ShowGrid(model.showsGrid);
    // Passes only the ratios in use, not those that were asked for and didn't fit.
    service.SetMultiViewSliderPositions(
        {{static_cast<Service::MultiViewLayout>(model.layout), {model.ratios.begin(), model.ratios.end()}}});
    // A single view can't pass the focus to another one, so the focus is set while all four are
    // shown. The other layouts get theirs at the end.
    service.SetMultiViewLayout(Service::FourViews);
    if (model.layout == 0)
        service.FocusView(focus);
    service.SetMultiViewLayout(static_cast<Service::MultiViewLayout>(model.layout));
    for (const auto& [view, camera] : cameras)
    {
        service.FocusView(view);
        service.SetCurrentView(camera);
        for (const auto& [group, state] : model.views.at(static_cast<std::size_t>(view)).groups)
            service.SetObjectGroupVisualState(group, state);
    }
    service.FocusView(focus);
    const platform::Image picture = GetWholePicture(service);
    std::size_t different = 0;
    ASSERT_EQ(picture.pixels.size(), expected.pixels.size());
    // A byte counts as different when it is off by more than 8, and up to a hundredth of them may
    // be. The bytes are promoted to int, so the subtraction can go below zero.
    for (std::size_t i = 0; i < picture.pixels.size(); ++i)
        different += std::abs(picture.pixels[i] - expected.pixels[i]) > 8;
    EXPECT_LE(different, picture.pixels.size() / 100);
}

TEST_P(SeveralViewsTest, EachKeepsWhatItWasTold)
{
    const bool isDrawn = GetParam() % 2 == 0;
    const auto frames = misc::MakeAutoPointer<tests::FrameCounter>();
    host->facade.RegisterNotificationHandler(frames);
    host->facade.SetAutomaticRenderingScene(isDrawn, false, false);
    // Runs with drawing have 20 steps and the others 100. The loop stops at the first failure, as
    // the service and the model would no longer agree afterwards.
    for (int step = 0; step < (isDrawn ? 20 : 100) && !HasFailure(); ++step)
    {
        SCOPED_TRACE(step);
        Act();
        Compare();
        // With automatic rendering off, none of the actions may cause a frame.
        EXPECT_TRUE(isDrawn || frames->count == 0);
    }
    host->facade.SetAutomaticRenderingScene(true, false, false);
    Repeat();
}

/// Each of the four would draw the others, and each of those the rest.
TEST(SeveralViews, AreDrawnOnceWhenAHandlerAsksAgain)
{
    struct Drawer final : vxRovanPluginNotificationHandler
    {
        explicit Drawer(vxIRovanViewService& drawn) : view(drawn) {}
        void OnRender() override
        {
            ++count;
            // Asks for a rendering from within one. If that were carried out, it would call this
            // method again, and so on without end.
            view.RenderScene();
        }
        vxIRovanViewService& view;
        int count = 0;
    };
    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetMultiviewEnabled(true);
    const tests::Host host("mill3", params);
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(200, 150);
    view.SetMultiViewLayout(vxIRovanViewService::FourViews);
    const auto drawer = misc::MakeAutoPointer<Drawer>(view);
    host.facade.RegisterNotificationHandler(drawer);
    view.RenderScene();
    // One call for each of the four views, and none for the nested requests.
    EXPECT_EQ(drawer->count, 4);
}

// The upper end is excluded, so the seeds are 0 to 3, one for each combination of window and
// drawing.
INSTANTIATE_TEST_SUITE_P(Random, SeveralViewsTest, testing::Range(0U, 4U));

} // namespace
