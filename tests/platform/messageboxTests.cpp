#include <platform/messagebox.h>

#include <platform/MessageWindow.h>
#include <platform/ScreenWindow.h>
#include <platform/screenmessagebox.h>

#include <tests/support/ScreenUser.h>
#include <tests/support/VirtualScreen.h>

#include <gmock/gmock.h>

#include <X11/keysym.h>
#include <chrono>
#include <cstdlib>
#include <future>
#include <memory>
#include <optional>
#include <span>
#include <thread>
#include <vector>
#include <xcb/xcb.h>

#include <unistd.h>

namespace
{

using namespace platform;
using namespace std::chrono_literals;

class MessageBoxOnScreen : public testing::Test
{
protected:
    void SetUp() override
    {
        if (!m_screen.IsThere())
            GTEST_SKIP() << "needs Xvfb";
        m_user.emplace();
    }

    /// Comes back when the box can be seen.
    std::future<int> Show(std::uint32_t type)
    {
        m_user->WaitForEmptyScreen();
        auto box =
            std::async(std::launch::async,
                       [type] { return ShowMessageBox(u"Is \u00FCber 5 \u00B5m fine?\nReally?", u"\u00DCber", type); });
        m_user->WaitForWindow();
        return box;
    }

    tests::VirtualScreen m_screen;
    std::optional<tests::ScreenUser> m_user;
};

TEST_F(MessageBoxOnScreen, AnswersToKeys)
{
    const struct
    {
        std::uint32_t type;
        std::vector<xcb_keysym_t> keys;
        int answer;
    } cases[] = {
        {ButtonsOk, {XK_Return}, AnswerOk},
        {ButtonsOk, {XK_Escape}, AnswerOk},
        {ButtonsOkCancel, {XK_a, XK_Return}, AnswerOk},
        {ButtonsOkCancel, {XK_Escape}, AnswerCancel},
        {ButtonsAbortRetryIgnore, {XK_Tab, XK_Return}, AnswerRetry},
        {ButtonsAbortRetryIgnore, {XK_Escape}, AnswerAbort},
        {ButtonsYesNoCancel, {XK_Left, XK_Return}, AnswerCancel},
        {ButtonsYesNo, {XK_Escape}, AnswerNo},
        {ButtonsYesNo | 0x100, {XK_Return}, AnswerNo}, // the second button is the default
        {ButtonsRetryCancel | 0x30, {XK_Right, XK_Tab, XK_Return}, AnswerRetry},
        {ButtonsCancelTryContinue | 0x200, {XK_Return}, AnswerContinue},
        {ButtonsCancelTryContinue, {XK_Down, XK_Return}, AnswerTryAgain},
    };
    for (const auto& [type, keys, answer] : cases)
    {
        SCOPED_TRACE(testing::Message() << "type " << type << ", answer " << answer);
        auto box = Show(type);
        for (const xcb_keysym_t key : keys)
            m_user->Press(key);
        EXPECT_EQ(box.get(), answer);
    }
}

TEST_F(MessageBoxOnScreen, AnswersToTheMouse)
{
    auto box = Show(ButtonsYesNo);
    tests::ScreenUser& user = *m_user;
    EXPECT_EQ(user.GetCaption(), "\u00DCber");
    const int yes = user.GetWidth() / 2 - 40;
    const int no = yes + 80;
    const int y = user.GetHeight() - 30;
    user.Mouse(XCB_BUTTON_PRESS, yes, y);
    user.Mouse(XCB_BUTTON_RELEASE, no, y);
    user.Mouse(XCB_BUTTON_PRESS, yes, 2);
    user.Mouse(XCB_BUTTON_RELEASE, yes, 2);
    EXPECT_EQ(box.wait_for(50ms), std::future_status::timeout) << "no button was both pressed and released";
    user.Mouse(XCB_BUTTON_PRESS, yes, y);
    user.Mouse(XCB_BUTTON_RELEASE, yes, y);
    EXPECT_EQ(box.get(), AnswerYes);
}

TEST_F(MessageBoxOnScreen, StandsOverTheMainWindow)
{
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> host(xcb_connect(nullptr, nullptr),
                                                                            &xcb_disconnect);
    const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(host.get())).data;
    const auto getAtom = [&](std::string_view name)
    {
        const auto request = xcb_intern_atom(host.get(), 0, static_cast<std::uint16_t>(name.size()), name.data());
        const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
            xcb_intern_atom_reply(host.get(), request, nullptr), &std::free);
        return reply->atom;
    };
    const auto open = [&](std::int16_t x, pid_t process)
    {
        const xcb_window_t window = xcb_generate_id(host.get());
        xcb_create_window(host.get(), 0, window, screen.root, x, 0, 600, 400, 0, 1, 0, 0, nullptr);
        xcb_change_property(host.get(), 0, window, getAtom("_NET_WM_PID"), XCB_ATOM_CARDINAL, 32, 1, &process);
        return window;
    };
    const xcb_window_t windows[] = {open(0, getpid()), open(0, getpid() + 1), open(300, getpid()), open(0, getpid())};
    for (const xcb_window_t window : std::span(windows).subspan(1)) // nobody sees the first
        xcb_map_window(host.get(), window);
    xcb_flush(host.get());

    const auto window = ScreenWindow::Open();
    window->Show(100, 50, u"");
    const auto event = window->WaitForEvent();
    ASSERT_TRUE(event);
    const auto request = xcb_query_tree(host.get(), screen.root);
    const std::unique_ptr<xcb_query_tree_reply_t, decltype(&std::free)> tree(
        xcb_query_tree_reply(host.get(), request, nullptr), &std::free);
    const xcb_window_t shown = xcb_query_tree_children(tree.get())[tree->children_len - 1];
    const std::unique_ptr<xcb_get_geometry_reply_t, decltype(&std::free)> place(
        xcb_get_geometry_reply(host.get(), xcb_get_geometry(host.get(), shown), nullptr), &std::free);
    EXPECT_EQ(place->x, 300 + (600 - 100) / 2);
    EXPECT_EQ(place->y, (400 - 50) / 2);
    const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> owner(
        xcb_get_property_reply(host.get(),
                               xcb_get_property(host.get(), 0, shown, XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW, 0, 1),
                               nullptr),
        &std::free);
    EXPECT_EQ(*static_cast<const xcb_window_t*>(xcb_get_property_value(owner.get())), windows[2]);
}

TEST_F(MessageBoxOnScreen, RefusesWhenItsWindowIsClosed)
{
    auto box = Show(ButtonsYesNo);
    m_user->CloseWindow();
    EXPECT_EQ(box.get(), AnswerNo);
}

TEST_F(MessageBoxOnScreen, RefusesWhenTheScreenGoes)
{
    auto box = Show(ButtonsYesNoCancel);
    m_screen.Stop();
    EXPECT_EQ(box.get(), AnswerCancel);
    EXPECT_EQ(ShowMessageBox(u"text", u"caption", ButtonsYesNo), AnswerNo) << "no screen at all";
}

TEST_F(MessageBoxOnScreen, LetsItsThreadAnswerOthers)
{
    const MessageWindow window([](const Message& message) { return message.number; });
    std::optional<std::int64_t> answer;
    std::thread other(
        [&]
        {
            m_user->WaitForWindow();
            answer = window.GetHandle().Send({7});
            m_user->Press(XK_Return);
        });
    EXPECT_EQ(ShowMessageBox(u"", u"", ButtonsOkCancel), AnswerOk);
    other.join();
    EXPECT_EQ(answer, 7);
}

TEST(messagebox, RefusesWithoutAScreen)
{
    EXPECT_EQ(ShowMessageBox(u"text", u"caption", ButtonsYesNo), AnswerNo);
    EXPECT_EQ(ShowMessageBox(u"text", u"caption", ButtonsOk), AnswerOk);
}

TEST(WrapText, BreaksAtLineEndsBlanksOrAnywhere)
{
    using testing::ElementsAre;
    EXPECT_THAT(WrapText(u"", 5), ElementsAre(u""));
    EXPECT_THAT(WrapText(u"one\r\n\ntwo\n", 5), ElementsAre(u"one", u"", u"two", u""));
    EXPECT_THAT(WrapText(u"one two three", 7), ElementsAre(u"one two", u"three"));
    EXPECT_THAT(WrapText(u"12345 1234567 1", 5), ElementsAre(u"12345", u"12345", u"67 1"));
}

} // namespace
