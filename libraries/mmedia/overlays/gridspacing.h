#pragma once

#include <cstdint>

namespace mmedia
{

/// How far apart the lines of a grid are.
struct GridSpacing
{
    double pixels = 0;
    std::uint16_t decimals = 0; ///< of the lengths that are written beside them

    bool operator==(const GridSpacing&) const = default;
};

/// Lets five spacings make a length with one digit that isn't 0, of about a quarter of the view.
/// @param quarter of the shorter side of the view: its length in the scene
/// @param pixelLength what a pixel stands for in the scene
/// @returns no spacing unless both are positive and finite
[[nodiscard]] GridSpacing ChooseGridSpacing(double quarter, double pixelLength, std::uint16_t decimals);

/// Every how manyth line gets a length, for texts that take so much room along the lines.
/// @param first what is tried first
[[nodiscard]] std::int32_t ChooseLabelStep(double spacing, double room, std::int32_t first);

} // namespace mmedia
