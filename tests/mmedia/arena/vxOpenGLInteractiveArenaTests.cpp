/*
 * Draws small scenes and judges the arena by the pixels, depths and names that it gives back.
 * SetUpView makes a blue view without overlays, so that FindObjects can take what is more red or
 * green than blue for an object. Handlers and a recorder count calls, write a diary and throw on
 * demand, which shows how errors travel through a frame or a recording. Further tests cover
 * canvases shared with a host or another view, animated changes of the view, and views kept in the
 * settings, for which the configuration folder is redirected.
 */
#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <mmedia/arena/viewersettings.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/objects/vx3dCustomGraphic.h>

#include <misc/settings/vxWinRegParamStorage.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/imagefiles.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <functional>
#include <limits>
#include <stdlib.h>

namespace
{

using mmedia::vxOpenGLInteractiveArena;
using Point = mmedia::vxOpenGLScene::Point;

// The cube reaches one unit from its corner along x, y and z: with the corner {0, 0, 2} its upper
// side is at z = 3.
misc::vxAutoPointer<mmedia::vx3dGraphicObject> MakeCube(const Point& corner, const misc::vxColor& color)
{
    auto cube = misc::MakeAutoPointer<mmedia::vxMeshGraphic>(
        misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>(corner)));
    cube->GetAppearance().SetColor(color);
    return cube;
}

constexpr misc::vxColor Red{1, 0, 0};
constexpr misc::vxColor Green{0, 1, 0};

/// A view of 400 x 300 pixels that nobody sees, with nothing over its scene.
class vxOpenGLInteractiveArenaTest : public testing::Test
{
public:
    vxOpenGLInteractiveArenaTest() { SetUpView(arena); }

    // Static and with the view as an argument, so that tests can prepare further views alike.
    // Without a canvas the view gets one of its own; with that of another view, both draw into the
    // same pixels.
    static void SetUpView(vxOpenGLInteractiveArena& view, const vxOpenGLInteractiveArena::Canvas& canvas = nullptr)
    {
        view.InitializeContextState(canvas);
        view.Resize(400, 300);
        view.ShowCompass(false);
        view.ShowRuler(false);
        view.ShowOriginTriad(false);
        view.SetBgColor({0, 0, 1});
        view.AddLight({});
    }

    /// The smallest rectangle around all that is red or green, from the picture's upper left corner.
    [[nodiscard]] mmedia::ViewportRectangle FindObjects() const
    {
        const platform::GlContextScope context(arena.GetCanvas()->GetContext());
        const platform::Image image = arena.GetCanvas()->GetTarget().ReadPixels();
        // The limits start the wrong way round. If nothing is found, the width is 0 - 400 = -400,
        // and tests for an empty picture rely on its being negative.
        int left = image.size.width;
        int right = 0;
        int top = image.size.height;
        int bottom = 0;
        for (int y = 0; y < image.size.height; ++y)
            for (int x = 0; x < image.size.width; ++x)
            {
                const std::uint8_t* pixel = &image.pixels[static_cast<std::size_t>(y * image.size.width + x) * 3];
                // Shaded red such as (90, 0, 0) counts as an object. Blue, black, grey and white
                // don't, as their blue is at least as strong as the rest.
                if (pixel[2] >= std::max(pixel[0], pixel[1]))
                    continue;
                left = std::min(left, x);
                // The right and lower limits lie one past the last pixel, so that a single pixel
                // has a width of 1.
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
        return {left, top, right - left, bottom - top};
    }

    vxOpenGLInteractiveArena arena;
};

/// Mesa's software renderer once painted it black from the second frame on.
TEST(ZoomWindow, LeavesTheBackgroundAsItIs)
{
    // An arena of its own, because that of the fixture is initialized before a test could ask for
    // multisampling.
    vxOpenGLInteractiveArena arena;
    arena.SetMultisampleRequested(true);
    arena.SetMultisampleCount(4);
    vxOpenGLInteractiveArenaTest::SetUpView(arena);
    arena.AddGraphicObject(MakeCube({}, Red), {}, {});
    arena.FitToScene(false);
    for (const float x : {100.0F, 200.0F, 300.0F})
    {
        // Draws by itself: no Draw comes before the pixels are read.
        arena.ShowZoomWindowRectangle({50, 50}, {x, 150});
        const platform::GlContextScope context(arena.GetCanvas()->GetContext());
        // Brings the several samples of each pixel together, so that the picture read next has
        // what was drawn last.
        arena.GetCanvas()->GetTarget().Resolve();
        const platform::Image image = arena.GetCanvas()->GetTarget().ReadPixels();
        // The first pixel of row 150 lies to the left of the rectangle, which begins at x = 50,
        // and of the cube. Its blue must have stayed.
        EXPECT_EQ(image.pixels[image.GetRowLength() * 150 + 2], 255) << x;
    }
}

TEST_F(vxOpenGLInteractiveArenaTest, ShowsTheWholeSceneAsLargeAsPossible)
{
    // Together the cubes reach from x = 100 to 106, far from the origin, so a fit that took the
    // origin in would make them too small.
    arena.AddGraphicObject(MakeCube({100, 20, 3}, Red), u"near");
    arena.AddGraphicObject(MakeCube({105, 20, 3}, Green), u"far");
    const struct
    {
        const char* name;
        Point direction;
        // Six units on about 396 pixels give 66 for one, and (300 - 66) / 2 = 117 rows stay free
        // above. From the side the height limits the single unit to 297 pixels, with (400 - 297) /
        // 2, about 51, free at the left.
        mmedia::ViewportRectangle seen;
    } cases[] = {
        {"6 x 1 from above", {0, 0, 1}, {2, 117, 396, 66}},
        {"6 x 1 from below", {0, 0, -1}, {2, 117, 396, 66}},
        {"1 x 1 from the side", {1, 0, 0}, {51, 1, 297, 297}},
    };
    for (const auto& view : cases)
    {
        SCOPED_TRACE(view.name);
        arena.LookAlongDirection(view.direction, {0, 1, 0}, false);
        arena.FitToScene(false);
        arena.Draw(true);
        const mmedia::ViewportRectangle seen = FindObjects();
        constexpr int rounding = 2;
        EXPECT_NEAR(seen.x, view.seen.x, rounding);
        EXPECT_NEAR(seen.y, view.seen.y, rounding);
        EXPECT_NEAR(seen.width, view.seen.width, rounding);
        EXPECT_NEAR(seen.height, view.seen.height, rounding);
    }
}

TEST_F(vxOpenGLInteractiveArenaTest, ShowsSmallPartsThatStandFarApart)
{
    const auto part = MakeCube({0, 0, 0}, Green);
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"here");
    arena.AddGraphicObject(part, u"there");
    // The part is moved after it was added, so the fit has to go by its present place and not by
    // the one it had then.
    part->SetTransformation(mmedia::vxOpenGLScene::Matrix::CreateTranslation({3, 0, -5000}));
    arena.FitToScene(false);
    arena.Draw(true);
    // The parts span x = 0 to 4 and should fill the width. The 5000 units between them in depth
    // must not make them smaller.
    EXPECT_GT(FindObjects().width, 390);

    // A factor above 1 shows more: the right edge of the view moves five times as far out.
    const float width = arena.GetCamera().GetOrthoRight();
    arena.Zoom(5, false);
    EXPECT_FLOAT_EQ(arena.GetCamera().GetOrthoRight(), 5 * width) << "There is more to be seen.";
}

TEST_F(vxOpenGLInteractiveArenaTest, ShowsWhatComesLaterAtOnce)
{
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"small scene");
    arena.FitToScene(false);
    // The depth range of the earlier fit doesn't reach this cube, so drawing has to widen it. The
    // first cube covers the columns 50 to 350, and the second continues to the edge at 400, which
    // makes about 350 pixels in all.
    arena.AddGraphicObject(MakeCube({1, 0, -5000}, Green), u"far behind");
    arena.Draw(true);
    EXPECT_GT(FindObjects().width, 330); // the first is 300 pixels wide
}

TEST_F(vxOpenGLInteractiveArenaTest, FindsWhatIsSeenAtAPoint)
{
    const auto glass = MakeCube({0, 0, 2}, Green);
    glass->GetAppearance().SetTransparency(0.5f);
    // The depths have to be found with one sample for each pixel as well as with several.
    for (const std::uint32_t samples : {0, 4})
    {
        SCOPED_TRACE(samples);
        vxOpenGLInteractiveArena view;
        view.SetMultisampleRequested(samples > 0);
        view.SetMultisampleCount(samples);
        SetUpView(view);
        view.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"below");
        view.AddGraphicObject(glass, u"glass");
        // Four units on 400 pixels make 100 pixels for a unit. The cubes thus cover the columns
        // 150 to 250: the point (200, 150) hits their middle, and (10, 150) the background.
        view.SetCamera({{{0.5f, 0.5f, 10}, {0.5f, 0.5f, 0}, {0, 1, 0}}, -2, 2, -1.5f, 1.5f, -100, 100}, false);
        view.Draw(true);

        // What is transparent is looked through, unless it is to be found, too.
        constexpr float depthStep = 1e-3f;
        // The glass ends at z = 3, but drawing it has left no depth to be found, so the result is
        // the upper side of the red cube at z = 1.
        ASSERT_TRUE(view.UnprojectWindowPoint(200, 150));
        EXPECT_NEAR(view.UnprojectWindowPoint(200, 150)->z, 1, depthStep);
        // Replaces the depths of the last frame: from here on the glass counts, and the same point
        // gives z = 3.
        view.DrawOpaqueForPicking();
        EXPECT_NEAR(view.UnprojectWindowPoint(200, 150)->z, 3, depthStep);
        // Where nothing was drawn there is no point, and a place outside the window gives none
        // either instead of failing.
        EXPECT_FALSE(view.UnprojectWindowPoint(10, 150));
        EXPECT_FALSE(view.UnprojectWindowPoint(-10, 5000));

        EXPECT_EQ(view.GetPickLine(10, 150).name, u"");
        EXPECT_NE(view.GetPickLine(200, 150).name, u"");
        // The line to the surface ends where it meets it, here on the glass.
        EXPECT_NEAR(view.GetPickLine(200, 150).line.GetEndPoint().z, 3, depthStep);

        EXPECT_TRUE(view.IsObjectAtPoint(200, 150, u"glass"));
        EXPECT_TRUE(view.IsObjectAtPoint(200, 150, u"below")); // others don't hide it
        EXPECT_FALSE(view.IsObjectAtPoint(200, 150, u"other"));
        EXPECT_FALSE(view.IsObjectAtPoint(10, 10, u"below"));
    }
}

/// Or a tool would be sent there.
TEST_F(vxOpenGLInteractiveArenaTest, TakesTheCoordinateCrossForNoSurface)
{
    arena.ShowCompass(true);
    arena.Draw(true);
    // The scene has no graphic object, so a name could come from nothing but the cross.
    int surfaces = 0;
    for (int y = 100; y < 300; y += 3)
        for (int x = 0; x < 200; x += 3)
            surfaces += !arena.GetPickLine(x, y).name.empty();
    EXPECT_EQ(surfaces, 0);
}

/// Stands for a toolpath, which draws itself.
struct LineGraphic : mmedia::vx3dCustomGraphic
{
    explicit LineGraphic(const std::vector<Point>& points)
        : vx3dCustomGraphic(misc::MakeAutoPointer<cadcam::vx3dPolyLine<float>>(points))
    {
    }
};

TEST_F(vxOpenGLInteractiveArenaTest, FindsTheEdgeAtAPoint)
{
    // Two edges, of which the second goes up from the origin. The points are the line's own
    // coordinates, and its transformation is added to them, so PickEdge is expected to answer with
    // z = 5.
    const auto line = misc::MakeAutoPointer<LineGraphic>(std::vector<Point>{{-1, 0, 0}, {0, 0, 0}, {0, 1, 0}});
    line->SetTransformation(mmedia::vxOpenGLScene::Matrix::CreateTranslation({0, 0, 5}));
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    arena.AddGraphicObject(line, u"path");
    arena.SetCamera({{{0, 0, 10}, {0, 0, 0}, {0, 1, 0}}, -2, 2, -1.5f, 1.5f, -100, 100}, false);

    // With 100 pixels for a unit the origin is at (200, 150) and the upper end at (200, 50). The
    // point is 2 pixels beside the edge and 20 from that end, but 80 from the other, which decides
    // what is nearer. No frame has been drawn before.
    const auto edge = arena.PickEdge(198, 70); // beside the upper end of the second one
    ASSERT_TRUE(edge);
    EXPECT_EQ(edge->nearer, (Point{0, 1, 5}));
    EXPECT_EQ(edge->farther, (Point{0, 0, 5}));
    EXPECT_FALSE(arena.PickEdge(300, 250));

    line->SetTransformation(mmedia::vxOpenGLScene::Matrix::CreateTranslation({0, 0, -5}));
    // Column 203 is x = 0.03 and so in front of the line within the cube, whose upper side at z =
    // 1 covers it. At 198 the point would lie beside the cube.
    EXPECT_FALSE(arena.PickEdge(203, 70)); // the cube hides it
}

TEST_F(vxOpenGLInteractiveArenaTest, ShowsTheSamePictureWhileItIsFrozen)
{
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    arena.FitToScene(false);
    arena.SetFrozenImage(true, true);
    const mmedia::ViewportRectangle before = FindObjects();
    EXPECT_GT(before.width, 200);
    // The scene is emptied, so a picture that still shows the cube can't have been drawn anew.
    arena.RemoveAllGraphicObjects();
    arena.Draw(true);
    EXPECT_EQ(FindObjects(), before);
    arena.SetFrozenImage(false, false);
    arena.Draw(true);
    EXPECT_LT(FindObjects().width, 0);
}

TEST_F(vxOpenGLInteractiveArenaTest, LivesOnWhenItWasFrozenWhileNobodySawIt)
{
    // A view of no size has no pixels to keep. Freezing it must neither fail nor leave it frozen
    // once it has a size again.
    arena.Resize(0, 0);
    arena.SetFrozenImage(true, true);
    arena.SetFrozenImage(false, false);
    arena.Resize(400, 300);
    arena.Draw(true);
    EXPECT_FALSE(arena.IsImageFrozen());
}

TEST_F(vxOpenGLInteractiveArenaTest, TurnsAboutWhatTheUserPointsAt)
{
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    arena.SetCamera({{{0, 0, 10}, {0, 0, 0}, {0, 1, 0}}, -2, 2, -1.5f, 1.5f, -100, 100}, false);
    const auto expectCenter = [this](const Point& expected)
    {
        // One pixel is 0.01 units wide here, so this allows for one and a half.
        constexpr float pixels = 0.015f;
        EXPECT_LE(GetLength(arena.GetRotationCenter().point - expected), pixels);
    };
    // 20 pixels to the right of the origin and 20 above it are 0.2 units each; z is that of the
    // cube's upper side.
    arena.SetRotationCenterAtPoint(220, 130);
    expectCenter({0.2f, 0.2f, 1});
    // Three pixels to the left of the cube nothing is hit, yet the center goes to its nearby edge
    // at x = 0 rather than to the middle of the scene.
    arena.SetRotationCenterAtPoint(197, 130); // just beside it
    expectCenter({0, 0.2f, 1});
    // Far from the cube the middle of the scene is taken.
    arena.SetRotationCenterAtPoint(50, 50);
    expectCenter({0.5f, 0.5f, 0.5f});

    arena.SetRotationCenterPinned(true);
    arena.SetRotationCenterToViewCenter();
    arena.SetRotationCenterAtPoint(50, 50);
    // The middle of the cube is about 0.87 from the origin. A greater distance shows that it
    // hasn't replaced the pinned center.
    EXPECT_GT(GetLength(arena.GetRotationCenter().point), 1); // a pinned one is found before the background
}

TEST_F(vxOpenGLInteractiveArenaTest, CanBeMovedBeforeItWasFitted)
{
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    // From here to the fit, the calls work with the camera as the arena was made with it. None may
    // spoil the view for those that follow.
    arena.GetViewHistory().RecordView();
    arena.Manipulate({1, 1, 1}, {});
    arena.ZoomToScreenRectangle({10, 10}, {200, 150});
    arena.SetRotationCenterPinned(true);
    arena.SetRotationCenterAtPoint(220, 130);
    arena.RotateView(10, 20, 30);
    arena.FitToScene(false);
    arena.GetViewHistory().PreviousView();
    arena.Draw(true);
    EXPECT_GT(FindObjects().width, 200);
}

/// Fails while it is told to.
struct FailingHandler : mmedia::vxOpenGLSceneNotificationHandler
{
    void OnBeforeSceneDraw() override
    {
        // Counted before anything can throw, so that failed frames are included.
        ++frames;
        // Asks for a frame within a frame. The arena has to turn this down, or the two would call
        // each other without end.
        if (view != nullptr)
            view->Draw(true);
        if (code != 0)
            throw misc::vxException(code, u"drawing failed");
    }

    // Zero lets the frame succeed; other values are thrown.
    std::uint32_t code = 0;
    int frames = 0;
    vxOpenGLInteractiveArena* view = nullptr; ///< to be drawn within its frame
};

TEST_F(vxOpenGLInteractiveArenaTest, TellsOfEachFailureOnce)
{
    const auto handler = misc::MakeAutoPointer<FailingHandler>();
    handler->view = &arena;
    arena.AddNotificationHandler(handler);
    // A failure is raised if the frame before didn't fail with the same code. The second 7 in a
    // row is kept quiet, 8 is new, the 7 after it is new again, and a good frame makes the next 7
    // worth telling once more.
    const struct
    {
        std::uint32_t code;
        bool isRaised;
    } frames[] = {{0, false}, {7, true}, {7, false}, {8, true}, {7, true}, {0, false}, {7, true}};
    for (const auto& frame : frames)
    {
        handler->code = frame.code;
        EXPECT_EQ(!tests::GetErrorCodes([this] { arena.Draw(true); }).empty(), frame.isRaised);
        // Has to hold after an exception, too: an arena that still took itself to be drawing would
        // turn down the next frame.
        EXPECT_FALSE(arena.IsDrawing());
    }
    // One for each of the seven rounds, so the nested calls have added none.
    EXPECT_EQ(handler->frames, 7);
    handler->code = 0;
    arena.DrawOpaqueForPicking();
    EXPECT_EQ(handler->frames, 8); // nor is a frame drawn within a pick

    const platform::GlContextScope context(arena.GetCanvas()->GetContext());
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

TEST_F(vxOpenGLInteractiveArenaTest, DrawsInViewportsOfAnySize)
{
    arena.ShowCompass(true);
    arena.ShowRuler(true);
    arena.ShowGrid(true);
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    // Empty, a single pixel, flat, larger than the window and wholly outside it. Fitting divides
    // by such sizes, and drawing and picking must get along with them.
    for (const mmedia::ViewportRectangle& viewport : {mmedia::ViewportRectangle{0, 0, 0, 0},
                                                      {10, 10, 1, 1},
                                                      {0, 0, 400, 2},
                                                      {-100, -100, 1000, 1000},
                                                      {500, 500, 100, 100}})
    {
        arena.SetViewportRectangle(viewport);
        arena.FitToScene(false);
        EXPECT_NO_THROW(arena.Draw(true));
        EXPECT_NO_THROW((void)arena.UnprojectWindowPoint(5, 5));
        EXPECT_NO_THROW((void)arena.IsObjectAtPoint(5, 5, u"cube"));
    }
    arena.Resize(0, 0);
    EXPECT_NO_THROW(arena.Draw(true));
    const platform::GlContextScope context(arena.GetCanvas()->GetContext());
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

TEST_F(vxOpenGLInteractiveArenaTest, DrawsPicturesOfAnySize)
{
    const auto handler = misc::MakeAutoPointer<FailingHandler>();
    arena.AddNotificationHandler(handler);
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    arena.FitToScene(false);
    arena.Draw(true);
    const mmedia::ViewportRectangle before = FindObjects();
    const mmedia::vxOpenGLCamera camera = arena.GetCamera();

    // Reading the target needs a current context, and so does giving it up. As the target is
    // declared after this scope object, it is destroyed before it.
    const platform::GlContextScope context(arena.GetCanvas()->GetContext());
    platform::GlTarget target;
    // The view is wide and the picture is high. The cube nearly filled the smaller side of the
    // view, so it should take about 990 of the 1000 columns and the rows from about 505 to 1495.
    // That puts column 20 inside it and row 400 above it.
    target.Resize({1000, 2000}, 4);
    arena.DrawOffScreen(target);
    const platform::Image picture = target.ReadPixels();
    const auto getRed = [&picture](std::size_t x, std::size_t y) { return picture.pixels[3 * (y * 1000 + x)]; };
    EXPECT_GT(getRed(500, 1000), 50);
    EXPECT_GT(getRed(20, 1000), 50); // as wide as the picture
    EXPECT_EQ(getRed(500, 400), 0);

    handler->code = 7;
    // Draw raises a repeated code just once, but here the second call has to raise it again.
    EXPECT_THAT([&] { arena.DrawOffScreen(target); }, tests::Raises(7));
    EXPECT_THAT([&] { arena.DrawOffScreen(target); }, tests::Raises(7)); // no picture is lost in silence
    handler->code = 0;

    // Neither the good picture nor the failed ones may leave a trace in the window, its size or
    // its camera.
    EXPECT_EQ(FindObjects(), before);
    EXPECT_EQ(arena.GetWindowSize(), (mmedia::WindowSize{400, 300}));
    EXPECT_EQ(arena.GetCamera().GetProjectionMatrix(), camera.GetProjectionMatrix());
    arena.Draw(true);
    EXPECT_EQ(FindObjects(), before);
}

TEST_F(vxOpenGLInteractiveArenaTest, TakesASnapshot)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring file = misc::vxstring(folder.Path().string()) + u"/view.bmp";
    arena.TakeSnapshot(60, 50, true, file);
    const std::optional<platform::Image> image = platform::LoadImage(file);
    ASSERT_TRUE(image);
    EXPECT_EQ(image->size, (platform::PixelSize{60, 50}));
    EXPECT_EQ(image->pixels[2], 255); // the blue background, without a dot
    // The view has no objects, so whatever is found here would be left over from taking the
    // snapshot.
    EXPECT_LT(FindObjects().width, 0);
    // The picture written before is used as if it were a folder, so nothing can be written there.
    EXPECT_THAT([&] { arena.TakeSnapshot(60, 50, true, file + u"/no folder.bmp"); },
                testing::Throws<misc::vxException>());
}

TEST_F(vxOpenGLInteractiveArenaTest, LeavesTheHostAlone)
{
    // Plays a program with a context, a bound target and a display list of its own. The view works
    // within that context and has to leave these things as they were, both after drawing and after
    // its end.
    const platform::GlContext host = platform::GlContext::Create();
    const platform::GlContextScope context(host);
    platform::GlTarget hostTarget;
    hostTarget.Resize({10, 10});
    hostTarget.Bind();
    // Reserves an empty list, which counts as a list from now on. It would be gone if the view
    // deleted lists other than its own.
    const GLuint hostList = glGenLists(1);
    {
        vxOpenGLInteractiveArena view;
        SetUpView(view, std::make_shared<platform::GlCanvas>(nullptr, 0, host));
        view.AddGraphicObject(MakeCube({}, Red), u"cube");
        view.FitToScene(false);
        view.Draw(true);
        EXPECT_EQ(platform::GlContext::GetCurrent(), host);
        // This one switches to another context while it draws and must then bring back the host's.
        arena.Draw(true); // in a context of its own
        EXPECT_EQ(platform::GlContext::GetCurrent(), host);
    }
    EXPECT_EQ(platform::GlContext::GetCurrent(), host);
    EXPECT_TRUE(glIsList(hostList));
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    glClearColor(0, 1, 0, 1);
    // Clearing is confined to the scissor box while that test is on, so it is turned off to reach
    // the whole target.
    glDisable(GL_SCISSOR_TEST);
    glClear(GL_COLOR_BUFFER_BIT);
    // Nothing has been bound again since the view was drawn. Green in the host's target shows that
    // the view didn't leave another one bound.
    EXPECT_EQ(hostTarget.ReadPixels().pixels[1], 255); // drawing still goes there
}

TEST_F(vxOpenGLInteractiveArenaTest, SharesItsWindowWithOtherViews)
{
    // Held by a pointer, so that it can go before the arena with which it shares canvas, display
    // lists and cube.
    auto other = std::make_unique<vxOpenGLInteractiveArena>();
    SetUpView(*other, arena.GetCanvas());
    other->SetDisplayListCache(arena.GetDisplayListCache());
    const auto cube = MakeCube({0, 0, 0}, Red);
    arena.AddGraphicObject(cube, u"cube");
    other->AddGraphicObject(cube, u"cube");
    arena.SetViewportRectangle({0, 0, 200, 300});
    other->SetViewportRectangle({200, 0, 200, 300});
    arena.FitToScene(false);
    other->FitToScene(false);
    arena.Draw(true);
    EXPECT_LE(FindObjects().width, 200);
    other->Draw(true);
    // Both halves are filled now: drawing the right one has not cleared the left one.
    EXPECT_GT(FindObjects().width, 390);
    ASSERT_TRUE(arena.UnprojectWindowPoint(100, 150));
    ASSERT_TRUE(other->UnprojectWindowPoint(300, 150));
    // Points count from the corner of the window, not of the viewport. 100 and 300 are the middles
    // of the halves, and both views show the middle of the same cube there.
    EXPECT_NEAR(arena.UnprojectWindowPoint(100, 150)->x, 0.5f, 0.01f);
    EXPECT_NEAR(other->UnprojectWindowPoint(300, 150)->x, 0.5f, 0.01f);

    // What the views share must outlast the first of them to go.
    other.reset();
    arena.Draw(true);
    EXPECT_TRUE(arena.UnprojectWindowPoint(100, 150));
}

/// Grabs one frame when it starts, as a thread would do later.
struct TestRecorder : mmedia::ViewRecorder
{
    // Keeps a reference, so the diary must outlive the recorder.
    explicit TestRecorder(std::vector<std::string>& diary) : m_diary(diary) {}

    [[nodiscard]] std::int32_t GetBytesPerPixel() const override
    {
        // Fails before the recording has begun and therefore writes nothing into the diary.
        if (hasNoFormat)
            throw misc::vxException(4, u"no format");
        return 4;
    }
    void Start(mmedia::FrameSource& source) override
    {
        // Written before the exception, so that a refused start shows in the diary, too. The
        // source is kept only if the start succeeds.
        m_diary.emplace_back("start");
        if (isRefusing)
            throw misc::vxException(5, u"no room");
        frames = &source;
    }
    void Stop() override
    {
        m_diary.emplace_back("stop");
        if (failsToStop)
            throw misc::vxException(6, u"can't be closed");
    }

    /// Of the last frame.
    [[nodiscard]] std::array<int, 3> GetPixel(int x, int y)
    {
        // The format is asked for at each call and the buffer made to fit. The bytes come as blue,
        // green, red and a fourth that is skipped; the result is turned into red, green, blue.
        const auto [width, height, bytes] = frames->GetFormat();
        m_frame.resize(static_cast<std::size_t>(width * height * bytes));
        frames->GrabFrame(m_frame);
        const std::byte* pixel = &m_frame[static_cast<std::size_t>((y * width + x) * bytes)];
        return {std::to_integer<int>(pixel[2]), std::to_integer<int>(pixel[1]), std::to_integer<int>(pixel[0])};
    }

    mmedia::FrameSource* frames = nullptr;
    bool isRefusing = false;
    bool hasNoFormat = false;
    bool failsToStop = false;

private:
    std::vector<std::string>& m_diary;
    std::vector<std::byte> m_frame;
};

TEST_F(vxOpenGLInteractiveArenaTest, GivesItsFramesToARecorder)
{
    std::vector<std::string> diary;
    const auto recorder = misc::MakeAutoPointer<TestRecorder>(diary);
    // Without a recorder nothing starts and nothing is raised. Stopping what doesn't run is an
    // error, however.
    arena.StartVideoCapture(nullptr);
    EXPECT_FALSE(arena.IsVideoCaptureRunning());
    EXPECT_THAT([this] { arena.StopVideoCapture(); }, tests::Raises(0, u"Accessing VX_NULL pointer"));

    arena.Resize(403, 302);
    arena.StartVideoCapture(recorder);
    EXPECT_TRUE(arena.IsVideoCaptureRunning());
    // The frames are a little smaller than the window of 403 x 302 pixels.
    EXPECT_EQ(recorder->frames->GetFormat().width, 400);
    EXPECT_EQ(recorder->frames->GetFormat().height, 300);
    EXPECT_EQ(recorder->GetPixel(383, 282), (std::array{0, 0, 255})); // where the user sees the red dot
    // The window has the dot near its right edge while the frame is blue at that place: the user
    // is told of the recording, but the recording doesn't show it.
    EXPECT_EQ(FindObjects().x, 374);
    arena.SetBgColor({0, 1, 0});
    arena.Draw(true);
    EXPECT_EQ(recorder->GetPixel(0, 0), (std::array{0, 255, 0}));

    // The frames keep their size when the view doesn't.
    arena.Resize(200, 300);
    arena.Draw(true);
    // The view of 200 x 300 pixels stands in the middle of the frame of 400, from column 100 to
    // 300. Columns 200 and 105 are within it, and 50 is in the black margin.
    EXPECT_EQ(recorder->GetPixel(200, 150), (std::array{0, 255, 0}));
    EXPECT_EQ(recorder->GetPixel(105, 2), (std::array{0, 255, 0}));
    EXPECT_EQ(recorder->GetPixel(50, 150), (std::array{0, 0, 0}));
    arena.Resize(403, 302);

    // An error of the recorder's thread reaches the view's own.
    recorder->frames->OnCaptureError(misc::vxException(9, u"disk full"));
    EXPECT_THAT([this] { arena.Draw(true); }, tests::Raises(9, u"disk full"));
    EXPECT_FALSE(arena.IsVideoCaptureRunning());
    EXPECT_EQ(diary, (std::vector<std::string>{"start", "stop"}));

    recorder->isRefusing = true;
    EXPECT_THAT([&] { arena.StartVideoCapture(recorder); }, tests::Raises(5, u"no room"));
    EXPECT_FALSE(arena.IsVideoCaptureRunning());

    // The refused start has left its own entry, which would spoil the comparison below.
    diary.clear();
    recorder->isRefusing = false;
    {
        // The view ends while it is recording, and that has to stop the recorder.
        vxOpenGLInteractiveArena view;
        SetUpView(view);
        view.StartVideoCapture(recorder);
    }
    EXPECT_EQ(diary, (std::vector<std::string>{"start", "stop"}));
}

TEST_F(vxOpenGLInteractiveArenaTest, TellsWhatWentWrongWithARecording)
{
    /// Ends the recording within its first frame.
    struct EndingHandler : mmedia::vxOpenGLSceneNotificationHandler
    {
        void OnSceneDraw(mmedia::vxOpenGLScene& scene) override
        {
            // The handler is told of a scene, but recording belongs to the arena. The cast to a
            // reference throws if the scene is something else.
            auto& view = dynamic_cast<vxOpenGLInteractiveArena&>(scene);
            if (view.IsVideoCaptureRunning())
                view.StopVideoCapture();
        }
    };
    std::vector<std::string> diary;
    const auto recorder = misc::MakeAutoPointer<TestRecorder>(diary);
    const auto start = [&] { arena.StartVideoCapture(recorder); };

    recorder->hasNoFormat = true;
    EXPECT_THAT(start, tests::Raises(4, u"no format"));
    recorder->hasNoFormat = false;

    // Two errors at once: the first one, from the start, has to come through, and the one from
    // cleaning up must not replace it.
    recorder->failsToStop = true;
    recorder->isRefusing = true;
    EXPECT_THAT(start, tests::Raises(5, u"no room"));
    recorder->isRefusing = false;
    start();
    // Here, too, the full disk is told of and not the failure to stop that follows it.
    recorder->frames->OnCaptureError(misc::vxException(9, u"disk full"));
    EXPECT_THAT([this] { arena.Draw(true); }, tests::Raises(9, u"disk full"));
    start();
    // With no earlier error to tell of, that of stopping is raised itself.
    EXPECT_THAT([this] { arena.StopVideoCapture(); }, tests::Raises(6, u"can't be closed"));
    recorder->failsToStop = false;
    EXPECT_NO_THROW(arena.Draw(true));

    diary.clear();
    // Added last, since it would end the recordings of the steps above as well.
    arena.AddNotificationHandler(misc::MakeAutoPointer<EndingHandler>());
    EXPECT_THAT(start, tests::Raises(0, u"Unknown exception on StartCapture"));
    // There is no "start": the first frame is drawn before the recorder is started, and the
    // handler has ended the recording by then.
    EXPECT_EQ(diary, (std::vector<std::string>{"stop"}));
    EXPECT_FALSE(arena.IsVideoCaptureRunning());
}

TEST_F(vxOpenGLInteractiveArenaTest, GoesToAnotherViewInSteps)
{
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "Xvfb is not installed";
    vxOpenGLInteractiveArena view(platform::ViewWindow::Open({800, 600}, u"view")); // all of the screen
    view.InitializeContextState();
    view.SetAnimationTime(100);
    const auto handler = misc::MakeAutoPointer<FailingHandler>();
    view.AddNotificationHandler(handler);
    view.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    view.FitToBoundingBox(false);
    // Without animation, the fit changes the camera but draws nothing.
    EXPECT_EQ(handler->frames, 0);

    const Point center = view.GetCamera().GetCenter();
    const float distance = GetLength(view.GetCamera().GetEyePosition() - center);
    // Each way begins where the one before it ended. The second is a half turn about the upright
    // axis and the fourth one that also turns the view upside down, so neither has a shortest way.
    const struct
    {
        const char* name;
        Point direction;
        Point up;
    } ways[] = {{"to the side", {1, 0, 0}, {0, 1, 0}},
                {"to the other side", {-1, 0, 0}, {0, 1, 0}},
                {"from there to the top", {0, 1, 0}, {1, 0, 0}},
                {"and on its head", {0, -1, 0}, {-1, 0, 0}}};
    for (const auto& way : ways)
    {
        SCOPED_TRACE(way.name);
        handler->frames = 0;
        view.LookAlongDirection(way.direction, way.up, true);
        // At least one step in between and the end itself.
        EXPECT_GE(handler->frames, 2);
        // Compared without tolerance: the last step has to set the wanted view itself, not the sum
        // of the steps.
        EXPECT_EQ(view.GetCamera().GetEyePosition(), center + distance * way.direction);
        EXPECT_EQ(view.GetCamera().GetUpDirection(), way.up);
    }

    // Brings the view to its goal first, so that the same call has nothing left to move below.
    view.FitToScene(true);
    handler->frames = 0;
    view.FitToScene(true);
    EXPECT_EQ(handler->frames, 1) << "it is there already";
    view.Zoom(2, false);
    view.FitToScene(true);
    EXPECT_GE(handler->frames, 4);

    // The cursor is in the middle of the screen.
    const std::optional<platform::PixelPoint> cursor = view.GetWindow()->GetCursorPosition();
    ASSERT_TRUE(cursor);
    EXPECT_EQ(view.GetObjectNameUnderCursor(), u"cube");
    EXPECT_TRUE(view.IsObjectUnderCursor(u"cube"));
    EXPECT_FALSE(view.IsObjectUnderCursor(u"other"));
    view.SetRotationCenterAtCursor();
    EXPECT_NEAR(view.GetRotationCenter().point.y, 0, 1e-3f); // the lower side, which is seen

    // What is under it stays there.
    const auto getPoint = [&] { return view.GetPickLine(cursor->x, cursor->y).line.GetStartPoint(); };
    // The view looks along y from below, so x and z tell where the point is on the screen.
    const Point before = getPoint();
    const float width = view.GetCamera().GetOrthoRight();
    view.ZoomAtCursor(0.5f);
    // A factor below 1 shows less, here half the width.
    EXPECT_FLOAT_EQ(view.GetCamera().GetOrthoRight(), width / 2);
    EXPECT_NEAR(getPoint().x, before.x, 1e-3f);
    EXPECT_NEAR(getPoint().z, before.z, 1e-3f);
}

TEST_F(vxOpenGLInteractiveArenaTest, KeepsAViewForLaterRuns)
{
    const tests::TemporaryFolder folder;
    // Turns the settings into files of the temporary folder. This has to come before the first
    // access, or the user's own would be read and written.
    setenv("XDG_CONFIG_HOME", folder.Path().c_str(), 1);
    const mmedia::vxOpenGLCamera camera({{1, 2, 30}, {1, 2, 3}, {0, 1, 0}}, -40, 40, -30, 30, -5, 6);
    mmedia::LoadViewerSettingsFromRegistry(arena); // nothing is there
    arena.SetCamera(camera, false);
    mmedia::SaveViewerSettingsToRegistry(arena);
    // Leads the camera away from what was saved, so that a load which did nothing would be
    // noticed.
    arena.RotateView(10, 20, 30);
    arena.Zoom(0.5f, false);
    mmedia::LoadViewerSettingsFromRegistry(arena);
    EXPECT_EQ(arena.GetCamera().GetLookAt(), camera.GetLookAt());
    EXPECT_EQ(arena.GetCamera().GetProjectionMatrix(), camera.GetProjectionMatrix());

    // Opens the place where the functions above keep their values, so that single ones can be
    // damaged.
    misc::vxWinRegParamStorage storage(u"VX", u"Devavovazuzurarev", u"ViewerSettings");
    arena.Zoom(0.5f, false);
    const mmedia::vxOpenGLCamera before = arena.GetCamera();
    const auto load = [this] { mmedia::LoadViewerSettingsFromRegistry(arena); };
    constexpr float nothing = std::numeric_limits<float>::quiet_NaN();
    constexpr float endless = std::numeric_limits<float>::infinity();
    const struct
    {
        const char16_t* name;
        std::vector<float> values;
    } damages[] = {
        {u"Far", {-5, nothing, endless}},
        {u"Right", {0, -40, nothing}},
        {u"ProjMatrix2", {0, endless}},
        {u"SceneCenterZ", {30, nothing}}, // where the eye is
        {u"UpDirectionY", {0, nothing}},
    };
    for (const auto& [name, values] : damages)
    {
        // Only one value is wrong at a time, as the sound one is written back before the next
        // name.
        const float sound = storage.ReadFloat(name);
        for (const float value : values)
        {
            storage.WriteFloat(name, value);
            EXPECT_THAT(load, tests::Raises(0, u"Unsupported model view matrix values"));
            // A load that fails must not have changed part of the camera.
            EXPECT_EQ(arena.GetCamera().GetProjectionMatrix(), before.GetProjectionMatrix());
            EXPECT_EQ(arena.GetCamera().GetLookAt(), before.GetLookAt());
        }
        storage.WriteFloat(name, sound);
    }
    EXPECT_NO_THROW(load());

    // An empty storage is accepted in silence, but one with a gap is not: the missing value is
    // raised as an error of the storage.
    storage.DeleteParameter(u"EyePositionX");
    // The successful load has replaced the camera, so the known one is set again for the
    // comparison.
    arena.SetCamera(before, false);
    EXPECT_THROW(load(), misc::vxParamStorageException);
    EXPECT_EQ(arena.GetCamera().GetProjectionMatrix(), before.GetProjectionMatrix());
    unsetenv("XDG_CONFIG_HOME");
}

TEST_F(vxOpenGLInteractiveArenaTest, BringsViewsBackUnstretched)
{
    const tests::TemporaryFolder folder;
    setenv("XDG_CONFIG_HOME", folder.Path().c_str(), 1);
    mmedia::vxViewHistory& history = arena.GetViewHistory();
    const struct
    {
        const char* name;
        std::function<void()> keep;
        std::function<void()> bringBack;
    } cases[] = {
        {"previous view", [&] { history.RecordView(); }, [&] { history.PreviousView(); }},
        {"saved view", [&] { history.SaveView(); }, [&] { history.RestoreSavedView(); }},
        {"view of a former run",
         [this] { mmedia::SaveViewerSettingsToRegistry(arena); },
         [this] { mmedia::LoadViewerSettingsFromRegistry(arena); }},
    };
    arena.AddGraphicObject(MakeCube({0, 0, 0}, Red), u"cube");
    for (const auto& one : cases)
    {
        arena.Resize(400, 300);
        arena.SetCamera({{{0.5f, 0.5f, 10}, {0.5f, 0.5f, 0}, {0, 1, 0}}, -2, 2, -1.5f, 1.5f, -100, 100}, false);
        one.keep();
        // The window turns from wide to high between keeping and bringing back. The zoom makes the
        // cube's size differ, so that a step which did nothing would fail.
        arena.Resize(200, 400);
        arena.Zoom(0.5f, false);
        one.bringBack();
        arena.Draw(true);
        const mmedia::ViewportRectangle cube = FindObjects();
        // Three units on 200 pixels give 66 for the cube. The same number for its height shows
        // that the view isn't stretched.
        EXPECT_NEAR(cube.width, 200 / 3, 1) << one.name; // the smaller side still shows 3
        EXPECT_NEAR(cube.height, 200 / 3, 1) << one.name;
    }
    unsetenv("XDG_CONFIG_HOME");
}

} // namespace
