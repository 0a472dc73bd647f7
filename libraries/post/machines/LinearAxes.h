#pragma once

#include <post/machines/RotaryAxis.h>

namespace post
{

/// The three linear axes of a posting machine: how far they go, and where. The limits hold one value for each axis.
struct ROVAN_API LinearAxes
{
    using Point = cadcam::vxTPoint3d<double>;

    Point minimum{-DefaultAxisLimit, -DefaultAxisLimit, -DefaultAxisLimit};
    Point maximum{DefaultAxisLimit, DefaultAxisLimit, DefaultAxisLimit};
    Point x{1, 0, 0};
    Point y{0, 1, 0};
    Point z{0, 0, 1};

    bool operator==(const LinearAxes&) const = default;
};

} // namespace post
