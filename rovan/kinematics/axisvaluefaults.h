#pragma once

#include <cmath>
#include <string_view>

namespace rovan
{

/// Why no axis can stand there; empty when one can. Limits of the machine don't count.
[[nodiscard]] inline std::u16string_view FindAxisValueFault(float value)
{
    constexpr float LargestPlace = 1e9F; // beyond that a float is 64 millimetres or degrees away from the next one
    if (std::abs(value) <= LargestPlace)
        return u"";
    return std::isfinite(value) ? u"An axis value is too large" : u"An axis value is not a finite number";
}

} // namespace rovan
