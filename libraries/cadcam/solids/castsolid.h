#pragma once

#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxRevolvedSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>

/// The same solid as what the caller expects it to be.
namespace cadcam
{

/// @throws vxcadcamException the number for the kind that the solid is instead: UnhandledExtrudedSolid extruded,
/// UnhandledMeshSolid mesh, UnhandledWireSolid wire, UnhandledTurningSolid turning, UnhandledContourTurningSolid
/// contour turning
[[nodiscard]] const vxRevolvedSolidDefinition& GetRevolvedSolid(const vxSolidDefinition& solid);

/// @throws vxcadcamException as above, and UnhandledRevolvedSolid for a revolved one
[[nodiscard]] const vxTurningSolidDefinition& GetTurningSolid(const vxSolidDefinition& solid);
[[nodiscard]] const vxContourTurningSolidDefinition& GetContourTurningSolid(const vxSolidDefinition& solid);

/// Any holder of a turning tool.
/// @throws misc::vxException "...: Unexpected solid!"
[[nodiscard]] const vxTypedExtrudedSolidDefinition& GetTypedExtrudedSolid(const vxSolidDefinition& solid);

/// @throws misc::vxException "Illegal conversion of ...& to vxRevolvedSolidDefinition& type object"
[[nodiscard]] const vxRevolvedSolidDefinition& CastToRevolvedSolidDefinition(const vxSolidDefinition& solid);

} // namespace cadcam
