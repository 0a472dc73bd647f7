#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// What an operation takes over from another place stays where it was in the machine when the operation before ended:
/// a part that the next spindle has gripped. These transforms of mount points see to it, one list for each operation.
[[nodiscard]] std::vector<Programme::NamedMatrices> FindTakeOverTransforms(const Core& core);

} // namespace shell
