#pragma once

#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <span>

namespace opCollection
{

/// The moves that streams begin with the move of this number. One that is made in several pieces begins with the first
/// of them, and a stream that waits begins none.
/// @param nciNumber counted from 1; there are none for a number beyond the descriptors
[[nodiscard]] std::vector<const vxEnrichedPostedMove*>
FindBegunMoves(std::span<const MultiplexedMoveDescriptor> descriptors, std::uint32_t nciNumber);

/// How much of its present move the stream had done before the merged move of this number, from 0 to 1.
[[nodiscard]] double GetFractionBefore(std::span<const MultiplexedMoveDescriptor> descriptors, std::uint32_t nciNumber,
                                       const ReferenceStreamLocation& location);

} // namespace opCollection
