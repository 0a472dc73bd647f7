#pragma once

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

/// @throws vxcadcamException with the given code unless the value is finite and above 0, and not just by noise
inline void CheckPositive(double value, std::uint32_t errorCode)
{
    if (!(value > Rounding && std::isfinite(value)))
        throw vxcadcamException(errorCode);
}

} // namespace cadcam
