#pragma once

#include <cadcam/toolpath/vx6axMove.h>

/// The moves of a toolpath, seen as what they are, before they are posted.
namespace post::vxCNCMoveGrabber
{

/// A six-axis move is none of five axes here.
/// @throws vxPostException WrongKind for a move of another kind, AbstractMove for one that has none
[[nodiscard]] ROVAN_API const cadcam::vx5axMove& Get5axMove(const cadcam::vxCNCMove& move);
[[nodiscard]] ROVAN_API const cadcam::vx6axMove& Get6axMove(const cadcam::vxCNCMove& move);

} // namespace post::vxCNCMoveGrabber
