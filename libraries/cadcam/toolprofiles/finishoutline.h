#pragma once

#include <cadcam/toolprofiles/OutlinePen.h>
#include <cadcam/toolprofiles/shaftprofiles.h>

/// How the outline of a shaft goes on from the tip up to the arbor, and what all of them need.
namespace cadcam
{

/// Straight up to the cutting length, and on along the neck and the shank.
[[nodiscard]] ShaftProfiles FinishWithShank(OutlinePen tip, const vxTypedRevolvedTool& tool, double inset);

/// Along the neck to where the shank begins, and along the shank. A tip that reaches higher meets the shank at a step.
[[nodiscard]] ShaftProfiles FinishWithNeck(OutlinePen tip, const vxTypedRevolvedTool& tool, double inset);

/// Straight up, whatever shank the tool has.
[[nodiscard]] ShaftProfiles FinishStraight(OutlinePen tip, const vxTypedRevolvedTool& tool);

/// That of the whole tool.
/// @throws misc::vxException with the message when nothing is left
double GetInsetRadius(const vxTypedRevolvedTool& tool, double inset,
                      const char16_t* message = u"profile tolerance larger than toolRadius");

/// 0 when the inset takes all of it.
[[nodiscard]] inline double ReduceRadius(double radius, double inset)
{
    return radius > inset ? radius - inset : 0;
}

} // namespace cadcam
