/*
 * Plays a user at a virtual screen: sends key, button and motion events, and messages of a 3D
 * mouse, to a window that holds the picture, and checks what becomes of the view, the tool or the
 * host's listener. The fixture opens screen, window and Host in that order; Do and MoveTo send an
 * event and then handle messages until none are left. Most tests take the view before, act, and
 * hand both views to Compare, which tells zoom, shift and turn, and IsNear allows for small
 * differences. The mouse rests at (400, 300), the middle of the window, where drags begin and end.
 */
#include <tests/rovan/host/Host.h>
#include <tests/support/Files.h>
#include <tests/support/HostWindow.h>
#include <tests/support/ScreenUser.h>
#include <tests/support/SpaceMouseService.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <X11/keysym.h>
#include <cmath>
#include <future>
#include <numbers>
#include <thread>
#include <xcb/xcb.h>

namespace
{

using namespace tests;
using namespace std::chrono_literals;
using Point = vxRovanView::Point;

// The size of the window in pixels. The positions in the tests, such as the middle at (400, 300),
// depend on it.
constexpr std::int16_t Width = 800;
constexpr std::int16_t Height = 600;

// Layout 0 means a single view; with another number several views are enabled.
vxRovanStartUpParams MakeParams(int layout)
{
    vxRovanStartUpParams params = WithoutChecks();
    params.SetMultiviewEnabled(layout != 0);
    params.SetViewsLayout(layout);
    params.SetCoordinateSystemCubeEnable(true);
    return params;
}

/// The directions of the screen, as columns.
std::array<Point, 3> GetAxes(const vxRovanView& view)
{
    // Neither vector may have length 0, so the up direction must not lie along the line of sight.
    // It needn't be at a right angle to it, as the second cross product straightens it. Seen from
    // -y with z up, the result is right = x, up = z and towards the viewer = -y.
    const auto normalize = [](const Point& v) { return 1 / GetLength(v) * v; };
    const Point toViewer = normalize(view.GetViewPoint() - view.GetSceneCenter());
    const Point right = normalize(Cross(view.GetUpDirection(), toViewer));
    return {right, Cross(toViewer, right), toViewer};
}

/// What became of a view. Each number stands for itself: a turn doesn't count as a shift.
struct Change
{
    float zoom = 1;               ///< of the width that is seen
    std::array<float, 2> shift{}; ///< of the picture, in pixels to the right and up
    std::array<float, 3> turn{};  ///< of the machine, in degrees about the right, up and towards the viewer
    // Lets gtest messages show the whole change when a comparison fails.
    friend std::ostream& operator<<(std::ostream& out, const Change& change)
    {
        return out << "zoom " << change.zoom << ", shift " << change.shift[0] << " " << change.shift[1] << ", turn "
                   << change.turn[0] << " " << change.turn[1] << " " << change.turn[2];
    }
};

// Tells what happened between two views. When the view has turned, the shift stays 0, since a turn
// about a point other than the centre moves the centre too. Turns have to stay below 180 degrees:
// at a half turn the axis below vanishes.
Change Compare(const vxRovanView& before, const vxRovanView& after)
{
    const auto getWidth = [](const vxRovanView& view) { return view.GetOrthoRight() - view.GetOrthoLeft(); };
    const auto old = GetAxes(before);
    const auto now = GetAxes(after);
    Change change;
    change.zoom = getWidth(after) / getWidth(before);

    // The machine turns against the camera. Its rotation, seen in the old axes of the screen, as a vector.
    std::array<std::array<float, 3>, 3> rotation{};
    // Each element is a new axis measured along an old one. That is the inverse of the camera's
    // rotation and so the way the machine seems to turn.
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            rotation[row][column] = Dot(now[row], old[column]);
    const Point axis{rotation[2][1] - rotation[1][2], rotation[0][2] - rotation[2][0], rotation[1][0] - rotation[0][1]};
    const float trace = rotation[0][0] + rotation[1][1] + rotation[2][2];
    // The axis has the length 2 sin(angle) and the trace less 1 is 2 cos(angle), so atan2 gives
    // the angle without dividing. For a quarter turn these are 2 and 0, which makes 90 degrees.
    const float angle = std::atan2(GetLength(axis), trace - 1) * 180 / std::numbers::pi_v<float>;
    // Below this, about 0.003 degrees, it is rounding and no turn. Tests that expect no turn can
    // therefore compare with exactly 0.
    if (GetLength(axis) > 1e-4F)
    {
        // Points along the axis and is as long as the angle in degrees.
        const Point turn = angle / GetLength(axis) * axis;
        change.turn = {turn.x, turn.y, turn.z};
        return change;
    }
    // The length of a pixel in the scene, by the width before the change.
    const float pixel = getWidth(before) / Width;
    // The picture moves against the centre: when the centre goes left, everything shown goes
    // right.
    const Point moved = before.GetSceneCenter() - after.GetSceneCenter();
    change.shift = {Dot(moved, old[0]) / pixel, Dot(moved, old[1]) / pixel};
    return change;
}

// Allows a tenth of a pixel or degree, and a thousandth for the zoom. The change is added to the
// result, so a failure shows what really happened.
testing::AssertionResult IsNear(const Change& change, const Change& expected)
{
    const auto areNear = [](const auto& a, const auto& b)
    { return std::ranges::equal(a, b, [](float x, float y) { return std::abs(x - y) <= 0.1F; }); };
    const bool isNear = std::abs(change.zoom - expected.zoom) <= 1e-3F && areNear(change.shift, expected.shift) &&
                        areNear(change.turn, expected.turn);
    return (isNear ? testing::AssertionSuccess() : testing::AssertionFailure()) << change;
}

/// Writes down what the user does to the machine.
class UserListener final : public vxRovanPluginNotificationHandler
{
public:
    void OnGraphicSceneContextMenu(const cadcam::vxTPoint2d<double>& position) override
    {
        heard += "menu " + std::to_string(std::lround(position.x)) + " " + std::to_string(std::lround(position.y));
        // Runs while the picture is still handling the click, so a test can do here what a host
        // does in its menu. It is empty in most tests, and calling an empty function would throw.
        if (react)
            react();
    }
    void OnRender() override { ++frames; }
    void OnHighlightObject() override { heard += "highlight"; }
    void OnPickToolpathPoint(const cadcam::vxTPoint3d<float>&, const cadcam::vxTPoint3d<float>&) override
    {
        heard += "toolpath";
    }

    // Calls are joined without anything between them, so one that comes twice shows up as a
    // different text.
    std::string heard;
    int frames = 0;
    std::function<void()> react;
};

class PictureInputTest : public testing::Test
{
protected:
    void SetUp() override { Open(0); }

    // Can be called again in a test for another layout or machine. References taken from the
    // former host, such as the one from GetService, are then no longer valid.
    void Open(int layout, const char* machine = "mill3")
    {
        // The macro only leaves this method. As SetUp calls it first, gtest then doesn't run the
        // body of the test.
        if (!m_screen.IsThere())
            GTEST_SKIP() << "needs Xvfb";
        // The old host goes before its window, whose number it was given.
        m_host.reset();
        m_window = std::make_unique<HostWindow>(Width, Height);
        m_window->TakeFocus();
        // Else a key that is held would act several times.
        m_window->StopKeyRepeats();
        m_host = std::make_unique<Host>(machine, MakeParams(layout), m_window->GetNumber());
        // The listener is only lent. It is declared before the host and so outlives it.
        m_host->facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&m_listener));
        // Without animation the view is where it belongs as soon as the messages are handled, and
        // can be compared at once.
        GetService().SetAnimationLength(0);
        MoveTo(400, 300);
    }

    [[nodiscard]] vxIRovanViewService& GetService() const { return m_host->facade.GetViewService(); }

    // Neither direction needs to have length 1. Both may be off by about a quarter of a degree,
    // which is where the cosine falls to 1 - 1e-5. The up direction has to be at a right angle to
    // the other, as the one from GetAxes is.
    [[nodiscard]] bool LooksFrom(const Point& direction, const Point& up) const
    {
        const auto axes = GetAxes(GetService().GetCurrentView());
        return Dot(axes[2], 1 / GetLength(direction) * direction) > 1 - 1e-5F &&
               Dot(axes[1], 1 / GetLength(up) * up) > 1 - 1e-5F;
    }

    // Ends when no message has come for 20 ms, so that what follows from an event, such as a
    // redraw, is done as well.
    void Settle() const
    {
        while (platform::WaitForMessages(20ms))
            platform::HandleMessages();
    }
    void Do(std::uint8_t type, std::uint8_t detail) const
    {
        m_window->Do(type, detail);
        Settle();
    }
    void MoveTo(int x, int y) const
    {
        // Motion is sent in coordinates of the screen, where the picture begins at (30, 20). The
        // middle is sent as (430, 320), which is also what the host is told about a menu there.
        m_window->Do(XCB_MOTION_NOTIFY, 0, static_cast<std::int16_t>(30 + x), static_cast<std::int16_t>(20 + y));
        Settle();
    }
    /// @param modifiers 'S', 'C' and 'A' for Shift, Control and Alt
    template <class Work>
    void Hold(std::string_view modifiers, const Work& work) const
    {
        // Sends press or release for all the modifiers. Any letter other than S and C counts as
        // Alt.
        const auto doAll = [&](std::uint8_t type)
        {
            for (const char modifier : modifiers)
                Do(type, m_window->FindKey(modifier == 'S' ? XK_Shift_L : modifier == 'C' ? XK_Control_L : XK_Alt_L));
        };
        doAll(XCB_KEY_PRESS);
        work();
        doAll(XCB_KEY_RELEASE);
    }
    void Press(std::uint32_t symbol) const
    {
        Do(XCB_KEY_PRESS, m_window->FindKey(symbol));
        Do(XCB_KEY_RELEASE, m_window->FindKey(symbol));
    }
    void Click(std::uint8_t button) const
    {
        Do(XCB_BUTTON_PRESS, button);
        Do(XCB_BUTTON_RELEASE, button);
    }
    /// Not twice with the same button: that would be a double click.
    void Drag(std::uint8_t button, int x, int y) const
    {
        Do(XCB_BUTTON_PRESS, button);
        // Four steps from the middle, so the mouse has to be there already. Division drops the
        // fraction: a drag of 30 pixels goes to 7, 15, 22 and 30.
        for (int step = 1; step <= 4; ++step)
            MoveTo(400 + x * step / 4, 300 + y * step / 4);
        Do(XCB_BUTTON_RELEASE, button);
        // Back to the middle with no button down, ready for the next drag.
        MoveTo(400, 300);
    }

    // The order matters: members are destroyed from the last to the first, so the host goes first,
    // then its window, the screen, the service of the 3D mouse and the listener.
    UserListener m_listener;
    SpaceMouseService m_spaceMouse;
    const VirtualScreen m_screen;
    std::unique_ptr<HostWindow> m_window;
    std::unique_ptr<Host> m_host;
};

TEST_F(PictureInputTest, DoesWhatKeysAndButtonsAreBoundTo)
{
    enum What
    {
        Key,
        Wheel,
        Left,
        Right
    };
    // X reports a turn of the wheel as a click of button 4 or 5.
    constexpr std::uint32_t Away = 4;
    constexpr std::uint32_t Near = 5;
    const struct
    {
        const char* name;
        std::string_view modifiers;
        What what;
        std::uint32_t symbol; ///< or the button of the wheel
        // Pixels to the right and down, whereas a shift counts upwards: dragging by {40, 20}
        // shifts by {40, -20}.
        std::array<int, 2> drag;
        Change change;
    } cases[] = {
        {"zoom in", "", Key, XK_z, {}, {.zoom = 0.8F}},
        {"zoom out", "S", Key, XK_z, {}, {.zoom = 1.25F}},
        {"zoom in at the mouse", "", Key, XK_x, {}, {.zoom = 0.8F}},
        {"zoom out at the mouse", "S", Key, XK_x, {}, {.zoom = 1.25F}},
        {"move up", "C", Key, XK_Up, {}, {.shift = {0, 4}}},
        {"move down", "C", Key, XK_Down, {}, {.shift = {0, -4}}},
        {"move left", "C", Key, XK_Left, {}, {.shift = {-4, 0}}},
        {"move right", "C", Key, XK_Right, {}, {.shift = {4, 0}}},
        {"turn up", "", Key, XK_Up, {}, {.turn = {-2, 0, 0}}},
        {"turn down", "", Key, XK_Down, {}, {.turn = {2, 0, 0}}},
        {"turn left", "", Key, XK_Left, {}, {.turn = {0, -2, 0}}},
        {"turn right", "", Key, XK_Right, {}, {.turn = {0, 2, 0}}},
        {"tilt left", "A", Key, XK_Left, {}, {.turn = {0, 0, 2}}},
        {"tilt right", "A", Key, XK_Right, {}, {.turn = {0, 0, -2}}},
        {"quarter left", "S", Key, XK_Left, {}, {.turn = {0, -90, 0}}},
        {"quarter right", "S", Key, XK_Right, {}, {.turn = {0, 90, 0}}},
        {"quarter up", "S", Key, XK_Up, {}, {.turn = {90, 0, 0}}},
        {"quarter down", "S", Key, XK_Down, {}, {.turn = {-90, 0, 0}}},
        {"wheel", "", Wheel, Away, {}, {.zoom = 1.2F}},
        {"wheel back", "", Wheel, Near, {}, {.zoom = 1 / 1.2F}},
        {"inverted wheel", "S", Wheel, Away, {}, {.zoom = 1 / 1.2F}},
        {"turn about the mouse", "", Left, 0, {80, 0}, {.turn = {0, 36, 0}}},
        {"drag the view", "", Right, 0, {40, 20}, {.shift = {40, -20}}},
        {"turn about the middle", "A", Left, 0, {0, 60}, {.turn = {36, 0, 0}}},
        {"turn a ball", "C", Right, 0, {30, 0}, {.turn = {0, 11.56F, 0}}},
        {"zoom by a drag", "S", Left, 0, {0, 40}, {.zoom = 1.05F * 1.05F * 1.05F * 1.05F}},
    };
    // Looks along y with x to the right and z up, so that every case starts from the same plain
    // view.
    vxRovanView start = GetService().GetCurrentView();
    start.SetSceneCenter({0, 0, 0});
    start.SetViewPoint({0, -1000, 0});
    start.SetUpDirection({0, 0, 1});
    // A drag over the whole window is a full turn: 80 of 800 pixels across, or 60 of 600 down,
    // make 36 degrees. A drag that zooms does so by 1.05 at each of its four steps. Left and right
    // drags alternate in the list, which keeps two presses of a button from becoming a double
    // click; new cases have to fit in with that.
    for (const auto& [name, modifiers, what, symbol, drag, expected] : cases)
    {
        GetService().SetCurrentView(start);
        // Read back from the service, so that both views that are compared come from the same
        // source.
        const vxRovanView before = GetService().GetCurrentView();
        Hold(modifiers,
             [&, what = what, symbol = symbol, drag = drag]
             {
                 if (what == Key)
                     Press(symbol);
                 else if (what == Wheel)
                     Click(static_cast<std::uint8_t>(symbol));
                 else
                     Drag(what == Left ? 1 : 3, drag[0], drag[1]);
             });
        EXPECT_TRUE(IsNear(Compare(before, GetService().GetCurrentView()), expected)) << name;
    }
}

TEST_F(PictureInputTest, GoesAlongWithTheCapOfA3DMouse)
{
    const struct
    {
        const char* name;
        // Three shifts and three turns. Values that a case leaves out are 0.
        std::array<std::int32_t, 6> cap;
        Change change;
    } cases[] = {
        {"to the right", {600}, {.shift = {40, 0}}},
        {"up", {0, 600}, {.shift = {0, 40}}},
        {"away", {0, 0, 600}, {.zoom = 1.08F}},
        {"tilted to the user", {0, 0, 0, 600}, {.turn = {20, 0, 0}}},
        {"turned to the right", {0, 0, 0, 0, 600}, {.turn = {0, 20, 0}}},
        {"tilted to the right", {0, 0, 0, 0, 0, 600}, {.turn = {0, 0, -20}}},
        {"hardly touched", {5, -5, 5, -5, 5, -5}, {}},
    };
    // Compares with the view just before, in the axes of the screen at that time. So the cases
    // needn't go back to a common start, though each leaves the view changed.
    const auto move = [&](const std::array<std::int32_t, 6>& cap)
    {
        const vxRovanView before = GetService().GetCurrentView();
        // The 0 in front marks a movement of the cap; the buttons in the next test send 1 and 2
        // there.
        m_spaceMouse.Send({0, cap[0], cap[1], cap[2], cap[3], cap[4], cap[5], 16});
        Settle();
        return Compare(before, GetService().GetCurrentView());
    };
    for (const auto& [name, cap, expected] : cases)
        EXPECT_TRUE(IsNear(move(cap), expected)) << name;

    Hold("S", [&] { EXPECT_TRUE(IsNear(move({600}), {})) << "which nothing is bound to"; });
    // Has to live until the end of the test, as it holds the focus while the cap moves.
    const HostWindow other(1, 1);
    other.TakeFocus();
    EXPECT_TRUE(IsNear(move({600}), {})) << "while the user works elsewhere";
}

TEST_F(PictureInputTest, LooksFromTheSideOfTheButtonOnA3DMouse)
{
    const struct
    {
        int button;
        Point direction, up;
    } cases[] = {
        {3, {0, 0, 1}, {0, 1, 0}},
        {4, {-1, 0, 0}, {0, 0, 1}},
        {5, {1, 0, 0}, {0, 0, 1}},
        {6, {0, -1, 0}, {0, 0, 1}},
        {7, {0, 0, -1}, {0, -1, 0}},
        {8, {0, 1, 0}, {0, 0, 1}},
        {2, {0, 1, 0}, {0, 0, 1}}, // does nothing
        {9, {0, 1, 0}, {1, 0, 0}},
        {10, {0, 1, 0}, {0, 0, 1}},
        {12, {1, -1, 1}, {-1, 1, 2}},
    };
    // The order of the cases matters. Button 2 is expected to leave the view of button 8 as it is,
    // 9 turns that view by a quarter in the picture, and 10 turns it back.
    for (const auto& [button, direction, up] : cases)
    {
        // Two messages in one: 1 for the press and 2 for the release. Buttons are sent counting
        // from 0.
        m_spaceMouse.Send({1, button - 1, 0, 0, 0, 0, 0, 0, 2, button - 1, 0, 0, 0, 0, 0, 0});
        Settle();
        EXPECT_TRUE(LooksFrom(direction, up)) << button;
    }
}

TEST_F(PictureInputTest, LooksFromTheSideThatIsAskedFor)
{
    const struct
    {
        char key;
        Point direction, up;
    } cases[] = {
        {'1', {0, -1, 0}, {0, 0, 1}},
        {'2', {0, 1, 0}, {0, 0, 1}},
        {'3', {-1, 0, 0}, {0, 0, 1}},
        {'4', {1, 0, 0}, {0, 0, 1}},
        {'5', {0, 0, 1}, {0, 1, 0}},
        {'6', {0, 0, -1}, {0, -1, 0}},
        {'7', {1, -1, 1}, {-1, 1, 2}},
    };
    for (const auto& [key, direction, up] : cases)
    {
        // The character can serve as the key symbol because X gives digits the same numbers as
        // ASCII does.
        Hold("C", [&, key = key] { Press(static_cast<std::uint32_t>(key)); });
        EXPECT_TRUE(LooksFrom(direction, up)) << key;
    }
}

TEST_F(PictureInputTest, ComesBackToTheViewBefore)
{
    const vxRovanView before = GetService().GetCurrentView();
    std::this_thread::sleep_for(1100ms); // views that follow each other closely count as one
    Press(XK_z);
    Press(XK_Up);
    // Makes sure that there is something to come back from, or the checks below would pass without
    // any effect.
    EXPECT_GT(std::abs(Compare(before, GetService().GetCurrentView()).turn[0]), 1);
    // Once is enough for both the zoom and the turn, since they came in quick succession.
    Hold("C", [&] { Press(XK_z); });
    const Change change = Compare(before, GetService().GetCurrentView());
    EXPECT_NEAR(change.zoom, 1, 1e-4) << change;
    EXPECT_NEAR(change.turn[0], 0, 1e-2) << change;
}

TEST_F(PictureInputTest, TurnsOnAfterASwingUntilAPress)
{
    Hold("CA", [&] { Drag(XCB_BUTTON_INDEX_3, 16, 0); }); // 4 pixels in the last step: 2 degrees at a time
    EXPECT_TRUE(GetService().IsContinuousRotationEnabled());
    const vxRovanView before = GetService().GetCurrentView();
    // Runs for a full second, also through pauses between the frames, at which Settle would stop.
    for (const auto end = std::chrono::steady_clock::now() + 1s; std::chrono::steady_clock::now() < end;)
        if (platform::WaitForMessages(20ms))
            platform::HandleMessages();
    // More than a single step of 2 degrees, so it went on by itself.
    EXPECT_GT(std::abs(Compare(before, GetService().GetCurrentView()).turn[1]), 3);

    Click(XCB_BUTTON_INDEX_1);
    EXPECT_FALSE(GetService().IsContinuousRotationEnabled());
    const vxRovanView stopped = GetService().GetCurrentView();
    // Time in which a rotation that still ran would go on.
    std::this_thread::sleep_for(300ms);
    Settle();
    EXPECT_EQ(Compare(stopped, GetService().GetCurrentView()).turn[1], 0);
}

TEST_F(PictureInputTest, ZoomsToARectangle)
{
    vxIRovanViewService& service = GetService();
    service.EnableZoomWindow();
    Click(XCB_BUTTON_INDEX_1); // one corner only
    EXPECT_TRUE(service.IsZoomWindowEnabled());
    const vxRovanView before = service.GetCurrentView();
    MoveTo(600, 450);
    Click(XCB_BUTTON_INDEX_1);
    EXPECT_FALSE(service.IsZoomWindowEnabled());
    const Change change = Compare(before, service.GetCurrentView());
    // The corners are (400, 300) and (600, 450). 200 of 800 pixels are a quarter of the width. The
    // middle of the rectangle, (500, 375), comes to the middle of the window, so the picture goes
    // 100 to the left and 75 up.
    EXPECT_NEAR(change.zoom, 0.25F, 1e-3);
    EXPECT_NEAR(change.shift[0], -100, 1);
    EXPECT_NEAR(change.shift[1], 75, 1);

    service.EnableZoomWindow();
    Press(XK_Escape);
    EXPECT_FALSE(service.IsZoomWindowEnabled());
}

TEST_F(PictureInputTest, TurnsAboutAPickedPointWithoutAButton)
{
    vxIRovanViewService& service = GetService();
    service.EnablePickPointDynamicRotation();
    Click(XCB_BUTTON_INDEX_1);
    const vxRovanView before = service.GetCurrentView();
    // 80 pixels again make 36 degrees, but here no button is down.
    MoveTo(480, 300);
    EXPECT_NEAR(Compare(before, service.GetCurrentView()).turn[1], 36, 0.5);
    std::this_thread::sleep_for(600ms); // else it is a double click
    Click(XCB_BUTTON_INDEX_1);
    EXPECT_FALSE(service.IsPickPointDynamicRotationEnabled());
    const vxRovanView after = service.GetCurrentView();
    // The same way back, which would turn the view by 36 degrees if the mode were still on.
    MoveTo(400, 300);
    EXPECT_EQ(Compare(after, service.GetCurrentView()).turn[1], 0);
}

/// Also when the table moves, whether the view moves along or not.
TEST_F(PictureInputTest, MovesTheToolToTheMouse)
{
    // The length of a pixel in the scene. The view below is set up to give it: 800 pixels show 400
    // units.
    constexpr float Pixel = 0.5F;
    const Point GantryY{0.5F, 0.8660254F, 0}; // as the picture shows it: see its view_transform
    const struct
    {
        const char* name;
        std::size_t job;
        Point direction, up;
        std::uint8_t button;
        Point moved; ///< pixels
        bool isFollowing = true;
    } cases[] = {
        {"along its axis", 2, {1, 0, 0}, {0, 0, 1}, XCB_BUTTON_INDEX_3, {0, 0, 20}},
        {"across its axis", 2, {0, 0, 1}, GantryY, XCB_BUTTON_INDEX_1, {40, 20, 0}},
        {"nowhere, as seen from the side", 2, {0, -1, 0}, {0, 0, 1}, XCB_BUTTON_INDEX_1, {}},
        {"over a table that moves", 0, {0, 0, 1}, {0, 1, 0}, XCB_BUTTON_INDEX_1, {40, 20, 0}},
        {"over one that the user sees move", 0, {0, 0, 1}, {0, 1, 0}, XCB_BUTTON_INDEX_1, {40, 20, 0}, false},
    };
    for (const auto& [name, job, direction, up, button, moved, isFollowing] : cases)
    {
        Open(0, sampleJobs[job].machine);
        // Taken only now, because Open has just replaced the host.
        vxRovanFacade& facade = m_host->facade;
        m_host->Load(sampleJobs[job]);
        GetService().EnableWorkAreaFocus(isFollowing);
        const Point tip = facade.GetToolTipInWorkpieceCoordinates();
        vxRovanView view = GetService().GetCurrentView();
        view.SetSceneCenter(tip);
        // The distance only has to leave room for the machine, as the picture is without
        // perspective and its scale comes from the borders below.
        view.SetViewPoint(tip + 1000.0F * direction);
        view.SetUpDirection(up);
        view.SetOrthoLeft(-Pixel * Width / 2);
        view.SetOrthoRight(Pixel * Width / 2);
        view.SetOrthoBottom(-Pixel * Height / 2);
        view.SetOrthoTop(Pixel * Height / 2);
        GetService().SetCurrentView(view);
        // 40 pixels to the right and 20 up. In the first case the tool keeps to its axis, so only
        // the 20 count.
        Hold("SC", [&, button = button] { Drag(button, 40, -20); });
        // Turned back into pixels, to be compared with the drag itself.
        const Point change = 1 / Pixel * (facade.GetToolTipInWorkpieceCoordinates() - tip);
        EXPECT_NEAR(GetLength(change - moved), 0, 0.1)
            << name << ": " << change.x << " " << change.y << " " << change.z;
    }
}

TEST_F(PictureInputTest, PutsTheToolOnTheSurfaceThatIsClicked)
{
    m_host->Load(sampleJobs[0]);
    GetService().EnableWorkAreaFocus(true);
    vxRovanView view = GetService().GetCurrentView();
    view.SetSceneCenter({0, 0, 80});
    view.SetViewPoint({0, -1000, 80});
    view.SetUpDirection({0, 0, 1});
    view.SetOrthoLeft(-Width / 4.0F);
    view.SetOrthoRight(Width / 4.0F);
    view.SetOrthoBottom(-Height / 4.0F);
    view.SetOrthoTop(Height / 4.0F);
    GetService().SetCurrentView(view);
    GetService().EnableToolReposition(vxIRovanViewService::Teleport);
    // The borders show 400 units on 800 pixels. 10 pixels to the right of the middle are x = 5,
    // and 6 below it are z = 80 - 3 = 77.
    MoveTo(410, 306);
    Click(XCB_BUTTON_INDEX_1);
    const Point tip = m_host->facade.GetToolTipInWorkpieceCoordinates();
    EXPECT_NEAR(tip.x, 5, 0.01);
    EXPECT_NEAR(tip.z, 77, 0.01);
    // The viewer is on the side of -y, so the tool has to end up on the surface that faces him and
    // not inside or behind.
    EXPECT_LT(tip.y, -1) << "in front";

    MoveTo(10, 10); // nothing is there
    Click(XCB_BUTTON_INDEX_1);
    // A click beside everything leaves the tool where it is and the mode switched on.
    EXPECT_EQ(m_host->facade.GetToolTipInWorkpieceCoordinates(), tip);
    EXPECT_TRUE(GetService().IsToolRepositionEnabled());
    Press(XK_Escape);
    EXPECT_FALSE(GetService().IsToolRepositionEnabled());
}

/// The key stays down while he reads, or comes up where nobody here hears of it.
TEST_F(PictureInputTest, TellsItsUserOnceWhatHeCannotDo)
{
    const TemporaryFolder folder;
    const auto file = folder.Path() / "keys.txt";
    WriteBytes(file, "MOUSEPICKROTATIONALCENTER=U"); // which there is no command for
    ASSERT_TRUE(GetService().SetGraphPluginCurrentKeyBindingsFromStdFile(file.string()));
    const auto pressAndRead = [&]
    {
        // The message has to be answered from another thread, since this one is busy handling the
        // key until the message is closed. The future waits in its destructor, so the lambda
        // returns only after the user has finished.
        const auto reading = std::async(std::launch::async,
                                        [&]
                                        {
                                            ScreenUser user(m_window->GetNumber());
                                            user.WaitForWindow();
                                            std::this_thread::sleep_for(800ms); // keys that are held come again
                                            user.Press(XK_Return);
                                        });
        Do(XCB_KEY_PRESS, m_window->FindKey(XK_u));
    };
    pressAndRead();
    {
        // Takes the focus, so that the key comes up where the picture doesn't hear of it.
        const HostWindow other(1, 1);
        other.TakeFocus();
        Do(XCB_KEY_RELEASE, m_window->FindKey(XK_u));
    }
    m_window->TakeFocus();
    MoveTo(410, 300);
    // The same key has to bring the message again, although its first release was missed. If none
    // came, the user would have no window to wait for.
    pressAndRead();
    Do(XCB_KEY_RELEASE, m_window->FindKey(XK_u));
}

/// Which many window managers do at each click.
TEST_F(PictureInputTest, GoesOnWhenTheHostGetsTheFocusOfAClick)
{
    GetService().EnableToolReposition(vxIRovanViewService::Teleport);
    // The host's window takes the focus from the picture twice, before the mouse moves and again
    // just before the click. Neither may end the mode.
    m_window->TakeFocus();
    MoveTo(10, 10);
    m_window->TakeFocus();
    Click(XCB_BUTTON_INDEX_2);
    EXPECT_TRUE(GetService().IsToolRepositionEnabled());
    Press(XK_Escape);
    EXPECT_FALSE(GetService().IsToolRepositionEnabled()) << "as the picture has the keys again";

    GetService().EnableToolReposition(vxIRovanViewService::Teleport);
    const HostWindow other(1, 1);
    other.TakeFocus();
    // Taking the focus doesn't handle messages by itself, so the picture hasn't yet heard of it
    // here.
    Settle();
    EXPECT_FALSE(GetService().IsToolRepositionEnabled()) << "while the user works elsewhere";
}

TEST_F(PictureInputTest, TurnsByTheCube)
{
    Hold("C", [&] { Press(XK_7); });
    const vxRovanView before = GetService().GetCurrentView();
    // A place on the top side of the cube, which the view from the corner above shows.
    const auto moveToTopSide = [&](int distance) { MoveTo(115 + distance, Height - 98); };
    moveToTopSide(0);
    Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    moveToTopSide(20);
    // 20 pixels would make 9 degrees elsewhere in the picture.
    EXPECT_NEAR(Compare(before, GetService().GetCurrentView()).turn[1], 36, 0.1) << "four times as far as else";
    // Back to where the button went down, so the drag ends with the view it began with and the top
    // side is below the mouse again for the click.
    moveToTopSide(0);
    Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    EXPECT_NEAR(Compare(before, GetService().GetCurrentView()).turn[1], 0, 0.1);

    std::this_thread::sleep_for(600ms); // else it is a double click
    Click(XCB_BUTTON_INDEX_1);
    // Seen from straight above, with y upwards in the picture.
    EXPECT_NEAR(GetAxes(GetService().GetCurrentView())[2].z, 1, 1e-5);
    EXPECT_NEAR(GetAxes(GetService().GetCurrentView())[1].y, 1, 1e-5);
}

/// Four views: 1 and 2 above, from the left, and 3 and 4 below.
TEST_F(PictureInputTest, WorksInTheViewThatIsClicked)
{
    Open(4);
    std::vector<int> views;
    for (const auto& [x, y] : {std::pair{200, 150}, {600, 150}, {200, 450}, {600, 450}})
    {
        MoveTo(x, y);
        Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
        // Taken after the press, because that is what makes the view below the mouse the current
        // one.
        const vxRovanView before = GetService().GetCurrentView();
        MoveTo(x + 80, y);
        Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
        EXPECT_NEAR(Compare(before, GetService().GetCurrentView()).turn[1], 36, 0.5) << x << " " << y;
        views.push_back(GetService().GetFocusedView());
    }
    // Which number belongs to which corner isn't checked, only that each view had the focus once.
    std::ranges::sort(views);
    EXPECT_EQ(views, (std::vector{0, 1, 2, 3}));

    // The bar between the left and the right ones. Nothing else happens meanwhile.
    const vxRovanView before = GetService().GetCurrentView();
    MoveTo(400, 450);
    Do(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1);
    MoveTo(500, 450);
    Press(XK_z);
    Do(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1);
    // The key would have zoomed and so changed the upper border. The width is no measure here, as
    // moving the bar may change it.
    EXPECT_EQ(GetService().GetCurrentView().GetOrthoTop(), before.GetOrthoTop());
}

TEST_F(PictureInputTest, DrawsOnceForWhatTheUserDoes)
{
    const auto countFrames = [&](std::uint8_t type, std::uint8_t detail)
    {
        // Drops the frames from before. Do handles all messages, so what is counted afterwards
        // belongs to this event.
        m_listener.frames = 0;
        Do(type, detail);
        return m_listener.frames;
    };
    EXPECT_EQ(countFrames(XCB_KEY_PRESS, m_window->FindKey(XK_z)), 1);
    EXPECT_EQ(countFrames(XCB_KEY_RELEASE, m_window->FindKey(XK_z)), 0);
    EXPECT_LE(countFrames(XCB_BUTTON_PRESS, XCB_BUTTON_INDEX_1), 2) << "one of them to see what lies below the mouse";
    m_listener.frames = 0;
    MoveTo(420, 300);
    EXPECT_EQ(m_listener.frames, 1);
    EXPECT_EQ(countFrames(XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1), 1);
}

TEST_F(PictureInputTest, TellsTheHostWhatTheUserWants)
{
    const auto doubleClick = [&](std::uint8_t button)
    {
        // Keeps the first click from being taken together with one that came before.
        std::this_thread::sleep_for(600ms);
        for (int click = 0; click < 2; ++click) // both at once, however long the first one takes
        {
            m_window->Do(XCB_BUTTON_PRESS, button);
            m_window->Do(XCB_BUTTON_RELEASE, button);
        }
        Settle();
        // Hands over what was heard and clears it for the next check.
        return std::exchange(m_listener.heard, {});
    };
    // Capturing only works if the picture has let go of the mouse by the time it asks for the
    // menu.
    m_listener.react = [&] { EXPECT_TRUE(m_window->CaptureMouse()) << "as a menu has to"; };
    EXPECT_EQ(doubleClick(XCB_BUTTON_INDEX_3), "menu 430 320");
    m_window->ReleaseMouse();
    EXPECT_EQ(doubleClick(XCB_BUTTON_INDEX_1), "toolpath");
    Hold("C", [&] { EXPECT_EQ(doubleClick(XCB_BUTTON_INDEX_3), "highlight"); });
    Click(XCB_BUTTON_INDEX_2); // there is no stock to be picked

    const vxRovanMouseBindings usual = GetService().GetMouseBindings();
    vxRovanMouseBindings buttons = usual;
    // The menu gets the button that usually drags the view, and dragging gets none, so that the
    // two don't compete for it.
    buttons.SetGraphicSceneContextMenu(usual.GetPaneBinding());
    buttons.SetPaneBinding({});
    GetService().SetMouseBindings(buttons);
    m_listener.react = nullptr;
    Drag(XCB_BUTTON_INDEX_3, 8, 4);
    // The drag ended at (408, 304), and the screen adds (30, 20).
    EXPECT_EQ(std::exchange(m_listener.heard, {}), "menu 438 324") << "where the button came up";
    GetService().SetMouseBindings(usual);

    // The host may destroy the facade from within its own callback, while the picture is still
    // busy with the click. Later calls then have to throw.
    m_listener.react = [] { vxRovanFacade::Destroy(); };
    doubleClick(XCB_BUTTON_INDEX_3);
    EXPECT_THROW(static_cast<void>(m_host->facade.GetSimulationStatus()), misc::vxException);
}

} // namespace
