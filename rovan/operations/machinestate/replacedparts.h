#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <set>
#include <vector>

namespace rovan
{

/// The machine's own workpieces and stocks that aren't there, by the index of the operation: it mounts others in their
/// place, or has those mounted elsewhere that came from there. Nobody sees, cuts or touches them then.
[[nodiscard]] std::vector<std::set<misc::vxstring>>
FindReplacedParts(const vxRovanMachDef& machine, const opCollection::vxRovanOperationListImpl& operations);

} // namespace rovan
