#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cstdint>

/// What a posted move keeps of a toolpath's five-axis move, and of where in the toolpath that stood.
struct ROVAN_API vxExtendedPostedMove
{
    using Point = cadcam::vxTPoint3d<double>;

    Point firstPoint = {};
    Point secondPoint = {};       ///< a direction
    std::uint64_t valueA = 0;     ///< the bits of the move's extended value
    std::uint64_t valueB = 0;     ///< the index of the move in the toolpath
    bool isFirstPointSet = false; ///< whether the points and value A mean anything
    bool isInserted = false;      ///< whether posting has added the move

    /// Points may differ by 1e-12, and don't count unless they are set.
    bool operator==(const vxExtendedPostedMove& other) const noexcept;
};
