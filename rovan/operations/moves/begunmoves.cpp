#include <rovan/operations/moves/begunmoves.h>

#include <algorithm>

namespace opCollection
{

std::vector<const vxEnrichedPostedMove*> FindBegunMoves(std::span<const MultiplexedMoveDescriptor> descriptors,
                                                        std::uint32_t nciNumber)
{
    std::vector<const vxEnrichedPostedMove*> moves;
    if (nciNumber == 0 || nciNumber > descriptors.size())
        return moves;
    const auto wasThereBefore = [&](const ReferenceStreamLocation& location)
    {
        return nciNumber > 1 && std::ranges::any_of(descriptors[nciNumber - 2].locations,
                                                    [&](const ReferenceStreamLocation& before)
                                                    {
                                                        return before.stream == location.stream &&
                                                               before.move == location.move &&
                                                               before.moveNumber == location.moveNumber;
                                                    });
    };
    for (const ReferenceStreamLocation& location : descriptors[nciNumber - 1].locations)
        if (!wasThereBefore(location))
            moves.push_back(&*location.move);
    return moves;
}

} // namespace opCollection
