#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

#include <vector>

/// Which objects there are, by their names and kinds. Lists of names are in the order of their characters unless they
/// come from a branch, which goes from the top down. What isn't found gives an empty name or list.
namespace rovan::vxRovanMachDefHelper
{

[[nodiscard]] ROVAN_API std::vector<misc::vxstring> CollectNamesOfKind(const vxNameMap& names, mkdObjectTypes types);

/// Those of the main tree, and those of the magazines after them.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> CollectNamesOfKindInAllTrees(const vxRovanMachDef& definition,
                                                                                 mkdObjectTypes types);

/// All of that kind below the named object.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> FindByName(const vxNameMap& names, const misc::vxstring& name,
                                                               mkdObjectType type);
/// The first one below the named object.
[[nodiscard]] ROVAN_API misc::vxstring FindFirstOfKindBelow(const vxNameMap& names, const misc::vxstring& name,
                                                            mkdObjectType type);
/// The first one that stands directly on the named object.
[[nodiscard]] ROVAN_API misc::vxstring FindChildOfKind(const vxNameMap& names, const misc::vxstring& name,
                                                       mkdObjectType type);

/// Whether the target is the named object or stands below it.
[[nodiscard]] ROVAN_API bool FindInSubtree(const vxNameMap& names, const misc::vxstring& name,
                                           const misc::vxstring& target);

/// "workpiece" when there is one of that name, else "werkstueck", else the first workpiece.
[[nodiscard]] ROVAN_API misc::vxstring FindWorkpiece(const vxNameMap& names);
/// "stock" or else the first one; likewise "tool".
[[nodiscard]] ROVAN_API misc::vxstring FindStock(const vxNameMap& names);
[[nodiscard]] ROVAN_API misc::vxstring FindTool(const vxNameMap& names);
/// What the tools work on: the workpiece or, without one, the stock.
[[nodiscard]] ROVAN_API misc::vxstring FindWork(const vxNameMap& names);

/// The workpiece that has this name, or the first one that stands below the named object.
/// @throws vxRovanMachDefSemanticException 178 when there is neither
[[nodiscard]] ROVAN_API misc::vxstring FindWorkpieceOf(const vxNameMap& names, const misc::vxstring& name);

/// Parts of the machine's housing have "mh_" in their names.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> GetHousingNames(const vxNameMap& names);

/// PolygonalGeometry counts all kinds that have a mesh. What only carries others, such as a coordinate transform or a
/// mount adapter, is never counted; axes are.
[[nodiscard]] ROVAN_API std::size_t CountObjectsOfKind(const vxNameMap& names, mkdObjectType type);

/// @throws vxRovanMachDefSemanticException 10 when the main tree has no such object
[[nodiscard]] ROVAN_API mkdObjectType GetObjectTypeByName(const vxRovanMachDef& definition, const misc::vxstring& name);

/// The rotational axes of the main tree are numbered by their names, from 1 on. Null after the last one.
/// @throws misc::vxException for 0
[[nodiscard]] ROVAN_API vxRovanMachDef::Object GetRotationalAxis(const vxRovanMachDef& definition, std::uint32_t index);

/// All that the object must not touch. Names come more than once when several groups have them.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> GetCollisionPartners(const vxRovanMachDef& definition,
                                                                         const misc::vxstring& name);

} // namespace rovan::vxRovanMachDefHelper
