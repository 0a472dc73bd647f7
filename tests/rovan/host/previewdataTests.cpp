/*
 * Checks the bytes that preview data consists of: a header, four squares of four-byte pixels and a
 * trailer that repeats the whole length. Two tests feed MakePreviewData a drawn image whose
 * colours tell where a pixel came from. The other two go through a host's facade and look at what
 * its views show.
 */
#include <rovan/host/previewdata.h>

#include <tests/rovan/host/Host.h>

#include <gtest/gtest.h>

#include <cstring>
#include <set>

namespace
{

constexpr std::size_t FirstPixel = 56;
// Of these, 56 bytes come before the pixels and 8 after them, which leaves 312320 for the squares;
// the largest takes 256 * 256 * 4 = 262144.
constexpr std::size_t WholeLength = 312384;

std::uint32_t GetNumber(const std::string& data, std::size_t place)
{
    std::uint32_t number = 0;
    std::memcpy(&number, data.data() + place, sizeof(number));
    return number;
}

/// Red in the middle and green beside it; its lowest quarter is blue.
platform::Image MakeWideImage()
{
    constexpr int Side = 480;
    platform::Image image{{Side + 160, Side}, 3, {}};
    for (int y = 0; y < image.size.height; ++y)
        for (int x = 0; x < image.size.width; ++x)
        {
            // With Side 480 the image is 640 by 480: columns 80 to 559 are the middle square and
            // rows 360 to 479 the lowest quarter.
            const bool isLowest = y >= Side - Side / 4;
            const bool isInside = x >= 80 && x < 80 + Side;
            for (const bool isLit : {isInside && !isLowest, !isInside, isLowest})
                image.pixels.push_back(isLit ? 255 : 0);
        }
    return image;
}

TEST(previewdata, HasFourSquaresOfTheMiddle)
{
    const std::string data = MakePreviewData(MakeWideImage());
    ASSERT_EQ(data.size(), WholeLength);
    EXPECT_EQ(data.substr(0, 4) + data.substr(data.size() - 8, 4), "PRVHPRVF");
    EXPECT_EQ(GetNumber(data, data.size() - 4), WholeLength);
    EXPECT_EQ(GetNumber(data, 8), 32U);
    EXPECT_EQ(GetNumber(data, 16), 32U * 32 * 4);
    EXPECT_EQ(data.substr(FirstPixel, 4), std::string("\xFF\0\0\xFF", 4)) << "blue, from the lowest row on";
    // Sixteen rows of 128 bytes on is half way up, above the blue, which fills the lowest 8 of 32
    // rows.
    EXPECT_EQ(data.substr(FirstPixel + 16 * 32 * 4, 4), std::string("\0\0\xFF\xFF", 4))
        << "red, without what is beside";
}

TEST(previewdata, IsSmoothWhereTheViewIsSmaller)
{
    constexpr int Side = 16;
    constexpr int Step = 15; // from one column to the next
    platform::Image image{{Side, Side}, 3, {}};
    for (int pixel = 0; pixel < Side * Side; ++pixel)
        image.pixels.insert(image.pixels.end(), 3, static_cast<std::uint8_t>(pixel % Side * Step));
    const std::string data = MakePreviewData(image);
    const std::size_t largest = data.size() - 8 - 256 * 256 * 4;
    const auto getBlue = [&](std::size_t x) { return int{static_cast<std::uint8_t>(data[largest + 4 * x])}; };
    // Sixteen pixels share each step of 15, so a smooth change is about one per pixel, while
    // merely repeated pixels would jump by 15.
    for (std::size_t x = 1; x < 256; ++x)
        EXPECT_NEAR(getBlue(x), getBlue(x - 1), 3) << x;
}

TEST(previewdata, ShowsAllViews)
{
    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetMultiviewEnabled(true);
    tests::Host host("mill3", params);
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(256, 256);
    view.SetMultiViewLayout(vxIRovanViewService::OneView);
    const std::string single = host.facade.GetPreviewData();
    view.SetMultiViewLayout(vxIRovanViewService::FourViews);
    EXPECT_NE(host.facade.GetPreviewData(), single);
}

TEST(previewdata, ShowsTheMachine)
{
    tests::Host host("mill3");
    host.facade.GetViewService().SetSceneSize(100, 60); // less than the largest of them
    const std::string data = host.facade.GetPreviewData();
    ASSERT_EQ(data.size(), WholeLength);
    // One flat colour would give at most four different bytes.
    const std::set<char> values(data.end() - 8 - 256 * 256 * 4, data.end() - 8);
    EXPECT_GT(values.size(), 20U);
}

} // namespace
