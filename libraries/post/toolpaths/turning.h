#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

/// Toolpaths of lathe tools. They lie in a plane that holds the axis about which the part turns, and so does all that a
/// lathe tool reaches while the table stands at 0. As the part turns anyway, the toolpath may be turned to lie there.
namespace post
{

/// @returns nothing where the toolpath needs no turn, or doesn't tell one
/// @throws vxPostException NoLatheTool for a machine that doesn't turn parts, UnknownTurningMachine for one on which no
/// tool reaches the axis, NotInTurningPlane for a toolpath beside such a plane
[[nodiscard]] ROVAN_API std::optional<vxMachDef::Matrix> FindTurningAlignment(const SourceMoves& sources,
                                                                              const PoseSolver& solver);

/// The table stands still all the time.
/// @param sources aligned
/// @throws vxPostException NotInTurningPlane for a tool that the machine can't hold like that
[[nodiscard]] ROVAN_API PostedSteps PostTurning(const SourceMoves& sources, const PoseSolver& solver);

} // namespace post
