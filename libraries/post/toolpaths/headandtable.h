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

} // namespace post
