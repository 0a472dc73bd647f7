#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/v2xml/MeshLoader.h>

namespace rovan
{

/// Material removal needs a stock beside each workpiece, and an initial stock to which it returns. Files may leave out
/// both. A new stock has the mesh of a file with its name in the machine's folder, or an empty one.
/// @param meshes that are yet to be read
void AddMissingStocks(vxRovanMachDef& definition, MeshLoader& meshes);

} // namespace rovan
