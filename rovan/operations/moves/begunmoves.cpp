/*
 * Tells which streams start a move of their own at a merged move, and how far a stream had already
 * come in its move. Both answers look for the same stream at the same move in the descriptor just
 * before.
 */
#include <rovan/operations/moves/begunmoves.h>

#include <algorithm>

namespace opCollection
{

namespace
{

/// Where the stream was before the merged move of this number; null when it was at another move of its own.
const ReferenceStreamLocation* FindBefore(std::span<const MultiplexedMoveDescriptor> descriptors,
                                          std::uint32_t nciNumber, const ReferenceStreamLocation& location)
{
    // Numbers count from 1 and descriptors from 0, so number 2 looks back at entry 0, and number 1
    // has nothing before it.
    if (nciNumber < 2)
        return nullptr;
    const StreamLocations& before = descriptors[nciNumber - 2].locations;
    const auto found = std::ranges::find_if(before,
                                            [&](const ReferenceStreamLocation& other)
                                            {
                                                return other.stream == location.stream && other.move == location.move &&
                                                       other.moveNumber == location.moveNumber;
                                            });
    return found != before.end() ? &*found : nullptr;
}

} // namespace

std::vector<const vxEnrichedPostedMove*> FindBegunMoves(std::span<const MultiplexedMoveDescriptor> descriptors,
                                                        std::uint32_t nciNumber)
{
    std::vector<const vxEnrichedPostedMove*> moves;
    if (nciNumber == 0 || nciNumber > descriptors.size())
        return moves;
    // A stream found at the same move before only continues it, even if its fraction hasn't
    // changed.
    for (const ReferenceStreamLocation& location : descriptors[nciNumber - 1].locations)
        if (FindBefore(descriptors, nciNumber, location) == nullptr)
            moves.push_back(&*location.move);
    return moves;
}

double GetFractionBefore(std::span<const MultiplexedMoveDescriptor> descriptors, std::uint32_t nciNumber,
                         const ReferenceStreamLocation& location)
{
    // A stream at 0.4 of a move in number 1 and at 1 in number 2 yields 0, then 0.4. The number
    // may exceed the count of descriptors by one at most.
    const ReferenceStreamLocation* const before = FindBefore(descriptors, nciNumber, location);
    return before != nullptr ? before->fraction : 0;
}

} // namespace opCollection
