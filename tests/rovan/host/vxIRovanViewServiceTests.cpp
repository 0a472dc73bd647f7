#include <tests/rovan/host/Host.h>

#include <gtest/gtest.h>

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
    EXPECT_FALSE(view.IsGeometriesEnabled());
    view.EnableMachineFocus(false); // the flag says nothing
    EXPECT_FALSE(view.IsWorkAreaFocusEnabled());
    EXPECT_TRUE(view.IsGeometriesEnabled());
}
