#include <platform/imagefiles.h>

#include <platform/path.h>

#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <system_error>

namespace
{

using namespace platform;

/// Red on the left and blue on the right, the lower half black; with alpha the upper left is half transparent.
Image MakeImage(int channels)
{
    Image image{{17, 16}, channels, {}};
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 17; ++x)
        {
            const bool isLit = y < 8;
            const std::uint8_t pixel[] = {static_cast<std::uint8_t>(isLit && x < 8 ? 255 : 0),
                                          0,
                                          static_cast<std::uint8_t>(isLit && x >= 8 ? 255 : 0),
                                          static_cast<std::uint8_t>(isLit && x < 8 ? 128 : 255)};
            image.pixels.insert(image.pixels.end(), pixel, pixel + channels);
        }
    return image;
}

TEST(imagefiles, GiveBackWhatWasWritten)
{
    for (const std::u16string_view type : {u"image/png", u"image/bmp", u"image/jpeg"})
        for (const int channels : {3, 4})
        {
            const Image image = MakeImage(channels);
            const auto bytes = EncodeImage(image, type);
            ASSERT_TRUE(bytes);
            const auto decoded = DecodeImage(*bytes);
            ASSERT_TRUE(decoded);
            const bool isExact = type != u"image/jpeg";
            EXPECT_EQ(decoded->size, image.size);
            EXPECT_EQ(decoded->channels, isExact ? channels : 3);
            if (isExact)
                EXPECT_EQ(decoded->pixels, image.pixels);
            else
                for (const std::size_t place : {0U, 2U, 50U}) // red, no blue, blue
                    EXPECT_NEAR(decoded->pixels[place], MakeImage(3).pixels[place], 12);
        }
}

TEST(imagefiles, RefuseWhatIsNoPicture)
{
    EXPECT_FALSE(DecodeImage(""));
    EXPECT_FALSE(DecodeImage("no picture at all"));
    const std::string whole = EncodeImage(MakeImage(3), u"image/png").value();
    EXPECT_FALSE(DecodeImage(std::string_view(whole).substr(0, whole.size() / 2)));
    EXPECT_FALSE(LoadImage(u"/nowhere/picture.png"));

    // As many pixels as nobody has memory for, in a handful of bytes.
    std::string huge = EncodeImage(MakeImage(3), u"image/bmp").value();
    for (const std::size_t place : {18U, 22U})
        huge[place] = huge[place + 1] = '\x7F';
    EXPECT_FALSE(DecodeImage(huge));
}

TEST(imagefiles, WriteOnlyTheTypesThatTheyKnow)
{
    const tests::TemporaryFolder folder;
    const std::u16string path = platform::FromSystemPath((folder.Path() / "view.png").string());
    for (const std::u16string_view type : {u"image/tiff", u"IMAGE/PNG", u"png", u""})
        EXPECT_FALSE(SaveImage(MakeImage(3), path, type));
    EXPECT_FALSE(SaveImage(Image(), path, u"image/png"));
    EXPECT_FALSE(LoadImage(path));

    EXPECT_TRUE(SaveImage(MakeImage(4), path, u"image/png"));
    EXPECT_EQ(LoadImage(path)->pixels, MakeImage(4).pixels);
    EXPECT_THROW(SaveImage(MakeImage(3), u"/nowhere/view.png", u"image/png"), std::system_error);
}

} // namespace
