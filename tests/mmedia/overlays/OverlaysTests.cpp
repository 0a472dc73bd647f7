/*
 * Draws the overlays of a view through an OverlayView and judges them by what is left in the frame
 * buffer and in OpenGL. AllOverlays fills one scene and hands out named draw calls, which three
 * tests run one at a time, calling BeginFrame before each so that the result belongs to that
 * overlay. The other tests put a CoordinateCross or a SceneBackground into a view of their own and
 * compare returned values and sampled pixels. Pixel rows count from the bottom, so a large y lies
 * near the top of the view.
 */
#include <mmedia/drawing/framebuffer.h>
#include <mmedia/overlays/CoordinateCross.h>
#include <mmedia/overlays/LabelOverlay.h>
#include <mmedia/overlays/SceneBackground.h>
#include <mmedia/overlays/ScreenTexts.h>
#include <mmedia/overlays/SheetOverlay.h>
#include <mmedia/overlays/ZoomWindow.h>
#include <mmedia/overlays/vxDynamicGrid.h>
#include <mmedia/overlays/vxReferenceRuler.h>
#include <mmedia/overlays/vxViewCube.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/mmedia/overlays/OverlayView.h>
#include <tests/mmedia/overlays/SampleFeeder.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/ResourceModules.h>
#include <tests/support/TemporaryFolder.h>

#include <platform/imagefiles.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;
using tests::OverlayView;

/// Everything that a view can show besides its objects.
class AllOverlays
{
public:
    // Puts visible content into the view's scene and into the overlays, because an overlay with
    // nothing to draw would pass the tests without being exercised.
    explicit AllOverlays(OverlayView& view) : m_tools(view.tools)
    {
        m_background.SetColor({1, 1, 1});
        // The cube is drawn through the cross's callback and therefore has no entry of its own in
        // Get(). The lambda holds this, so a copied AllOverlays would still draw the cube of the
        // old object.
        m_cross.SetCubeDrawing([this] { m_cube.Draw(); });
        view.scene.ShowCube(true);
        // The suffix belongs to the name used for adding; showing the object and attaching labels
        // to it use plain Table.
        view.scene.AddGraphicObject(tests::Plate({0, 0, 10, 10}, tests::Red), u"Table__Can_Show_Labels__", u"1");
        view.scene.ShowGraphicObject(u"Table", true);
        view.scene.AddSheetFeeder({tests::SampleFeeder::Make({{u"Move", u"12"}}, vxScreenPosition::TopRight), {}});
        // One label has a single point and the other a pair, so both forms are drawn by the labels
        // entry.
        m_labels.AddLabel(u"Label", {{{5, 5, 0}}, u"Collision;0.3 mm", {}}, true, u"Table");
        m_labels.AddLabel(u"Label", {{{5, 5, 0}, {50, 50, 0}}, u"70 mm", {}}, true, u"Table");
        m_texts.Set({{100, 100, {}, u"1", true, true, true}});
        m_zoomWindow.Show({50, 50}, {90, 70});
    }

    struct Drawing
    {
        const char* name;
        std::function<void()> draw;
    };
    // The functions capture this and must not be called after the AllOverlays is gone. The names
    // identify the failing overlay in messages and, in one test, select the grid.
    [[nodiscard]] std::vector<Drawing> Get()
    {
        return {{"background", [this] { m_background.Draw(); }},
                {"markers", [this] { m_cross.DrawMarkers(); }},
                {"pinned centre", [this] { m_cross.DrawRotationCenterAxes({10, 10, 0}); }},
                {"centre", [this] { m_cross.DrawRotationCenterDot({10, 10, 0}); }},
                {"ruler", [this] { m_ruler.Draw(); }},
                {"grid", [this] { m_grid.Draw(); }},
                {"sheets", [this] { m_sheets.Draw(); }},
                {"labels", [this] { m_labels.Draw(u"Table"); }},
                {"texts", [this] { m_texts.Draw(); }},
                {"zoom window", [this] { m_zoomWindow.Draw(); }},
                {"frame", [this] { DrawViewportFrame(m_tools); }}};
    }

private:
    // Has to stay ahead of the overlays: members are initialised in order of declaration, and
    // those below are constructed from it.
    OverlayTools m_tools;
    SceneBackground m_background{m_tools};
    CoordinateCross m_cross{m_tools};
    vxViewCube m_cube{m_tools};
    vxReferenceRuler m_ruler{m_tools};
    vxDynamicGrid m_grid{m_tools};
    SheetOverlay m_sheets{m_tools};
    LabelOverlay m_labels{m_tools};
    ScreenTexts m_texts{m_tools};
    ZoomWindow m_zoomWindow{m_tools};
};

/// What a drawing might leave changed.
std::vector<double> GetState()
{
    // Values of different types are gathered as doubles in a fixed order, so two snapshots can be
    // compared with a single ==. There are 48 matrix elements, 16 values in fours, 4 in pairs and
    // 23 single ones, 91 in all.
    std::vector<double> state;
    const auto add = [&](GLenum name, std::size_t count)
    {
        // OpenGL writes as many values as the name has, whatever count says; 16 is enough for a
        // matrix, the largest state asked for here. Too small a count would leave part of the
        // state unchecked.
        std::array<double, 16> values{};
        glGetDoublev(name, values.data());
        state.insert(state.end(), values.begin(), values.begin() + static_cast<std::ptrdiff_t>(count));
    };
    for (const GLenum name : {GL_MODELVIEW_MATRIX, GL_PROJECTION_MATRIX, GL_TEXTURE_MATRIX})
        add(name, 16);
    for (const GLenum name : {GL_VIEWPORT, GL_SCISSOR_BOX, GL_CURRENT_COLOR, GL_COLOR_CLEAR_VALUE})
        add(name, 4);
    for (const GLenum name : {GL_DEPTH_RANGE, GL_POLYGON_MODE})
        add(name, 2);
    // Stack depths are needed beside the matrices: glPushMatrix duplicates the top, so a push
    // without its pop would leave the matrix equal and only the depth different.
    for (const GLenum name : {GL_MODELVIEW_STACK_DEPTH,
                              GL_PROJECTION_STACK_DEPTH,
                              GL_TEXTURE_STACK_DEPTH,
                              GL_ATTRIB_STACK_DEPTH,
                              GL_CLIENT_ATTRIB_STACK_DEPTH,
                              GL_MATRIX_MODE,
                              GL_DEPTH_TEST,
                              GL_DEPTH_WRITEMASK,
                              GL_LIGHTING,
                              GL_SCISSOR_TEST,
                              GL_BLEND,
                              GL_BLEND_SRC,
                              GL_CULL_FACE,
                              GL_TEXTURE_2D,
                              GL_TEXTURE_BINDING_2D,
                              GL_COLOR_MATERIAL,
                              GL_ALPHA_TEST,
                              GL_LINE_WIDTH,
                              GL_POINT_SIZE,
                              GL_MULTISAMPLE,
                              GL_UNPACK_ALIGNMENT,
                              GL_LIGHT0,
                              GL_LIGHT1})
        add(name, 1);
    return state;
}

TEST(Overlays, LeaveOpenGLAsTheyFoundIt)
{
    OverlayView view({400, 300});
    AllOverlays overlays(view);
    for (const auto& [name, draw] : overlays.Get())
    {
        view.BeginFrame();
        // These values differ from OpenGL's initial ones (both switches off, colour white), so an
        // overlay that resets to the defaults instead of restoring what it found is noticed.
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_LIGHT1);
        glColor3f(0.5f, 0.25f, 1);
        const std::vector<double> state = GetState();
        draw();
        EXPECT_EQ(GetState(), state) << name;
        // An error stays recorded until it is fetched, so asking in each round keeps it from being
        // blamed on a later overlay.
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR)) << name;
    }
}

TEST(Overlays, StayInTheirViewOfADividedWindow)
{
    // The view leaves a margin on every side of the window: 200 pixels left, 100 right, 100 below
    // and 50 above. An overlay that strays in any direction thus has somewhere to be seen.
    constexpr ViewportRectangle viewport{200, 100, 300, 250};
    OverlayView view({600, 400});
    view.SetViewport(viewport);
    AllOverlays overlays(view);
    for (const auto& [name, draw] : overlays.Get())
    {
        view.BeginFrame();
        // The names are C strings, so the comparison goes through string_view; == on the pointers
        // would compare addresses.
        view.scene.ShowGrid(std::string_view(name) == "grid");
        draw();
        const ViewportRectangle drawn = view.FindDrawing();
        // A width of 0 means that nothing was found and passes; otherwise the drawing must lie
        // within x 200 to 500 and, in the next check, y 100 to 350.
        EXPECT_TRUE(drawn.width == 0 || (drawn.x >= viewport.x && drawn.x + drawn.width <= viewport.x + viewport.width))
            << name;
        EXPECT_TRUE(drawn.width == 0 ||
                    (drawn.y >= viewport.y && drawn.y + drawn.height <= viewport.y + viewport.height))
            << name;
    }
}

TEST(Overlays, DrawNothingIntoAnEmptyView)
{
    OverlayView view({400, 300});
    AllOverlays overlays(view);
    // The overlays were filled while the view had 400 by 300 pixels, so they still hold content
    // when both the viewport and the window size drop to zero.
    view.SetViewport({0, 0, 0, 0});
    view.scene.SetWindowSize({0, 0});
    for (const auto& [name, draw] : overlays.Get())
    {
        view.BeginFrame();
        draw();
        EXPECT_EQ(view.FindDrawing(), ViewportRectangle()) << name;
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR)) << name;
    }
}

TEST(CoordinateCross, MarksTheAxesOfShownObjects)
{
    struct Case
    {
        const char* name;
        std::vector<const char16_t*> shown;
        float moved; ///< the table, by its own place in the scene
        // Expected result of DrawCoordinateSystems(), which among these cases is true only for a
        // table that is shown alone and unmoved. It is separate from isDrawn because a moved table
        // has its axes drawn and still gives false.
        bool isAtOrigin;
        bool isDrawn;
    };
    const Case cases[] = {
        {"none", {}, 0, false, false},
        {"at the origin", {u"table"}, 0, true, true},
        {"elsewhere", {u"table"}, 50, false, true},
        {"the tool alone", {u"tool"}, 0, false, false},
        {"below the tool, not moved", {u"table", u"tool"}, 0, false, false},
        {"below the tool, moved", {u"table", u"tool"}, 50, false, true},
    };
    for (const auto& [name, shown, moved, isAtOrigin, isDrawn] : cases)
    {
        OverlayView view({400, 300});
        CoordinateCross cross(view.tools);
        for (const char16_t* object : {u"table", u"tool"})
            view.scene.AddGraphicObject(tests::Plate({0, 0, 1, 1}, tests::Red), object, u"1");
        // Both objects are in the scene in each case; hidden ones must not get axes, as the first
        // case shows.
        for (const char16_t* object : shown)
            view.scene.ShowGraphicObject(object, true);
        cadcam::vxMatrix<double, 4, 4> place;
        place.SetTranslation({moved, 0, 0});
        view.scene.SetGraphicObjectTransformation(u"table", place);
        view.BeginFrame();
        EXPECT_EQ(cross.DrawCoordinateSystems(), isAtOrigin) << name;
        EXPECT_EQ(view.FindDrawing().width > 0, isDrawn) << name;
        // A cleared depth buffer holds 1, the far end, so a minimum of 1 over the whole view shows
        // that the axes wrote no depth.
        EXPECT_EQ(std::ranges::min(ReadDepthPixels({0, 0, 400, 300})), 1) << "in the way of a click: " << name;
    }
}

TEST(CoordinateCross, HasThreeColors)
{
    OverlayView view({10, 10});
    CoordinateCross cross(view.tools);
    // Two colours are one too few for three axes. The call has to throw, and the array read
    // afterwards must still have three entries.
    EXPECT_THAT([&] { cross.SetColors({{1, 0, 0}, {0, 1, 0}}); },
                tests::Raises(0, u"Invalid coordinate cross color's array!"));
    EXPECT_EQ(cross.GetColors().size(), 3U);
}

TEST(SceneBackground, ShowsWhatItsTypeSays)
{
    OverlayView view({90, 90});
    SceneBackground background(view.tools);
    background.SetColor({0, 1, 0});
    // With 90 rows, the start colour fills those from 30 up, and the lowest 30 blend to the end
    // colour. Row 35 is thus pure red, row 15 about half way, and row 0, whose centre is half a
    // pixel above the edge, about 98 % blue.
    background.SetGradient(vxColorGradient(vxColorGradient::TwoThirdsOfStartColor, {1, 0, 0}, {0, 0, 1}));
    const auto draw = [&](SceneBackground::Type type)
    {
        background.SetType(type);
        view.BeginFrame();
        background.Draw();
    };
    draw(vxOpenGLBackgroundImage::Color);
    EXPECT_EQ(view.GetColor(45, 45), misc::vxColor(0, 1, 0));

    draw(vxOpenGLBackgroundImage::Gradient);
    EXPECT_EQ(view.GetColor(45, 35), misc::vxColor(1, 0, 0));
    EXPECT_NEAR(view.GetColor(45, 15).GetRed(), 0.5, 0.03);
    EXPECT_GT(view.GetColor(45, 0).GetBlue(), 0.95);

    // Colour and gradient are still set, but the Image type does not fall back to them.
    draw(vxOpenGLBackgroundImage::Image);
    EXPECT_EQ(view.GetColor(45, 45), misc::vxColor()) << "There is no image.";
}

TEST(SceneBackground, PutsTheTopRowOfAnImageOnTop)
{
    OverlayView view({90, 90});
    const tests::TemporaryFolder folder;
    const misc::vxstring path = misc::vxstring((folder.Path() / "flag.png").u16string());
    // One pixel wide and two high, red first and then blue. Stretched over 90 rows each colour
    // takes about 45, and the samples at 85 and 5 stay far from the seam, where filtering may mix
    // them.
    platform::SaveImage({{1, 2}, 3, {255, 0, 0, 0, 0, 255}}, path, u"image/png");
    const std::filesystem::path text = folder.Path() / "text.png";
    tests::WriteBytes(text, "no image");

    SceneBackground background(view.tools);
    background.SetType(vxOpenGLBackgroundImage::Image);
    background.SetImagePosition(vxScreenPosition::Stretch);
    background.SetImage(path);
    view.BeginFrame();
    background.Draw();
    EXPECT_EQ(view.GetColor(45, 85), misc::vxColor(1, 0, 0));
    EXPECT_EQ(view.GetColor(45, 5), misc::vxColor(0, 0, 1));

    // A file that exists but cannot be decoded leaves an empty path, whereas the path of a missing
    // file is kept as given.
    background.SetImage(text.u16string());
    EXPECT_EQ(background.GetImage(), u"");
    background.SetImage(u"C:\\missing.png");
    EXPECT_EQ(background.GetImage(), u"C:\\missing.png");
}

TEST(SceneBackground, BrandsWithAResource)
{
    const std::string flag = *platform::EncodeImage({{1, 1}, 3, {255, 0, 0}}, u"image/png");
    // Red with an alpha of 0: the white background must show through, so red in the corner would
    // mean that alpha was ignored.
    const std::string glass = *platform::EncodeImage({{1, 1}, 4, {255, 0, 0, 0}}, u"image/png");
    const platform::ResourceModule module(tests::MakeResourceModule({{u"PNG", std::uint16_t(6), 0, glass},
                                                                     {u"PNG", std::uint16_t(7), 0, flag},
                                                                     {u"PNG", std::uint16_t(8), 0, "damaged"}}));
    struct Case
    {
        std::uint16_t identifier;
        bool isEnabled;
        misc::vxColor color;
    };
    // Damaged data (8) draws nothing but leaves branding enabled, while an identifier that the
    // module lacks (9) turns it off.
    const Case cases[] = {{6, true, {1, 1, 1}}, {7, true, {1, 0, 0}}, {8, true, {1, 1, 1}}, {9, false, {1, 1, 1}}};

    OverlayView view({90, 90});
    for (const auto& [identifier, isEnabled, color] : cases)
    {
        SceneBackground background(view.tools);
        background.SetColor({1, 1, 1});
        background.SetBrandImagePosition(vxScreenPosition::TopRight);
        // Switched on before the image is set, so that a false value at the end comes from the
        // missing resource and not from the initial state.
        background.SetBrandingEnabled(true);
        background.SetBrandImage(module, identifier);
        view.BeginFrame();
        background.Draw();
        EXPECT_EQ(background.IsBrandingEnabled(), isEnabled) << identifier;
        // A 1 by 1 image at the top right covers exactly pixel (89, 89) of a 90 by 90 view; its
        // diagonal neighbour must stay white, which rules out an enlarged image.
        EXPECT_EQ(view.GetColor(89, 89), color) << identifier;
        EXPECT_EQ(view.GetColor(88, 88), misc::vxColor(1, 1, 1)) << identifier;
    }
}

} // namespace
