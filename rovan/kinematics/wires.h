#pragma once

#include <rovan/machine/model/NamedTree.h>
#include <rovan/machine/model/mkdHeldTool.h>

/// The wire of an eroding machine runs from one head to another, and both move. It is a tool that is held beside its
/// first head.
namespace rovan
{

[[nodiscard]] bool HoldsWire(const mkdHeldTool& place);

/// The object that holds the wire of this head: the first one for tools below what carries the head. Null when there is
/// none.
[[nodiscard]] const mkdKinematicTree::Node* FindToolOfHead(const mkdKinematicTree::Node& head);

/// Whether the place holds a wire that is aimed at the second head of its machine.
[[nodiscard]] bool IsStretched(const mkdHeldTool& place);

/// To be called when the place gets a wire.
/// @throws vxRovanMachDefSemanticException 10 for one that doesn't reach a second head
void RequireSecondHead(const vxNameMap& objects, const mkdHeldTool& place);

/// Gives each wire with flat ends the present length, and turns what carries it so that it ends at the second head. A
/// wire stays as it is when its head names no second one: the machine is still being edited.
/// @param storeOnly see mkdHeldTool::SetTool
/// @throws vxRovanMachDefSemanticException 10 when there is no such second head
void StretchWires(const NamedTree& objects, bool storeOnly);

} // namespace rovan
