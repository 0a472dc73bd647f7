/*
 * Draws into an offscreen view and compares matrices, pixel colours, depths and errors with what
 * the scene, its overlays, the framebuffer readers and the arrows should give. The fixture binds
 * the scene to the view, and its tests run once for each sample count named at the instantiation.
 * Picture and GL state carry over from step to step within a test, so the order of draws matters.
 * Without a pushed transformation one scene unit covers one pixel, counted from the lower left
 * corner of the window.
 */
#include <mmedia/drawing/OverlayScope.h>
#include <mmedia/drawing/arrows.h>
#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <tests/mmedia/drawing/OffscreenView.h>
#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <functional>

namespace
{

using namespace mmedia;
using namespace tests;
using Matrix = vxOpenGLScene::Matrix;
using Point = vxOpenGLScene::Point;

/// Freezes as a view does.
class Scene : public vxOpenGLScene
{
public:
    using vxOpenGLScene::DrawFrozenImage;
    // Capturing is reached only while IsImageFrozen() is still false, and it comes after the base
    // class has drawn, so that there is a finished picture to take. Once the image is frozen, the
    // early return keeps that picture from being replaced.
    void Draw(bool drawLabels) override
    {
        if (IsImageFrozen())
            return DrawFrozenImage();
        vxOpenGLScene::Draw(drawLabels);
        if (GetFrozenImage().isCapturePending)
            CaptureFrozenImage();
    }
};

class SceneViewTest : public testing::TestWithParam<int>
{
protected:
    SceneViewTest() { m_view.Bind(m_scene); }

    // Declared before m_scene, so the view is constructed first and destroyed last.
    const OffscreenView m_view{GetParam()};
    Scene m_scene;
};

TEST_P(SceneViewTest, WorksOnTheModelViewMatrix)
{
    struct Case
    {
        const char* name;
        std::function<void()> push;
        Matrix matrix;
    };
    // These matrices are written row by row, so the translation stands in the last column.
    const Case cases[] = {
        {"translation",
         [&] { m_scene.PushTranslation({1, 2, 3}); },
         Matrix({1, 0, 0, 1, 0, 1, 0, 2, 0, 0, 1, 3, 0, 0, 0, 1})},
        {"rotation",
         [&] { m_scene.PushRotation({0, 0, 1}, 90); },
         Matrix({0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1})},
        {"scaling", [&] { m_scene.PushScaling(2, 3, 4); }, Matrix({2, 0, 0, 0, 0, 3, 0, 0, 0, 0, 4, 0, 0, 0, 0, 1})},
    };
    for (const Case& each : cases)
    {
        each.push();
        EXPECT_EQ(m_scene.GetModelViewMatrix(), each.matrix) << each.name;
        m_scene.PopTransformation();
        EXPECT_EQ(m_scene.GetModelViewMatrix(), Matrix()) << each.name;
    }

    m_scene.PushTranslation({1, 2, 3});
    m_scene.SetTransformation(Matrix({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 4, 5, 6, 1})); // column by column
    EXPECT_EQ(m_scene.GetModelViewMatrix(), Matrix::CreateTranslation({4, 5, 6}));
    m_scene.LoadIdentityTransformation();
    EXPECT_EQ(m_scene.GetModelViewMatrix(), Matrix());
    EXPECT_THAT([&] { m_scene.PushTransformation({}); }, Raises(0, u"This function is not implemented yet."));
}

TEST_P(SceneViewTest, KnowsWherePointsLieInTheWindow)
{
    // Scaling by 5 takes {12, 8, 0} to pixel {60, 40}, and one pixel then spans 1 / 5 = 0.2 units.
    m_scene.PushScaling(5, 5, 5);
    EXPECT_FLOAT_EQ(vxOpenGLScene::GetPixelSize(), 0.2F);
    const auto isThere = [](const Point& pixel) { return GetLength(pixel - Point{60, 40, 0.5F}) < 1e-4F; };
    EXPECT_PRED1(isThere, vxOpenGLScene::ProjectPoint({12, 8, 0}));
    // Taken while the scaling is still pushed, so the last check finds the same pixel from this
    // state after the pop.
    const ProjectionState state = ProjectionState::Get();
    m_scene.PopTransformation();
    EXPECT_PRED1(isThere, vxOpenGLScene::ProjectPoint({12, 8, 0}, state));
}

TEST_P(SceneViewTest, DrawsOverItselfInPixels)
{
    m_scene.AddGraphicObject(Plate({0, 0, 120, 80, 500}, Red), {}, {});
    m_view.Draw(m_scene);
    m_scene.SetViewport({60, 0, 60, 80});
    // Measured from the viewport, which starts at x = 60, the rectangle from 10 to 20 covers
    // window pixels 70 to 80: blue at 75, still red at 15. Measured from the window it reaches 15
    // itself.
    const auto mark = [&](OverlayScope::Area area)
    {
        const OverlayScope overlay(m_scene, area, true);
        glColor3f(0, 0, 1);
        glRectf(10, 10, 20, 20);
    };
    mark(OverlayScope::Area::Viewport);
    EXPECT_EQ(m_view.GetColor(15, 15), "red");
    EXPECT_EQ(m_view.GetColor(75, 15), "blue");
    mark(OverlayScope::Area::Window);
    EXPECT_EQ(m_view.GetColor(15, 15), "blue");
    EXPECT_EQ(m_scene.GetModelViewMatrix(), Matrix());
}

TEST_P(SceneViewTest, ShowsAFrozenPictureInItsOwnPartOfTheWindow)
{
    const Object plate = Plate({0, 0, 120, 80}, Red);
    m_scene.AddGraphicObject(plate, {}, {});
    m_scene.SetViewport({60, 20, 30, 40});
    m_scene.SetFrozenImage(true, true);
    EXPECT_TRUE(m_scene.IsImageFrozen());

    // The plate changes colour only after freezing, so the red below shows that the picture was
    // already taken when SetFrozenImage returned.
    plate->GetAppearance().SetColor(Blue);
    OffscreenView::Clear();
    m_scene.Draw(true);
    EXPECT_EQ(m_view.GetColor(61, 21), "red");
    EXPECT_EQ(m_view.GetColor(89, 59), "red");
    EXPECT_EQ(m_view.GetColor(58, 30), "white");

    m_scene.SetFrozenImage(false, false);
    m_scene.Draw(true);
    EXPECT_EQ(m_view.GetColor(70, 30), "blue");

    m_scene.SetFrozenImage(true, false);
    m_scene.Draw(true);
    EXPECT_EQ(m_view.GetColor(70, 30), "white") << "frozen without a picture";
    EXPECT_EQ(m_view.GetColor(58, 30), "blue") << "another view";
}

TEST_P(SceneViewTest, ReadsWhatWasDrawn)
{
    m_scene.AddGraphicObject(Plate({0, 0, 60, 80, 500}, Red), {}, {});
    m_view.Draw(m_scene);
    // The plate ends at x = 60, so these two pixels straddle its edge: 0.25 on the plate, the
    // cleared depth of 1 beside it.
    const std::vector<float> depths = ReadDepthPixels({59, 0, 2, 1});
    ASSERT_EQ(depths.size(), 2U);
    EXPECT_NEAR(depths[0], 0.25, 1e-4);
    EXPECT_EQ(depths[1], 1);
    EXPECT_EQ(ReadDepthPixels({-1, -1, 2, 1}), (std::vector<float>{1, 1})) << "outside the window";
    glEnable(GL_VERSION); // an error of whoever has drawn
    // Two RGB pixels make six bytes, with no padding at the end of the row, and the pending error
    // must not make the reading fail.
    EXPECT_EQ(ReadColorPixels({59, 0, 2, 1}), (std::vector<std::uint8_t>{255, 0, 0, 255, 255, 255}));
    EXPECT_EQ(IsMultisampledFramebuffer(), GetParam() > 0);
}

INSTANTIATE_TEST_SUITE_P(Samples, SceneViewTest, testing::Values(0, 4));

TEST(framebuffer, TellsOfTheFirstError)
{
    const OffscreenView view;
    glEnable(GL_VERSION);
    glBegin(GL_POINTS);
    glEnd();
    // GL holds on to the first error until it is read, so this invalid value is not what gets
    // reported, and one throw leaves nothing for the next check.
    glLineWidth(-1);
    EXPECT_THAT([] { CheckGLError(); },
                testing::Throws<misc::vxException>(testing::Property(
                    &misc::vxException::GetMessage,
                    testing::Truly([](const misc::vxstring& message)
                                   { return message.ToAscii().ends_with(": 1280 invalid enumerant"); }))));
    EXPECT_NO_THROW(CheckGLError());
}

TEST(arrows, ShowAxes)
{
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    glEnable(GL_COLOR_MATERIAL);
    // The direction has length 2, yet the arrow is 9.228 * 8 = 73.8 long and ends near x = 93.8,
    // because only the size sets its length.
    Arrow arrow{.point = {20, 20, 0}, .direction = {2, 0, 0}, .color = Red, .size = 8};
    DrawAxisArrow(scene, arrow);
    EXPECT_EQ(view.GetColor(19, 20), "white");
    EXPECT_EQ(view.GetColor(21, 20), "dark red");
    EXPECT_EQ(view.GetColor(20 + 70, 20), "dark red"); // 9.228 * 8 long
    EXPECT_EQ(view.GetColor(20 + 75, 20), "white");
    EXPECT_EQ(view.GetColor(57, 38), "white");

    DrawRotationIndicator(scene, arrow);
    EXPECT_NE(view.GetColor(20 + 37, 20 + 17), "white"); // 4.614 * 8 along the arrow, and less than 2.5 * 8 beside it

    arrow.direction = {};
    EXPECT_THAT(
        [&] { DrawAxisArrow(scene, arrow); },
        Raises(0, u"libraries\\mmedia\\src\\vxOpenGLScene (946): VX_ASSERT failed (direction != Point3d(0,0,0))"));
}

} // namespace
