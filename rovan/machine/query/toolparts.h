#pragma once

#include <rovan/machine/model/ToolPartDisplays.h>

#include <misc/core/vxstring.h>

/// The names under which the parts of a held tool are shown and collide.
namespace rovan::vxRovanMachDefHelper
{

/// "Flute Part", "Shaft Part", "Arbor Part" or "Holder Part".
[[nodiscard]] ROVAN_API misc::vxstring GetToolPartId(ToolPartDisplays::Part part);

/// The part whose name stands anywhere in this one.
/// @throws vxRovanMachDefSemanticException 200 when none does
[[nodiscard]] ROVAN_API ToolPartDisplays::Part GetToolComponent(const misc::vxstring& name);

} // namespace rovan::vxRovanMachDefHelper
