#pragma once

#include <misc/core/vxstring.h>
#include <misc/numbers/vxValueValidator.h>

#include <cstdint>

namespace rovan
{

/// The allowed values of a discrete axis as a host reads and writes them.
struct DiscreteValues
{
    enum class Kind : std::uint32_t
    {
        Stepped = 1,
        Listed = 2
    };

    Kind kind = Kind::Stepped;
    double step = 0;       ///< for stepped values
    misc::vxstring values; ///< for listed ones: with up to six decimals and a "," between them
};

[[nodiscard]] DiscreteValues DescribeDiscreteValues(const misc::vxValueValidator<double>& validator);

} // namespace rovan
