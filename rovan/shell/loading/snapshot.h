#pragma once

#include <rovan/shell/material/Material.h>

namespace shell
{

/// Whose stocks a snapshot has.
enum class SnapshotStocks
{
    AsTheyAre,  ///< what is left of them, to go on with
    AsTheyCame, ///< to begin anew
};

/// The loaded job as a host could hand it in.
[[nodiscard]] misc::vxAutoPointer<vxRovanSimulation> MakeSnapshot(const Core& core, const Material& material,
                                                                  SnapshotStocks stocks);

} // namespace shell
