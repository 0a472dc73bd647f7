#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <cstdint>
#include <vector>

/// A place where a stock isn't as the part should be.
struct ROVAN_API vxRovanDeviation
{
    /// Stands for a number that there isn't.
    static constexpr std::int32_t None = -1;

    float size = 0;                     ///< from the part's surface, or the one beside it that counts; above 0 outside
    cadcam::vxTPoint3d<float> position; ///< in the coordinates of the stock
    cadcam::vxTPoint3d<float> machinePosition; ///< the same in those of the machine
    std::int32_t nciNumber = None;             ///< of the move that left it there
    std::int32_t blockNumber = None;           ///< of that move
    misc::vxstring text;                       ///< the comment of that move
    std::uint32_t toolNumber = 0;
    std::uint32_t verificationIndex = 0; ///< which stock: see rovan::vxIRovanVerification
    std::int32_t chunkIndex = None;      ///< which piece of it, when it has fallen apart
};

/// Where too much was cut, or too little. Whoever knows of such places adds them.
struct ROVAN_API vxRovanDeviationReport
{
    std::vector<vxRovanDeviation> items;
    bool isFilled = false; ///< somebody has looked, even if there was nothing to be found
};
