#pragma once

#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/tools/special/vxOpticDiamondTool.h>

namespace cadcam
{

/// A diamond whose cutting part ends at the height of the centre of its edge. There the two parts are open, and joined
/// they are closed.
struct OpticDiamondMeshes
{
    vxTMesh<float> cuttingPart;
    vxTMesh<float> nonCuttingPart;
    vxTMesh<float> whole;
};

/// @throws vxcadcamException CantConnectContours when the inset leaves nothing
[[nodiscard]] OpticDiamondMeshes CreateOpticDiamondMeshes(const vxOpticDiamondTool& tool,
                                                          const ToolMeshPrecision& precision);

} // namespace cadcam
