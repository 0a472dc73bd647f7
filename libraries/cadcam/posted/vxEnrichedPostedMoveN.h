#pragma once

#include <cstdint>

/// What a move is for.
namespace vxEnrichedPostedMoveN
{

/// Files hold these numbers, so none of them changes. KEEP_THIS_LAST_TYPES stands for a move of which nothing is known.
enum Types : std::int32_t
{
    TYPE_UNDEFINED = 0,
    APPROACH_MOVE = 1,
    ENTRY_MACRO_MOVE = 2,
    CONNECTION_NOT_CLEAREANCE_ARREA_MOVE = 3,
    CONNECTION_CLEAREANCE_ARREA_MOVE = 4,
    EXIT_MACRO_MOVE = 5,
    RETRACT_MOVE = 6,
    CONTOUR_MOVE = 7,
    KEEP_THIS_LAST_TYPES = 8,
    REWIND_RETRACT_MOVE = 9,
    REWIND_MOVE = 10,
    REWIND_APPROACH_MOVE = 11,
    DWELL_MOVE = 12,
    TOOL_CHANGE_MOVE = 13
};

} // namespace vxEnrichedPostedMoveN
