#pragma once

#include <rovan/operations/movelist/vxRovanMoveListInformation.h>

#include <misc/core/vxColor.h>

/// The moves around the current one, as they are shown beside the machine: a row of titles, then a row for each move.
/// The current move stands out, and the further a row lies from it, the more it fades.
struct MoveListSheet
{
    struct Cell
    {
        misc::vxstring text;
        misc::vxColor color;
    };
    using Row = std::vector<Cell>;

    std::vector<Row> rows;

    /// @param current a move of the operation, or one of its sub-moves
    /// @param visibleMoves how many moves are shown; rows stay empty where the operation has fewer
    [[nodiscard]] static MoveListSheet Build(vxRovanMoveListInformation& information,
                                             const opCollection::vxRovanCoreOperation& operation,
                                             const opCollection::CoreMoves::Position& current,
                                             std::size_t visibleMoves = 5);
};
