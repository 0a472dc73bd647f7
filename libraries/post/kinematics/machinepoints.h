#pragma once

#include <post/machines/vx3axMachDef.h>
#include <post/machines/vx4axMachDef.h>
#include <post/machines/vx5axMachDef.h>
#include <post/machines/vx6axCSMachDef.h>

#include <span>

/// Where the linear axes stand when the tip of the tool is at a point of the toolpath, and back.
///
/// A point of the toolpath counts in the frame of the part, as it lies with all rotary axes at 0; the offset is added
/// to it. The tool length reaches from its tip to where the spindle, or the tool transform, begins. For which angles a
/// machine needs, see rotaryangles.h.
namespace post::vxMachDefUtils
{

using Point = vxMachDef::Point;

/// The values of the three linear axes, for a machine of any kind.
/// @param angles in degrees, one for each rotary axis
/// @throws vxPostException InvalidVector for what is infinite or no number, UnsupportedMovement unless
/// CanReachPoints
[[nodiscard]] ROVAN_API Point GetMachinePoint(const vxMachDef& machine, const Point& offset, double toolLength,
                                              const Point& toolpathPoint, std::span<const double> angles);

/// Whether GetMachinePoint has values for these angles: rotary axes may have turned linear ones into one plane.
[[nodiscard]] ROVAN_API bool CanReachPoints(const vxMachDef& machine, std::span<const double> angles);

/// The other way: where the tip of the tool is on the part.
/// @throws vxPostException InvalidVector for what is infinite or no number
/// @throws misc::vxMathException SingularMatrix for a machine whose linear axes lie in one plane
[[nodiscard]] ROVAN_API Point GetToolpathPoint(const vxMachDef& machine, const Point& offset, double toolLength,
                                               const Point& machinePoint, std::span<const double> angles);

/// Where a direction that is fixed to the spindle points when the head has turned. Angles are in degrees.
[[nodiscard]] ROVAN_API Point GetDirectionInHead(const vxMachDef& machine, const Point& direction,
                                                 std::span<const double> angles);

/// The same in the frame of the part, which the table has turned, and of length 1: what a toolpath gives as the
/// orientation of the tool.
/// @throws vxcadcamException NullVector for a direction without a length
/// @throws vxPostException InvalidVector for what is infinite or no number
[[nodiscard]] ROVAN_API Point GetDirectionOnPart(const vxMachDef& machine, const Point& direction,
                                                 std::span<const double> angles);

/// Turns counter-clockwise about a line, seen against its direction. A point on the line stays exactly as it is, and so
/// does any point for whole turns.
/// @param angle in radians
/// @throws vxcadcamException NullVector for a line without a direction
[[nodiscard]] ROVAN_API Point RotatePointAroundAxis(const Point& point, const Point& direction, const Point& centre,
                                                    double angle);

// The same for machines whose kind is known. Angles are in degrees.

[[nodiscard]] inline Point GetMachinePoint3ax(const vx3axMachDef& machine, const Point& offset, double toolLength,
                                              const Point& toolpathPoint)
{
    return GetMachinePoint(machine, offset, toolLength, toolpathPoint, {});
}
[[nodiscard]] inline Point GetMachinePoint4ax(const vx4axMachDef& machine, const Point& offset, double toolLength,
                                              const Point& toolpathPoint, double angle)
{
    return GetMachinePoint(machine, offset, toolLength, toolpathPoint, {&angle, 1});
}
[[nodiscard]] inline Point GetMachinePoint5ax(const vx5axMachDef& machine, const Point& offset, double toolLength,
                                              const Point& toolpathPoint, double firstAngle, double secondAngle)
{
    return GetMachinePoint(machine, offset, toolLength, toolpathPoint, std::array{firstAngle, secondAngle});
}
[[nodiscard]] inline Point GetMachinePoint6ax(const vx6axCSMachDef& machine, const Point& offset, double toolLength,
                                              const Point& toolpathPoint, double firstAngle, double secondAngle,
                                              double thirdAngle)
{
    return GetMachinePoint(machine, offset, toolLength, toolpathPoint, std::array{firstAngle, secondAngle, thirdAngle});
}

} // namespace post::vxMachDefUtils
