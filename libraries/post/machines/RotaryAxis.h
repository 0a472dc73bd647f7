#pragma once

#include <post/GenericAxis.h>

namespace post
{

/// An axis that has no limits says so with this length or angle, and its negative.
inline constexpr double DefaultAxisLimit = 100000;

/// A rotary axis of a posting machine. It turns about a line; angles are in degrees.
struct ROVAN_API RotaryAxis
{
    /// Whether it turns the tool or the part.
    using Position = GenericAxis::Position;

    cadcam::vxTPoint3d<double> direction;
    cadcam::vxTPoint3d<double> point = {}; ///< anywhere on the line
    double minimum = -DefaultAxisLimit;
    double maximum = DefaultAxisLimit;

    /// Whether it stands at one angle for ever.
    [[nodiscard]] bool IsLocked() const noexcept { return minimum == maximum; }

    bool operator==(const RotaryAxis&) const = default;
};

} // namespace post
