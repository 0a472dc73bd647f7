#pragma once

#include <rovan/shell/core/Programme.h>
#include <rovan/shell/material/JobMaterial.h>

namespace shell
{

/// What the commands ahead of operations set up. A block of an operation can only say how the tool's tip is kept; the
/// one of the whole programme sets up the machine. All else in them means nothing here.

/// Those that operations bring for single moves.
void AddIndexedRTCPSettings(Programme& programme);

/// @throws misc::vxException "Direction already set for given revolving set"
void CarryOutInitializationBlock(Programme& programme, JobMaterial& material);

} // namespace shell
