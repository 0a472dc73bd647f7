#include <post/moves/limits.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>

namespace post
{
namespace
{

/// Of one axis.
struct Limits
{
    double minimum;
    double maximum;
};

bool CheckAxis(double value, const Limits& limits, double tolerance, vxAxisLimitsRecord::Axis& record)
{
    const bool isBelow = limits.minimum - tolerance > value;
    const bool isAbove = value > limits.maximum + tolerance;
    if (isBelow)
        record.lowestBelowMinimum = std::min(record.lowestBelowMinimum.value_or(value), value);
    if (isAbove)
        record.highestAboveMaximum = std::max(record.highestAboveMaximum.value_or(value), value);
    return isBelow || isAbove;
}

bool IsInsideByWholeTurns(double angle, const RotaryAxis& axis, double tolerance) noexcept
{
    return axis.IsLocked() ? misc::AngleDistance(angle, axis.minimum) <= tolerance
                           : misc::IsAngleInRange(axis.minimum, axis.maximum, angle, tolerance);
}

bool CheckAngles(const vxPostedMove& move, const vxMachDef& machine, double tolerance, vxAxisLimitsRecord& record,
                 bool allowsTurns)
{
    bool isOutside = false;
    const auto angles = move.GetAngles();
    for (std::size_t index = 0; index < angles.size(); ++index)
    {
        const RotaryAxis& axis = machine.GetRotaryAxes()[index];
        if (!allowsTurns || !IsInsideByWholeTurns(angles[index], axis, tolerance))
            isOutside |= CheckAxis(angles[index], {axis.minimum, axis.maximum}, tolerance, record.axes[3 + index]);
    }
    return isOutside;
}

/// Answers with one of the checks, and forgets the record.
template <class Check>
bool Exceeds(const Check& check, const vxPostedMove& move, const vxMachDef& machine, double tolerance)
{
    vxAxisLimitsRecord record;
    return check(move, machine, tolerance, record);
}

} // namespace

bool CheckLinearLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance, vxAxisLimitsRecord& record)
{
    const LinearAxes& axes = machine.GetLinearAxes();
    bool isOutside = false;
    std::size_t index = 0;
    for (const auto coordinate : {&vxMachDef::Point::x, &vxMachDef::Point::y, &vxMachDef::Point::z})
        isOutside |= CheckAxis(move.GetPoint().*coordinate,
                               {axes.minimum.*coordinate, axes.maximum.*coordinate},
                               tolerance,
                               record.axes[index++]);
    return isOutside;
}

bool CheckRotaryLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance, vxAxisLimitsRecord& record)
{
    return CheckAngles(move, machine, tolerance, record, false);
}

bool CheckRotaryLimitsModulo(const vxPostedMove& move, const vxMachDef& machine, double tolerance,
                             vxAxisLimitsRecord& record)
{
    return CheckAngles(move, machine, tolerance, record, true);
}

bool CheckAllLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance, vxAxisLimitsRecord& record)
{
    const bool isLinearOutside = CheckLinearLimits(move, machine, cadcam::Rounding, record);
    return CheckRotaryLimits(move, machine, tolerance, record) || isLinearOutside;
}

bool ExceedsLinearLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance)
{
    return Exceeds(CheckLinearLimits, move, machine, tolerance);
}

bool ExceedsRotaryLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance)
{
    return Exceeds(CheckRotaryLimits, move, machine, tolerance);
}

bool ExceedsRotaryLimitsModulo(const vxPostedMove& move, const vxMachDef& machine, double tolerance)
{
    return Exceeds(CheckRotaryLimitsModulo, move, machine, tolerance);
}

} // namespace post
