#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// How closely outlines follow a tool. As it is, they are exact.
struct OutlinePrecision
{
    double chordTolerance = 0; ///< how far lines may run from arcs that must be moved; others stay arcs
    double inset = 0;          ///< by which every outline lies inside the tool
};

struct PartProfile
{
    ToolParts::Part part;
    vx2dContour<double> outline; ///< where the part stands in the tool
};

} // namespace cadcam
