#pragma once

#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

namespace shell
{

/// What the picture shows of the spindles that turn in an operation.
/// @param overrides of the operation, with all that it turns
[[nodiscard]] std::vector<rovan::TurningSpindle>
DescribeTurningSpindles(const Core& core, const Core::Operation& operation,
                        std::span<const vxRovanOperationMeshKeeper::Override> overrides);

} // namespace shell
