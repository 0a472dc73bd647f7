#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

#include <vector>

/// What stands above, below and beside an object. Objects come from the top down, each before what it carries, and
/// siblings as they were added.
namespace rovan::vxRovanMachDefHelper
{

using Object = mkdKinematicTree::Object;
using Node = mkdKinematicTree::Node;
using Objects = std::vector<Object>;

/// All that stands below a node; everything for the root of a tree.
[[nodiscard]] ROVAN_API Objects CollectSubtree(const Node& top);
[[nodiscard]] ROVAN_API Objects CollectChildren(const Node& top);

/// Leaves out branches whose top is of one of the kinds and which hold, below that, one of the others: with fixtures
/// and held tools, a fixture that carries a tool, and all else on it.
[[nodiscard]] ROVAN_API Objects CollectSubtreeFiltered(const Node& top, mkdObjectTypes branchKinds,
                                                       mkdObjectTypes heldKinds);

/// The same for the object of that tree which has the name of the target. Nothing when there is none; for no target,
/// all that stands in the tree.
[[nodiscard]] ROVAN_API Objects CollectMatchingNodes(const mkdKinematicTree& tree, const Object& target);
[[nodiscard]] ROVAN_API Objects CollectMatchingChildren(const mkdKinematicTree& tree, const Object& target);
[[nodiscard]] ROVAN_API Objects CollectMatchingNodesFiltered(const mkdKinematicTree& tree, const Object& target,
                                                             mkdObjectTypes branchKinds, mkdObjectTypes heldKinds);
/// The matching children in the main tree that are of that kind.
[[nodiscard]] ROVAN_API Objects CollectChildrenOfKind(const vxRovanMachDef& definition, const Object& target,
                                                      mkdObjectType type);

/// Null for a top-level object, and for one that the tree doesn't hold.
[[nodiscard]] ROVAN_API Object GetParent(const vxRovanMachDef& definition, const misc::vxstring& name,
                                         const misc::vxstring& treeName = {});

/// The others on the same parent.
/// @throws vxRovanMachDefSemanticException 10 for an unknown name, as do the functions below unless they say otherwise
[[nodiscard]] ROVAN_API Objects GetSiblings(const vxRovanMachDef& definition, const misc::vxstring& name,
                                            const misc::vxstring& treeName = {});

/// All that carry the object, the nearest first. Empty for an unknown name.
[[nodiscard]] ROVAN_API Objects GetAncestors(const vxNameMap& names, const misc::vxstring& name);

/// The nearest one that carries the object of the main tree; null when there is none.
[[nodiscard]] ROVAN_API Object GetRotationalAxisAbove(const vxRovanMachDef& definition, const misc::vxstring& name);
[[nodiscard]] ROVAN_API Object GetTranslationalAxisAbove(const vxRovanMachDef& definition, const misc::vxstring& name);
/// Null for an unknown name, too.
[[nodiscard]] ROVAN_API Object GetRevolvingSetAbove(const vxRovanMachDef& definition, const misc::vxstring& name);

/// The highest coordinate transform or mount adapter between the object and the nearest axis that carries it, or the
/// top of the main tree. Empty when there is none.
[[nodiscard]] ROVAN_API misc::vxstring GetTopTransformBelowAxis(const vxRovanMachDef& definition,
                                                                const misc::vxstring& name);

/// Each name followed by all that stands below it in the main tree. Mount adapters that are named are left out with
/// what they carry.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> ExpandNames(const vxRovanMachDef& definition,
                                                                const std::vector<misc::vxstring>& names);

} // namespace rovan::vxRovanMachDefHelper
