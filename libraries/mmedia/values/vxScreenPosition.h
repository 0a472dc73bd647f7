#pragma once

#include <platform/export.h>

#include <cstdint>

namespace mmedia
{

/// Where on the screen something is drawn over the scene or behind it.
struct ROVAN_API vxScreenPosition
{
    enum position : std::int32_t
    {
        BottomLeft,
        BottomRight,
        BottomCenter,
        TopLeft,
        TopRight,
        TopCenter,

        // Only for images. The aspect is kept unless the name says else.
        Center,
        Fit,  ///< the whole image is seen
        Fill, ///< no part of the window is left free
        Stretch,
        Tile
    };
};

} // namespace mmedia
