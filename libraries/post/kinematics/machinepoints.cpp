#include <post/kinematics/machinepoints.h>

#include <post/kinematics/checknumbers.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <cmath>
#include <optional>

// The tool hangs on the axes of the head, the part lies on those of the table. Each side is worked out for itself, from
// its end towards the frame of the machine: the last axis of the head carries the tool, the first one of the table the
// part. The linear axes bridge what is left between the two.

namespace post::vxMachDefUtils
{
namespace
{

using Position = RotaryAxis::Position;

/// Of two axes in a head, the point of the outer one counts from that of the inner one.
Point GetCentre(const vxMachDef& machine, std::size_t index) noexcept
{
    const auto axes = machine.GetRotaryAxes();
    const bool countsFromNext =
        machine.GetMachineType() == vxMachDef::FiveAxis && index == 0 && machine.GetPositions()[0] == Position::Head;
    return countsFromNext ? axes[0].point + axes[1].point : axes[index].point;
}

/// Calls the function with the number of each axis that turns the tool, from the tool on.
template <class Function>
void ForEachInHead(const vxMachDef& machine, const Function& function)
{
    const auto positions = machine.GetPositions();
    for (std::size_t index = positions.size(); index-- > 0;)
        if (positions[index] == Position::Head)
            function(index);
}

/// Calls the function with the number of each axis that turns the part, from the part on.
template <class Function>
void ForEachInTable(const vxMachDef& machine, const Function& function)
{
    const auto positions = machine.GetPositions();
    for (std::size_t index = 0; index < positions.size(); ++index)
        if (positions[index] != Position::Head)
            function(index);
}

/// From the tip of the tool to what the linear axes move.
Point GetReach(const vxMachDef& machine, double toolLength, std::span<const double> angles)
{
    if (machine.GetMachineType() == vxMachDef::FiveAxis &&
        static_cast<const vx5axMachDef&>(machine).GetRotationType() == vx5axMachDef::TableTableWithoutTool)
        return {};

    Point reach = toolLength * machine.GetSpindleDirection();
    if (const auto& holder = machine.GetTransforms().tool)
        reach = reach - holder->GetTranslation();
    Point tip;
    ForEachInHead(machine,
                  [&](std::size_t index)
                  {
                      tip = RotatePointAroundAxis(tip,
                                                  machine.GetRotaryAxes()[index].direction,
                                                  reach + GetCentre(machine, index),
                                                  angles[index] * misc::RadiansPerDegree);
                  });
    return reach - tip;
}

/// With the table, out of the frame of the part.
Point TurnWithTable(const vxMachDef& machine, Point point, std::span<const double> angles)
{
    ForEachInTable(machine,
                   [&](std::size_t index)
                   {
                       const RotaryAxis& axis = machine.GetRotaryAxes()[index];
                       point = RotatePointAroundAxis(
                           point, axis.direction, axis.point, angles[index] * misc::RadiansPerDegree);
                   });
    return point;
}

/// Into the frame of the part. A direction turns about the origin.
Point TurnBackWithTable(const vxMachDef& machine, Point point, std::span<const double> angles, bool isDirection)
{
    const auto axes = machine.GetRotaryAxes();
    for (std::size_t index = axes.size(); index-- > 0;)
        if (machine.GetPositions()[index] != Position::Head)
            point = RotatePointAroundAxis(point,
                                          axes[index].direction,
                                          isDirection ? Point() : axes[index].point,
                                          -angles[index] * misc::RadiansPerDegree);
    return point;
}

/// The linear axes as they lie when those on which they are mounted have turned.
LinearAxes TurnLinearAxes(const vxMachDef& machine, std::span<const double> angles)
{
    LinearAxes axes = machine.GetLinearAxes();
    const auto turn = [&](std::size_t index)
    {
        Point* const directions[] = {&axes.x, &axes.y, &axes.z};
        for (std::size_t linear = 0; linear < std::size(directions); ++linear)
            if (axes.carriers[linear][index])
                *directions[linear] = RotatePointAroundAxis(*directions[linear],
                                                            machine.GetRotaryAxes()[index].direction,
                                                            {},
                                                            angles[index] * misc::RadiansPerDegree);
    };
    ForEachInHead(machine, turn);
    ForEachInTable(machine, turn);
    return axes;
}

/// Leads from values of linear axes that have turned to places in space. Empty when they have come to lie in one plane.
std::optional<vxMachDef::Matrix> GetTurnedAxesMatrix(const vxMachDef& machine, std::span<const double> angles)
{
    constexpr double SmallestDeterminant = 1e-9; // below it, a metre would take the axes to the moon
    const vxMachDef::Matrix matrix = TurnLinearAxes(machine, angles).GetMatrix();
    return std::abs(matrix.GetDeterminant()) > SmallestDeterminant ? std::optional(matrix) : std::nullopt;
}

} // namespace

Point RotatePointAroundAxis(const Point& point, const Point& direction, const Point& centre, double angle)
{
    const auto [sine, cosine] = misc::FastSinCos(angle);
    const bool isWholeTurn = std::abs(sine) <= cadcam::Rounding && cosine > 0;
    const Point arm = point - centre;
    const Point axis = cadcam::GetNormalized(direction);
    const Point across = Cross(axis, arm);
    if (isWholeTurn || GetLength(across) <= cadcam::Rounding * std::max(1.0, GetLength(arm)))
        return point;
    const Point along = Dot(axis, arm) * axis;
    return centre + along + cosine * (arm - along) + sine * across;
}

Point GetMachinePoint(const vxMachDef& machine, const Point& offset, double toolLength, const Point& toolpathPoint,
                      std::span<const double> angles)
{
    Point point = TurnWithTable(machine, offset + toolpathPoint, angles) + GetReach(machine, toolLength, angles);
    CheckNumbers(point);
    CheckNumbers(angles);
    if (machine.GetLinearAxes().AreCarried())
    {
        const auto matrix = GetTurnedAxesMatrix(machine, angles);
        if (!matrix)
            throw vxPostException(codes::UnsupportedMovement);
        point.Transform(matrix->GetInverse());
    }
    else if (!machine.IsAxesMatrixIdentity())
        point.Transform(machine.GetAxesMatrix());
    return point;
}

bool CanReachPoints(const vxMachDef& machine, std::span<const double> angles)
{
    return !machine.GetLinearAxes().AreCarried() || GetTurnedAxesMatrix(machine, angles);
}

Point GetToolpathPoint(const vxMachDef& machine, const Point& offset, double toolLength, const Point& machinePoint,
                       std::span<const double> angles)
{
    Point point = machinePoint;
    CheckNumbers(point);
    CheckNumbers(angles);
    if (machine.GetLinearAxes().AreCarried())
        point.Transform(TurnLinearAxes(machine, angles).GetMatrix());
    else if (!machine.IsAxesMatrixIdentity())
        point.Transform(machine.GetAxesMatrix().GetInverse());
    return TurnBackWithTable(machine, point - GetReach(machine, toolLength, angles), angles, false) - offset;
}

Point GetDirectionInHead(const vxMachDef& machine, const Point& direction, std::span<const double> angles)
{
    Point turned = direction;
    ForEachInHead(machine,
                  [&](std::size_t index)
                  {
                      turned = RotatePointAroundAxis(
                          turned, machine.GetRotaryAxes()[index].direction, {}, angles[index] * misc::RadiansPerDegree);
                  });
    return turned;
}

Point GetDirectionOnPart(const vxMachDef& machine, const Point& direction, std::span<const double> angles)
{
    const Point turned =
        cadcam::GetNormalized(TurnBackWithTable(machine, GetDirectionInHead(machine, direction, angles), angles, true));
    CheckNumbers(turned);
    return turned;
}

} // namespace post::vxMachDefUtils
