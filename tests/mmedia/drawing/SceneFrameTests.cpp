/*
 * Draws small scenes into an offscreen picture and checks the color of single pixels, or the
 * object found at a place. A test binds a scene to the view, adds objects, draws a frame and reads
 * the result. Picking takes the same path: a request is stored in the scene, the next frame
 * answers it, and it must be reset before a normal frame is drawn. The view has to outlive the
 * scene, so it is declared first.
 */
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>

#include <tests/mmedia/drawing/OffscreenView.h>
#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <map>

namespace
{

using namespace mmedia;
using namespace tests;

/// Lets the tests look for objects, as a view does.
class Scene : public vxOpenGLScene
{
public:
    using vxOpenGLScene::GetPickRequest;
    [[nodiscard]] bool IsTransparencyEnabled() const override { return isTransparencyEnabled; }
    // Equals the projection that OffscreenView sets up, so that a unit is a pixel here too.
    [[nodiscard]] vxOpenGLCamera GetCamera() const override
    {
        vxOpenGLCamera camera;
        camera.SetOrtho(0, OffscreenView::Width, 0, OffscreenView::Height, -1000, 1000);
        return camera;
    }

    bool isTransparencyEnabled = true;
};

/// The red plate at the back, the green one before it, the blue one nearest, though its middle is the farthest from the
/// eye.
TEST(SceneFrame, MixesTransparentObjects)
{
    struct Case
    {
        const char* name;
        std::array<float, 3> transparencies;
        bool isTransparencyEnabled;
        const char* color;
    };
    // With 0.3 for all three, mixing from back to front over white gives about 0.09, 0.24, 0.73,
    // which is blue. Were the blue plate mixed in first, green would come out on top.
    const Case cases[] = {
        {"all opaque", {0, 0, 0}, true, "blue"},
        {"through the nearest", {0, 0, 0.9F}, true, "green"},
        {"the nearest is mixed in last", {0.3F, 0.3F, 0.3F}, true, "blue"},
        {"an opaque one hides what is behind", {0.3F, 0, 0.9F}, true, "green"},
        {"switched off", {0.9F, 0.9F, 0.9F}, false, "blue"},
    };
    const OffscreenView view;
    for (const Case& each : cases)
    {
        Scene scene;
        view.Bind(scene);
        scene.isTransparencyEnabled = each.isTransparencyEnabled;
        // Blue is added first although it is nearest, so neither the order of adding nor its
        // reverse gives the right picture.
        scene.AddGraphicObject(Plate({20, 20, 110, 70, -10}, Blue, each.transparencies[2]), {}, {});
        scene.AddGraphicObject(Plate({20, 20, 60, 60, -30}, Red, each.transparencies[0]), {}, {});
        scene.AddGraphicObject(Plate({20, 20, 60, 60, -20}, Green, each.transparencies[1]), {}, {});
        view.Draw(scene);
        EXPECT_EQ(view.GetColor(40, 40), each.color) << each.name;
    }
}

/// The viewer sees a dark side of a cube, and through it a bright one from within.
TEST(SceneFrame, MixesWhatLiesBehindInATransparentObjectFirst)
{
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    const auto cube =
        misc::MakeAutoPointer<vxMeshGraphic>(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()));
    cube->SetShowEdges(false);
    cube->GetAppearance().SetColor(Red);
    cube->GetAppearance().SetTransparency(0.1F);
    constexpr float size = 60;
    constexpr float sine = 0.985F; // of 80 degrees about the upright axis
    constexpr float cosine = 0.174F;
    // The rows of the matrix are written one after another, with the shift in the last column. The
    // cube reaches from x = 20 to about 89.5: its bright side ends near 79, and beyond that a side
    // is seen that is turned almost edge-on to the viewer.
    cube->SetTransformation(vxOpenGLScene::Matrix(
        {size * cosine, 0, size * sine, 20, 0, size, 0, 10, -size * sine, 0, size * cosine, 0, 0, 0, 0, 1}));
    scene.AddGraphicObject(cube, {}, {});
    view.Draw(scene);
    EXPECT_EQ(view.GetColor(50, 40), "red");
    // The dim side in front counts for 0.9 and the bright one behind it for 0.1. Mixed the other
    // way round, the pixel would be bright red.
    EXPECT_EQ(view.GetColor(85, 40), "dark red");
}

/// The green plate is larger, so its corners are others.
TEST(SceneFrame, ShowsTheLowestOfTheLayersInOnePlace)
{
    const OffscreenView view;
    for (const bool isGreenFirst : {false, true})
    {
        vxOpenGLScene scene;
        view.Bind(scene);
        const auto add = [&](const Rectangle& place, const misc::vxColor& color, int layer)
        {
            const auto plate = Plate(place, color);
            plate->SetLayer(layer);
            // Both plates are tilted alike into one plane, z = 3.7 * x + 1.3 * y. As their corners
            // differ, the depths worked out for a pixel may differ by rounding, so depth alone
            // cannot decide. The steep tilt also makes the colors dark.
            plate->SetTransformation(
                vxOpenGLScene::Matrix({0.8F, 0.1F, 0, 0, 0, 1, 0, 0, 3.7F, 1.3F, 1, 0, 0, 0, 0, 1}));
            scene.AddGraphicObject(plate, {}, {});
        };
        const Rectangle large{7, 9, 113, 67};
        if (isGreenFirst)
            add(large, Green, 1);
        add({20, 20, 70, 60}, Red, 0);
        if (!isGreenFirst)
            add(large, Green, 1);
        view.Draw(scene);
        // Only the green plate reaches this pixel; the red one ends at x = 60 in this row.
        EXPECT_EQ(view.GetColor(80, 40), "dark green");
        std::map<std::string, int> colors;
        for (int x = 22; x < 56; ++x)
            for (int y = 24; y < 56; ++y)
                ++colors[view.GetColor(x, y)];
        // Each of the 34 * 32 pixels, all well inside the red plate, has to show the lower layer,
        // whichever plate was added first.
        EXPECT_EQ(colors, (std::map<std::string, int>{{"dark red", 34 * 32}}));
    }
}

TEST(SceneFrame, RefusesTransparentObjectsInAWarpedView)
{
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    // The 0.5 in the last row makes w depend on z: at z = 2 it is 2 instead of 1. No object is
    // added, so the matrix alone must cause the exception.
    scene.SetViewMatrix(vxOpenGLScene::Matrix({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0.5F, 1}));
    EXPECT_THAT([&] { scene.Draw(true); }, Raises(0, u"Unsupported model view matrix values"));
}

// The parameter is the number of samples of the target.
class PickingTest : public testing::TestWithParam<int>
{
};

/// Names are places in the scene, counted from 1, with those of hidden objects.
TEST_P(PickingTest, FindsTheNearestObject)
{
    const OffscreenView view(GetParam());
    Scene scene;
    view.Bind(scene);
    scene.AddGraphicObject(Plate({0, 0, 50, 40, 10}, Red), u"Table", u"1");
    // Covers the whole height and lies nearest, so it would win most of the cases below if hidden
    // objects were not left out. It still takes number 2, which makes Part 3 and Glass 4.
    const Object hidden = Plate({0, 0, 100, 80, 50}, Red);
    hidden->SetVisible(false);
    scene.AddGraphicObject(hidden, u"Door", u"1");
    scene.AddGraphicObject(Plate({20, 0, 70, 40, 20}, Green), u"Part", u"1");
    scene.AddGraphicObject(Plate({40, 0, 90, 40, 30}, Blue, 0.5F), u"Glass", u"1");
    class Host final : public vxOpenGLSceneNotificationHandler
    {
        // Fills the window at z = 0, behind the plates, so the background case would fail if this
        // counted as a hit.
        void OnSceneDraw(vxOpenGLScene&) override { glRectf(0, 0, OffscreenView::Width, OffscreenView::Height); }
    };
    const auto host = misc::MakeAutoPointer<Host>();
    scene.AddNotificationHandler(host); // what it draws is no object

    struct Case
    {
        const char* name;
        std::int32_t x;
        std::int32_t y; ///< from the top
        std::int32_t size;
        const char16_t* wanted;
        std::int32_t found;
    };
    // An empty name accepts any object, and -1 means that none was found. As y counts from the
    // top, 60 is about 20 from the bottom and meets the plates, which end at 40, while 10 lies
    // above them. A square of 7 around x = 92 starts at 89 and so touches Glass, which ends at 90;
    // a square of 1 misses it.
    const Case cases[] = {
        {"the only one", 10, 60, 1, u"", 1},
        {"the nearer of two", 30, 60, 1, u"", 3},
        {"a transparent one", 60, 60, 1, u"", 4},
        {"by name", 30, 60, 1, u"Table", 1},
        {"not there", 60, 60, 1, u"Table", -1},
        {"background", 10, 10, 1, u"", -1},
        {"just beside it", 92, 60, 1, u"", -1},
        {"near enough", 92, 60, 7, u"", 4},
        {"in the corner of a large square", 110, 20, 50, u"Glass", 4},
        {"at the edge of the window", 0, 79, 9, u"", 1},
    };
    for (const Case& each : cases)
    {
        auto& request = scene.GetPickRequest();
        request = {.x = each.x, .y = each.y, .size = each.size, .name = each.wanted};
        view.Draw(scene);
        EXPECT_EQ(request->bestName, each.found) << each.name;
        // While a request is set, a frame serves picking; it is cleared so that the last frame
        // below is drawn in full.
        request.reset();
    }
    scene.RemoveNotificationHandler(host);
    view.Draw(scene);
    EXPECT_EQ(view.GetColor(10, 20), "red") << "a whole frame again";
}

INSTANTIATE_TEST_SUITE_P(Samples, PickingTest, testing::Values(0, 4));

/// What it shows may be gone with it.
TEST(SceneFrame, LeavesOutWhatTheDrawingOfAnotherObjectRemoves)
{
    const OffscreenView view;
    Scene scene;
    view.Bind(scene);
    Object removed;
    int count = 0;
    // Does nothing but count while removed is empty; later it takes the other object out in the
    // middle of a frame.
    const auto draw = [&]
    {
        ++count;
        if (removed)
            scene.RemoveGraphicObject(*removed, false);
    };
    scene.AddGraphicObject(misc::MakeAutoPointer<CustomGraphic>(draw, true), {}, {});
    const Object next = misc::MakeAutoPointer<CustomGraphic>([&] { ++count; }, true);
    scene.AddGraphicObject(next, {}, {});
    view.Draw(scene);
    // The first frame draws both objects, and the counter starts again at 0 for the second.
    EXPECT_EQ(std::exchange(count, 0), 2);
    removed = next;
    view.Draw(scene);
    // Only the first object was drawn. The test still holds the second, so the scene has to notice
    // the removal itself and cannot rely on the object being destroyed.
    EXPECT_EQ(count, 1);
}

TEST(SceneFrame, DrawsTheAxesOfAnObjectWhereItStands)
{
    const OffscreenView view;
    Scene scene;
    view.Bind(scene);
    // One unit wide and moved to 20, 20, the plate itself covers none of the pixels checked below,
    // so their colors come from the axes.
    const auto plate = Plate({-1, -1, 0, 0}, Red);
    plate->GetAppearance().SetShowAxisTriad(true);
    plate->SetTransformation(vxOpenGLScene::Matrix::CreateTranslation({20, 20, 0}));
    scene.AddGraphicObject(plate, u"Table", u"1");
    scene.SetViewport({0, 0, 1280, 800}); // of which the picture shows a corner
    view.Draw(scene);
    EXPECT_EQ(view.GetColor(40, 20), "red");   // x
    EXPECT_EQ(view.GetColor(20, 40), "green"); // y

    scene.ShowGraphicObject(u"Table", true);
    // This adds to the object's own transformation instead of replacing it: the axes now start at
    // x = 20 + 40 = 60 with y still 20, so x = 40 is empty and x = 80 lies on the red axis.
    scene.SetGraphicObjectTransformation(u"Table", cadcam::vxMatrix<double, 4, 4>::CreateTranslation({40, 0, 0}));
    view.Draw(scene);
    EXPECT_EQ(view.GetColor(40, 20), "white");
    EXPECT_EQ(view.GetColor(80, 20), "red");
}

/// A closed mesh is drawn without its backs only where nobody can see them.
TEST(SceneFrame, ShowsTheInsideOfMeshesThatAreCutOpen)
{
    struct Case
    {
        const char* name;
        float z; ///< where the front of the cube lies; the view ends at 1000
        bool isMirrored;
        const char* color;
    };
    // The view ends at z = 1000, so a cube from 970 to 1010 loses its front and shows the inside
    // of its back. If backs were left out there, the pixel would be white.
    const Case cases[] = {
        {"whole", 100, false, "red"},
        {"mirrored", 100, true, "red"},
        {"cut open by the end of the view", 1010, false, "red"},
    };
    const OffscreenView view;
    for (const Case& each : cases)
    {
        vxOpenGLScene scene;
        view.Bind(scene);
        const auto cube =
            misc::MakeAutoPointer<vxMeshGraphic>(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()));
        cube->SetShowEdges(false);
        cube->GetAppearance().SetColor(Red);
        // Mirrored, x runs from 60 down to 20, which puts the cube in the same place but reverses
        // the winding of its triangles; fronts must not be taken for backs.
        const float size = each.isMirrored ? -40.0F : 40.0F;
        const float left = each.isMirrored ? 60.0F : 20.0F;
        cube->SetTransformation(
            vxOpenGLScene::Matrix({size, 0, 0, left, 0, 40, 0, 20, 0, 0, 40, each.z - 40, 0, 0, 0, 1}));
        scene.AddGraphicObject(cube, {}, {});
        view.Draw(scene);
        EXPECT_EQ(view.GetColor(40, 40), each.color) << each.name;
    }
}

} // namespace
