#pragma once

#include <cstdint>

namespace rovan
{

/// Why an axis should not have a value. Hosts know the numbers.
enum class vxAxisLimitViolation : std::uint32_t
{
    BelowMinimum = 0,
    AboveMaximum = 1,
    NotAllowed = 2, ///< not one of a discrete axis's values
    None = 100
};

} // namespace rovan
