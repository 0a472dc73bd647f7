#include <platform/messagebox.h>

#include <platform/MessageWindow.h>
#include <platform/screenmessagebox.h>

#include <tests/support/ScreenUser.h>
#include <tests/support/VirtualScreen.h>

#include <gmock/gmock.h>

#include <X11/keysym.h>
#include <chrono>
#include <future>
#include <optional>
#include <thread>
#include <vector>
#include <xcb/xcb.h>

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
