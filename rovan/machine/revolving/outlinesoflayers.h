#pragma once

#include <rovan/machine/revolving/SweptLayers.h>

#include <cadcam/curves/vx2dPolyLine.h>

/// What encloses a connected part of the layers, or a hole in one. It ends where it starts; x is the distance from the
/// axis, y the height.
struct LayerOutline
{
    cadcam::vx2dPolyLine<double> points;
    bool isHole = false;
};

/// No outline touches itself or another one, but for corners in the same place.
/// @param precision distances from the axis that differ by less are the same
[[nodiscard]] std::vector<LayerOutline> GetOutlines(const SweptLayers& layers, double precision);
