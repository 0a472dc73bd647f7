/*
 * Clicks on the little cube of an axis cross and compares the view that the cube answers with. The
 * cross calls the cube's drawing, so a frame with the cross has to be drawn before a click can
 * meet a part. The click helper works out the pixel of the cube's middle from the direction of the
 * eye, and the tests move on from there by some pixels.
 */
#include <mmedia/overlays/CoordinateCross.h>
#include <mmedia/overlays/crossplacement.h>
#include <mmedia/overlays/vxViewCube.h>

#include <tests/mmedia/overlays/OverlayView.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;
using View = vxViewCube::View;
using Point = vxOpenGLScene::Point;

class vxViewCubeTest : public testing::Test
{
protected:
    vxViewCubeTest()
    {
        m_cross.SetCubeDrawing([this] { m_cube.Draw(); });
        m_view.scene.ShowCube(true);
    }

    /// Clicks beside the middle of the cube as it is seen from there, by so many pixels.
    std::optional<View> Click(const Point& direction, const Point& up, std::int32_t right = 0, std::int32_t above = 0)
    {
        // Only the direction counts here, so it needn't have the length 1.
        m_view.scene.camera.SetLookAt({.eye = 100 * direction, .center = {}, .up = up});
        m_view.BeginFrame();
        m_cross.DrawCross();

        // Screen axes in scene coordinates, made perpendicular and of length 1 by what follows.
        // With direction {0, -1, 0} and up {0, 0, 1} the side is {1, 0, 0} and the true up {0, 0,
        // 1}, so the middle lies 28 scaled units right of and above the origin of the cross.
        const Point side = Cross(up, direction);
        const Point middle{28, 28, 28};
        const CrossPlacement cross = PlaceCross(m_view.scene, Width, Height, 96);
        const double x = cross.x + cross.scale * Dot(middle, 1 / GetLength(side) * side);
        const Point trueUp = Cross(direction, side);
        const double y = cross.y + cross.scale * Dot(middle, 1 / GetLength(trueUp) * trueUp);
        return m_cube.Click(static_cast<std::int32_t>(x) + right, static_cast<std::int32_t>(y) + above);
    }

    static constexpr std::int32_t Width = 800;
    static constexpr std::int32_t Height = 600;
    tests::OverlayView m_view{{Width, Height}};
    CoordinateCross m_cross{m_view.tools};
    vxViewCube m_cube{m_view.tools};
};

TEST_F(vxViewCubeTest, TurnsTheViewToWhatWasClicked)
{
    struct Case
    {
        const char* name;
        Point direction; ///< in which the eye is
        Point up;
        std::int32_t right;
        std::int32_t above;
        // Empty where the click must miss.
        std::optional<View> view;
    };
    // A face seen aslant keeps the nearest roll: up {0, 0.9, 0.1} becomes {0, 1, 0}. Clicked again
    // from straight in front, it is put upright with {0, 0, 1}. The corner's direction {1, -1, 1}
    // is the sum of right, front and top.
    const Case cases[] = {
        {"beside the cube", {0, -1, 0}, {0, 0, 1}, 60, 0, {}},
        {"front", {0, -1, 0}, {0, 0, 1}, 0, 0, View{{0, -1, 0}, {0, 0, 1}}},
        {"back", {0, 1, 0}, {0, 0, 1}, 0, 0, View{{0, 1, 0}, {0, 0, 1}}},
        {"top, seen from the side", {0, -0.6f, 0.8f}, {0, 0, 1}, 0, 5, View{{0, 0, 1}, {0, 1, 0}}},
        {"bottom", {0, 0, -1}, {0, 1, 0}, 0, 0, View{{0, 0, -1}, {0, -1, 0}}},
        {"left", {-1, 0, 0}, {0, 0, 1}, 0, 0, View{{-1, 0, 0}, {0, 0, 1}}},
        {"right, rolled, nearly in front", {1, 0.1f, 0}, {0, 0.9f, 0.1f}, 0, 0, View{{1, 0, 0}, {0, 1, 0}}},
        {"right, rolled, quite in front", {1, 0, 0}, {0, 1, 0}, 0, 0, View{{1, 0, 0}, {0, 0, 1}}},
        {"upper right corner of the front", {0, -1, 0}, {0, 0, 1}, 21, 21, View{{1, -1, 1}, {0, 0, 1}, false}},
    };
    for (const auto& [name, direction, up, right, above, view] : cases)
        EXPECT_TRUE(Click(direction, up, right, above) == view) << name;
}

TEST_F(vxViewCubeTest, ShowsTheViewNotThePlaceOfTheScene)
{
    vxOpenGLScene::Matrix quarterTurn({0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    m_view.scene.SetModelMatrix(quarterTurn);
    m_view.scene.camera.SetLookAt({.eye = {0, -100, 0}, .center = {}, .up = {0, 0, 1}});
    m_view.BeginFrame();
    m_cross.DrawCross();
    // The axes of the scene point towards the viewer and to the left, with the cube between them.
    const CrossPlacement cross = PlaceCross(m_view.scene, Width, Height, 96);
    // The turned scene brings the cube to the left of the origin, hence minus 28 in x. The answer
    // must still be {0, -1, 0}, the side on which the eye really is.
    const auto view = m_cube.Click(static_cast<std::int32_t>(cross.x - 28 * cross.scale),
                                   static_cast<std::int32_t>(cross.y + 28 * cross.scale));
    ASSERT_TRUE(view);
    EXPECT_EQ(view->direction, (Point{0, -1, 0}));
}

TEST_F(vxViewCubeTest, HasSixSides)
{
    // Counted from 0, the sixth side is 5, so 6 is the first number to be refused.
    EXPECT_THAT([] { (void)vxViewCube::GetFaceView(6); }, tests::Raises(0, u"Invalid cube side."));
    EXPECT_FALSE(m_cube.FindPart(10, 10)) << "It wasn't drawn yet.";
}

} // namespace
