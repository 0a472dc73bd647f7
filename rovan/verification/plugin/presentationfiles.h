#pragma once

#include <rovan/notify/vxRovanDependence.h>
#include <rovan/verification/plugin/CutStocks.h>

namespace rovan
{

/// What a presentation needs to cut its stocks as this simulation does: the settings of the verifier, and those of its
/// user interface. Only files that there are.
[[nodiscard]] std::vector<vxRovanDependence> FindPresentationFiles(const CutStocks::Settings& settings);

} // namespace rovan
