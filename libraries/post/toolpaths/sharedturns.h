#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// For a saw whose third axis turns about the same line as the table: keeps that axis within its limits, and lets the
/// table make up for it. The saw stays as it is on the part, and no cut is interrupted.
/// @returns false where the machine can't do that; all steps are left as they were
[[nodiscard]] ROVAN_API bool ShareTurns(PostedSteps& steps, const PoseSolver& solver);

} // namespace post
