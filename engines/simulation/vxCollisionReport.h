#pragma once

#include <cstdint>
#include <vector>

namespace demsa
{

/// Two parts of a machine that touch or come too near.
struct vxCollisionRecord
{
    std::int32_t firstNode = 0;
    std::int32_t secondNode = 0;
    bool isCollision = true; ///< else a near miss
    std::int32_t value = 0;  ///< means nothing to the engine
    float threshold = 0;     ///< from which on near misses are told
    /// Bits of cadcam::ToolParts for the parts of a tool that it was; 0 where the whole of a node is meant.
    std::uint32_t firstParts = 0;
    std::uint32_t secondParts = 0;

    bool operator==(const vxCollisionRecord&) const = default;
};

using vxCollisionReport = std::vector<vxCollisionRecord>;

} // namespace demsa
