#pragma once

#include <cadcam/curves/vx2dGeometry.h>

#include <boost/shared_ptr.hpp>

#include <vector>

namespace cadcam
{

struct MeetingPoint
{
    double parameter; ///< on the curve that is met, as vxGeometryEvaluator has it
    vxTPoint2d<double> point;
};

/// Where each of the lines and arcs meets the others: crossings, ends that lie on another curve, and the middle of what
/// two lines share. Points may come several times. Curves without length meet nothing.
/// @param tolerance how far apart the boxes of two curves may be to have them compared
/// @throws misc::vxException "Not implemented" for polylines
[[nodiscard]] std::vector<std::vector<MeetingPoint>>
FindMeetingPoints(const std::vector<boost::shared_ptr<vx2dGeometry<double>>>& curves, double tolerance);

} // namespace cadcam
