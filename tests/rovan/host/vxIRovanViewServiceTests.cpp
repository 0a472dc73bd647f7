/*
 * Exercises the view service of a host: how the stock is shown, what the camera follows, which
 * views are refused, and how a film is captured. Each test builds a host of its own, so settings
 * don't pass from one to the next. Where a setter refuses its value, the test reads the state
 * again to see that it is as it was.
 */
#include <tests/rovan/host/Host.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <limits>

using namespace tests;

TEST(vxIRovanViewService, RemembersHowGroupsAreShown)
{
    using Group = vxIRovanViewService::ObjectGroupType;
    using State = vxIRovanViewService::ObjectGroupVisualState;
    const Host host;
    vxIRovanViewService& view = host.facade.GetViewService();
    EXPECT_TRUE(view.IsToolsEnabled());
    EXPECT_FALSE(view.IsToolsTransparent());

    const struct
    {
        bool isShown, isTransparent, isOpaque;
        State state;
    } cases[] = {
        {true, true, true, State::TransparentOpaque},
        {true, true, false, State::Transparent},
        {true, false, true, State::Opaque},
        {true, false, false, State::Visible},
        {false, true, true, State::Hidden},
    };
    // A hidden stock is Hidden whatever the other two flags say. With both flags set the state is
    // TransparentOpaque, a state of its own, so IsStockTransparent and IsStockOpaque both answer
    // no.
    for (const auto& [isShown, isTransparent, isOpaque, state] : cases)
    {
        view.EnableStock(isShown, isTransparent, isOpaque);
        EXPECT_EQ(view.GetObjectGroupVisualState(Group::Stock), state);
        EXPECT_EQ(view.IsStockEnabled(), isShown);
        EXPECT_EQ(view.IsStockTransparent(), state == State::Transparent);
        EXPECT_EQ(view.IsStockOpaque(), state == State::Opaque);
    }
}

TEST(vxIRovanViewService, FollowsOneThingAtATime)
{
    const Host host("mill3");
    vxIRovanViewService& view = host.facade.GetViewService();
    view.EnableToolFocus(true);
    view.EnableWorkAreaFocus(true);
    EXPECT_TRUE(view.IsWorkAreaFocusEnabled());
    EXPECT_FALSE(view.IsToolFocusEnabled());
    // The geometries count as disabled while the focus is on, and are back once it ends.
    EXPECT_FALSE(view.IsGeometriesEnabled());
    view.EnableMachineFocus(false); // the flag says nothing
    EXPECT_FALSE(view.IsWorkAreaFocusEnabled());
    EXPECT_TRUE(view.IsGeometriesEnabled());
}
TEST(vxIRovanViewService, LooksOnlyWhereItCan)
{
    const Host host("mill3");
    vxIRovanViewService& service = host.facade.GetViewService();
    service.SetSceneSize(300, 200);
    const vxRovanView before = service.GetCurrentView();
    const vxRovanView::Point center = before.GetSceneCenter();
    constexpr float nowhere = std::numeric_limits<float>::infinity();
    const struct
    {
        const char* name;
        vxRovanView::Point eye;
        vxRovanView::Point up;
    } views[] = {
        {"from above, with z upwards", center + vxRovanView::Point{0, 0, 100}, {0, 0, 1}},
        {"no up direction", before.GetViewPoint(), {}},
        {"from its centre", center, {0, 0, 1}},
        {"from nowhere", {nowhere, 0, 0}, {0, 0, 1}},
    };
    for (const auto& each : views)
    {
        // Starts from the accepted view each time, so that nothing but the eye and the up
        // direction of this case can be the reason for the refusal.
        vxRovanView view = before;
        view.SetViewPoint(each.eye);
        view.SetUpDirection(each.up);
        EXPECT_THROW(service.SetCurrentView(view), misc::vxException) << each.name;
        EXPECT_EQ(service.GetCurrentView().GetViewPoint(), before.GetViewPoint()) << each.name;
        EXPECT_EQ(service.GetCurrentView().GetUpDirection(), before.GetUpDirection()) << each.name;
    }
    EXPECT_NO_THROW(service.FitToScreen());
    EXPECT_THROW(service.SetPan({nowhere, 0}), misc::vxException);
    EXPECT_EQ(service.GetPan().x, 0);
}

TEST(vxIRovanViewService, RecordsFilms)
{
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "film.mp4";
    // An older film lies at the path. Its bytes must stay there while the capture goes on, and are
    // replaced when it ends.
    WriteBytes(file, "old");
    vxRovanStartUpParams params = WithoutChecks();
    params.SetMultiviewEnabled(true);
    Host host("mill3", params);
    vxIRovanViewService& view = host.facade.GetViewService();
    EXPECT_TRUE(vxIRovanViewService::GetMissingFilmLibraries().empty());
    view.SetSceneSize(200, 100);
    view.StartVideoCapture(file.string(), 25, 0xFFFFFFFF);
    EXPECT_TRUE(view.CaptureInProgress());
    view.FitToScreen();
    view.SetMultiViewLayout(vxIRovanViewService::FourViews);
    ASSERT_TRUE(view.FocusView(1)); // as a click does
    EXPECT_TRUE(view.CaptureInProgress());
    EXPECT_EQ(ReadBytes(file), "old");
    view.EndVideoCapture();
    EXPECT_FALSE(view.CaptureInProgress());
    // An MP4 file starts with a box that has its size in the first four bytes and its type in the
    // next four, so the type is read from offset 4.
    EXPECT_EQ(ReadBytes(file).substr(4, 4), "ftyp");
}
