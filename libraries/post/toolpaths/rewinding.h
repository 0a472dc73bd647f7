#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// For a toolpath that winds around a rotary axis further than that travels. Where it would leave its limits, the tool
/// is drawn back, the axis is turned back by whole turns, and the tool comes back: in the last link, if the axis has
/// room for that, otherwise in the cut where the axis reaches its limit. An axis that can't turn all the way round is
/// left alone.
/// @throws vxPostException NoRewinding where the tool can't be drawn back
ROVAN_API void RewindAxis(PostedSteps& steps, std::size_t axis, const PoseSolver& solver);

} // namespace post
