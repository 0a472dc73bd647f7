#pragma once

#include <rovan/machine/editing/vxRovanMDefNode.h>
#include <rovan/machine/model/vxRovanMachDef.h>

namespace rovan
{

/// An object of a machine, and the tree that holds it. What a job has mounted stands in two.
struct NodeObject
{
    vxRovanMachDef::Object object;
    misc::vxstring treeName; ///< see MachineTrees
};

/// The object that the record names. One that only another magazine has is found, too.
/// @throws vxRovanMachDefSemanticException 10 when there is none, 176 for an unknown magazine
[[nodiscard]] NodeObject FindObject(const vxRovanMachDef& machine, const vxRovanMDefNode& node);

/// The same as what the record's type says.
/// @throws vxRovanMachDefSemanticException 218 for an object of another kind
[[nodiscard]] NodeObject FindObjectOfType(const vxRovanMachDef& machine, const vxRovanMDefNode& node);

/// Whether the machine holds the object, and not only a magazine.
[[nodiscard]] bool IsInMainTree(const vxRovanMachDef& machine, const mkdKinematicObject& object);

} // namespace rovan
