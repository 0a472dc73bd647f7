#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/shell/core/Programme.h>

namespace rovan
{
class MachineScripts;
}

namespace shell
{

/// The moves of an operation, with those of scripts among them.
struct ScriptedMoves
{
    opCollection::AxisNames axisNames; ///< those of the scripts come last
    vxRovanCADCAMInputOperation::Toolpath toolpath;
};

/// Has the machine's scripts add moves to those that the host has posted. What the host says of a move by its number,
/// such as that the programme stops there, goes on to where that one is now.
/// @param operations keep their toolpaths
/// @returns what takes the place of those, by operation
[[nodiscard]] std::vector<ScriptedMoves> InsertMoves(rovan::MachineScripts& scripts,
                                                     const rovan::vxRovanMachDef& machine, Programme& programme,
                                                     vxRovanOperationsProgramme::Operations& operations);

/// Has the machine's scripts change the moves of a programme, which has to be built again afterwards.
void ChangeMoves(rovan::MachineScripts& scripts, const rovan::vxRovanMachDef& machine, const Programme& programme);

} // namespace shell
