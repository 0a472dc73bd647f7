#pragma once

#include <rovan/notify/vxRovanDependence.h>
#include <rovan/verification/plugin/CutStocks.h>

namespace rovan
{

/// What a presentation needs to cut its stocks as this simulation does: the settings of the verifier, if there are any,
/// and in the file of its user interface how each stock is cut, checked and coloured.
[[nodiscard]] std::vector<vxRovanDependence> MakePresentationFiles(const CutStocks& stocks);

/// How the stock was cut in the simulation that has made the presentation. What the file doesn't say stays.
void ReadStockSettings(const misc::vxstring& iniFile, vxRovanVerification& stock);

} // namespace rovan
