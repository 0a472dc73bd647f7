#pragma once

#include <cadcam/toolprofiles/OutlinePrecision.h>
#include <cadcam/tools/base/vxTool.h>
#include <cadcam/values/tolerances.h>

/// The outlines of parts that stand in a tool.
namespace cadcam
{

/// Where the part above these stands; 0 when the tool has none of them.
/// Drawn tools needn't begin at their tip, so that their length doesn't tell.
[[nodiscard]] double GetTop(const vxTool& tool, ToolParts::Mask parts);

[[nodiscard]] vx2dContour<double> MoveUp(const vx2dContour<double>& profile, double height);

/// The outline of the part when its origin stands at the height; empty when the part isn't revolved.
/// @throws what OffsetProfileContour raises
[[nodiscard]] vx2dContour<double> GetStandingProfile(const vxToolPartDefinition& part, double height,
                                                     const OutlinePrecision& precision);

/// Makes one normalized outline of two, or returns false and leaves something useless. The composite may be empty.
[[nodiscard]] bool TryJoinProfile(vx2dContour<double>& composite, const vx2dContour<double>& piece);

/// Makes one normalized outline of two. The composite may be empty.
/// @throws vxcadcamException CantConnectContours when they can't be joined
void JoinProfile(vx2dContour<double>& composite, const vx2dContour<double>& piece);

} // namespace cadcam
