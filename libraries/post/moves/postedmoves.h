#pragma once

#include <post/moves/vxPosted3axMove.h>
#include <post/moves/vxPosted4axMove.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/moves/vxPosted6axMove.h>

#include <cadcam/posted/vxRovanComplexMoveData.h>

#include <cstdint>

/// Posted moves of any kind: what they are, and how the simulation sees them.
namespace post::vxPostedMoveCaster
{

/// Linear and rotary ones together: 3 to 6.
[[nodiscard]] inline std::uint32_t GetNumberOfAxes(const vxPostedMove& move) noexcept
{
    return 3 + static_cast<std::uint32_t>(move.GetAngles().size());
}

/// @throws misc::vxException "Wrong function called"
[[noreturn]] ROVAN_API void ThrowWrongKind();

/// The move as what it is, as in CastTo<vxPosted5axMove>(move).
/// @throws misc::vxException "Wrong function called" when it is something else
template <class Kind, class Move>
[[nodiscard]] auto& CastTo(Move& move)
{
    using Result = std::conditional_t<std::is_const_v<Move>, const Kind, Kind>;
    if (auto* const known = dynamic_cast<Result*>(&move))
        return *known;
    ThrowWrongKind();
}

/// The move as one step of a programme that can be simulated. One that turns the short way round has an attribute that
/// says so, besides those that are given.
/// @throws misc::vxException "Unknown vxPostedMove type!"
[[nodiscard]] ROVAN_API opCollection::vxRovanComplexMoveData
ToComplexMoveData(const vxPostedMove& move, const misc::vxstring& comment = {}, bool isPhantom = false,
                  const opCollection::MoveAttributes& attributes = {});

/// @throws misc::vxException "Unknown vxPostedMove type!"
[[nodiscard]] ROVAN_API opCollection::vxRovanComplexMoveData::Types ToComplexMoveType(vxPostedMove::Type type);

} // namespace post::vxPostedMoveCaster
