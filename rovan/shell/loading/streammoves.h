#pragma once

#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <set>

namespace shell
{

/// What moves say of jaws and zero points. Where several streams make a move together, each of them says it for itself.

/// The NCI numbers of the moves at which jaws clamp or let go while all stocks of the operation turn or stand still.
[[nodiscard]] std::set<std::uint32_t> FindJawMoves(const opCollection::vxRovanCoreOperation& operation);

/// Takes the work coordinate points from the streams that make the operation.
void CollectWorkCoordinatePoints(opCollection::vxRovanCoreOperation& operation);

} // namespace shell
