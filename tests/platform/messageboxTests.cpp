#include <platform/messagebox.h>

#include <platform/MessageWindow.h>
#include <platform/screenmessagebox.h>

#include <tests/support/VirtualScreen.h>

#include <gmock/gmock.h>

#include <X11/keysym.h>
#include <chrono>
#include <cstdlib>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <vector>
#include <xcb/xcb.h>

namespace
{

using namespace platform;
using namespace std::chrono_literals;

template <class Reply>
std::unique_ptr<Reply, void (*)(void*)> Own(Reply* reply)
{
    return {reply, std::free};
}

/// Somebody in front of the screen, who sees one window.
class User
{
public:
    User() : m_connection(xcb_connect(nullptr, nullptr), xcb_disconnect) {}

    void WaitForWindow()
    {
        while (m_window == 0)
            m_window = FindWindow();
    }
    void WaitForEmptyScreen()
    {
        while (m_window != 0)
            m_window = FindWindow();
    }

    void Press(xcb_keysym_t key)
    {
        xcb_key_press_event_t event{};
        event.response_type = XCB_KEY_PRESS;
        event.detail = FindKey(key);
        Send(event);
    }

    void Mouse(std::uint8_t what, int x, int y)
    {
        xcb_button_press_event_t event{};
        event.response_type = what;
        event.detail = XCB_BUTTON_INDEX_1;
        event.event_x = static_cast<std::int16_t>(x);
        event.event_y = static_cast<std::int16_t>(y);
        Send(event);
    }

    void CloseWindow()
    {
        xcb_client_message_event_t event{};
        event.response_type = XCB_CLIENT_MESSAGE;
        event.format = 32;
        event.data.data32[0] = GetAtom("WM_DELETE_WINDOW");
        Send(event);
    }

    [[nodiscard]] auto GetSize() const
    {
        return Own(xcb_get_geometry_reply(Get(), xcb_get_geometry(Get(), m_window), nullptr));
    }

    [[nodiscard]] std::string GetCaption() const
    {
        const auto request = xcb_get_property(Get(), 0, m_window, GetAtom("_NET_WM_NAME"), XCB_ATOM_ANY, 0, 100);
        const auto name = Own(xcb_get_property_reply(Get(), request, nullptr));
        return {static_cast<const char*>(xcb_get_property_value(name.get())),
                static_cast<std::size_t>(xcb_get_property_value_length(name.get()))};
    }

private:
    [[nodiscard]] xcb_connection_t* Get() const { return m_connection.get(); }

    [[nodiscard]] xcb_window_t FindWindow() const
    {
        const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(Get())).data->root;
        const auto tree = Own(xcb_query_tree_reply(Get(), xcb_query_tree(Get(), root), nullptr));
        if (tree->children_len == 0)
            return 0;
        const xcb_window_t window = *xcb_query_tree_children(tree.get());
        const auto request = xcb_get_window_attributes(Get(), window);
        const auto state = Own(xcb_get_window_attributes_reply(Get(), request, nullptr));
        return state && state->map_state == XCB_MAP_STATE_VIEWABLE ? window : 0;
    }

    [[nodiscard]] xcb_atom_t GetAtom(const std::string& name) const
    {
        const auto request = xcb_intern_atom(Get(), 0, static_cast<std::uint16_t>(name.size()), name.c_str());
        return Own(xcb_intern_atom_reply(Get(), request, nullptr))->atom;
    }

    [[nodiscard]] xcb_keycode_t FindKey(xcb_keysym_t wanted) const
    {
        const xcb_setup_t& setup = *xcb_get_setup(Get());
        for (int code = setup.min_keycode; code <= setup.max_keycode; ++code)
        {
            const auto key = static_cast<xcb_keycode_t>(code);
            const auto mapping =
                Own(xcb_get_keyboard_mapping_reply(Get(), xcb_get_keyboard_mapping(Get(), key, 1), nullptr));
            if (*xcb_get_keyboard_mapping_keysyms(mapping.get()) == wanted)
                return key;
        }
        ADD_FAILURE() << "the keyboard has no key " << wanted;
        return 0;
    }

    template <class Event>
    void Send(const Event& event)
    {
        static_assert(sizeof(Event) == 32);
        xcb_send_event(Get(), 0, m_window, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&event));
        Own(xcb_get_input_focus_reply(Get(), xcb_get_input_focus(Get()), nullptr)); // the server has it when it answers
    }

    const std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> m_connection;
    xcb_window_t m_window = 0;
};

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
        auto box = std::async(std::launch::async, [type]
                              { return ShowMessageBox(u"Is \u00FCber 5 \u00B5m fine?\nReally?", u"\u00DCber", type); });
        m_user->WaitForWindow();
        return box;
    }

    tests::VirtualScreen m_screen;
    std::optional<User> m_user;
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
    User& user = *m_user;
    EXPECT_EQ(user.GetCaption(), "\u00DCber");
    const int yes = user.GetSize()->width / 2 - 40;
    const int no = yes + 80;
    const int y = user.GetSize()->height - 30;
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
