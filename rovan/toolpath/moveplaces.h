#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>
#include <rovan/toolpath/drawing/DrawnSituation.h>

namespace tpgraphic
{

// A toolpath that has been worked out has a point for each move, with the place of the move in the programme. So these
// two hold for all tools, whichever operations they work in.

/// @param nciNr of a move, counted from 1
/// @throws misc::vxException for a number that no move has
[[nodiscard]] inline ToolpathPlace GetPlaceOfMove(const opCollection::vxRovanOperationListImpl& programme,
                                                  std::uint32_t nciNr)
{
    const opCollection::MovePlace place = programme.GetMoveByNciNumber(nciNr);
    return {place.operation->index, place.move.GetIndex()};
}

/// @returns 0 for a place where there is no move
[[nodiscard]] inline std::uint32_t GetMoveAtPlace(const opCollection::vxRovanOperationListImpl& programme,
                                                  const ToolpathPlace& place)
{
    const opCollection::vxRovanCoreOperation* const operation = programme.GetOperationAt(place.operation);
    return operation != nullptr && place.point < operation->moves.size() ? operation->moves[place.point].GetNciNr() : 0;
}

} // namespace tpgraphic
