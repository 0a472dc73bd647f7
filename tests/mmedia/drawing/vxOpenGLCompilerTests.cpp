/*
 * Compiles objects of many kinds into display lists, draws them in an offscreen view and checks
 * the colours of chosen pixels. Most tests add an object to a scene, which records it, and then
 * draw the scene, so they cover both recording and replaying. Others make sure that a list doesn't
 * depend on the matrices current while it is recorded, that scopes within it end properly, and
 * that unsupported objects raise an error. Pixels are picked just inside and just outside of a
 * shape, so that a wrong size or place shows up.
 */
#include <mmedia/drawing/opengl.h>
#include <mmedia/objects/vx3dArcGraphic.h>
#include <mmedia/objects/vx3dGeometryGraphic.h>
#include <mmedia/objects/vx3dGroupGraphic.h>
#include <mmedia/objects/vx3dShapeGraphic.h>
#include <mmedia/objects/vxPointGridGraphic.h>
#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>

#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/curves/vx3dPoint.h>
#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/shapes/vxSphere.h>

#include <tests/mmedia/drawing/OffscreenView.h>
#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;
using namespace tests;
using Point = cadcam::vxTPoint3d<float>;

// Wraps a curve for drawing in an unlit colour, so that the light can't change the expected blue.
// The widths give the pixels some room: a line of width 3 along y = 20 reaches to about 21.5, a
// point of size 5 at 40 to about 42.5.
template <class Curve, class... Arguments>
Object Geometry(Arguments&&... arguments)
{
    const auto curve = misc::MakeAutoPointer<Curve>(std::forward<Arguments>(arguments)...);
    Object object = misc::MakeAutoPointer<vx3dGeometryGraphic>(curve);
    object->GetAppearance().SetUnlitColor(Blue);
    object->GetAppearance().SetLineWidth(3);
    object->GetAppearance().SetPointSize(5);
    return object;
}

/// Its rows run downwards.
Object Grid(const vxPointGridGraphic::Settings& settings)
{
    vxPointGrid grid;
    grid.pointsPerRow = 5;
    // Point 0 lies at (20, 60), point 4 at (60, 60) and point 24 at (60, 20), so the grid fills
    // the same square as most other samples.
    for (int point = 0; point < 25; ++point)
        grid.points.push_back({20 + 10 * static_cast<float>(point % 5), 60 - 10 * static_cast<float>(point / 5), 0});
    grid.rowDirections.assign(5, {0, 0, 1});
    grid.columnDirections.assign(5, {0, 0, 1});
    return misc::MakeAutoPointer<vxPointGridGraphic>(misc::MakeAutoPointer<vxPointGrid>(grid), settings);
}

TEST(vxOpenGLCompiler, DrawsEachKindOfObject)
{
    const auto center = misc::MakeAutoPointer<cadcam::vx3dPoint<float>>(Point{40, 40, 0});
    const auto sphere = misc::MakeAutoPointer<cadcam::vxSphere<float>>(center, 20.0F);
    const Point up{0, 0, 1};

    struct Pixel
    {
        int x;
        int y;
        const char* color;
    };
    struct Case
    {
        const char* name;
        Object object;
        std::vector<Pixel> pixels;
    };
    // For the sphere of radius 20 around (40, 40), the pixel (40, 21) is 19 away and on the dark
    // rim, while (56, 56) is 22.6 away and outside, though a square would cover it. The arc passes
    // 20 + 40 cos 45° = 48.3 and leaves its inside empty. The red and blue children turn out grey,
    // because the look of the group replaces theirs. With a step of 3 the grid uses the points 0
    // and 3 of each row and column, so it ends at x = 50 and y = 30.
    const Case cases[] = {
        {"mesh", Plate({20, 20, 60, 60}, Red), {{40, 40, "red"}, {59, 59, "red"}, {61, 61, "white"}}},
        {"shape",
         misc::MakeAutoPointer<vx3dShapeGraphic<float>>(sphere, 0.1F),
         {{40, 40, "grey"}, {40, 21, "dark grey"}, {40, 18, "white"}, {56, 56, "white"}}},
        {"line",
         Geometry<cadcam::vx3dLine<float>>(Point{20, 20, 0}, Point{60, 20, 0}),
         {{40, 20, "blue"}, {40, 24, "white"}}},
        {"closed polyline",
         Geometry<cadcam::vx3dPolyLine<float>>(std::vector<Point>{{20, 20, 0}, {60, 20, 0}, {60, 60, 0}, {20, 20, 0}}),
         {{40, 20, "blue"}, {60, 40, "blue"}, {40, 40, "blue"}, {20, 40, "white"}}},
        {"quarter of a circle",
         Geometry<cadcam::vx3dArc<float>>(Point{20, 20, 0}, Point{40, 0, 0}, Point{0, 40, 0}, up),
         {{60, 21, "blue"}, {48, 48, "blue"}, {40, 40, "white"}}},
        {"point", Geometry<cadcam::vx3dPoint<float>>(Point{40, 40, 0}), {{41, 41, "blue"}, {45, 40, "white"}}},
        {"group",
         misc::MakeAutoPointer<vx3dGroupGraphic>(
             vx3dGroupGraphic::Children{Plate({20, 20, 30, 30}, Red), Plate({40, 20, 50, 30}, Blue)}),
         {{25, 25, "grey"}, {45, 25, "grey"}, {35, 25, "white"}}},
        {"grid", Grid({}), {{21, 21, "grey"}, {59, 59, "grey"}, {61, 59, "white"}}},
        {"grid in steps", Grid({.step = 3}), {{49, 31, "grey"}, {51, 31, "white"}, {49, 29, "white"}}},
        {"grid with fewer columns",
         Grid({.tolerance = 0.1F, .simplifyColumns = true}),
         {{21, 21, "grey"}, {59, 59, "grey"}, {61, 59, "white"}}},
        {"grid with fewer rows",
         Grid({.tolerance = 0.1F, .simplifyRows = true}),
         {{21, 21, "dark grey"}, {59, 59, "dark grey"}, {59, 61, "white"}}},
        {"custom",
         misc::MakeAutoPointer<CustomGraphic>(
             []
             {
                 // A rectangle brings no normal of its own, and the lighting needs one.
                 glNormal3f(0, 0, 1);
                 glRectf(20, 20, 60, 60);
             }),
         {{40, 40, "grey"}, {61, 61, "white"}}},
    };

    const OffscreenView view;
    for (const Case& each : cases)
    {
        // A new scene for each case keeps the earlier objects out of the picture.
        vxOpenGLScene scene;
        view.Bind(scene);
        scene.AddGraphicObject(each.object, {}, {});
        view.Draw(scene);
        // Asked after each drawing, since an error stays set until it is read and would otherwise
        // be blamed on a later case.
        EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR)) << each.name;
        for (const auto& [x, y, color] : each.pixels)
            EXPECT_EQ(view.GetColor(x, y), color) << each.name << " at " << x << ", " << y;
    }
}

/// When objects are added, no frame has set up its matrices yet.
TEST(vxOpenGLCompiler, RecordsMeshesForAnyView)
{
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    auto cube = misc::MakeAutoPointer<vxMeshGraphic::Mesh>(Cube<float>());
    // Scales the cube by 40 and moves it by 20 in x and y, which brings it under the pixel checked
    // below.
    cube->Transform(vxOpenGLScene::Matrix({40, 0, 0, 20, 0, 40, 0, 20, 0, 0, 40, 0, 0, 0, 0, 1}));
    {
        // The identity is the projection just while the object is recorded; the scope puts the
        // former one back before the drawing. It doesn't turn z round as the usual projections do,
        // so a list that settled near and far sides by it would show the wrong ones later.
        const MatrixScope projection(MatrixScope::Stack::Projection);
        glLoadIdentity();
        scene.AddGraphicObject(misc::MakeAutoPointer<vx3dGroupGraphic>(
                                   vx3dGroupGraphic::Children{misc::MakeAutoPointer<vxMeshGraphic>(cube)}),
                               {},
                               {});
    }
    view.Draw(scene);
    EXPECT_EQ(view.GetColor(40, 40), "grey"); // and not the back of the far side
}

/// What is drawn, such as a text, has its place and its look for itself.
TEST(vxOpenGLCompiler, RecordsScopesWithTheirEnds)
{
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    const auto draw = [&]
    {
        // The second text lands at 70 only if the first one has taken back its own placement.
        for (const float x : {20.0F, 70.0F})
            scene.DrawOutlineText(u"MMM", {.position = {x, 20, 0}, .size = 20});
        // Both scopes close at the end of the lambda, the matrix first. If the list lacked these
        // ends, the plate added next would be drawn unlit and 1000 to the right, out of the
        // picture.
        const AttributeScope attributes;
        glDisable(GL_LIGHTING);
        const MatrixScope matrix;
        glTranslatef(1000, 0, 0);
    };
    // Counts the coloured pixels of one row that cuts through both texts, 30 pixels for each, so
    // the result lies between 0 and 60.
    const auto countLetters = [&]
    {
        int count = 0;
        for (const int start : {20, 70})
            for (int x = start; x < start + 30; ++x)
                count += view.GetColor(x, 26) != "white" ? 1 : 0;
        return count;
    };
    scene.AddGraphicObject(misc::MakeAutoPointer<CustomGraphic>(draw), {}, {});
    scene.AddGraphicObject(Plate({0, 60, 20, 80}, Red), {}, {});
    view.Draw(scene);
    const int count = countLetters();
    EXPECT_GT(count, 20);
    EXPECT_EQ(view.GetColor(10, 70), "red");
    // Drawing a new letter must not disturb the letters that the recorded list refers to, hence
    // the same count afterwards.
    scene.DrawOutlineText(u"A", {}); // a letter that the list doesn't have
    view.Draw(scene);
    EXPECT_EQ(countLetters(), count);
    view.Clear();
    scene.DrawOutlineText(u"AAA", {.position = {20, 20, 0}, .size = 20});
    EXPECT_GT(countLetters(), 0);
    view.Clear();
    draw();
    EXPECT_EQ(countLetters(), count) << "at once, without a list";
}

TEST(vxOpenGLCompiler, RefusesWhatItCannotDraw)
{
    const auto arc = misc::MakeAutoPointer<cadcam::vx3dArc<float>>(
        Point{20, 20, 0}, Point{40, 0, 0}, Point{0, 40, 0}, Point{0, 0, 1});
    // Each of these has a working neighbour above: an arc drawn as geometry, a grid simplified in
    // one direction, and a group with real children.
    const std::pair<Object, const char16_t*> cases[] = {
        {misc::MakeAutoPointer<vx3dArcGraphic<float>>(arc, 0.1F), u"Not implemented yet"},
        {Grid({.simplifyColumns = true, .simplifyRows = true}), u"Not supported"},
        {misc::MakeAutoPointer<vx3dGroupGraphic>(vx3dGroupGraphic::Children{nullptr}), u"Accessing VX_NULL pointer"},
    };
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    for (const auto& [object, message] : cases)
        EXPECT_THAT([&] { scene.CompileGraphicObject(*object); }, Raises(0, message));
}

TEST(vxOpenGLCompiler, ShowsEdgesAndBothSidesOfSmoothMeshes)
{
    struct Case
    {
        const char* name;
        double smoothingAngle;
        bool showsEdges;
        bool isTurned; ///< so that one looks at the back
        const char* surface;
        const char* edge;
    };
    // Edges show at 20 degrees if they are asked for, but not at 0 or 60. At 20 the back is lit
    // like the front, whereas the flat back at 60 stays dark.
    const Case cases[] = {
        {"smooth", 20, true, false, "red", "black"},
        {"smooth without edges", 20, false, false, "red", "red"},
        {"smooth from behind", 20, true, true, "red", "black"},
        {"flat", 0, true, false, "red", "red"},
        {"flat from behind", 60, true, true, "dark red", "dark red"},
    };
    const OffscreenView view;
    for (const Case& each : cases)
    {
        // The halves put the border on the centres of pixels: the lower edge at y = 20.5 runs
        // through the middle of pixel row 20, which is read below.
        const auto plate = Plate({20.5F, 20.5F, 60.5F, 60.5F}, Red);
        plate->SetShowEdges(each.showsEdges);
        if (each.isTurned)
            plate->SetTransformation(vx3dGraphicObject::Matrix({-1, 0, 0, 81, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}));
        vxOpenGLScene scene;
        view.Bind(scene);
        // The angle goes into the mesh when the object is compiled, so it is set before adding.
        scene.SetSmoothingAngle(each.smoothingAngle);
        scene.AddGraphicObject(plate, {}, {});
        view.Draw(scene);
        EXPECT_EQ(view.GetColor(40, 30), each.surface) << each.name;
        EXPECT_EQ(view.GetColor(40, 20), each.edge) << each.name;
    }
}

} // namespace
