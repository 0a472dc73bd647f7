/*
 * Reads the scale of a view off the reference ruler, checks the limits the ruler sets to zooming
 * and moving, and counts the grid's lines in the drawn pixels. Zoom() gives the camera a known
 * width of the scene, from which the ruler's reading follows in proportion. The maximum reading is
 * recalculated by UpdateMaximum(), which the tests call again after the scene's objects change.
 */
#include <mmedia/overlays/vxDynamicGrid.h>
#include <mmedia/overlays/vxReferenceRuler.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/mmedia/overlays/OverlayView.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;
using tests::OverlayView;

constexpr float RoundingOfFloats = 1e-5f;

/// Lets the view show that width of the scene.
void Zoom(OverlayView& view, float width)
{
    const ViewportRectangle& viewport = view.scene.GetViewport();
    // Follows the viewport's proportions to keep pixels square: a width of 500 in 1000 by 500
    // pixels gives a height of 250.
    const float height = width * static_cast<float>(viewport.height) / static_cast<float>(viewport.width);
    view.scene.camera.SetOrtho(-width / 2, width / 2, -height / 2, height / 2, -1000, 1000);
}

TEST(vxReferenceRuler, TellsTheScaleOfTheView)
{
    OverlayView view({1000, 500});
    const vxReferenceRuler ruler(view.tools);
    Zoom(view, 500);
    // The reading is proportional to the width: about 170.67 of 1000 pixels cover 85.34 of 500.
    EXPECT_NEAR(ruler.GetReading(), 85.337265f, 1e-4f);
    // The bar of 170 pixels is 44.98 mm long on a screen of 96 pixels per inch.
    EXPECT_NEAR(ruler.GetZoom(), 85.337265f / 44.97917f, RoundingOfFloats);
    view.scene.SetUnits(SceneSettings::Inch);
    // In inches the same bar is 170 / 96 = 1.770833 long, and the unchanged reading is divided by
    // that.
    EXPECT_NEAR(ruler.GetZoom(), 85.337265f / 1.770833f, 1e-4f);
}

TEST(vxReferenceRuler, LimitsZoomingByTheSceneSize)
{
    OverlayView view({1000, 500});
    vxReferenceRuler ruler(view.tools);
    ruler.UpdateMaximum();
    EXPECT_EQ(ruler.GetMaximum(), 50000) << "The scene is empty.";

    const auto plate = tests::Plate({0, 0, 30, 40}, tests::Red);
    view.scene.AddGraphicObject(plate, u"Plate", u"1");
    ruler.UpdateMaximum();
    // 150 is three times the plate's diagonal, which is 50 for sides of 30 and 40.
    EXPECT_NEAR(ruler.GetMaximum(), 150, 0.01f);

    Zoom(view, 500);
    // From a reading of 85.3 a factor of 1.5 leads to 128, below 150, and passes unchanged. A
    // factor of 10 would give 853 and is cut to about 1.76, which lands on the maximum.
    EXPECT_EQ(ruler.ClampZoomFactor(1.5f), 1.5f);
    const float clamped = ruler.ClampZoomFactor(10);
    Zoom(view, 500 * clamped);
    EXPECT_NEAR(ruler.GetReading(), ruler.GetMaximum(), 0.01f);

    view.scene.RemoveGraphicObject(*plate, false);
    ruler.UpdateMaximum();
    EXPECT_NEAR(ruler.GetMaximum(), 150, 0.01f) << "An empty scene must not forbid all zooming.";
}

TEST(vxReferenceRuler, RefusesMovesAtTheLimitsOfZooming)
{
    struct Case
    {
        float reading;
        float distance;
        bool isAllowed;
    };
    // At the upper limit the long move is refused and at the lower limit the short one; in between
    // both pass.
    const Case cases[] = {{200000, 0.5f, true},
                          {200000, 2, false},
                          {0.001f, 0.5f, false},
                          {0.001f, 2, true},
                          {10, 0.5f, true},
                          {10, 2, true}};
    OverlayView view({1000, 500});
    const vxReferenceRuler ruler(view.tools);
    for (const auto& [reading, distance, isAllowed] : cases)
    {
        // Inverts the ruler's proportion, so that the view gets just the reading of the case.
        Zoom(view, reading * 1000 / 170.67453f);
        EXPECT_EQ(ruler.IsMoveAllowed({1, 2, 3}, {1, 2, 3 + distance}), isAllowed) << reading << " " << distance;
    }
}

TEST(vxReferenceRuler, StandsInItsCorner)
{
    struct Case
    {
        vxScreenPosition::position position;
        ViewportRectangle place;
    };
    // The disc with its ring reaches from 4 to 70 pixels, the bars from 74 to 244 and their last tick.
    const Case cases[] = {{vxScreenPosition::BottomLeft, {4, 4, 241, 241}},
                          {vxScreenPosition::BottomRight, {355, 4, 241, 241}},
                          {vxScreenPosition::TopLeft, {4, 255, 241, 241}},
                          {vxScreenPosition::TopRight, {355, 255, 241, 241}}};
    OverlayView view({600, 500});
    vxReferenceRuler ruler(view.tools);
    // The opposite corners mirror the margin of 4 pixels: 600 - 4 - 241 is 355 and 500 - 4 - 241
    // is 255.
    for (const auto& [position, place] : cases)
    {
        view.scene.SetRulerPosition(position);
        view.BeginFrame();
        ruler.Draw();
        const ViewportRectangle drawn = view.FindDrawing();
        EXPECT_NEAR(drawn.x, place.x, 1) << position;
        EXPECT_NEAR(drawn.y, place.y, 1) << position;
        EXPECT_NEAR(drawn.width, place.width, 1) << position;
        EXPECT_NEAR(drawn.height, place.height, 1) << position;
    }
}

/// How many lines cross the view's lower left part from left to right.
int CountLines(const OverlayView& view)
{
    int count = 0;
    bool wasLine = false;
    for (std::int32_t y = 0; y < view.scene.GetViewport().height; ++y)
    {
        // Anything but pure white in column 150 counts as a line. Only the step from white to a
        // line is counted, so a line several pixels thick counts once, and lines that touch count
        // as one.
        const bool isLine = !(view.GetColor(150, y) == misc::vxColor(1, 1, 1));
        count += isLine && !wasLine ? 1 : 0;
        wasLine = isLine;
    }
    return count;
}

TEST(vxDynamicGrid, DrawsOnlyLinesThatCanBeToldApart)
{
    struct Case
    {
        const char* name;
        double spacing; ///< of the view's height
        int lineCount;
    };
    // The spacing is a share of the height of 200 pixels: 0.2 gives 40 pixels and 5 lines, while
    // 0.001 gives a fifth of a pixel and no grid.
    const Case cases[] = {{"none", 0, 0}, {"less than a pixel", 0.001, 0}, {"negative", -0.1, 0}, {"wide", 0.2, 5}};
    OverlayView view({400, 200});
    vxDynamicGrid grid(view.tools);
    // The automatic choice is off so that the spacing set in the loop decides.
    view.scene.ShowGridAuto(false);
    for (const auto& [name, spacing, lineCount] : cases)
    {
        view.scene.SetDynamicGridSpacing(spacing);
        view.BeginFrame();
        grid.Draw();
        EXPECT_EQ(CountLines(view), lineCount) << name;
    }
}

TEST(vxDynamicGrid, ChoosesASpacingForAnyZoom)
{
    // A low, wide view of 2.05 mm has a shorter side of less than a tenth of the unit in which its lengths are written.
    OverlayView view({1600, 300});
    vxDynamicGrid grid(view.tools);
    for (const float width : {1e-6f, 2.05f, 1e6f})
    {
        Zoom(view, width);
        view.BeginFrame();
        grid.Draw();
        // In a height of 300 pixels, 11 to 31 lines mean gaps of roughly 10 to 27 pixels, for
        // widths that span twelve powers of ten.
        EXPECT_GE(CountLines(view), 11) << width;
        EXPECT_LE(CountLines(view), 31) << width;
    }
}

} // namespace
