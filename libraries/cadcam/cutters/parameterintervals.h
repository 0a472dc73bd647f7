#pragma once

#include <vector>

namespace intersect
{

/// A part of a curve, by the parameters of cadcam::vxGeometryEvaluator.
struct ParameterInterval
{
    double start;
    double end;

    bool operator==(const ParameterInterval&) const = default;
};

/// Ascending, and none touches the next. Single points are nobody's business here: what has no length is left out.
using ParameterIntervals = std::vector<ParameterInterval>;

/// The added interval becomes one with those that it overlaps, touches or misses by no more than the tolerance.
void AddParameterInterval(ParameterIntervals& intervals, ParameterInterval added, double tolerance);

/// Cuts intervals that reach into the removed one, and splits one that reaches beyond it on both sides.
void RemoveParameterInterval(ParameterIntervals& intervals, const ParameterInterval& removed);

/// What lies in both, without pieces that are no longer than the tolerance.
[[nodiscard]] ParameterIntervals IntersectParameterIntervals(const ParameterIntervals& first,
                                                             const ParameterIntervals& second, double tolerance);

} // namespace intersect
