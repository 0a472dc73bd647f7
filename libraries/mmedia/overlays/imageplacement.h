#pragma once

#include <mmedia/values/vxScreenPosition.h>

#include <platform/PixelSize.h>

#include <cstdint>
#include <optional>

namespace mmedia
{

/// Where an image is drawn, in pixels from the lower left corner of a view. It may reach beyond the view.
struct ImagePlacement
{
    std::int32_t left = 0;
    std::int32_t bottom = 0;
    std::int32_t right = 0;
    std::int32_t top = 0;
    /// How often the image fits in there, beginning at the upper left corner.
    float columns = 1;
    float rows = 1;

    bool operator==(const ImagePlacement&) const = default;
};

/// @returns nothing for an unknown position, and where image or view has no area
[[nodiscard]] std::optional<ImagePlacement>
PlaceImage(vxScreenPosition::position position, const platform::PixelSize& image, const platform::PixelSize& view);

} // namespace mmedia
