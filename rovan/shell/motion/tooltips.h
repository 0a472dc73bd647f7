#pragma once

#include <rovan/shell/core/Core.h>
#include <rovan/shell/motion/vxRovanRTCPProcessor.h>
#include <rovan/verification/stock/arcs.h>

#include <set>

class vxArcAttribute;

namespace rovan
{
class VerifiedSimulation;
}

namespace shell
{

/// Whether the operation turns what carries the part.
[[nodiscard]] bool IsTurning(const Core& core, const misc::vxstring& part);

/// @returns nothing when the arc doesn't lead from one of these places to the other
[[nodiscard]] std::optional<rovan::RoundWay>
FollowPostedArc(const Core& core, rovan::VerifiedSimulation& simulation, const vxRovanRTCPProcessor::Ends& ends,
                const vxArcAttribute& arc, const vxRovanRTCPProcessor::Point& from,
                const vxRovanRTCPProcessor::Point& to, rovan::ClosedArc closed);

/// Whether it leads the tool anywhere. Else it only says how long the move takes.
[[nodiscard]] bool IsWay(const vxArcAttribute& arc);

/// For moves whose arc doesn't lead from one end to the other.
/// @param blocks their numbers, as users know them
[[nodiscard]] misc::vxstring DescribeWrongArcs(const std::set<std::uint32_t>& blocks);

/// Takes the tip there, within a move or at its end. Those of the axes go first that the move takes elsewhere anyway.
/// @returns false when they can't; then all stay where they are
[[nodiscard]] bool TakeTipTo(const vxRovanRTCPProcessor::Point& target, const Core& core,
                             const vxRovanRTCPProcessor& processor, vxRovanRTCPProcessor::Axes linearAxes,
                             const Core::Move& previous, const Core::Move& next, Core::Move& place);

} // namespace shell
