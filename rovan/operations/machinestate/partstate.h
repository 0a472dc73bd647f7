#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <span>
#include <vector>

/// Takes back what operations have done to the parts of a machine.
namespace rovan
{

/// Puts the shapes of all parts back to where the machine definition has them. They are seen there when the parts are
/// next placed. Toolpaths stay.
void ResetGeometryTransforms(const vxMachineKinematicsProcessor& processor);

/// Takes all tools out of the simulation but those on the named holders.
/// @returns the holders that are now empty, of which nothing may be drawn any more
std::vector<misc::vxstring> ExcludeHeldTools(const vxMachineKinematicsProcessor& processor,
                                             std::span<const misc::vxstring> keptHolders);

} // namespace rovan
