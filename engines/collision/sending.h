#pragma once

#include <engines/collision/vxRovCollisionCheckerNotificationHandler.h>
#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <cstdint>
#include <set>

/// The place of the collision's depth band among the thresholds, counted from 1; 0 when no depth was measured.
[[nodiscard]] std::uint32_t GetDepthLevel(const vxRovCollisionEvent& event, const std::set<double>& depthThresholds);

/// Hands an event on to a handler by its kind.
/// @throws misc::vxException for one that is neither a collision nor a near miss
void SendEvent(const vxRovObjectInterferenceEvent& event, vxRovCollisionCheckerNotificationHandler& handler,
               const std::set<double>& depthThresholds);
