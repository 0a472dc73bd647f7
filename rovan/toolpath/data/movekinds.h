#pragma once

#include <cadcam/posted/vxEnrichedPostedMoveN.h>

#include <cstdint>

namespace rovan
{

/// What a move is there for.
enum class MoveKind : std::uint8_t
{
    Machining,
    Lead, ///< to the part, or away from it
    Link  ///< between cuts
};

[[nodiscard]] constexpr MoveKind GetMoveKind(vxEnrichedPostedMoveN::Types type) noexcept
{
    using enum vxEnrichedPostedMoveN::Types;
    switch (type)
    {
    case ENTRY_MACRO_MOVE:
    case EXIT_MACRO_MOVE:
        return MoveKind::Lead;
    case APPROACH_MOVE:
    case CONNECTION_NOT_CLEAREANCE_ARREA_MOVE:
    case CONNECTION_CLEAREANCE_ARREA_MOVE:
    case RETRACT_MOVE:
    case REWIND_RETRACT_MOVE:
    case REWIND_MOVE:
    case REWIND_APPROACH_MOVE:
        return MoveKind::Link;
    default:
        return MoveKind::Machining;
    }
}

} // namespace rovan
