#pragma once

namespace platform
{

/// Of a window or a picture, in pixels.
struct PixelSize
{
    int width = 0;
    int height = 0;

    [[nodiscard]] bool IsEmpty() const noexcept { return width <= 0 || height <= 0; }
    bool operator==(const PixelSize&) const = default;
};

/// Counted from the upper left corner.
struct PixelPoint
{
    int x = 0;
    int y = 0;

    bool operator==(const PixelPoint&) const = default;
};

} // namespace platform
