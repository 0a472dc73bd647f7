#pragma once

#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

/// @throws vxcadcamException with the given code unless the value is above 0, and not just by noise
inline void CheckPositive(double value, std::uint32_t errorCode)
{
    if (value <= 1e-12)
        throw vxcadcamException(errorCode);
}

} // namespace cadcam
