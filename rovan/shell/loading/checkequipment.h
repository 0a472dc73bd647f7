#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

namespace shell
{

/// Looks whether the machine has what each operation needs to become current: mount points and what is mounted there,
/// the holders of tools, the axes. Else a run would find that out after hours.
/// @param definition without anything mounted
/// @throws exceptions::vxRovanException 33 with the number of the operation
void CheckEquipment(const vxRovanOperationsProgramme::Operations& operations, const rovan::vxRovanMachDef& definition);

} // namespace shell
