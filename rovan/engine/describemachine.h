#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <engines/simulation/vxMachineItemNode.h>

namespace rovan
{

/// The machine as it is now, for the simulation engine: each part after what carries it.
[[nodiscard]] std::vector<demsa::vxMachineItemNode> DescribeMachine(const vxMachineKinematicsProcessor& processor);

} // namespace rovan
