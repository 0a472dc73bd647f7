#pragma once

#include <rovan/control/SimulationPosition.h>

#include <optional>

// Where the simulation stands in a programme, and where steps lead from there.

/// Whether it stands at a move of this programme. A handler may have loaded another one.
[[nodiscard]] bool IsStandingIn(const opCollection::vxRovanOperationListImpl& programme,
                                const SimulationPosition& position) noexcept;

/// Whether the last move of the programme is carried out.
[[nodiscard]] bool IsAtEnd(const opCollection::vxRovanOperationListImpl& programme, const SimulationPosition& position);

/// How many moves are carried out. Some take no time or have no length, but all count here.
[[nodiscard]] double CountMoves(const SimulationPosition& position);

/// The move so many steps ahead, or back for a count below 0; at most the last or the first one. Nothing when that is
/// where the position is.
/// @param skipsSubMoves counts only the moves that users see, and leads to one of them
[[nodiscard]] std::optional<opCollection::MovePlace>
FindPlaceAhead(const opCollection::vxRovanOperationListImpl& programme, const opCollection::MovePlace& place,
               std::int64_t count, bool skipsSubMoves);
