#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <algorithm>

namespace opCollection
{

namespace
{

/// Whether the host has split a move of the stream, and the stream is at a piece that doesn't end it.
bool IsSubMoveLocation(const ReferenceStreamLocation& location)
{
    return location.move->IsSubMove() || IsArcPiece(*location.move);
}

/// Null when the stream isn't there.
const ReferenceStreamLocation* FindStream(const StreamLocations& locations, std::uint64_t stream)
{
    const auto found = std::ranges::find(locations, stream, &ReferenceStreamLocation::stream);
    return found != locations.end() ? &*found : nullptr;
}

/// Whether the stream is at another move in the other locations.
bool IsAtOtherMove(const ReferenceStreamLocation& location, const StreamLocations& others)
{
    const ReferenceStreamLocation* const other = FindStream(others, location.stream);
    return other != nullptr && (other->move != location.move || other->moveNumber != location.moveNumber);
}

} // namespace

bool IsArcPiece(const vxRovanComplexMoveData& move)
{
    if (move.GetExtendedAttributes().empty())
        return false;
    const vxArcAttributeRetriever retriever(move.GetExtendedAttributes());
    return retriever.GetArcAttribute() && retriever.GetArcAttribute()->IsSubMove();
}

void UpdateMultiplexedDescriptorFlags(MultiplexedMoveDescriptor& current, MultiplexedMoveDescriptor& previous)
{
    const auto endsNewMove = [&](const ReferenceStreamLocation& location)
    { return !IsSubMoveLocation(location) && location.fraction == 1 && IsAtOtherMove(location, previous.locations); };
    const auto hasEndedMove = [&](const ReferenceStreamLocation& location)
    { return !IsSubMoveLocation(location) && IsAtOtherMove(location, current.locations); };

    current.subMove = (current.subMove || std::ranges::any_of(current.locations, IsSubMoveLocation)) &&
                      std::ranges::none_of(current.locations, endsNewMove);
    previous.subMove = previous.subMove && std::ranges::none_of(previous.locations, hasEndedMove);
}

} // namespace opCollection
