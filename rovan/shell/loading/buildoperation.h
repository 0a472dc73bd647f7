#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <misc/messages/codes.h>
#include <rovan/errors/vxRovanException.h>

namespace shell
{

/// Errors about one operation begin with its number.
[[nodiscard]] exceptions::vxRovanException::MessageBits
DescribeOperationError(std::int32_t operationNumber, const exceptions::vxRovanException::MessageBits& reason);

/// @throws exceptions::vxRovanException 161 for one that mirrors, bends, or leads nowhere
void CheckTransforms(const vxRovanCADCAMInputOperation& input);
/// @throws exceptions::vxRovanException 168 for two tools of one name, 167 for moves that have another number of axis
/// values than there are names, 33 for values that are no finite numbers
void CheckNames(const vxRovanCADCAMInputOperation& input);

/// What a magazine brings can carry what others hold, whatever the order in which the host names them. All else stays
/// in its order.
[[nodiscard]] vxRovanCADCAMInputOperation::Mountings PutCarriersFirst(const rovan::vxRovanMachDef& machine,
                                                                      vxRovanCADCAMInputOperation::Mountings mountings);

/// All that the simulation takes over as the host says it, but for the moves and spindles.
/// @param hasStreams several streams have been merged into the operation
void CopyInput(const vxRovanCADCAMInputOperation& input, bool hasStreams,
               opCollection::vxRovanCoreOperation& operation);

} // namespace shell
