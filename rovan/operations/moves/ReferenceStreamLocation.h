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

} // namespace opCollection
