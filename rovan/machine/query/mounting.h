#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

#include <span>
#include <utility>

/// Questions about a machine definition, and what changes its main tree in one piece.
namespace rovan::vxRovanMachDefHelper
{

/// Puts all objects of a magazine below an object of the main tree, in the place of all that stood there. From then
/// on both trees hold them. Does nothing when the main tree has no such object.
/// @throws vxRovanMachDefSemanticException 176 for an unknown magazine, before anything changes; 48 when the main tree
/// has one of the names elsewhere, after what stands before it was mounted
ROVAN_API void MountSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName,
                                  const misc::vxstring& magazineName);

/// The same for several, each for an object. Those for one object stand side by side.
ROVAN_API void MountSubDefinitions(vxRovanMachDef& definition,
                                   std::span<const std::pair<misc::vxstring, misc::vxstring>> magazines);

/// The same beside what stands there.
/// @throws vxRovanMachDefSemanticException 10 for an unknown object, too
ROVAN_API void AddSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName,
                                const misc::vxstring& magazineName);

} // namespace rovan::vxRovanMachDefHelper
