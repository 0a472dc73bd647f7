/*
 * Draws plates and groups that mirror a picture from a bitmap file, and checks which files are
 * accepted and which colour is seen. The tests build small files in a temporary folder, changing
 * one field at a time from a valid default. They then draw into an offscreen view and read single
 * pixels back. Neighbouring objects are checked too, since a picture must not stay in force for
 * what is drawn next.
 */
#include <mmedia/drawing/BitmapFile.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/objects/vx3dGroupGraphic.h>

#include <tests/mmedia/drawing/OffscreenView.h>
#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <fstream>

namespace
{

using namespace mmedia;
using namespace tests;

/// A BMP file of 24 bits in one colour.
struct Bitmap
{
    std::uint32_t width = 4;
    std::uint32_t height = 4;
    std::array<char, 3> bytes{}; ///< as they lie in the file
    std::uint32_t start = 54;
    std::uint16_t bits = 24;
    std::size_t missing = 0; ///< bytes at its end

    // Writes 16 pixels whatever the width and height say, so a header can promise more or less
    // than the file holds. By default, 4 rows of 12 bytes need no padding and end the file
    // exactly.
    [[nodiscard]] std::string GetContent() const
    {
        std::string content(start, '\0');
        // The type of the number decides how many bytes are replaced, so the bits must stay a
        // 16-bit field and the others 32-bit ones.
        const auto write = [&](std::size_t place, auto number)
        { content.replace(place, sizeof number, reinterpret_cast<const char*>(&number), sizeof number); };
        write(10, start);
        write(18, width);
        write(22, height);
        write(28, bits);
        for (std::uint32_t pixel = 0; pixel < 16; ++pixel)
            content.append(bytes.data(), bytes.size());
        content.resize(content.size() - missing);
        return content;
    }
};

class PicturesOnObjects : public testing::Test
{
protected:
    misc::vxstring Write(const char* name, const Bitmap& bitmap) const
    {
        // A name used twice replaces the earlier file. The stream is a temporary that closes at
        // the end of its statement, so the content is complete before anybody gets the path.
        const std::string path = m_folder.Path() / name;
        std::ofstream(path, std::ios::binary) << bitmap.GetContent();
        return path;
    }

    const TemporaryFolder m_folder;
};

TEST_F(PicturesOnObjects, AreReadOnlyWhole)
{
    struct Case
    {
        const char* name;
        Bitmap bitmap;
        std::int32_t width;
    };
    // The width of 0x40000001 tests for overflow: a row takes 0xC0000004 bytes with padding, and
    // four rows would come to just 16 in 32 bits, which the file does have. The height 0xFFFFFFFC
    // is -4 as a signed number, which in a BMP means rows from the top. A refused file has the
    // width 0.
    const Case cases[] = {
        {"plain", {}, 4},
        {"with a longer header", {.start = 124}, 4},
        {"too short", {.missing = 1}, 0},
        {"too wide", {.width = 0x40000001}, 0},
        {"upside down", {.height = 0xFFFFFFFC}, 0},
        {"with 16 bits", {.bits = 16}, 0},
    };
    for (const Case& each : cases)
        EXPECT_EQ(BitmapFile(Write("picture.bmp", each.bitmap)).GetWidth(), each.width) << each.name;
    EXPECT_EQ(BitmapFile(u"nowhere.bmp").GetWidth(), 0);
}

TEST_F(PicturesOnObjects, AreMirroredInThem)
{
    struct Case
    {
        const char* name;
        float reflectivity;
        misc::vxstring path;
        const char* color;
    };
    const misc::vxstring single = Write("hall.bmp", {.bytes = {0, 127, 0}});
    // Pictures that can't be used leave the plate in its own colour. The file that is 2 wide and 4
    // high has enough bytes, so its shape alone rules it out.
    const Case cases[] = {
        {"not at all", 0, single, "red"},
        {"hardly", 0.1F, single, "red"},
        {"mostly", 0.9F, single, "dark green"},
        {"without a file", 0.9F, u"nowhere.bmp", "red"},
        {"not square", 0.9F, Write("long.bmp", {.width = 2}), "red"},
    };
    const OffscreenView view;
    const auto draw = [&](const Case& each)
    {
        vxOpenGLScene scene;
        view.Bind(scene);
        const auto plate = Plate({20, 20, 60, 60, -900}, Red);
        plate->GetAppearance().SetReflectivity(each.reflectivity);
        plate->GetAppearance().SetReflectivityBitmapFileName({each.path, false});
        scene.AddGraphicObject(plate, {}, {});
        // This plate has no reflectivity and is added second, so it would show a picture or
        // texture state left over from the first.
        scene.AddGraphicObject(Plate({70, 20, 110, 60}, Red), {}, {});
        view.Draw(scene);
        EXPECT_EQ(view.GetColor(40, 40), each.color) << each.name;
        EXPECT_EQ(view.GetColor(90, 40), "red") << "the next object, after one " << each.name;
        EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR)) << each.name;
    };
    for (const Case& each : cases)
        draw(each);

    // Files for all directions win. The viewer sees what is behind him.
    for (const char* name : {"posx.bmp", "negx.bmp", "posy.bmp", "negy.bmp", "negz.bmp"})
        Write(name, {.bytes = {0, 127, 0}});
    // The plate faces the viewer and mirrors this direction, hence its different colour. The six
    // files must be written after the loop above: lying beside the single file, they would win
    // there, too.
    Write("posz.bmp", {.bytes = {0, 0, 127}});
    draw({"six files", 0.9F, single, "dark blue"});
}

TEST_F(PicturesOnObjects, BelongToTheirGroupAlone)
{
    const auto makeGroup = [this](vx3dGroupGraphic::Children children, const char* name, const Bitmap& bitmap)
    {
        const auto group = misc::MakeAutoPointer<vx3dGroupGraphic>(std::move(children));
        group->GetAppearance().SetReflectivity(0.9F);
        group->GetAppearance().SetReflectivityBitmapFileName({Write(name, bitmap), false});
        return group;
    };
    const auto inner = makeGroup({Plate({50, 20, 70, 60}, Red)}, "green.bmp", {.bytes = {0, 127, 0}});
    const OffscreenView view;
    vxOpenGLScene scene;
    view.Bind(scene);
    // The inner group stands between two plates of the outer one, so the last plate is blue only
    // if the outer picture comes back after the inner one.
    scene.AddGraphicObject(makeGroup({Plate({20, 20, 40, 60}, Red), inner, Plate({80, 20, 100, 60}, Red)},
                                     "blue.bmp",
                                     {.bytes = {0, 0, 127}}),
                           {},
                           {});
    view.Draw(scene);
    EXPECT_EQ(view.GetColor(30, 40), "blue");
    EXPECT_EQ(view.GetColor(60, 40), "green");
    EXPECT_EQ(view.GetColor(90, 40), "blue");
}

} // namespace
