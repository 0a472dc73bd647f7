#pragma once

#include <rovan/shell/core/Programme.h>
#include <rovan/shell/material/JobMaterial.h>

namespace shell
{

/// What the commands ahead of operations set up. A block of an operation can only say how the tool's tip is kept, and
/// which way jaws close; the one of the whole programme sets up the machine. All else in them means nothing here.

/// Those that operations bring for single moves.
void AddIndexedRTCPSettings(Programme& programme);

/// Jaws close one way in the whole programme. Where its own block doesn't say which, the first operation that does
/// counts.
void AddClampDirections(const vxRovanOperationsProgramme::Operations& operations, vxCLIFCommands& block);

/// @throws misc::vxException "Direction already set for given revolving set"
void CarryOutInitializationBlock(Programme& programme, JobMaterial& material);

} // namespace shell
