#pragma once

#include <rovan/shell/core/Core.h>

class vxIProgressDialogHandler;

namespace shell
{

/// What is to be done about a programme before its operations can be built one by one: some things are said once for
/// all of them, and they may run side by side.

/// A copy of the programme that nobody else changes. Moves take the times that their arcs need.
[[nodiscard]] misc::vxAutoPointer<const vxRovanOperationsProgramme>
KeepInput(const vxRovanOperationsProgramme& programme);

/// 0 unless operations run side by side.
[[nodiscard]] std::uint32_t CountStreams(const vxRovanOperationsProgramme& programme);
/// @param stream from 1
[[nodiscard]] bool HasStream(const vxRovanOperationsProgramme& programme, std::int32_t stream);

/// Gives all operations the tools and transforms of the programme that they don't have.
/// @returns how many tools each has got
std::vector<std::size_t> AddCommonParts(const vxRovanOperationsProgramme& programme,
                                        vxRovanOperationsProgramme::Operations& operations);

} // namespace shell
