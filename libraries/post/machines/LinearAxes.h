#pragma once

#include <post/machines/RotaryAxis.h>

#include <cadcam/values/vxMatrix.h>

#include <array>
#include <bitset>

namespace post
{

/// The three linear axes of a posting machine: how far they go, and where. The limits hold one value for each axis.
struct ROVAN_API LinearAxes
{
    using Point = cadcam::vxTPoint3d<double>;

    /// Numbers of rotary axes, in the order of the machine.
    using Carriers = std::bitset<3>;

    Point minimum{-DefaultAxisLimit, -DefaultAxisLimit, -DefaultAxisLimit};
    Point maximum{DefaultAxisLimit, DefaultAxisLimit, DefaultAxisLimit};
    Point x{1, 0, 0}; ///< with all rotary axes at 0, as are the others
    Point y{0, 1, 0};
    Point z{0, 0, 1};

    /// The rotary axes on which each linear one is mounted, and which turn its direction.
    std::array<Carriers, 3> carriers = {};

    [[nodiscard]] bool AreCarried() const noexcept { return (carriers[0] | carriers[1] | carriers[2]).any(); }

    /// Leads from values of the axes to places in space.
    [[nodiscard]] cadcam::vxMatrix<double, 4, 4> GetMatrix() const noexcept;

    bool operator==(const LinearAxes&) const = default;
};

} // namespace post
