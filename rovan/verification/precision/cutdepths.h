#pragma once

#include <rovan/verification/VerifiedSimulation.h>

#include <cadcam/mesh/vxTMesh.h>

#include <optional>

namespace rovan
{

/// How deep a tool goes along below the surface of an uncut stock; nothing when it only passes beside, or goes up and
/// down. Looks at some of the moves, of which a quarter may be less deep, such as those that run out at the surface.
/// Belongs into a detour: the machine is equipped for the operation, and stands anywhere afterwards.
/// @param least what is less deep cuts nothing
[[nodiscard]] std::optional<double> FindCutDepth(VerifiedSimulation& simulation,
                                                 opCollection::vxRovanCoreOperation& operation,
                                                 const misc::vxstring& toolName, const misc::vxstring& stockName,
                                                 const cadcam::vxTMesh<float>& stock, double least);

} // namespace rovan
