#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <cstdint>

/// A point on the surface of the stock, and what left it there.
struct PickedPoint
{
    static constexpr std::int32_t NeverCut = -1;

    cadcam::vxTPoint3d<float> place;  ///< in the stock's coordinates
    cadcam::vxTPoint3d<float> normal; ///< of length 1, outwards
    std::int32_t move = NeverCut;     ///< the number of the move, by its tag
    misc::vxstring comment;           ///< of that move
    std::uint32_t toolNumber = 0;     ///< as in VerifierTool
    std::uint32_t chunk = 0;          ///< of the stock
};
