#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// Gives each step the time that it takes, and a feed rate where it has none.
ROVAN_API void ComputeMoveTimes(PostedSteps& steps, const PoseSolver& solver);

} // namespace post
