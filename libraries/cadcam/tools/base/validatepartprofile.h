#pragma once

#include <cadcam/tools/base/vxToolPartDefinition.h>

namespace cadcam
{

/// Refuses the profile of a revolved part that reaches across the tool's axis or crosses itself. An empty one is fine,
/// and so are lines that run back along themselves.
/// @throws vxcadcamException with the code for that part and fault; the history tells how it crosses itself
void ValidatePartProfile(const vx2dContour<double>& profile, ToolParts::Part part);

/// The same for the part's solid. Solids that aren't revolved have no profile, and pass.
void ValidatePartProfile(const vxToolPartDefinition& part);

} // namespace cadcam
