#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>

/// Where the simulation stands in its programme: at a move, at the end of an operation's moves, or without an operation
/// nowhere.
struct SimulationPosition : opCollection::MovePlace
{
    /// The part of the move that is carried out; exactly 1 for all of it.
    double completion = 1;

    /// Set while a move is applied and announced that ends on the way to the one above. It has that one's number.
    misc::vxAutoPointer<const opCollection::vxRovanCoreMove> partialMove;
};
