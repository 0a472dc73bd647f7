/*
 * Packs the middle of a view as small pictures into one string. After the opening mark and the
 * number of pictures come width, height and byte count for each, then the pixels of all in the
 * same order, the closing mark and the total length. Numbers take four bytes.
 */
#include <rovan/host/previewdata.h>

#include <platform/scaleimage.h>

#include <algorithm>
#include <bit>

static_assert(std::endian::native == std::endian::little); // as the numbers are written

namespace
{

constexpr int Sides[] = {32, 48, 96, 256};

void AppendNumber(std::string& data, std::size_t number)
{
    const auto value = static_cast<std::uint32_t>(number);
    data.append(reinterpret_cast<const char*>(&value), sizeof(value));
}

platform::Image GetMiddle(const platform::Image& view)
{
    // For a view of 640 x 480 the side is 480, left is 80 and top is 0. An odd remainder is
    // rounded down.
    const int side = std::min(view.size.width, view.size.height);
    const int left = (view.size.width - side) / 2;
    const int top = (view.size.height - side) / 2;
    platform::Image middle{{side, side}, view.channels, {}};
    for (int row = top; row < top + side; ++row)
    {
        const auto first = view.pixels.begin() + std::ptrdiff_t(view.GetRowLength()) * row + left * view.channels;
        middle.pixels.insert(middle.pixels.end(), first, first + side * view.channels);
    }
    return middle;
}

void AppendPixels(std::string& data, const platform::Image& picture)
{
    constexpr char Opaque = '\xFF';
    for (int row = picture.size.height - 1; row >= 0; --row)
        for (int column = 0; column < picture.size.width; ++column)
        {
            const std::uint8_t* const pixel = &picture.pixels[picture.GetRowLength() * static_cast<std::size_t>(row) +
                                                              static_cast<std::size_t>(column * picture.channels)];
            // The channels are read backwards, so the image needs at least three. A fourth is
            // ignored, as alpha is always full.
            for (const int channel : {2, 1, 0})
                data += static_cast<char>(pixel[channel]);
            data += Opaque;
        }
}

} // namespace

std::string MakePreviewData(const platform::Image& view)
{
    const platform::Image middle = GetMiddle(view);
    std::string pixels;
    std::string data = "PRVH";
    AppendNumber(data, std::size(Sides));
    for (const int side : Sides)
    {
        // Pixels are gathered apart because all the sizes precede them. The side of 32 adds 32 *
        // 32 * 4 = 4096 bytes.
        const std::size_t before = pixels.size();
        AppendPixels(pixels, platform::ScaleImage(middle, {side, side}));
        AppendNumber(data, static_cast<std::size_t>(side));
        AppendNumber(data, static_cast<std::size_t>(side));
        AppendNumber(data, pixels.size() - before);
    }
    data += pixels + "PRVF";
    // The length counts its own four bytes, too: 56 before the pixels, 312320 of pixels and 8 at
    // the end make 312384.
    AppendNumber(data, data.size() + sizeof(std::uint32_t));
    return data;
}
