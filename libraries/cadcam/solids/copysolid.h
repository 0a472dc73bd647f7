#pragma once

#include <cadcam/solids/vxSolidDefinition.h>

#include <misc/core/vxAutoPointer.h>

namespace cadcam
{

/// A solid of the same kind that changes on its own; only the triangles of a mesh are shared.
[[nodiscard]] misc::vxAutoPointer<vxSolidDefinition> CopySolid(const vxSolidDefinition& solid);

/// Whether both describe the same body in the same units; the kinds say what counts. Solids of different kinds differ.
[[nodiscard]] bool IsSameSolid(const vxSolidDefinition& a, const vxSolidDefinition& b);

/// The same for solids other than the holders of turning tools.
/// @throws vxcadcamException UnhandledTurningSolid for two holders known by their dimensions,
/// UnhandledContourTurningSolid for two with outlines of their own
[[nodiscard]] bool IsSamePlainSolid(const vxSolidDefinition& a, const vxSolidDefinition& b);

} // namespace cadcam
