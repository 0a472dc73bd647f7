#pragma once

#include <rovan/multistream/compose/MergedMountings.h>
#include <rovan/multistream/streams/SpindleSynchronization.h>

/// Gives each stock on the machine a mode. Those of which no operation says anything stand still, unless two spindles
/// turn together: then what one does the other does, too, and may take over a part for that.
/// @param modes that the operations ask for
[[nodiscard]] vxRovanCADCAMInputOperation::SpindleModes
CompleteStockModes(vxRovanCADCAMInputOperation::SpindleModes modes, MergedMountings& mountings,
                   const rovan::vxRovanMachDef& definition, const SpindleSynchronization& spindles);
