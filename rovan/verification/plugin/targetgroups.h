#pragma once

#include <rovan/verification/TargetGroup.h>
#include <rovan/verification/VerifiedSimulation.h>

#include <memory>
#include <vector>

namespace rovan
{

using TargetGroups = std::vector<std::shared_ptr<TargetGroup>>;

/// All stocks, with their workpieces where they have one: those of the machine itself, then those of the magazines that
/// the programme mounts.
///
/// Initial stocks without a shape get that of their stock. A workpiece without a stock is left out, of which the log
/// tells.
[[nodiscard]] TargetGroups FindTargetGroups(VerifiedSimulation& simulation);

} // namespace rovan
