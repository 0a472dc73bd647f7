#pragma once

#include <rovan/shell/material/Material.h>

namespace shell
{

/// The loaded job as a host could hand it in, with the stocks as they are now.
[[nodiscard]] misc::vxAutoPointer<vxRovanSimulation> MakeSnapshot(const Core& core, const Material& material);

} // namespace shell
