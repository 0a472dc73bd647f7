#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

namespace post
{

/// Posts toolpaths whose tool lies along a rotary axis all the time. An axis of the table turns the part so that one
/// linear axis stands still, such as one that the machine can't move. An axis of the head brings the linear axes into
/// their travel. The parameters tell on which side of the axis the tool starts.
/// @returns nothing for any other toolpath, and where the limits that count leave no side for the tool
[[nodiscard]] ROVAN_API std::optional<PostedSteps> PostAlongFreeAxis(const SourceMoves& sources,
                                                                     const PoseSolver& solver);

/// The same for a tool that stands at a single place: an axis along it turns no further than it has to.
/// @returns the step as it was where no axis is free, and where the limits that count leave no side for the tool
[[nodiscard]] ROVAN_API PostedStep TurnFreeAxis(const PostedStep& step, const PoseSolver& solver);

} // namespace post
