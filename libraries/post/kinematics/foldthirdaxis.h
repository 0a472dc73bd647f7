#pragma once

#include <post/machines/vx5axMachDef.h>
#include <post/machines/vx6axMachDef.h>

namespace post
{

/// What a rotary axis does to all that it carries. The angle is in degrees.
/// @throws vxcadcamException NullVector for an axis without a direction
[[nodiscard]] ROVAN_API vxMachDef::Matrix GetTurn(const RotaryAxis& axis, double angle);

/// A machine whose third rotary axis stands still, seen as one that has only the other two.
struct ROVAN_API FoldedMachine
{
    vx5axMachDef machine;
    vxMachDef::Matrix partTurn; ///< what the third axis does to the part; the workpiece transform has it already
    vxMachDef::Matrix toolTurn; ///< what it does to the tool; the spindle and its transform have it already
    bool isExchanged = false;   ///< whether the machine has the first two axes in the other order
};

/// Takes the fixed turn into the tool when the third axis stands in the head, otherwise into the part.
/// @throws vxPostException when the other two axes make no machine
/// @throws vxcadcamException NullVector for a spindle or a third axis without a direction
[[nodiscard]] ROVAN_API FoldedMachine FoldThirdAxis(const vx6axMachDef& machine);

} // namespace post
