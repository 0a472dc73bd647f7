#pragma once

#include <misc/core/vxColor.h>

namespace rovan
{

/// What a stock knows of whoever takes material off it.
class ROVAN_API vxStockHandle
{
public:
    virtual ~vxStockHandle() = default;

    /// @param transparency from 0 for opaque to 1
    virtual void SetStockColor(const misc::vxColor& color, float transparency) = 0;
};

} // namespace rovan
