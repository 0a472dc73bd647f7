#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

/// Where a machine refers to its objects by their names.
namespace rovan::vxRovanMachDefHelper
{

/// To be called when an object of the tree has got another name.
ROVAN_API void RenameReferences(vxRovanMachDef& definition, const misc::vxstring& oldName,
                                const misc::vxstring& newName, const misc::vxstring& treeName = {});

/// Heads for a wire in the main tree forget the other head when there is no object of its name any more.
ROVAN_API void ClearDanglingWireTools(const vxRovanMachDef& definition);

} // namespace rovan::vxRovanMachDefHelper
