#pragma once

#include <cadcam/values/BoundingBox.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

/// How far lines may run from the arcs of an outline when only its shape matters: as far as asked for, but no less than
/// a hundred-millionth of its size. Else a single arc with a radius of a thousand kilometres becomes millions of lines.
[[nodiscard]] inline double LimitChordTolerance(double tolerance, const vx2dBoundingBox<double>& box) noexcept
{
    const double smallest = 1e-8 * GetBoundingBoxDiagonal(box);
    return std::isfinite(smallest) ? std::max(tolerance, smallest) : tolerance;
}

} // namespace cadcam
