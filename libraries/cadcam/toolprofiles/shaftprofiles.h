#pragma once

#include <cadcam/toolprofiles/OutlinePen.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>

/// The outlines of the cutting and of the non-cutting part, for each kind of mill, drill and tap.
namespace cadcam
{

struct ShaftProfiles
{
    vx2dContour<double> cuttingPart;
    vx2dContour<double> nonCuttingPart;
};

/// Leads an outline on from the tip to the arbor: straight up to the cutting length, then to the shoulder and along it.
[[nodiscard]] ShaftProfiles AddShank(OutlinePen tip, const vxTypedRevolvedTool& tool, double inset);

/// Gives what lies below the cutting length to the cutting part. Pieces along that height enclose nothing and are left
/// out.
[[nodiscard]] ShaftProfiles SplitAtCuttingLength(const vx2dContour<double>& outline, const vxTool& tool);

// The whole outline lies inside the tool by the inset. When that leaves nothing of the tool, they raise
// misc::vxException "profile tolerance larger than toolRadius", or with " or cornerRadius" behind it.

[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBullMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxEndMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxSpherMill& tool, double inset);

} // namespace cadcam
