#pragma once

#include <cadcam/toolprofiles/OutlinePen.h>
#include <cadcam/tools/revolved/vxEndMill.h>

/// The outlines of the cutting and of the non-cutting part, for each kind of mill, drill and tap.
namespace cadcam
{

struct ShaftProfiles
{
    vx2dContour<double> cuttingPart;
    vx2dContour<double> nonCuttingPart;
};

/// Leads an outline on from the tip to the arbor: straight up to the cutting length, then to the shoulder and along it.
void DrawShank(OutlinePen& pen, const vxTypedRevolvedTool& tool, double inset);

/// Gives what lies below the cutting length to the cutting part. Pieces along that height enclose nothing and are left
/// out.
[[nodiscard]] ShaftProfiles SplitAtCuttingLength(const vx2dContour<double>& outline, const vxTool& tool);

/// @param inset by which the whole outline lies inside the tool
/// @throws misc::vxException "profile tolerance larger than toolRadius" when that leaves nothing
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxEndMill& tool, double inset);

} // namespace cadcam
