#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

namespace shell
{

/// Works out which columns the list of moves has for the operation. Where the host names only titles, those of its axes
/// stand for axis values, and the others for comments.
void SetMoveListColumns(const vxRovanCADCAMInputOperation& input, opCollection::vxRovanCoreOperation& operation);

/// The other way round: has the input name the titles again from which such columns came. Others need none.
void RestoreHeader(const opCollection::vxRovanCoreOperation& operation, vxRovanCADCAMInputOperation& input);

} // namespace shell
