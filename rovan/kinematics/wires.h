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

/// Gives each wire with flat ends the present length, and turns what carries it so that it ends at the second head.
/// @param storeOnly see mkdHeldTool::SetTool
/// @throws vxRovanMachDefSemanticException 10 when there is no such second head
void StretchWires(const NamedTree& objects, bool storeOnly);

} // namespace rovan
