#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

/// Where a machine refers to objects of its main tree by their names.
namespace rovan::vxRovanMachDefHelper
{

/// To be called when an object has got another name.
ROVAN_API void RenameReferences(vxRovanMachDef& definition, const misc::vxstring& oldName,
                                const misc::vxstring& newName);

/// Heads for a wire forget the other head when there is no object of its name any more.
ROVAN_API void ClearDanglingWireTools(const vxRovanMachDef& definition);

} // namespace rovan::vxRovanMachDefHelper
