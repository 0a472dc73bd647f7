#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// How an outline is moved inwards.
struct ProfileInset
{
    double chordTolerance = 0;  ///< how far lines may run from the arcs whose place they take
    double distance = 0;        ///< a negative one moves the outline outwards
    bool eliminateArcs = false; ///< encloses the arcs of the result with lines that touch them
};

/// The outline of a revolved tool or holder, moved inwards: OffsetProfileContour(profile, {.chordTolerance = 0.01,
/// .distance = inset}). x is the radius, y the place along the axis.
///
/// What lies on the axis stays there: an open profile, or one with a line on the axis, is taken for half of a solid
/// outline. The result consists of lines, and is empty when it would have no height. Up to a distance of 1e-12 it is a
/// copy instead and keeps its arcs.
/// @throws vxcadcamException CantConnectContours when nothing is left of the profile, or it falls apart
[[nodiscard]] vx2dContour<double> OffsetProfileContour(const vx2dContour<double>& profile, const ProfileInset& inset);

} // namespace cadcam
