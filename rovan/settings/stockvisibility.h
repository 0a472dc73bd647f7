#pragma once

/// Whether the picture shows the stock when the application starts. The user's last choice outlives the run.
namespace rovan
{

/// True until somebody chooses.
[[nodiscard]] bool IsStockShownAtStart();

/// Where nothing can be stored, the choice is forgotten.
void SetStockShownAtStart(bool isShown);

} // namespace rovan
