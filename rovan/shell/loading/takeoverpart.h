#pragma once

#include <rovan/operations/input/vxRovanOperationsProgramme.h>
#include <rovan/shell/material/MountingRecord.h>

namespace shell
{

/// Lets the operations ahead of the one that clamps a part work on that part where the job before has left it.
void TakeOverPart(const MountingRecord& left, vxRovanOperationsProgramme::Operations& operations);

} // namespace shell
