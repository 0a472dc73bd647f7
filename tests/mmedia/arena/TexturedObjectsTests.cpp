/*
 * Draws a textured square in an arena and reads pixels back to see where its picture appears. The
 * picture is saved to a file and assigned to an object's name; it shows at the square's own place
 * until a graphic object of that name is added, and then where that one stands. The steps build on
 * each other, as one arena serves them all.
 */
#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <platform/imagefiles.h>

#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using mmedia::vxMeshGraphic;

/// A square from (0, 0) to (1, 1), facing the viewer.
misc::vxAutoPointer<vxMeshGraphic::Mesh> MakeSquare()
{
    const std::vector<vxMeshGraphic::Mesh::Point> corners = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
    const auto makeTriangle = [](std::uint32_t a, std::uint32_t b, std::uint32_t c)
    { return vxMeshGraphic::Mesh::Triangle{.points = {a, b, c}, .normal = {0, 0, 1}}; };
    return misc::MakeAutoPointer<vxMeshGraphic::Mesh>(
        corners, std::vector{makeTriangle(0, 2, 3), makeTriangle(0, 1, 2)}, measures::vxMeasurable::Units::Metric);
}

TEST(TexturedObjectsTest, ShowTheirPictureWhereTheObjectOfTheirNameStands)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring file = misc::vxstring(folder.Path().string()) + u"/picture.png";
    // Red at the upper left, green at the upper right, nothing below.
    platform::Image image{.size = {32, 32}, .channels = 4, .pixels = {}};
    // The inner loop gives red, green, blue and alpha: red in the left half, green in the right,
    // opaque only in the upper 16 rows.
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x)
            for (const bool isThere : {x < 16, x >= 16, false, y < 16})
                image.pixels.push_back(isThere ? 255 : 0);
    platform::SaveImage(image, file, u"image/png");

    mmedia::vxOpenGLInteractiveArena arena;
    arena.InitializeContextState();
    arena.Resize(400, 400);
    arena.ShowCompass(false);
    arena.ShowRuler(false);
    arena.ShowOriginTriad(false);
    arena.SetBgColor({0, 0, 1});
    arena.AddLight({});
    // 4 units over 400 pixels make 100 pixels to a unit, with the origin at (200, 200).
    arena.SetCamera({{}, -2, 2, -2, 2, -100, 100}, false);

    const auto square = misc::MakeAutoPointer<vxMeshGraphic>(MakeSquare());
    // The second coordinate runs downwards: the corner (0, 0) has 1 there, the lower edge of the
    // picture.
    square->SetTextureCoordinates(vxMeshGraphic::TextureCoordinates{{0, 1}, {1, 1}, {1, 0}, {0, 0}});
    arena.AddTexturedObject(u"part", square);
    arena.SetObjectTexture(u"part", file, {});
    arena.SetObjectTexture(u"other", file, {});

    // Names what is seen at a point of the scene.
    const auto getColor = [&arena](float x, float y) -> std::string
    {
        arena.Draw(true);
        const platform::GlContextScope context(arena.GetCanvas()->GetContext());
        const platform::Image picture = arena.GetCanvas()->GetTarget().ReadPixels();
        // (0.25, 0.9) becomes column 225 and row 110, as rows count from the top; a pixel has
        // three bytes.
        const int column = static_cast<int>(200 + 100 * x);
        const int row = static_cast<int>(200 - 100 * y);
        const std::uint8_t* pixel = &picture.pixels[static_cast<std::size_t>(3 * (400 * row + column))];
        return pixel[0] > 128 ? "red" : pixel[1] > 128 ? "green" : pixel[2] > 128 ? "background" : "black";
    };
    EXPECT_EQ(getColor(0.25f, 0.9f), "red");
    EXPECT_EQ(getColor(0.75f, 0.9f), "green");
    EXPECT_EQ(getColor(0.25f, 0.1f), "background");
    EXPECT_EQ(getColor(-0.25f, 0.9f), "background");

    // The graphic object stays invisible itself and only lends its place: as it is moved by -1,
    // the red seen at 0.25 now shows at -0.75.
    const auto hidden = misc::MakeAutoPointer<vxMeshGraphic>(MakeSquare());
    hidden->SetVisible(false);
    hidden->SetTransformation(mmedia::vxOpenGLScene::Matrix::CreateTranslation({-1, 0, 0}));
    arena.AddGraphicObject(hidden, u"part");
    EXPECT_EQ(getColor(-0.75f, 0.9f), "red");
    EXPECT_EQ(getColor(0.25f, 0.9f), "background");

    arena.ShowTexturedObject(u"part", false);
    EXPECT_EQ(getColor(-0.75f, 0.9f), "background");
    // Showing all of them also brings back the part that was hidden by its name.
    arena.ShowTexturedObjects(true);
    EXPECT_EQ(getColor(-0.75f, 0.9f), "red");
    arena.RemoveTexturedObject(u"part");
    EXPECT_EQ(getColor(-0.75f, 0.9f), "background");

    // The fourth corner has no coordinate, so the triangle (0, 2, 3) is left out, while (0, 1, 2)
    // still shows the picture.
    square->SetTextureCoordinates(vxMeshGraphic::TextureCoordinates{{0, 1}, {1, 1}, {1, 0}});
    arena.AddTexturedObject(u"with a corner that lies nowhere in the picture", square);
    EXPECT_EQ(getColor(0.25f, 0.9f), "background");
    EXPECT_EQ(getColor(0.75f, 0.6f), "green");
}

} // namespace
