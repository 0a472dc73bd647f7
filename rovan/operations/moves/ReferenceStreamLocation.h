#pragma once

#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace opCollection
{

/// Where one of several streams stands after a step that all of them have taken together.
struct ReferenceStreamLocation
{
    std::uint64_t stream = 0;
    vxRovanOperationsProgramme::Operations::const_iterator operation; ///< of the programme that the host has handed in
    cadcam::vxEnrichedPostedTP::const_iterator move;                  ///< of that operation's toolpath
    double fraction = 1;                                              ///< of the move that is done
    std::uint64_t moveNumber = 0;                                     ///< counted from 1 in the operation
};

/// One for each stream, by their numbers.
using StreamLocations = std::vector<ReferenceStreamLocation>;

/// What a move that several streams make together consists of.
struct MultiplexedMoveDescriptor
{
    bool subMove = false; ///< no stream reaches the end of a move of its own here
    StreamLocations locations;
};

/// Whether the move is a piece of an arc that doesn't end it.
[[nodiscard]] ROVAN_API bool IsArcPiece(const vxRovanComplexMoveData& move);

/// Finds out whether a new descriptor is one of a sub-move. That also tells whether the one before it ends a move after
/// all: the streams that have gone on from there did.
ROVAN_API void UpdateMultiplexedDescriptorFlags(MultiplexedMoveDescriptor& current,
                                                MultiplexedMoveDescriptor& previous);

} // namespace opCollection
