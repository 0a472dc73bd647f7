#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// How an outline is moved inwards.
struct ProfileInset
{
    double chordTolerance = 0;  ///< how far lines may run from the arcs whose place they take
    double distance = 0;        ///< a negative one moves the outline outwards
    bool eliminateArcs = false; ///< encloses arcs with lines that touch them, instead of following them
};

/// The outline of a revolved tool or holder, moved inwards: OffsetProfileContour(profile, {.chordTolerance = 0.01,
/// .distance = inset}). Up to a distance of 1e-12 the result is a copy and keeps its arcs; else it consists of lines.
/// @throws misc::vxException "Not implemented" for any other distance
[[nodiscard]] vx2dContour<double> OffsetProfileContour(const vx2dContour<double>& profile, const ProfileInset& inset);

} // namespace cadcam
