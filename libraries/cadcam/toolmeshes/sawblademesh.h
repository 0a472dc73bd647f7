#pragma once

#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/tools/special/vxChainSawTool.h>

namespace cadcam
{

/// The bar of a chain saw, without its holder.
/// @param extension by which the blade goes on straight up at its upper end
/// @throws misc::vxException " Profile Tolerance must be greater than zero. " up to a chord tolerance of 1e-6, and with
/// other texts when the widths don't fit the corners, or the inset the blade
[[nodiscard]] vxTMesh<float> CreateSawBladeMesh(const vxChainSawTool& saw, const ToolMeshPrecision& precision,
                                                double extension = 0);

} // namespace cadcam
