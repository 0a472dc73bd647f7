#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

/// The workpiece of the first mounted part that has one; empty when none has.
[[nodiscard]] misc::vxstring FindMountedWorkpiece(const rovan::vxRovanMachDef& definition,
                                                  const vxRovanCADCAMInputOperation::Mountings& mountings);
