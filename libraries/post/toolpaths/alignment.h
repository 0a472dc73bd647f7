#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

namespace post
{

/// How a toolpath has to be turned for a machine with fewer than two rotary axes to follow it.
/// @returns nothing where it can follow it as it is
/// @throws vxPostException NoAlignment where no turn is enough
[[nodiscard]] ROVAN_API std::optional<vxMachDef::Matrix> FindAlignment(const SourceMoves& sources,
                                                                       const PoseSolver& solver);

} // namespace post
