#pragma once

#include <rovan/shell/core/Core.h>

class vxIProgressDialogHandler;

namespace shell
{

/// Makes a programme of its operations, aside from the one in place. What streams do together has to be in it before.
/// @param consumesInput takes the moves out of the input one by one, so that memory holds them once
/// @param progress may be null
/// @throws exceptions::vxRovanException 116 without operations, 197 for tool jobs without an object, and as
/// CheckOperation does
void BuildOperations(Programme& programme, vxRovanOperationsProgramme::Operations operations, bool consumesInput,
                     const Core& core, vxIProgressDialogHandler* progress);

} // namespace shell
