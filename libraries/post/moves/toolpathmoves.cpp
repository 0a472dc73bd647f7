/*
 * Gives access to a toolpath move as its concrete type, or throws.
 */
#include <post/moves/toolpathmoves.h>

#include <post/vxPostException.h>

namespace post::vxCNCMoveGrabber
{
namespace
{

using Kind = cadcam::vxCNCMove::Kind;

template <class Move>
const Move& CastTo(const cadcam::vxCNCMove& move, Kind kind)
{
    // The kind must match exactly before the unchecked static_cast, so a six-axis move is refused
    // as a five-axis one even if its class derives from that.
    if (move.GetKind() == kind)
        return static_cast<const Move&>(move);
    throw vxPostException(move.GetKind() == Kind::Plain ? codes::AbstractMove : codes::WrongKind);
}

} // namespace

const cadcam::vx5axMove& Get5axMove(const cadcam::vxCNCMove& move)
{
    return CastTo<cadcam::vx5axMove>(move, Kind::FiveAxis);
}

const cadcam::vx6axMove& Get6axMove(const cadcam::vxCNCMove& move)
{
    return CastTo<cadcam::vx6axMove>(move, Kind::SixAxis);
}

} // namespace post::vxCNCMoveGrabber
