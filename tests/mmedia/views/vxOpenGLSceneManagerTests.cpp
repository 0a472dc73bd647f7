/*
 * Runs a scene manager with two views beside each other, drawn into one hidden picture, and plays
 * the user's mouse on them. The results are read in three ways: from pixels of the picture, from
 * the manager's answers about focus and hovering, and from a log in which a listener writes down
 * each notification. Several tests take views, container or manager away at awkward moments, such
 * as during a notification, to check that neither side goes on using what has left.
 */
#include <mmedia/views/vxOpenGLSceneManager.h>

#include <gtest/gtest.h>

namespace
{

using mmedia::vxOpenGLInteractiveArena;
using mmedia::vxOpenGLSceneManager;
using Arena = vxOpenGLSceneManager::Arena;
using View = misc::vxAutoPointer<vxOpenGLSceneManager::View>;

const misc::vxColor Red(1, 0, 0);
const misc::vxColor Blue(0, 0, 1);
const misc::vxColor Grey(0.7f, 0.7f, 0.7f);
const misc::vxColor Accent(94 / 255.0f, 146 / 255.0f, 176 / 255.0f);

/// A red view beside a blue one, in a picture that nobody sees.
class vxOpenGLSceneManagerTest : public testing::Test
{
protected:
    // The width of 410 gives each view 200 pixels, with the separator of 10 between them from 200
    // to 209. The right arena gets the focus. The listener comes last, so the log begins empty.
    vxOpenGLSceneManagerTest()
    {
        separator->SetFirstChild(left);
        separator->SetSecondChild(right);
        container->SetRootRectangle({0, 0, 410, 200});
        manager->SetViewGraphContainer(container, right->GetArena());
        manager->AddNotificationHandler(misc::MakeAutoPointer<Listener>(*this));
    }

    static View MakeView(const misc::vxstring& name, const misc::vxColor& color, const Arena& other = {})
    {
        const auto arena = misc::MakeAutoPointer<vxOpenGLInteractiveArena>();
        // The second arena takes the canvas of the first, so that both views land in the same
        // picture and one read of it shows them together.
        arena->InitializeContextState(other.IsNull() ? nullptr : other->GetCanvas());
        arena->Resize(410, 200);
        arena->SetBgColor(color);
        // Compass and ruler would lie over the plain background that the tests look for.
        arena->ShowCompass(false);
        arena->ShowRuler(false);
        return misc::MakeAutoPointer<vxOpenGLSceneManager::View>(arena, name, true);
    }

    [[nodiscard]] std::string GetName(const vxOpenGLInteractiveArena& arena) const
    {
        return &arena == leftArena ? "left" : "right";
    }

    // Empties the log too, so the next look at it shows only what came since.
    [[nodiscard]] std::string TakeLog() { return std::exchange(log, {}); }

    /// From the upper left corner.
    [[nodiscard]] misc::vxColor GetPixel(std::size_t x, std::size_t y) const
    {
        const auto canvas = left->GetArena()->GetCanvas();
        // The pixels can be read only while the canvas's context is current.
        const platform::GlContextScope context(canvas->GetContext());
        const platform::Image picture = canvas->GetTarget().ReadPixels();
        // Three bytes for each pixel, in rows from the top. Pixel (150, 20) begins 450 bytes into
        // row 20, and a place beyond the picture throws.
        const std::uint8_t* const pixel = &picture.pixels.at(y * picture.GetRowLength() + 3 * x);
        const auto getShare = [&](std::size_t channel) { return static_cast<float>(pixel[channel]) / 255; };
        return {getShare(0), getShare(1), getShare(2)};
    }

    static bool IsAlike(const misc::vxColor& left, const misc::vxColor& right)
    {
        // Grey's 0.7 is 178.5 steps of 255, which may be stored as 178 or 179. One and a half
        // steps allow for either.
        constexpr float Step = 1.5f / 255; // rounding of the picture's colours
        return std::abs(left.GetRed() - right.GetRed()) < Step && std::abs(left.GetGreen() - right.GetGreen()) < Step &&
               std::abs(left.GetBlue() - right.GetBlue()) < Step;
    }

    class Listener final : public vxOpenGLSceneManager::NotificationHandler
    {
    public:
        explicit Listener(vxOpenGLSceneManagerTest& test) noexcept : m_test(test) {}
        void OnBeforeViewsDraw() override { m_test.log += "before, "; }
        void OnAfterViewsDraw() override { m_test.log += "after, "; }
        void OnArenaDraw(vxOpenGLInteractiveArena& arena) override { Log("draw ", arena); }
        void OnFocusedArenaDraw(vxOpenGLInteractiveArena& arena) override { Log("draw focused ", arena); }
        void OnActiveArenaChanged(vxOpenGLInteractiveArena& arena) override { Log("active ", arena); }
        void OnFocusedArenaChanged(vxOpenGLInteractiveArena& arena) override { Log("focus ", arena); }

    private:
        void Log(const char* what, const vxOpenGLInteractiveArena& arena)
        {
            m_test.log += what + m_test.GetName(arena) + ", ";
        }
        vxOpenGLSceneManagerTest& m_test;
    };

    // The members depend on this order: the right view needs the arena of the left, and the
    // container needs the separator. Torn down in reverse, the manager goes first and the log, to
    // which its listener writes, last.
    std::string log;
    View left = MakeView(u"left", Red);
    // Serves only to tell the arenas apart by address, so it may be compared even after the view
    // has been given up.
    const vxOpenGLInteractiveArena* leftArena = &*left->GetArena();
    View right = MakeView(u"right", Blue, left->GetArena());
    misc::vxAutoPointer<mmedia::vxOpenGLViewGraphVerticalSeparatorNode> separator =
        misc::MakeAutoPointer<mmedia::vxOpenGLViewGraphVerticalSeparatorNode>(10);
    vxOpenGLSceneManager::Container container = misc::MakeAutoPointer<mmedia::vxOpenGLViewGraphContainer>(separator);
    std::unique_ptr<vxOpenGLSceneManager> manager = std::make_unique<vxOpenGLSceneManager>();
};

TEST_F(vxOpenGLSceneManagerTest, ShowsViewsSideBySide)
{
    manager->DrawViews();
    EXPECT_TRUE(IsAlike(GetPixel(150, 20), Red));
    EXPECT_TRUE(IsAlike(GetPixel(201, 20), Grey));
    EXPECT_TRUE(IsAlike(GetPixel(220, 20), Blue));
    // The grip sits halfway up the separator.
    EXPECT_TRUE(IsAlike(GetPixel(205, 100), {1, 1, 1})) << "the grip";

    // Seizes the separator at 205 and pulls it 80 to the left, so it now covers 120 to 129. Column
    // 150, red before, belongs to the blue view. The picture follows without a call to
    // DrawViews().
    manager->OnButtonDown({205, 20});
    manager->OnMouseMove({125, 20});
    EXPECT_TRUE(IsAlike(GetPixel(100, 20), Red));
    EXPECT_TRUE(IsAlike(GetPixel(121, 20), Accent));
    EXPECT_TRUE(IsAlike(GetPixel(150, 20), Blue));
    // While the separator is being pulled, no arena counts as focused or hovered. Both the grey
    // and the focus come back with the release of the button.
    EXPECT_FALSE(manager->HasFocusedArena());
    EXPECT_EQ(manager->GetHoveredView(), nullptr);

    manager->OnButtonUp();
    EXPECT_TRUE(IsAlike(GetPixel(121, 20), Grey));
    EXPECT_TRUE(manager->HasFocusedArena());
}

TEST_F(vxOpenGLSceneManagerTest, TellsOfTheEndOfAFrameThatFails)
{
    // Throws from within the drawing of the left arena.
    struct Failure final : mmedia::vxOpenGLSceneNotificationHandler
    {
        void OnSceneDraw(mmedia::vxOpenGLScene&) override { throw misc::vxException(7, u"fails"); }
    };
    left->GetArena()->AddNotificationHandler(misc::MakeAutoPointer<Failure>());
    log.clear();
    EXPECT_THROW(manager->DrawViews(), misc::vxException);
    // The right view is no longer drawn, but the end of the frame is still told before the
    // exception reaches the caller. Listeners can thus rely on every "before" being followed by an
    // "after".
    EXPECT_EQ(TakeLog(), "before, draw left, after, ");
}

TEST_F(vxOpenGLSceneManagerTest, ShowsTheSameAfterTheWindowWasTiny)
{
    const auto getBounds = [](const Arena& arena)
    {
        const mmedia::vxOpenGLCamera camera = arena->GetCamera();
        return std::array{camera.GetOrthoLeft(), camera.GetOrthoRight(), camera.GetOrthoBottom(), camera.GetOrthoTop()};
    };
    // At full size each view is 200 by 200. A square volume from -2 to 2 fits that exactly, so any
    // other bounds afterwards must stem from the tiny window.
    for (const View& view : {left, right})
        view->GetArena()->SetCamera({{{0, 0, 10}, {0, 0, 0}, {0, 1, 0}}, -2, 2, -2, 2, -10, 10}, false);
    // Up to 9 the window is narrower than the separator, and 12 leaves a single pixel for each
    // view. Fitting the cameras to such sizes must not wear down their bounds.
    for (const std::int32_t size : {0, 1, 9, 12})
    {
        manager->SetViewsRectangle({0, 0, size, size});
        manager->DrawViews();
        manager->SetViewsRectangle({0, 0, 410, 200});
        for (const View& view : {left, right})
            EXPECT_EQ(getBounds(view->GetArena()), (std::array{-2.0f, 2.0f, -2.0f, 2.0f})) << size;
    }
}

TEST_F(vxOpenGLSceneManagerTest, TellsWhichViewTheUserWorksWith)
{
    EXPECT_EQ(&*manager->GetFocusedArena(), &*right->GetArena());
    manager->OnButtonDown({300, 20});
    // Neither a notification nor a new frame follows.
    EXPECT_EQ(TakeLog(), "") << "it has the focus already";

    manager->OnMouseMove({100, 20});
    EXPECT_EQ(manager->GetHoveredView(), &*left);
    manager->OnButtonDown({100, 20});
    // The focused arena is told of a second time within the frame, right after its own drawing.
    const std::string frames = "before, draw left, draw focused left, draw right, after, ";
    // Only the end is compared, because moving the mouse may have written more before it.
    EXPECT_TRUE(TakeLog().ends_with("active left, focus left, " + frames));
    EXPECT_EQ(manager->GetDrawingView(), nullptr);

    // An unknown name is refused and leaves the focus where it was.
    EXPECT_FALSE(manager->SetFocusedView(u"middle"));
    EXPECT_EQ(manager->GetFocusedView(), &*left);
    EXPECT_TRUE(manager->SetFocusedView(u"right"));
    EXPECT_TRUE(TakeLog().ends_with("active right, focus right, "));

    // An empty container takes away the views and the focus with them.
    manager->SetViewGraphContainer({});
    EXPECT_EQ(manager->GetFocusedView(), nullptr);
    EXPECT_EQ(manager->FindView(u"left"), nullptr);
}

TEST_F(vxOpenGLSceneManagerTest, LetsListenersDivideTheWindowOtherwise)
{
    class Replacer final : public vxOpenGLSceneManager::NotificationHandler
    {
    public:
        explicit Replacer(vxOpenGLSceneManager& manager) noexcept : m_manager(manager) {}
        void OnActiveArenaChanged(vxOpenGLInteractiveArena& arena) override
        {
            // Setting the new container makes another arena active, which calls this again.
            // Without this way out it would replace the graph over and over.
            if (m_manager.FindView(u"alone") != nullptr)
                return;
            // Fetched before the old graph goes, as the new view shows the same arena.
            const Arena shown = m_manager.FindViewByArena(arena)->GetArena();
            const auto view = misc::MakeAutoPointer<vxOpenGLSceneManager::View>(shown, u"alone", true);
            m_manager.SetViewGraphContainer(misc::MakeAutoPointer<mmedia::vxOpenGLViewGraphContainer>(view));
        }

    private:
        vxOpenGLSceneManager& m_manager;
    };
    manager->AddNotificationHandler(misc::MakeAutoPointer<Replacer>(*manager));
    const Arena arena = left->GetArena();
    // With these references gone, the replacement destroys the old views while the manager is
    // still busy with the click. It must not touch them afterwards, and the focus has to end on
    // the new view.
    left = right = {}; // they belong to the graph alone
    separator = {};
    container = {};
    manager->OnButtonDown({100, 20});
    EXPECT_EQ(manager->GetFocusedView(), manager->FindView(u"alone"));
    EXPECT_EQ(&*manager->GetFocusedArena(), &*arena);
}

/// Views may live longer than who manages them.
TEST_F(vxOpenGLSceneManagerTest, ForgetsViewsThatHaveLeftTheWindow)
{
    manager->SetFocusedView(u"left");
    // Tries to move the focus in the middle of drawing, to a view that is about to leave the
    // window as well.
    left->SetRedrawCallback([this](vxOpenGLInteractiveArena&) { manager->SetFocusedView(u"right"); });
    const View other = MakeView(u"other", Red, left->GetArena());
    container->SetRoot(other); // the left view is drawn without its frame
    EXPECT_EQ(container->GetActiveView(), nullptr);
    // The left view still exists, held by the fixture, but is no longer part of the graph and so
    // can't be focused.
    EXPECT_FALSE(manager->SetFocusedView(u"left"));
    EXPECT_EQ(manager->GetFocusedView(), nullptr);

    // Setting the same container again makes its new root known and gives it the focus.
    manager->SetViewGraphContainer(container);
    EXPECT_EQ(manager->GetFocusedView(), &*other);
    EXPECT_EQ(container->GetActiveView(), &*other);
}

TEST_F(vxOpenGLSceneManagerTest, IsNotToldOnceItHasGone)
{
    // Arenas and container outlive the manager here. Drawing and activating a view would reach
    // into a destroyed manager if it hadn't withdrawn from both.
    manager.reset();
    left->GetArena()->Draw(true);
    container->SetActiveView(*left);
    EXPECT_EQ(log, "");
}

} // namespace
