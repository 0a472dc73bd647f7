#pragma once

#include <mmedia/drawing/SceneSettings.h>

#include <cstdint>

namespace mmedia
{

/// Where the coordinate cross is drawn, in pixels from the lower left corner of a view.
struct CrossPlacement
{
    double x = 0; ///< of its origin
    double y = 0;
    double scale = 1; ///< smaller in small views

    std::uint32_t reservedHeight = 0; ///< that other overlays in this corner leave free
};

/// Leaves room for a ruler in the same corner, and for the lengths at the edges of a grid.
/// @throws misc::vxException "Unknown cross position setting!"
[[nodiscard]] CrossPlacement PlaceCross(const SceneSettings& settings, std::int32_t width, std::int32_t height,
                                        std::int32_t pixelsPerInch);

} // namespace mmedia
