/*
 * Renders a view into pictures of other sizes than its own and checks their content, the files
 * made of them and what happens on failure. The fixture's red cube on blue serves as the mark:
 * FindCube gives its place as shares of the height, so that pictures of different sizes can be
 * compared. Draw reads the view's own pixels, which show whether making a picture has changed it.
 */
#include <mmedia/arena/pictures.h>

#include <mmedia/arena/vxOpenGLInteractiveArena.h>
#include <mmedia/drawing/opengl.h>

#include <platform/imagefiles.h>
#include <platform/path.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

namespace
{

using platform::Image;
using platform::PixelSize;

/// A red cube on blue, in a view of 400 x 300 pixels with nothing over its scene.
class PicturesTest : public testing::Test
{
protected:
    PicturesTest()
    {
        arena.InitializeContextState();
        arena.Resize(400, 300);
        arena.ShowCompass(false);
        arena.ShowRuler(false);
        arena.ShowOriginTriad(false);
        arena.SetBgColor({0, 0, 1});
        auto cube = misc::MakeAutoPointer<mmedia::vxMeshGraphic>(
            misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>({0, 0, 0})));
        cube->GetAppearance().SetColor({1, 0, 0});
        arena.AddGraphicObject(cube, u"cube");
        arena.AddLight({});
        arena.FitToScene(false);
        arena.Draw(true);
    }

    /// The share of the height that the cube takes in the middle column, from the top.
    struct Extent
    {
        // The limits start the wrong way round, so that the first row found sets both. If there is
        // no cube, top stays below bottom at 1 and 0.
        double top = 1;
        double bottom = 0;
    };
    static Extent FindCube(const Image& image)
    {
        Extent extent;
        for (int row = 0; row < image.size.height; ++row)
        {
            // The width is halved before it is multiplied, which keeps the index at the first byte
            // of a pixel. With 1601 pixels of three bytes this gives 800 * 3 = 2400, while 1601 *
            // 3 / 2 = 2401 would be the green of that pixel.
            const std::size_t middle = static_cast<std::size_t>(row) * image.GetRowLength() +
                                       static_cast<std::size_t>(image.size.width / 2 * image.channels);
            // Light may darken the cube, so red is compared with blue rather than with a fixed
            // value.
            if (image.pixels[middle] <= image.pixels[middle + 2])
                continue;
            extent.top = std::min(extent.top, static_cast<double>(row) / image.size.height);
            extent.bottom = std::max(extent.bottom, static_cast<double>(row) / image.size.height);
        }
        return extent;
    }

    [[nodiscard]] std::vector<std::uint8_t> Draw()
    {
        arena.Draw(true);
        const platform::GlContextScope context(arena.GetCanvas()->GetContext());
        return arena.GetCanvas()->GetTarget().ReadPixels().pixels;
    }

    mmedia::vxOpenGLInteractiveArena arena;
};

TEST_F(PicturesTest, HaveThickerLinesOnlyWhereTheyAreVeryWide)
{
    std::vector<float> widths;
    // The new element is filled in place while the picture is drawn. As the result is compared as
    // a whole, the graphic must also be drawn just once for each picture.
    const auto look = [&] { glGetFloatv(GL_LINE_WIDTH, &widths.emplace_back()); };
    arena.AddGraphicObject(misc::MakeAutoPointer<tests::CustomGraphic>(look, true), {});
    for (const int width : {1920, 4000, 5120})
        static_cast<void>(RenderPicture(arena, {width, 32}));
    EXPECT_EQ(widths, (std::vector<float>{1, 1, 4}));
}

TEST_F(PicturesTest, ShowTheWholeViewInAnySize)
{
    const auto before = Draw();
    arena.Pan({0, -40}, true, true); // so that up and down differ
    const Extent wanted = FindCube(RenderPicture(arena, {400, 300}));
    // Makes sure that the cube is off the middle. With equal margins above and below, a picture
    // upside down would pass.
    EXPECT_GT(std::abs(wanted.top - (1 - wanted.bottom)), 0.1);
    for (const PixelSize& size : {PixelSize{1601, 1200}, PixelSize{100, 75}})
    {
        const Image image = RenderPicture(arena, size);
        EXPECT_EQ(image.size, size);
        // 0.02 of the height is 1.5 rows in the picture with 75 rows.
        EXPECT_NEAR(FindCube(image).top, wanted.top, 0.02);
        EXPECT_NEAR(FindCube(image).bottom, wanted.bottom, 0.02);
    }
    // Panning back by the same 40 pixels has to give the first picture byte for byte, though three
    // pictures were rendered in between.
    arena.Pan({0, 40}, true, true);
    EXPECT_EQ(Draw(), before) << "the view is as it was";
}

TEST_F(PicturesTest, AreWrittenAsTheWantedType)
{
    const tests::TemporaryFolder folder;
    // The ending names no format, so the type alone must decide what is written. The three types
    // overwrite the same file in turn.
    const misc::vxstring path = platform::FromSystemPath((folder.Path() / "view.picture").string());
    for (const misc::vxstring type : {u"image/png", u"image/bmp", u"image/jpeg"})
    {
        SaveFramebufferImage(arena, path, {64, 48}, type);
        const auto image = platform::LoadImage(path);
        ASSERT_TRUE(image);
        EXPECT_EQ(image->size, (PixelSize{64, 48}));
        // JPEG loses a little, so the blue of the first pixel may fall short of 255.
        EXPECT_GT(image->pixels[2], 240) << "the background";
    }
    // Nothing counts as saved that isn't, and what was there stays.
    EXPECT_THROW(SaveFramebufferImage(arena, path, {32, 24}, u"image/gif"), misc::vxException);
    EXPECT_THROW(SaveFramebufferImage(arena, u"\\nowhere\\view.bmp", {32, 24}, u"image/bmp"), misc::vxException);
    EXPECT_THROW(SaveFramebufferImage(arena, path, {0, 24}, u"image/bmp"), misc::vxException);
    // The size is that of the last successful picture; the failed calls asked for others.
    EXPECT_EQ(platform::LoadImage(path)->size, (PixelSize{64, 48}));
}

TEST_F(PicturesTest, AreBitmapsOfTheWantedOrTheLargestSize)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "view.bmp";
    const misc::vxstring path = platform::FromSystemPath(file.string());
    SavePbufferBitmap(arena, path, {30, 20});
    // 30 pixels of three bytes make 90, filled up to 92. With 20 rows and 54 bytes of headers the
    // file has 1894 bytes.
    EXPECT_EQ(std::filesystem::file_size(file), 54U + 20 * 92); // rows end at four bytes
    // This width stands for the largest bitmap, and the height of 20 is then ignored: the result
    // is a square with sides of 8192 or 4096 pixels. Such rows need no filling, as three times
    // either side is divisible by four.
    SavePbufferBitmap(arena, path, {mmedia::LargestPicture, 20});
    const auto size = std::filesystem::file_size(file) - 54;
    EXPECT_TRUE(size == 3U * 8192 * 8192 || size == 3U * 4096 * 4096) << size;
}

TEST_F(PicturesTest, GoToTheClipboardWhereThereIsOne)
{
    // Must come before the virtual screen is opened, since the call is to fail without one.
    EXPECT_THROW(CopyViewToClipboard(arena, {64, 48}), misc::vxException);
    const tests::VirtualScreen screen;
    if (screen.IsThere())
        CopyViewToClipboard(arena, {64, 48});
}

} // namespace
