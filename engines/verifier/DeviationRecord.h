#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <cstdint>

/// Where the stock isn't as it should be.
struct DeviationRecord
{
    static constexpr std::int32_t NeverCut = -1;

    float size = 0; ///< from the target, above 0 outside
    cadcam::vxTPoint3d<float> place;
    std::int32_t move = NeverCut; ///< the number of the move that left it there, by its tag
    misc::vxstring comment;       ///< of that move
    std::uint32_t toolNumber = 0; ///< as in VerifierTool
    std::uint32_t chunk = 0;      ///< of the stock
};
