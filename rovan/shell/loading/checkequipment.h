#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

namespace shell
{

/// Looks whether the machine has what each operation needs to become current: mount points and what is mounted there,
/// the holders of tools, the axes. Else the user would only hear of it hours later, when a run gets there and ends.
/// @param definition without anything mounted
/// @returns what the user has to hear, perhaps more than once: operations that will fail, and why; names of places that
/// the machine doesn't have
/// @throws exceptions::vxRovanException when the first operation will fail: a job that can't begin isn't loaded
/// @throws rovan::vxRovanMachDefSemanticException 10 and 176 for unknown places and parts in the mountings of any
[[nodiscard]] std::vector<misc::vxstring> CheckEquipment(const vxRovanOperationsProgramme::Operations& operations,
                                                         const rovan::vxRovanMachDef& definition);

} // namespace shell
