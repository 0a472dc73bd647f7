#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

namespace shell
{

/// Looks whether the machine has what each operation needs to become current: mount points and what is mounted there,
/// the holders of tools, the axes. Else a run would find that out after hours.
/// @param definition without anything mounted
/// @returns what the user has to hear, perhaps more than once: names of places that the machine doesn't have
/// @throws exceptions::vxRovanException 33 with the number of the operation
[[nodiscard]] std::vector<misc::vxstring> CheckEquipment(const vxRovanOperationsProgramme::Operations& operations,
                                                         const rovan::vxRovanMachDef& definition);

} // namespace shell
