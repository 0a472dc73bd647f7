#pragma once

#include <rovan/operations/store/vxRovanCoreOperation.h>

namespace shell
{

/// Gives an operation that several streams make together the work coordinate points of each of them.
void CollectWorkCoordinatePoints(opCollection::vxRovanCoreOperation& operation);

} // namespace shell
