#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// Turns the posting machine to what the current operation has changed in the simulated one: where it puts the tool and
/// the workpiece, and where the rotary axes stand that it leaves alone. Call it once for each change of operation, when
/// that has its posting machine.
void CompletePostingMachine(const Core& core);

} // namespace shell
