#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <vector>

/// Where the axes of a machine stand, in the order of their names.
namespace rovan
{

/// Can be handed to vxMachineKinematicsProcessor::UpdateAxesValues as it is.
struct AxisState
{
    std::vector<misc::vxstring> names;
    std::vector<float> values;
};

[[nodiscard]] AxisState GetAxisState(const vxMachineKinematicsProcessor& processor);

/// Where the axes stand at the end of a move. Those that the operation doesn't drive stay where they are.
[[nodiscard]] AxisState GetAxisState(const vxMachineKinematicsProcessor& processor,
                                     const opCollection::vxRovanCoreOperation& operation,
                                     const opCollection::vxRovanCoreMove& move);

/// What users are told of the axes.
[[nodiscard]] std::vector<opCollection::vxRovanOperationAxisCache::Axis>
GetAxes(const vxMachineKinematicsProcessor& processor);

} // namespace rovan
