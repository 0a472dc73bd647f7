#pragma once

#include <rovan/shell/core/Core.h>
#include <rovan/shell/view/ViewRecord.h>

namespace shell
{

/// What a view moves along with where the simulation stands now: the machine's only tool or workpiece, or else that of
/// the current operation. The stock takes the workpiece's place while it is cut, or when there is no workpiece. Null
/// when there is none.
[[nodiscard]] const rovan::mkdKinematicObject* FindFocusObject(const Core& core, ViewRecord::Focus focus);

/// Whether the work area is a workpiece or a stock.
[[nodiscard]] rovan::mkdObjectType GetWorkAreaKind(const Core& core);

} // namespace shell
