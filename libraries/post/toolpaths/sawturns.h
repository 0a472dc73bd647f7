#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// On a machine with two rotary axes whose saw always cuts in the same direction (GetDynamicDirection), the table turns
/// the path into that direction: it can do so while the tool lies along its axis. It turns at the corners, in steps as
/// small as the parameters want them. Other machines and toolpaths stay as they are.
/// @throws vxcadcamException NullVector for a saw direction without a length
ROVAN_API void TurnPathToSaw(PostedSteps& steps, const PoseSolver& solver);

} // namespace post
