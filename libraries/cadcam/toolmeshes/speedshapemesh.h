#pragma once

#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/tools/special/vxSpeedShapeTool.h>

namespace cadcam
{

/// The body of the tool, without its arbor and its holder. It reaches backwards along negative x from the origin, as
/// far as there is anything left between its sides. Empty for a tool without dimensions. No inset makes it smaller.
/// @throws vxcadcamException CantConnectContours for dimensions that leave no body
[[nodiscard]] vxTMesh<float> CreateSpeedShapeMesh(const vxSpeedShapeTool& tool, double chordTolerance);

/// Only the cross section at the front of the body, as a flat mesh that faces forwards.
/// @throws as CreateSpeedShapeMesh
[[nodiscard]] vxTMesh<float> CreateSpeedShapeSectionMesh(const vxSpeedShapeTool& tool, double chordTolerance);

} // namespace cadcam
