#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

#include <vector>

/// A machine carries its workpieces, stocks and fixtures on tables and spindles, and may have several setups side by
/// side. These functions tell what belongs together. They look at the main tree.
namespace rovan::vxRovanMachDefHelper
{

/// What carries the whole setup of the object: the place of the setup beside which there is another one, else the
/// workpiece spindle, the table that turns, the one that slides, or the highest transform that still carries nothing
/// else. Null when there is none, and for an unknown name.
[[nodiscard]] ROVAN_API vxRovanMachDef::Object FindCarrier(const vxRovanMachDef& definition,
                                                           const misc::vxstring& name);
/// The same, but what lies above the first place with another setup beside it doesn't count.
[[nodiscard]] ROVAN_API vxRovanMachDef::Object FindNearestCarrier(const vxRovanMachDef& definition,
                                                                  const misc::vxstring& name);

/// What moves with the object and has a mesh that isn't empty: all solid parts but stocks on a spindle, elsewhere only
/// fixtures unless all solid parts are asked for. A workpiece spindle stands for what it carries itself.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> GetCarrierMeshNames(const vxRovanMachDef& definition,
                                                                        const misc::vxstring& name, bool anySolid);

/// The stock that belongs to an object of any tree: the first one that the same axis carries, or that of the workpiece
/// when nothing carries the object. Empty when there is none.
/// @throws vxRovanMachDefSemanticException 10 for an unknown name
[[nodiscard]] ROVAN_API misc::vxstring FindStockName(const vxRovanMachDef& definition, const misc::vxstring& name);

/// All solid parts of a tree, those of each top-level branch by their names.
[[nodiscard]] ROVAN_API std::vector<misc::vxstring> GetSolidNamesByBranch(const vxRovanMachDef& definition,
                                                                          const misc::vxstring& treeName = {});

} // namespace rovan::vxRovanMachDefHelper
