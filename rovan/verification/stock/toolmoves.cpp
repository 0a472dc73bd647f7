/*
 * Finds what a tool does during a move of the simulation. The number of the move picks an entry of
 * the stream moves, and the tool's name then picks one of its locations by way of their
 * operations. Where either step finds nothing, the move itself is the answer.
 */
#include <rovan/verification/stock/toolmoves.h>

#include <rovan/operations/tooljobs/associations.h>

namespace rovan
{

const opCollection::StreamLocations* FindStreamLocations(const VerifiedSimulation& simulation,
                                                         const opCollection::vxRovanCoreMove& move)
{
    const auto& streamMoves = simulation.GetStreamMoves();
    const std::uint32_t number = move.GetNciNr();
    // Numbers count from 1, so number 1 reads entry 0. Both 0 and a number past the end give null.
    return number > 0 && number <= streamMoves.size() ? &streamMoves[number - 1].locations : nullptr;
}

const opCollection::ReferenceStreamLocation* FindToolLocation(const VerifiedSimulation& simulation,
                                                              const opCollection::vxRovanCoreMove& move,
                                                              const misc::vxstring& toolName)
{
    const opCollection::StreamLocations* const locations = FindStreamLocations(simulation, move);
    if (locations == nullptr)
        return nullptr;
    std::vector<const vxRovanCADCAMInputOperation*> operations;
    // Kept in the order of the locations, since the chosen index is used on them below.
    for (const opCollection::ReferenceStreamLocation& location : *locations)
        operations.push_back(&*location.operation);
    const auto chosen =
        vxRovanToolAssociation::ChooseCandidate(toolName, simulation.GetMachineDefinition(), operations);
    return chosen ? &(*locations)[*chosen] : nullptr;
}

const vxEnrichedPostedMove& FindToolMove(const VerifiedSimulation& simulation,
                                         const opCollection::vxRovanCoreMove& move, const misc::vxstring& toolName)
{
    const opCollection::ReferenceStreamLocation* const location = FindToolLocation(simulation, move, toolName);
    return location != nullptr ? *location->move : move;
}

} // namespace rovan
