/*
 * Pans, zooms and turns a camera and checks where points of the scene are seen afterwards. The
 * mover works on the scene's own camera: a test sets that camera and calls the mover, and GetPlace
 * then works out from the changed camera where a point lies in the window. The viewport covers x
 * from 200 to 1000 and y from 0 to 600, counted from the upper left corner of the window, so its
 * middle is (600, 300).
 */
#include <mmedia/arena/ViewMover.h>

#include <tests/mmedia/arena/SeenView.h>
#include <tests/support/Exceptions.h>

#include <cadcam/values/vectors.h>

#include <functional>

namespace
{

using tests::GetPlace;
using tests::Point;
using tests::WindowPoint;

constexpr int Repetitions = 200;
constexpr float Reach = 100;       ///< of the scenes, in their units
constexpr float PixelPart = 0.05f; ///< floats leave some hundredths of a pixel at this reach
constexpr float LengthPart = 1e-3f;

struct ViewMoverTest : testing::Test
{
    tests::SeenScene scene;
    tests::RandomViews random;
    // Declared after the scene, because it is built from the scene's members. A test may replace
    // the value of scene.camera without making a new mover.
    mmedia::ViewMover mover{scene.camera, scene, scene.ruler};

    void ExpectAt(const Point& point, float x, float y) const
    {
        const Point place = GetPlace(scene, point);
        EXPECT_NEAR(place.x, x, PixelPart);
        EXPECT_NEAR(place.y, y, PixelPart);
    }
};

TEST_F(ViewMoverTest, MovesWhatIsSeenWithTheMouse)
{
    for (int repetition = 0; repetition < Repetitions; ++repetition)
    {
        scene.camera = random.GetCamera(Reach);
        const Point point = random.GetPoint(Reach);
        const Point before = GetPlace(scene, point);
        const WindowPoint delta{random.Get(-300, 300), random.Get(-300, 300)};
        EXPECT_TRUE(mover.Pan(delta, true));
        // Window y counts downwards. For the delta (10, 20), a point seen at (500, 300) moves to
        // (490, 320).
        ExpectAt(point, before.x - delta.x, before.y + delta.y);
        // Only the latest pan is told, not the sum over the repetitions.
        EXPECT_EQ(mover.GetPan().x, delta.x);
    }
}

TEST_F(ViewMoverTest, KeepsWhatIsUnderTheCursorWhileItZooms)
{
    for (int repetition = 0; repetition < Repetitions; ++repetition)
    {
        scene.camera = random.GetCamera(Reach);
        const Point point = random.GetPoint(Reach);
        const Point before = GetPlace(scene, point);
        // The view is symmetric, so its right border stands for half the width; a factor below 1
        // shows less of the scene, enlarged.
        const float width = scene.camera.GetOrthoRight();
        const float factor = random.Get(0.5f, 1.5f);
        EXPECT_TRUE(mover.ZoomAtPoint({before.x, before.y}, factor));
        EXPECT_FLOAT_EQ(scene.camera.GetOrthoRight(), factor * width);
        ExpectAt(point, before.x, before.y);
    }
}

TEST_F(ViewMoverTest, FillsTheViewportWithARectangle)
{
    for (int repetition = 0; repetition < Repetitions; ++repetition)
    {
        scene.camera = random.GetCamera(Reach);
        const float width = random.Get(50, 300); // small enough to find room on all sides
        const float height = random.Get(50, 200);
        const WindowPoint corner{random.Get(400, 500), random.Get(200, 300)};
        const Point middle = random.GetPoint(Reach);
        const Point place = GetPlace(scene, middle);
        // Pan subtracts delta.x and adds delta.y, so these differences bring the point to the
        // middle of the rectangle.
        mover.Pan({place.x - corner.x - width / 2, corner.y + height / 2 - place.y}, true); // into the rectangle
        const float pixels = scene.camera.GetOrthoRight();

        EXPECT_TRUE(mover.ZoomToRectangle(corner, {corner.x + width, corner.y + height}));
        ExpectAt(middle, 600, 300); // the middle of the viewport
        // The larger ratio counts, so that the whole rectangle fits: 200 x 60 pixels give
        // max(0.25, 0.1) = 0.25.
        EXPECT_FLOAT_EQ(scene.camera.GetOrthoRight(), pixels * std::max(width / 800, height / 600));
    }
}

TEST_F(ViewMoverTest, ShowsNothingBeyondTheViewAtAnEdge)
{
    scene.camera = {{}, -400, 400, -300, 300, -1000, 1000};     // a pixel is one unit
    // The factor is max(40 / 800, 300 / 600) = 0.5, a view 400 wide. Centred on x = 970 it would
    // reach from 770 to 1170, past the old edge at 1000, so it is moved back to 600 to 1000.
    EXPECT_TRUE(mover.ZoomToRectangle({950, 100}, {990, 400})); // half as high as the viewport, and narrow
    EXPECT_FLOAT_EQ(scene.camera.GetOrthoRight(), 200);
    // y = 50 was seen at 250, the middle between 100 and 400, and therefore comes to 300.
    ExpectAt({400, 50, 0}, 1000, 300); // what was at the right edge still is
}

TEST_F(ViewMoverTest, RefusesARectangleBesideTheViewport)
{
    scene.camera = random.GetCamera(Reach);
    const float width = scene.camera.GetOrthoRight();
    const auto zoom = [this](const WindowPoint& corner, const WindowPoint& opposite)
    { return [this, corner, opposite] { (void)mover.ZoomToRectangle(corner, opposite); }; };
    // Cut to the viewport, which starts at x = 200, the first rectangle has a minimum of 200 and a
    // maximum of 20. The second lies below the viewport, which ends at y = 600.
    EXPECT_THAT(zoom({10, 200}, {20, 400}), tests::Raises(0, u"Minimum x is more than maximum x!"));
    EXPECT_THAT(zoom({300, 660}, {700, 690}), tests::Raises(0, u"Minimum y is more than maximum y!"));
    EXPECT_EQ(scene.camera.GetOrthoRight(), width);
}

TEST_F(ViewMoverTest, TurnsAboutTheCentreOfRotation)
{
    struct Turn
    {
        const char* name;
        std::function<void(mmedia::ViewMover&, float)> turn;
    };
    const Turn turns[] = {
        {"side", [](auto& mover, float angle) { mover.Rotate(angle, 0, 0); }},
        {"up", [](auto& mover, float angle) { mover.Rotate(0, angle, 0); }},
        {"view", [](auto& mover, float angle) { mover.Rotate(0, 0, angle); }},
        {"axis of the scene", [](auto& mover, float angle) { mover.RotateAboutAxis({1, 2, 3}, angle); }},
        {"axis of the screen", [](auto& mover, float angle) { mover.RotateAboutViewAxis({1, 2, 3}, angle); }},
        {"3D mouse", [](auto& mover, float angle) { mover.RotateByDevice({5 * angle, 0, 0}); }},
    };
    mover.GetRotationCenter().isMarkerShown = true;
    for (const Turn& turn : turns)
        for (int repetition = 0; repetition < Repetitions; ++repetition)
        {
            SCOPED_TRACE(turn.name);
            scene.camera = random.GetCamera(Reach);
            const mmedia::vxOpenGLCamera before = scene.camera;
            const Point center = random.GetPoint(Reach);
            const Point place = GetPlace(scene, center);
            // The centre is a random point and not the camera's target, so the camera has to move
            // as a whole for the centre to keep its place and depth.
            mover.GetRotationCenter().point = center;
            const float angle = random.Get(-170, 170);
            turn.turn(mover, angle);

            ExpectAt(center, place.x, place.y);
            EXPECT_NEAR(GetPlace(scene, center).z, place.z, LengthPart);
            EXPECT_NEAR(GetLength(scene.camera.GetEyePosition() - scene.camera.GetCenter()),
                        GetLength(before.GetEyePosition() - before.GetCenter()),
                        LengthPart);

            // The rounding of two turns adds up, so the tolerance is ten times wider.
            turn.turn(mover, -angle); // there and back
            EXPECT_LE(GetLength(scene.camera.GetEyePosition() - before.GetEyePosition()), 10 * LengthPart);
        }
}

TEST_F(ViewMoverTest, TurnsTheRightWay)
{
    const struct
    {
        const char* name;
        std::array<float, 3> angles;
        Point point; ///< in the scene, 10 to the viewer's right, above him, or towards him
        Point turned;
    } cases[] = {
        {"about the side", {90, 0, 0}, {0, 0, 10}, {0, -10, 0}},
        {"about the up direction", {0, 90, 0}, {0, 0, 10}, {-10, 0, 0}},
        {"about the view direction", {0, 0, 90}, {10, 0, 0}, {0, 10, 0}},
    };
    for (const auto& turn : cases)
    {
        SCOPED_TRACE(turn.name);
        scene.camera = {{}, -400, 400, -300, 300, -1000, 1000}; // a pixel is one unit
        mover.Rotate(turn.angles[0], turn.angles[1], turn.angles[2]);
        // About the side, (0, 0, 10) turns to (0, -10, 0) and is seen at (600, 310), since window
        // y counts downwards.
        ExpectAt(turn.point, 600 + turn.turned.x, 300 - turn.turned.y);
        // The eye is 10 units from the centre, so a point beside the centre has the depth -10.
        EXPECT_NEAR(GetPlace(scene, turn.point).z, turn.turned.z - 10, LengthPart);
    }
}

TEST_F(ViewMoverTest, KeepsTheHorizon)
{
    scene.SetLockHorizon(true);
    // The up direction starts out tilted, so the first turn already has to straighten it.
    scene.camera = {{{50, -50, 30}, {}, {0.1f, 0.2f, 1}}, -400, 400, -300, 300, -1000, 1000};
    for (int repetition = 0; repetition < Repetitions; ++repetition)
    {
        mover.Rotate(random.Get(-5, 5), random.Get(-90, 90), 0);
        // The y passed here is the measured one, so only x is tested.
        ExpectAt({0, 0, 10}, 600, GetPlace(scene, {0, 0, 10}).y); // the vertical axis is vertical on the screen
    }
}

TEST_F(ViewMoverTest, TurnsOnAndOnAboutOneAxis)
{
    scene.EnableContinuousRotation(true);
    scene.SetContinuousRotationParameter(10);
    for (const float height : {20.0F, 120.0F, 300.0F}) // from high above, the side is nearer to the up direction
    {
        // Without this, the axis found for the previous height would be kept.
        mover.ClearContinuousAxis();
        scene.camera = {{{100, 0, height}, {}, {-height, 0, 100}}, -400, 400, -300, 300, -1000, 1000};
        // At 10 degrees a step, 36 steps make a turn, so 3609 steps are a hundred turns and 90
        // degrees. That brings the eye from x = 100 to 100 or -100 on y, at the same height. The
        // angles 1, 2, 3 do not set the size of a step.
        for (int step = 0; step < 9 + 36 * 100; ++step)
            EXPECT_TRUE(mover.Rotate(1, 2, 3));
        constexpr float drift = 0.05F; // of single precision after a hundred turns
        EXPECT_NEAR(scene.camera.GetEyePosition().x, 0, drift);
        EXPECT_NEAR(std::abs(scene.camera.GetEyePosition().y), 100, drift);
        EXPECT_NEAR(scene.camera.GetEyePosition().z, height, drift);
    }
}

TEST_F(ViewMoverTest, StandsUprightOnTheNearestAxisOfTheScene)
{
    // The scene lies on its side, and far away.
    mmedia::vxOpenGLScene::Matrix placement({0, 0, 1, 500, 1, 0, 0, 500, 0, 1, 0, 500, 0, 0, 0, 1});
    // The matrix swaps axes and shifts by 500. The scene's axes therefore still run along the
    // coordinate axes, and the shift must not affect directions.
    scene.SetViewMatrix(placement);
    for (int repetition = 0; repetition < Repetitions; ++repetition)
    {
        scene.camera = random.GetCamera(Reach);
        const Point before = cadcam::GetNormalized(scene.camera.GetUpDirection());
        // The largest component tells the nearest axis: for (0.6, -0.8, 0) it is -y, whose product
        // with the old up direction is 0.8.
        const float largest = std::max({std::abs(before.x), std::abs(before.y), std::abs(before.z)});
        if (!mover.AlignUpToNearestAxis())
            continue;
        const Point up = cadcam::GetNormalized(scene.camera.GetUpDirection());
        EXPECT_NEAR(std::max({std::abs(up.x), std::abs(up.y), std::abs(up.z)}), 1, LengthPart);
        EXPECT_NEAR(Dot(up, before), largest, LengthPart);
    }
}

TEST_F(ViewMoverTest, ZoomsWithinTheLimitsOfTheRuler)
{
    // Past a limit only the way back is open. Factors of zero, below zero and NaN are refused; NaN
    // fails every comparison, so a test for factor <= 0 alone would let it pass.
    const struct
    {
        const char* name;
        float width;
        float factor;
        bool isZoomed;
    } cases[] = {
        {"in", 100, 0.5f, true},
        {"out", 100, 2, true},
        {"far out: further", 1e6f, 1.5f, false},
        {"far out: back", 1e6f, 0.5f, true},
        {"far in: further", 1e-4f, 0.5f, false},
        {"far in: back", 1e-4f, 1.5f, true},
        {"to nothing", 100, 0, false},
        {"mirrored", 100, -1, false},
        {"no number", 100, std::numeric_limits<float>::quiet_NaN(), false},
        {"nothing to zoom", 0, 0.5f, false},
    };
    for (const auto& zoom : cases)
    {
        SCOPED_TRACE(zoom.name);
        scene.camera = {{}, -zoom.width, zoom.width, -zoom.width, zoom.width, -1, 1};
        EXPECT_EQ(mover.Zoom(zoom.factor), zoom.isZoomed);
        // The width has to change exactly when Zoom is expected to report success.
        EXPECT_EQ(scene.camera.GetOrthoRight() == zoom.width, !zoom.isZoomed);
    }
}

} // namespace
