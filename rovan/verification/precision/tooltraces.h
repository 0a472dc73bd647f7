#pragma once

#include <rovan/verification/VerifiedSimulation.h>

#include <verifierutil/vxvPrecisionAutoAdjuster.h>

#include <vector>

namespace rovan
{

/// The ways of all tools that work on a part, as its stock sees them: one for each operation and tool. Takes the
/// machine through the whole programme, and back.
[[nodiscard]] std::vector<VerifierUtil::vxvPrecisionAutoAdjuster::Trace>
FollowTools(VerifiedSimulation& simulation, const misc::vxstring& stockName, const misc::vxstring& workpieceName);

} // namespace rovan
