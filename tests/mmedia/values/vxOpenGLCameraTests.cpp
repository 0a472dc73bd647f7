/*
 * Checks the camera's projection, its adaption to the window and its refusal of an impossible
 * place. Corners of the visible volume are sent through the projection matrix and must land on the
 * corners of the screen, from -1 to 1. Adapting to a window changes the bounds around their
 * middle, and doing it twice must give the same as once.
 */
#include <mmedia/values/vxOpenGLCamera.h>

#include <tests/support/Exceptions.h>

namespace
{

using mmedia::vxOpenGLCamera;
using Point = vxOpenGLCamera::Point;

/// Where a point before the eye lands on the screen, which reaches from -1 to 1 in every direction.
Point Project(const vxOpenGLCamera& camera, Point point)
{
    // The corners of a frustum come out as 1 only once divided by their fourth coordinate, so the
    // transformation includes that division.
    point.Transform(camera.GetProjectionMatrix());
    return point;
}

void ExpectNear(const Point& actual, const Point& expected)
{
    constexpr float RoundingOfFloats = 1e-5f;
    EXPECT_LE(GetLength(actual - expected), RoundingOfFloats)
        << actual.x << ' ' << actual.y << ' ' << actual.z << " instead of " //
        << expected.x << ' ' << expected.y << ' ' << expected.z;
}

TEST(vxOpenGLCameraTest, FillsTheScreenWithItsVolume)
{
    vxOpenGLCamera camera;
    // The camera looks along negative z, so the distances 1 and 100 are the planes z = -1 and z =
    // -100.
    camera.SetOrtho(-10, 12, -5, 7, 1, 100);
    EXPECT_TRUE(camera.IsOrthographic());
    ExpectNear(Project(camera, {-10, -5, -1}), {-1, -1, -1});
    ExpectNear(Project(camera, {12, 7, -100}), {1, 1, 1});

    // At distance 50 the right edge 3 has become 15 and the upper edge 4 has become 20.
    camera.SetFrustum(-1, 3, -2, 4, 10, 50); // at the near distance; the far end is five times as large
    EXPECT_FALSE(camera.IsOrthographic());
    ExpectNear(Project(camera, {-1, -2, -10}), {-1, -1, -1});
    ExpectNear(Project(camera, {15, 20, -50}), {1, 1, 1});

    // Half the angle has the tangent 0.5, so at distance 10 the volume reaches 5 up and, with the
    // ratio 2, 10 sideways. A window of 300 by 100 keeps the 5 and widens the 10 to 15.
    camera.SetPerspective(2 * std::atan(0.5f), 2, 10, 50);
    EXPECT_FALSE(camera.IsOrthographic());
    ExpectNear(Project(camera, {-10, -5, -10}), {-1, -1, -1});
    ExpectNear(Project(camera, {50, 25, -50}), {1, 1, 1});
    camera.AdaptToViewport(300, 100);
    ExpectNear(Project(camera, {15, 5, -10}), {1, 1, -1});
}

TEST(vxOpenGLCameraTest, TakesOnTheProportionsOfTheViewport)
{
    struct Bounds
    {
        float left, right, bottom, top;
    };
    // The shorter side of the volume becomes the shorter side of the window, and the other
    // follows. From 20 by 10 in a window of 800 by 600, the half height stays 5 and the half width
    // becomes 5 * 4 / 3. A window without a usable size counts as a square.
    const struct
    {
        const char* name;
        Bounds before;
        float width;
        float height;
        Bounds after;
    } cases[] = {
        {"wide in wide", {-10, 10, -5, 5}, 800, 600, {-20.f / 3, 20.f / 3, -5, 5}},
        {"wide in high", {-10, 10, -5, 5}, 600, 800, {-5, 5, -20.f / 3, 20.f / 3}},
        {"high in wide", {-5, 5, -10, 10}, 800, 600, {-20.f / 3, 20.f / 3, -5, 5}},
        {"high in high", {-5, 5, -10, 10}, 400, 800, {-5, 5, -10, 10}},
        {"off the middle", {0, 20, 10, 20}, 100, 100, {5, 15, 10, 20}},
        {"window without size", {-10, 10, -5, 5}, 0, 0, {-5, 5, -5, 5}},
        {"less than nothing", {-10, 10, -5, 5}, -3, 1, {-5, 5, -5, 5}},
        {"no volume yet", {0, 0, 0, 0}, 800, 600, {0, 0, 0, 0}},
    };
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.name);
        vxOpenGLCamera camera;
        // Equal bounds stand for a camera that was given no volume. It has to keep its zeros, and
        // its matrix must stay finite in spite of the width 0.
        if (one.before.right > one.before.left)
            camera.SetOrtho(one.before.left, one.before.right, one.before.bottom, one.before.top, -100, 100);
        for (int repetition = 0; repetition < 2; ++repetition) // the second changes nothing any more
        {
            camera.AdaptToViewport(one.width, one.height);
            ExpectNear({camera.GetOrthoLeft(), camera.GetOrthoBottom(), 0}, {one.after.left, one.after.bottom, 0});
            ExpectNear({camera.GetOrthoRight(), camera.GetOrthoTop(), 0}, {one.after.right, one.after.top, 0});
            EXPECT_TRUE(std::isfinite(camera.GetProjectionMatrix()(0, 0)));
        }
    }
}

TEST(vxOpenGLCameraTest, LooksFromOnePlaceToAnother)
{
    vxOpenGLCamera camera;
    // An eye this close to its target still has a direction. One upon its target has none and is
    // refused, and the old place remains.
    camera.SetLookAt({{0, 0, 2e-6f}, {0, 0, 0}, {0, 1, 0}});
    const vxOpenGLCamera::LookAt before = camera.GetLookAt();
    EXPECT_THAT([&] { camera.SetLookAt({{5, 5, 5}, {5, 5, 5}, {1, 0, 0}}); },
                tests::Raises(0, u"Unsupported model view matrix values"));
    EXPECT_EQ(camera.GetLookAt(), before);
}

} // namespace
