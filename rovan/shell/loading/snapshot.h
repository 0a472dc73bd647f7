#pragma once

#include <rovan/shell/material/JobMaterial.h>

namespace shell
{

/// The loaded job as a host could hand it in. It begins anew, so its stocks are whole.
[[nodiscard]] misc::vxAutoPointer<vxRovanSimulation> MakeSnapshot(const Core& core, const JobMaterial& material);

} // namespace shell
