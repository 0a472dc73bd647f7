#pragma once

#include <cstdint>

namespace mmedia
{

/// A rectangle of the window, in pixels from its lower left corner.
struct ViewportRectangle
{
    std::int32_t x = 0;
    std::int32_t y = 0;
    std::int32_t width = 0;
    std::int32_t height = 0;

    bool operator==(const ViewportRectangle&) const = default;
};

} // namespace mmedia
