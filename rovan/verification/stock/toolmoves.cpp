#include <rovan/verification/stock/toolmoves.h>

#include <rovan/operations/tooljobs/associations.h>

namespace rovan
{
namespace
{

const opCollection::StreamLocations* FindLocations(const VerifiedSimulation& simulation,
                                                   const opCollection::vxRovanCoreMove& move)
{
    const auto& streamMoves = simulation.GetStreamMoves();
    const std::uint32_t number = move.GetNciNr();
    return number > 0 && number <= streamMoves.size() ? &streamMoves[number - 1].locations : nullptr;
}

} // namespace

const opCollection::ReferenceStreamLocation* FindToolLocation(const VerifiedSimulation& simulation,
                                                              const opCollection::vxRovanCoreMove& move,
                                                              const misc::vxstring& toolName)
{
    const opCollection::StreamLocations* const locations = FindLocations(simulation, move);
    if (locations == nullptr)
        return nullptr;
    std::vector<const vxRovanCADCAMInputOperation*> operations;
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

std::vector<const vxEnrichedPostedMove*> GetPostedMoves(const VerifiedSimulation& simulation,
                                                        const opCollection::vxRovanCoreMove& move)
{
    const opCollection::StreamLocations* const locations = FindLocations(simulation, move);
    if (locations == nullptr)
        return {&move};
    std::vector<const vxEnrichedPostedMove*> moves;
    for (const opCollection::ReferenceStreamLocation& location : *locations)
        moves.push_back(&*location.move);
    return moves;
}

} // namespace rovan
