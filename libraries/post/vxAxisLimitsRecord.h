#pragma once

#include <platform/export.h>

#include <array>
#include <optional>

namespace post
{

/// How far posted moves leave the limits of the machine: x, y, z, then the first to the third rotary axis.
struct ROVAN_API vxAxisLimitsRecord
{
    struct Axis
    {
        std::optional<double> lowestBelowMinimum;
        std::optional<double> highestAboveMaximum;

        /// Whether no limit has been left.
        [[nodiscard]] bool IsInside() const noexcept { return *this == Axis(); }

        bool operator==(const Axis&) const = default;
    };
    std::array<Axis, 6> axes;

    bool operator==(const vxAxisLimitsRecord&) const = default;
};

} // namespace post
