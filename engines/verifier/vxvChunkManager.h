#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cstdint>
#include <optional>

/// What can be done with single chunks that stay in the stock. Their numbers are those of vxRovanVerifier.
class ROVAN_API vxvChunkManager
{
public:
    virtual ~vxvChunkManager() = default;

    /// Leaves a chunk out of the picture, though it stays in the stock. All are visible again as soon as chunks get new
    /// numbers. One that isn't there is ignored.
    virtual void SetChunkVisible(std::uint32_t chunk, bool isVisible) = 0;
    [[nodiscard]] virtual bool IsChunkVisible(std::uint32_t chunk) = 0;

    /// How far the chunk can go along an axis until it meets another one, to within a cell; nothing when it never does.
    /// @param direction along an axis
    /// @throws misc::vxException for other directions
    [[nodiscard]] virtual std::optional<float> GetChunkDistance(std::uint32_t chunk,
                                                                const cadcam::vxTPoint3d<float>& direction) = 0;
};
