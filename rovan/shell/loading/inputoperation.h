#pragma once

#include <rovan/shell/core/Programme.h>

namespace shell
{

/// An operation that gives the same one when it is loaded.
[[nodiscard]] vxRovanCADCAMInputOperation MakeInputOperation(const Programme::Operation& operation,
                                                             const Programme::RTCPSettings& settings);

/// The tools that operations don't bring themselves. MakeInputOperation leaves them to the programme.
[[nodiscard]] vxRovanCADCAMInputOperation::Tools
CollectCommonTools(const opCollection::vxRovanOperationListImpl& operations);

} // namespace shell
