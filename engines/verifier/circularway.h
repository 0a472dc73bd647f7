#pragma once

#include <engines/collision/vxRigidFrame.h>

#include <cadcam/values/vxTPoint3d.h>

#include <vector>

namespace verifier
{

/// Poses on an arc, from the first to the last, between which straight moves stay close to it. The tool turns evenly.
///
/// The way runs counter-clockwise about the axis, less than a full turn, and rises evenly along it. Where the ends
/// aren't equally far from the axis, it is a spiral.
/// @param centre anywhere on the axis
/// @throws vxcadcamException 2189 for an axis without length
[[nodiscard]] std::vector<vxRigidFrame> DivideCircularWay(const vxRigidFrame& from, const vxRigidFrame& to,
                                                          const cadcam::vxTPoint3d<double>& centre,
                                                          const cadcam::vxTPoint3d<double>& axis, double tolerance);

}
