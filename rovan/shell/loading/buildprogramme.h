#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/shell/core/Programme.h>

class vxIProgressDialogHandler;

namespace rovan
{
class MachineScripts;
}

namespace shell
{

struct BuildOptions
{
    const rovan::vxRovanMachDef& machine; ///< without anything mounted
    /// Takes the moves out of the input one by one, so that memory holds them once.
    bool consumesInput = false;
    vxIProgressDialogHandler* progress = nullptr; ///< may be null
    /// The user hears of missing times when no more than this many percent of the moves lack them.
    double missingTimesThreshold = 0;
    rovan::MachineScripts* scripts = nullptr; ///< of the machine; null for none
};

/// Makes a programme of its operations, aside from the one in place. What streams do together has to be in it before.
/// @throws exceptions::vxRovanException 116 without operations, 197 for tool jobs without an object, and as
/// CheckTransforms and CheckNames do
void BuildOperations(Programme& programme, vxRovanOperationsProgramme::Operations operations,
                     const BuildOptions& options);

} // namespace shell
