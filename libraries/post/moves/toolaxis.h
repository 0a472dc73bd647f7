#pragma once

#include <post/machines/vxMachDef.h>
#include <post/moves/vxPostedMove.h>

/// How posted moves stand on the machine, and moves along the axis of their tool.
namespace post
{

/// Leaves the machine's rotary axes where they are but for their points, which go to the origin, as do both transforms.
ROVAN_API void ResetMachDefTransforms(vxMachDef& machine);

/// From the tip of the tool to the spindle, as the head holds it: not in the frame of the part, which the table may
/// have turned.
[[nodiscard]] ROVAN_API vxMachDef::Point GetToolDirection(const vxPostedMove& move, const vxMachDef& machine);

/// The tip of a tool of this length, as the machine sees it.
[[nodiscard]] ROVAN_API vxMachDef::Point GetToolTip(const vxPostedMove& move, const vxMachDef& machine,
                                                    double toolLength);

/// The move with the tool drawn back, or pushed forward for a negative distance. It is rapid without a feed rate of its
/// own, and of the same kind.
/// @param offset as GetMachinePoint takes it, like the tool length
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxPostedMove> ShiftAlongToolOrientation(const vxPostedMove& move,
                                                                                    const vxMachDef& machine,
                                                                                    const vxMachDef::Point& offset,
                                                                                    double toolLength, double distance);

} // namespace post
