/*
 * Opens view windows on a virtual screen, most of them inside a host window, plays mouse and keys
 * through the host, and checks the events that arrive and the pixels that show. The window and its
 * host reach the server separately, so a test calls WaitForServer before the host acts on
 * something the window has asked for. The fixture's handler collects events in m_events while
 * HandleMessages runs, and tests clear that list when earlier events would count.
 */
#include <platform/ViewWindow.h>

#include <platform/GlCanvas.h>
#include <platform/GlContextScope.h>
#include <platform/messages.h>

#include <tests/support/HostWindow.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <X11/keysym.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <optional>
#include <thread>
#include <vector>
#include <xcb/xcb.h>

#include <GL/gl.h>

namespace
{

using namespace platform;
using tests::HostWindow;
using namespace std::chrono_literals;
using Kind = WindowEvent::Kind;

/// Until the server has done what the window wants: it may also serve the host before.
void WaitForServer(const ViewWindow& window)
{
    // The server takes a client's requests in order, so its answer about the size means that the
    // earlier ones are done. This doesn't suit a window that has closed, as its size is empty.
    EXPECT_FALSE(window.GetSize().IsEmpty());
}

class ViewWindowTest : public testing::Test
{
protected:
    void SetUp() override
    {
        if (!m_screen.IsThere())
            GTEST_SKIP() << "needs Xvfb";
        m_host = std::make_unique<HostWindow>();
        m_window = ViewWindow::OpenInside(m_host->GetNumber());
        ASSERT_TRUE(m_window);
        m_window->SetHandler([this](const WindowEvent& event) { m_events.push_back(event); });
        // The first Paint marks the window as shown. Everything up to it is dropped, so a test
        // sees just what it causes itself.
        EXPECT_TRUE(HandleUntil(Kind::Paint));
        m_events.clear();
    }

    /// False when it doesn't come.
    bool HandleUntil(Kind kind)
    {
        const auto isThere = [&] { return std::ranges::find(m_events, kind, &WindowEvent::kind) != m_events.end(); };
        // Events collected before the call count too. The five seconds are for each wait, not for
        // the whole loop.
        while (!isThere() && WaitForMessages(5s))
            HandleMessages();
        return isThere();
    }
    [[nodiscard]] std::vector<Kind> GetKinds() const
    {
        std::vector<Kind> kinds;
        std::ranges::transform(m_events, std::back_inserter(kinds), &WindowEvent::kind);
        return kinds;
    }

    tests::VirtualScreen m_screen;
    std::unique_ptr<HostWindow> m_host;
    std::unique_ptr<ViewWindow> m_window;
    std::vector<WindowEvent> m_events;
};

void Draw(GlCanvas& canvas)
{
    const GlContextScope scope(canvas.GetContext());
    ASSERT_TRUE(canvas.Begin());
    glClearColor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    const PixelSize size = canvas.GetSize();
    glViewport(0, 0, size.width, size.height);
    // 0.4 of 255 is 102, so the host shows this as 0xFF6600.
    glColor3f(1, 0.4F, 0);
    glRectf(-1, 0, 0, 1); // the upper left quarter
    canvas.Present();
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    WaitForServer(*canvas.GetWindow());
}

// Each size is drawn anew: orange at the upper left, blue at the bottom and at the right edge.
// Once the host has closed, the canvas is empty, Begin refuses and Present may still be called.
TEST_F(ViewWindowTest, ShowsWhatWasDrawn)
{
    GlCanvas canvas(std::move(m_window), 4);
    for (const std::int16_t width : {std::int16_t{100}, std::int16_t{77}})
    {
        m_host->Resize(static_cast<std::uint32_t>(width), 80);
        Draw(canvas);
        EXPECT_EQ(canvas.GetTarget().GetSize(), (PixelSize{width, 80}));
        const GlContextScope scope(canvas.GetContext());
        EXPECT_EQ(canvas.GetTarget().ReadPixels().pixels[1], 0x66) << "it stays readable";
        EXPECT_EQ(m_host->GetColor(1, 1), 0xFF6600U);
        EXPECT_EQ(m_host->GetColor(1, 78), 0x0000FFU);
        EXPECT_EQ(m_host->GetColor(static_cast<std::int16_t>(width - 1), 1), 0x0000FFU);
    }
    m_host->CloseWindow();
    const GlContextScope scope(canvas.GetContext());
    EXPECT_TRUE(canvas.GetSize().IsEmpty());
    EXPECT_FALSE(canvas.Begin());
    canvas.Present();
}

TEST_F(ViewWindowTest, ShowsWhatSeveralViewsDrawAtOnce)
{
    GlCanvas canvas(std::move(m_window));
    Draw(canvas);
    {
        // Holds back what Present would show until this scope ends, so the host still has the old
        // orange inside it and turns green after it.
        const GlCanvas::PresentOnce once(canvas);
        const GlContextScope scope(canvas.GetContext());
        ASSERT_TRUE(canvas.Begin());
        glClearColor(0, 1, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        canvas.Present();
        WaitForServer(*canvas.GetWindow());
        EXPECT_EQ(m_host->GetColor(1, 1), 0xFF6600U);
    }
    WaitForServer(*canvas.GetWindow());
    EXPECT_EQ(m_host->GetColor(1, 1), 0x00FF00U);
}

TEST(ViewWindow, ShowsPicturesOnAScreenThatSharesNoMemory)
{
    // Names the extension that the screen must do without, so pictures have to travel inside
    // requests.
    const tests::VirtualScreen screen("MIT-SHM");
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    const HostWindow host;
    host.Resize(3000, 1500); // more than fits into one request
    GlCanvas canvas(ViewWindow::OpenInside(host.GetNumber()));
    Draw(canvas);
    EXPECT_EQ(host.GetColor(1, 1), 0xFF6600U);
    host.MoveUp(1000); // only what is on the screen can be seen
    Draw(canvas);
    EXPECT_EQ(host.GetColor(1, 1499), 0x0000FFU);
}

TEST_F(ViewWindowTest, TellsWhatTheMouseDoes)
{
    m_host->Do(XCB_MOTION_NOTIFY, 0, 35, 27);
    // The second press close to the first becomes a double click, the third a plain press again.
    // Button 5 is the wheel; its release gives no event.
    for (const std::uint8_t button : std::initializer_list<std::uint8_t>{3, 3, 3, 5})
    {
        m_host->Do(XCB_BUTTON_PRESS, button);
        m_host->Do(XCB_BUTTON_RELEASE, button);
    }
    EXPECT_TRUE(HandleUntil(Kind::Wheel));

    EXPECT_EQ(GetKinds(),
              (std::vector{Kind::Move,
                           Kind::Press,
                           Kind::Release,
                           Kind::DoubleClick,
                           Kind::Release,
                           Kind::Press,
                           Kind::Release,
                           Kind::Wheel}));
    // The window stands at 30, 20 on the screen, so 35 - 30 = 5 and 27 - 20 = 7.
    EXPECT_EQ(m_events[0].position, (PixelPoint{5, 7}));
    EXPECT_EQ(m_events[3].button, MouseButton::Right);
    EXPECT_EQ(m_events[7].wheel, -120);
    EXPECT_EQ(m_window->GetCursorPosition(), (PixelPoint{5, 7}));
    EXPECT_EQ(m_window->GetPosition(), (PixelPoint{30, 20}));
    EXPECT_TRUE(m_host->HasHeardOf(XCB_MOTION_NOTIFY));
}

TEST_F(ViewWindowTest, GetsAMouseThatItHasCapturedFromOutside)
{
    m_window->CaptureMouse(CursorShape::Cross);
    m_host->Do(XCB_MOTION_NOTIFY, 0, 10, 200);
    ASSERT_TRUE(HandleUntil(Kind::Move));
    // Captured positions may lie outside the window: 10 - 30 = -20 and 200 - 20 = 180.
    EXPECT_EQ(m_events.back().position, (PixelPoint{-20, 180}));
    m_window->ReleaseMouse();
    WaitForServer(*m_window);
    m_events.clear();
    m_host->Do(XCB_MOTION_NOTIFY, 0, 12, 200);
    HandleMessages();
    EXPECT_TRUE(m_events.empty());
}

// The menu gets the release of the right button, so the window isn't told of it. At the next press
// it has to notice that the button is up and tell of the release first, or its user would believe
// the button still held.
TEST_F(ViewWindowTest, TellsOfAReleaseThatWentElsewhere)
{
    const HostWindow menu(1, 1);
    m_host->Do(XCB_MOTION_NOTIFY, 0, 35, 27);
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_3);
    // The press has tied the mouse to the window; it must let go, and the server must know, before
    // the menu can capture it.
    m_window->ReleaseMouse();
    WaitForServer(*m_window);
    ASSERT_TRUE(menu.CaptureMouse());
    m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_3);
    menu.ReleaseMouse();
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    WaitForServer(*m_window);
    HandleMessages();
    EXPECT_EQ(GetKinds(), (std::vector{Kind::Move, Kind::Press, Kind::Release, Kind::Press, Kind::Release}));
    EXPECT_EQ(m_events[2].button, MouseButton::Right);
}

TEST_F(ViewWindowTest, TellsKeysByTheCodesOfWindows)
{
    struct Case
    {
        std::uint32_t symbol;
        std::uint32_t key;
        bool isExtended;
    };
    m_window->TakeFocus();
    WaitForServer(*m_window);
    // The arrow and the keypad's arrow have the same code 37 and differ only in isExtended.
    for (const Case& wanted : {Case{XK_a, 'A', false},
                               Case{XK_7, '7', false},
                               Case{XK_Escape, 27, false},
                               Case{XK_Left, 37, true},
                               Case{XK_KP_Left, 37, false},
                               Case{XK_F5, 116, false},
                               Case{XK_equal, 187, false}})
    {
        m_events.clear();
        const std::uint8_t number = m_host->FindKey(wanted.symbol);
        m_host->Do(XCB_KEY_PRESS, number);
        EXPECT_TRUE(m_window->IsKeyDown(wanted.key)) << wanted.key;
        EXPECT_EQ(m_window->GetHeldDigit().has_value(), wanted.symbol == XK_7);
        m_host->Do(XCB_KEY_RELEASE, number);
        ASSERT_TRUE(HandleUntil(Kind::KeyUp));
        EXPECT_EQ(GetKinds(), (std::vector{Kind::KeyDown, Kind::KeyUp}));
        EXPECT_EQ(m_events[0].key, wanted.key);
        EXPECT_EQ(m_events[0].isExtendedKey, wanted.isExtended) << wanted.key;
        EXPECT_TRUE(m_host->HasHeardOf(XCB_KEY_PRESS));
    }
}

TEST_F(ViewWindowTest, TellsWhichModifiersWereHeld)
{
    m_host->Do(XCB_MOTION_NOTIFY, 0, 35, 27);
    // Each key is up again when its wheel event is handled, so the modifiers must come from the
    // event and not from the keyboard's present state: 1 for Shift, 2 for Control, 4 for Alt.
    for (const std::uint32_t symbol : {XK_Shift_L, XK_Control_L, XK_Alt_L})
    {
        const std::uint8_t number = m_host->FindKey(symbol);
        m_host->Do(XCB_KEY_PRESS, number);
        m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_4);
        m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_4);
        m_host->Do(XCB_KEY_RELEASE, number); // before the event is handled
    }
    EXPECT_TRUE(HandleUntil(Kind::Wheel));
    std::vector<int> modifiers;
    for (const WindowEvent& event : m_events)
        if (event.kind == Kind::Wheel)
            modifiers.push_back(event.modifiers);
    EXPECT_EQ(modifiers, (std::vector{1, 2, 4}));
}

TEST_F(ViewWindowTest, TakesTheFocusOnlyFromItsHost)
{
    // Tries it out: the host presses a key, and the window has the focus if a KeyDown arrives. The
    // wait makes sure that an earlier change of focus has happened.
    const auto getsKeys = [this]
    {
        m_events.clear();
        WaitForServer(*m_window);
        m_host->Do(XCB_KEY_PRESS, m_host->FindKey(XK_a));
        m_host->Do(XCB_KEY_RELEASE, m_host->FindKey(XK_a));
        HandleMessages();
        return std::ranges::find(m_events, Kind::KeyDown, &WindowEvent::kind) != m_events.end();
    };
    const HostWindow other;
    other.TakeFocus();
    m_window->TakeFocusFromHost();
    EXPECT_FALSE(getsKeys());
    m_host->TakeFocus();
    m_window->TakeFocusFromHost();
    EXPECT_TRUE(getsKeys());

    m_host->Do(XCB_MOTION_NOTIFY, 0, 35, 27);
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    EXPECT_TRUE(getsKeys());
    std::this_thread::sleep_for(5ms); // no user clicks within the millisecond in which the view took the focus
    m_host->Do(XCB_MOTION_NOTIFY, 0, 400, 300);
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    WaitForServer(*m_window);
    HandleMessages();
    EXPECT_FALSE(getsKeys()) << "after a click into another part of the host";
}

TEST_F(ViewWindowTest, OnlyTellsThatAKeyStaysDown)
{
    m_window->TakeFocus();
    WaitForServer(*m_window);
    const std::uint8_t number = m_host->FindKey(XK_a);
    m_host->Do(XCB_KEY_PRESS, number);
    while (m_events.size() < 3 && WaitForMessages(5s))
        HandleMessages(); // the server repeats it
    // The server's repeats must not look like the key going up, so no KeyUp may stand between
    // them.
    EXPECT_EQ(GetKinds(), std::vector(m_events.size(), Kind::KeyDown));

    m_events.clear();
    std::this_thread::sleep_for(300ms);
    m_host->Do(XCB_KEY_RELEASE, number);
    ASSERT_TRUE(HandleUntil(Kind::KeyUp));
    EXPECT_EQ(GetKinds(), (std::vector{Kind::KeyDown, Kind::KeyUp})) << "who is late hears of it once";
}

TEST_F(ViewWindowTest, IsQuietWhenTheScreenHasGone)
{
    // Writing to a connection whose other end has gone raises SIGPIPE, which would end the test
    // program.
    std::signal(SIGPIPE, SIG_IGN);
    m_screen.Stop();
    // A few rounds let the window notice the loss; after that, the dead connection must no longer
    // count as something that waits.
    for (int time = 0; time < 5 && WaitForMessages(100ms); ++time)
        HandleMessages();
    EXPECT_FALSE(WaitForMessages(0ms)) << "else its thread would never rest";
    EXPECT_TRUE(m_window->GetSize().IsEmpty());
}

TEST_F(ViewWindowTest, MayGoWhileItsHandlerRuns)
{
    int calls = 0;
    m_window->SetHandler(
        [&](const WindowEvent&)
        {
            ++calls;
            m_window.reset();
        });
    // Four inputs follow each other, but the handler destroys its window at the first event; the
    // others must be dropped.
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    m_host->Do(XCB_MOTION_NOTIFY, 0, 40, 40);
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    while (m_window && WaitForMessages(5s))
        HandleMessages();
    EXPECT_EQ(calls, 1);
}

TEST_F(ViewWindowTest, MayHandleMoreWhileItsHandlerRuns)
{
    m_window->SetHandler(
        [&](const WindowEvent& event)
        {
            // Serves the rest before its own event is noted, so the order turns round: Move waits
            // for Press, which waits for Release, and Release is noted first.
            HandleMessages();
            m_events.push_back(event);
        });
    m_host->Do(XCB_MOTION_NOTIFY, 0, 35, 27);
    m_host->Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    m_host->Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    WaitForServer(*m_window);
    HandleMessages();
    EXPECT_EQ(GetKinds(), (std::vector{Kind::Release, Kind::Press, Kind::Move}));
}

TEST_F(ViewWindowTest, TellsOfANewSizeThoughTheHostMovesMeanwhile)
{
    m_host->Resize(50, 40);
    // The move follows at once, so the news of the size may already be outdated when it is
    // handled; the Resize must come nonetheless.
    m_host->MoveUp(10);
    ASSERT_TRUE(HandleUntil(Kind::Resize));
}

TEST_F(ViewWindowTest, FollowsItsHost)
{
    m_host->Resize(50, 40);
    ASSERT_TRUE(HandleUntil(Kind::Resize));
    EXPECT_EQ(m_window->GetSize(), (PixelSize{50, 40}));
    EXPECT_EQ(m_window->GetPixelsPerInch(), DefaultPixelsPerInch);
}

TEST(ViewWindow, IsNoneWithoutAScreen)
{
    EXPECT_FALSE(ViewWindow::Open({100, 100}, u"view"));
    // Refused twice for different reasons: here there is no screen, below there is one but no
    // window of this number.
    EXPECT_FALSE(ViewWindow::OpenInside(12345));
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    EXPECT_FALSE(ViewWindow::OpenInside(12345));
    const auto window = ViewWindow::Open({120, 90}, u"view");
    ASSERT_TRUE(window);
    EXPECT_EQ(window->GetSize(), (PixelSize{120, 90}));
}

} // namespace
