#include <rovan/host/previewdata.h>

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

/// The pixels of the source that one pixel of the small picture stands for.
struct Span
{
    Span(int place, int side, int sourceSide, int offset)
        : begin(offset + place * sourceSide / side), end(std::max(offset + (place + 1) * sourceSide / side, begin + 1))
    {
    }

    int begin;
    int end;
};

char GetMean(const platform::Image& view, const Span& columns, const Span& rows, int channel)
{
    std::size_t sum = 0;
    for (int row = rows.begin; row < rows.end; ++row)
        for (int column = columns.begin; column < columns.end; ++column)
            sum += view.pixels[static_cast<std::size_t>(row) * view.GetRowLength() +
                               static_cast<std::size_t>(column * view.channels + channel)];
    const int count = (rows.end - rows.begin) * (columns.end - columns.begin);
    return static_cast<char>(sum / static_cast<std::size_t>(count));
}

void AppendPixels(std::string& data, const platform::Image& view, int side)
{
    constexpr char Opaque = '\xFF';
    const int square = std::min(view.size.width, view.size.height);
    for (int y = side - 1; y >= 0; --y)
        for (int x = 0; x < side; ++x)
        {
            const Span columns(x, side, square, (view.size.width - square) / 2);
            const Span rows(y, side, square, (view.size.height - square) / 2);
            for (const int channel : {2, 1, 0})
                data += GetMean(view, columns, rows, channel);
            data += Opaque;
        }
}

} // namespace

std::string MakePreviewData(const platform::Image& view)
{
    std::string pixels;
    std::string data = "PRVH";
    AppendNumber(data, std::size(Sides));
    for (const int side : Sides)
    {
        const std::size_t before = pixels.size();
        AppendPixels(pixels, view, side);
        AppendNumber(data, static_cast<std::size_t>(side));
        AppendNumber(data, static_cast<std::size_t>(side));
        AppendNumber(data, pixels.size() - before);
    }
    data += pixels + "PRVF";
    AppendNumber(data, data.size() + sizeof(std::uint32_t));
    return data;
}
