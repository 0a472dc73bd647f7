/*
 * Computes small images from formulas instead of loading them. A table joins each name with a
 * size, a colour and a shape, which is a function that tells whether a place is covered.
 * MakeBuiltInImage looks up the name and writes the same colour into each pixel, while GetAlpha
 * asks the shape at several places of the pixel and turns the share of hits into its opacity.
 */
#include <mmedia/drawing/builtinimages.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace mmedia
{
namespace
{

/// Whether something covers a place of an image. Both go from 0 to 1, to the right and down.
using Shape = bool (*)(float x, float y);
using Color = std::array<std::uint8_t, 3>;

constexpr Color Orange{255, 140, 0};
constexpr Color White{255, 255, 255}; ///< takes the colour of the texts beside it

bool IsInArrow(float x, float y)
{
    constexpr float HeadBegin = 0.5F;
    constexpr float HeadEnd = 0.9F;
    // The arrow is the same on both sides of the middle and points down, as y grows downwards. Its
    // head narrows evenly to the tip: at y = 0.7 it reaches 0.42 * 0.2 / 0.4 = 0.21 to each side.
    const float aside = std::abs(x - 0.5F);
    if (y < HeadBegin)
        return y > 0.1F && aside < 0.16F;
    return y < HeadEnd && aside < 0.42F * (HeadEnd - y) / (HeadEnd - HeadBegin);
}

bool IsOnLine(float x, float y, const std::array<float, 4>& ends, float width)
{
    const float alongX = ends[2] - ends[0];
    const float alongY = ends[3] - ends[1];
    // The nearest place on the line, 0 at its first end and 1 at its second. Clamping keeps it
    // between them, which makes the ends round. The ends must differ, or this divides by 0.
    const float place =
        std::clamp(((x - ends[0]) * alongX + (y - ends[1]) * alongY) / (alongX * alongX + alongY * alongY), 0.0F, 1.0F);
    return std::hypot(x - ends[0] - place * alongX, y - ends[1] - place * alongY) < width / 2;
}

/// A way of three moves.
bool IsInMoves(float x, float y)
{
    constexpr std::array<std::array<float, 2>, 4> Points{{{0.15F, 0.8F}, {0.4F, 0.3F}, {0.6F, 0.7F}, {0.85F, 0.2F}}};
    // A disc at each point and a line from the one before it; the first point has none before it,
    // so the index is checked first.
    for (std::size_t point = 0; point < Points.size(); ++point)
        if (std::hypot(x - Points[point][0], y - Points[point][1]) < 0.11F ||
            (point > 0 &&
             IsOnLine(x, y, {Points[point - 1][0], Points[point - 1][1], Points[point][0], Points[point][1]}, 0.07F)))
            return true;
    return false;
}

bool IsInClock(float x, float y)
{
    const float radius = std::hypot(x - 0.5F, y - 0.5F);
    // A ring with two hands from its middle, one straight up and one to the right and a little
    // down.
    return (radius > 0.38F && radius < 0.46F) || IsOnLine(x, y, {0.5F, 0.5F, 0.5F, 0.2F}, 0.08F) ||
           IsOnLine(x, y, {0.5F, 0.5F, 0.7F, 0.6F}, 0.08F);
}

bool IsInRuler(float x, float y)
{
    const bool isInside = x > 0.05F && x < 0.95F && y > 0.3F && y < 0.7F;
    const bool isInTheMiddle = x > 0.11F && x < 0.89F && y > 0.36F && y < 0.64F;
    // The remainder is the signed distance to the nearest tick, with ticks every 0.15 from the
    // middle. At x = 0.67 it is 0.17 - 0.15 = 0.02, which is on a tick. They hang from the upper
    // edge and end at y = 0.52.
    const bool isOnTick = y < 0.52F && std::abs(std::remainder(x - 0.5F, 0.15F)) < 0.025F;
    return isInside && (!isInTheMiddle || isOnTick);
}

struct BuiltInImage
{
    std::u16string_view name;
    platform::PixelSize size;
    Color color;
    Shape shape;
    bool isUpsideDown;
};

constexpr platform::PixelSize ArrowSize{64, 128};
constexpr platform::PixelSize IconSize{48, 48};

constexpr BuiltInImage Images[] = {
    {u"IDB_CW_ARROW_PNG", ArrowSize, Orange, IsInArrow, false},
    {u"IDB_CCW_ARROW_PNG", ArrowSize, Orange, IsInArrow, true},
    {u"IDB_NC_PROGRESS_PNG", IconSize, White, IsInMoves, false},
    {u"IDB_TIMEBASE_PROGRESS_PNG", IconSize, White, IsInClock, false},
    {u"IDB_LENGTHBASE_PROGRESS_PNG", IconSize, White, IsInRuler, false},
};

/// How much of a pixel is covered.
std::uint8_t GetAlpha(const BuiltInImage& image, int column, int row)
{
    constexpr int Samples = 4;
    int covered = 0;
    for (int sample = 0; sample < Samples * Samples; ++sample)
    {
        // Sixteen places in a grid of 4 by 4, each in the middle of its part. In column 3, sample
        // 6 has x = (12 + 2 + 0.5) / 4 = 3.625, and sample / Samples puts it in the second line.
        const auto x = (static_cast<float>(Samples * column + sample % Samples) + 0.5F) / Samples;
        const auto y = (static_cast<float>(Samples * row + sample / Samples) + 0.5F) / Samples;
        covered += image.shape(x / static_cast<float>(image.size.width), y / static_cast<float>(image.size.height));
    }
    // Multiplied before the division, as these are whole numbers: 8 hits of 16 give 127, and 16
    // give 255.
    return static_cast<std::uint8_t>(255 * covered / (Samples * Samples));
}

} // namespace

platform::Image MakeBuiltInImage(std::u16string_view name)
{
    const auto* const found = std::ranges::find(Images, name, &BuiltInImage::name);
    if (found == std::end(Images))
        return {};
    platform::Image image{.size = found->size, .channels = 4, .pixels = {}};
    for (int row = 0; row < image.size.height; ++row)
        for (int column = 0; column < image.size.width; ++column)
        {
            image.pixels.insert(image.pixels.end(), found->color.begin(), found->color.end());
            // Upside down, the rows are taken from the other end: of 128 rows, row 0 shows row
            // 127, so the arrow points up.
            image.pixels.push_back(GetAlpha(*found, column, found->isUpsideDown ? image.size.height - 1 - row : row));
        }
    return image;
}

} // namespace mmedia
