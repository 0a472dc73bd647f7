#pragma once

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// @throws vxcadcamException with the given code unless the value is above 0, and not just by noise
inline void CheckPositive(double value, std::uint32_t errorCode)
{
    if (value <= Rounding)
        throw vxcadcamException(errorCode);
}

} // namespace cadcam
