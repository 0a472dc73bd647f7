#pragma once

#include <misc/core/vxstring.h>

#include <cmath>

namespace rovan
{

/// Why no axis can stand there; empty when one can. Limits of the machine don't count.
[[nodiscard]] inline misc::vxstring FindAxisValueFault(float value)
{
    constexpr float LargestPlace = 1e9F; // beyond that a float is 64 millimetres or degrees away from the next one
    if (!std::isfinite(value))
        return u"An axis value is not a finite number";
    return std::abs(value) > LargestPlace ? u"An axis value is too large" : u"";
}

} // namespace rovan
