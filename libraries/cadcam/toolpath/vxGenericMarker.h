#pragma once

#include <cstdint>

/// Something that a toolpath's creator has noted at a move. Only he knows what it means.
struct vxGenericMarker
{
    std::uint64_t value = 0;
    std::int32_t kind = 1;

    bool operator==(const vxGenericMarker&) const = default;
};
