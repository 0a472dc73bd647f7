#pragma once

#include <platform/PixelSize.h>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace platform
{

/// A picture. OpenGL has to be told of its rows, which follow each other without a gap (GL_UNPACK_ALIGNMENT 1).
struct Image
{
    PixelSize size;
    int channels = 0; ///< bytes of a pixel: 3 for red, green, blue; 4 with alpha, not multiplied into them
    std::vector<std::uint8_t> pixels; ///< top row first

    [[nodiscard]] bool IsEmpty() const noexcept { return pixels.empty(); }
    [[nodiscard]] std::size_t GetRowLength() const noexcept
    {
        return static_cast<std::size_t>(size.width) * static_cast<std::size_t>(channels);
    }
};

} // namespace platform
