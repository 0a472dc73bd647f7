#pragma once

#include <rovan/verification/VerifiedSimulation.h>

#include <functional>

namespace rovan
{

/// Sees to the jaws after a move has been cut: where they close depends on what is left of the stock.
///
/// The simulation stands at that move.
/// @param executeCuts makes the cuts that wait
void FollowJaws(VerifiedSimulation& simulation, const opCollection::MovePlace& last,
                const std::function<void()>& executeCuts);

} // namespace rovan
