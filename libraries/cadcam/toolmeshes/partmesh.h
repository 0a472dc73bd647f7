#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/toolmeshes/ToolMeshPrecision.h>
#include <cadcam/tools/base/vxToolPartDefinition.h>
#include <cadcam/values/vxMatrix.h>

namespace cadcam
{

/// The closed mesh of one part of a tool, in the frame and the units of that part. An infinite wire reaches 10,000
/// units up and down.
/// @throws vxcadcamException UnhandledTurningSolid for the parametric holder of a turning tool,
/// UnhandledContourTurningSolid for one that is drawn freely: these become extruded solids first
[[nodiscard]] vxTMesh<double> CreatePartMesh(const vxSolidDefinition& solid, const ToolMeshPrecision& precision);

/// The same where the part stands in its tool, in the units of the tool: parts may come in others. The placement may
/// mirror the part.
[[nodiscard]] vxTMesh<float> CreatePlacedPartMesh(vxToolPartDefinition part, const vxMatrix<double, 4, 4>& placement,
                                                  measures::vxMeasurable::Units toolUnits,
                                                  const ToolMeshPrecision& precision);

/// Whether the mesh of the part is no more than close to it: not when the part is a mesh itself.
[[nodiscard]] inline bool IsPartApproximated(const vxSolidDefinition& solid) noexcept
{
    return solid.GetKind() != SolidKind::Mesh;
}

/// Adds a part to the mesh of a tool; one without a body adds nothing.
/// @throws misc::vxException DifferentMeshUnits for a part in other units
void AppendPartMesh(vxTMesh<float>& tool, vxTMesh<float> part);

} // namespace cadcam
