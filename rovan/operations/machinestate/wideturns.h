#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <span>
#include <vector>

namespace rovan
{

/// Which rotary axes go more than half a turn between two moves, by the places of their values. Whether the machine
/// takes the short way round instead isn't asked.
[[nodiscard]] std::vector<std::size_t> FindWideTurns(const vxMachineKinematicsProcessor& processor,
                                                     std::span<const misc::vxstring> axisNames,
                                                     std::span<const float> before, std::span<const float> now);

} // namespace rovan
