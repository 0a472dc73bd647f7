/*
 * Writes a picture into memory as an uncompressed BMP file, converting between 3 and 4 channels on
 * the way.
 */
#include <platform/bitmap.h>

namespace platform
{
namespace
{

void AppendNumber(std::string& bytes, std::size_t value, int count)
{
    // Lowest byte first: 54 in 4 bytes becomes 36 00 00 00 in hexadecimal.
    for (int place = 0; place < count; ++place)
        bytes += static_cast<char>(value >> (8 * place) & 0xFF);
}

/// Blue comes before red.
template <int From, int To>
void CopyRow(const std::uint8_t* source, char* target, int width)
{
    for (int column = 0; column < width; ++column, source += From, target += To)
    {
        target[0] = static_cast<char>(source[2]);
        target[1] = static_cast<char>(source[1]);
        target[2] = static_cast<char>(source[0]);
        // A source without a fourth channel becomes fully opaque.
        if constexpr (To == 4)
            target[3] = static_cast<char>(From == 4 ? source[From - 1] : 0xFF);
    }
}

auto FindCopyRow(int from, int to)
{
    if (from == 3)
        return to == 3 ? &CopyRow<3, 3> : &CopyRow<3, 4>;
    return to == 3 ? &CopyRow<4, 3> : &CopyRow<4, 4>;
}

} // namespace

std::string EncodeBitmap(const Image& image, int channels)
{
    constexpr std::size_t FileHeader = 14;
    constexpr std::size_t Header = 40;
    const auto width = static_cast<std::size_t>(image.size.width);
    const auto height = static_cast<std::size_t>(image.size.height);
    // Rows are padded to a multiple of 4 bytes: 5 pixels of 3 channels take 15, and (15 + 3) / 4 *
    // 4 gives 16.
    const std::size_t rowLength = (width * static_cast<std::size_t>(channels) + 3) / 4 * 4;
    const std::size_t size = FileHeader + Header + rowLength * height;

    std::string bytes = "BM";
    bytes.reserve(size);
    for (const std::size_t number : {size, std::size_t{0}, FileHeader + Header, Header, width, height})
        AppendNumber(bytes, number, 4);
    AppendNumber(bytes, 1, 2);
    AppendNumber(bytes, static_cast<std::size_t>(channels) * 8, 2);
    // The zeros fill the rest of the second header and also the padding, which CopyRow never
    // writes.
    bytes.resize(size); // nothing else has to be told

    const auto copyRow = FindCopyRow(image.channels, channels);
    char* target = bytes.data() + FileHeader + Header;
    // The test comes before the decrement, so the unsigned row ends after 0 and a height of 0
    // copies nothing.
    for (std::size_t row = height; row-- > 0; target += rowLength)
        copyRow(image.pixels.data() + row * image.GetRowLength(), target, image.size.width);
    return bytes;
}

} // namespace platform
