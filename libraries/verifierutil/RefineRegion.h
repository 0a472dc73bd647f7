#pragma once

#include <cadcam/values/BoundingBox.h>

#include <cstdint>

namespace VerifierUtil
{

/// A part of the stock that is worth drawing more finely, since the viewer could tell the difference.
struct RefineRegion
{
    cadcam::vx3dBoundingBox<float> box; ///< in the stock's coordinates
    std::int32_t level = 1;             ///< how many times finer than its cells; below 0 for what comes last
    std::int32_t batch = 0;             ///< the order in which to refine, from 0

    bool operator==(const RefineRegion&) const = default;
};

}
