#pragma once

#include <post/machines/vxMachDef.h>

#include <functional>
#include <optional>

namespace post
{

/// For a tool that lies along the axis of a table, which may stand at any angle: one that brings the linear axes within
/// their limits. Those that leave X or Y as far out as it gets come first: the table then follows the tool evenly.
/// @param getPoint the values of the linear axes for an angle of the table
/// @param previousAngle where the table else stays if it can, or from which it turns by up to 2 degrees; then, from 60
/// degrees before it, the angles are tried once around
/// @returns nothing where no angle does
[[nodiscard]] std::optional<double> FindPoleRotation(const vxMachDef& machine, const RotaryAxis& table,
                                                     const std::function<vxMachDef::Point(double)>& getPoint,
                                                     double previousAngle);

} // namespace post
