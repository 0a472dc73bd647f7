/*
 * Compares the axis values of posted moves with the ranges of a machine and collects the worst
 * excess of each axis in a record. CheckAxis judges a single value; the linear checks feed it
 * slots 0 to 2 of the record, the rotary ones the slots from 3 on. The Exceeds functions run the
 * same checks on a record that they drop. ThrowMachineLimitsError turns a filled record into text
 * by the same numbering, so the slots, GetLimits and the axis names have to keep one order.
 */
#include <post/moves/limits.h>

#include <post/vxPostException.h>

#include <cadcam/values/BoundingBox.h>

#include <misc/core/numbertext.h>
#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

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

// Values within the tolerance leave the record untouched. With limits of 0 to 100 and a tolerance
// of 0.1, 100.05 passes, while 100.3 returns true and becomes the highest; a later 100.2 returns
// true as well, but 100.3 stays in the record.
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
    // A locked axis is compared with its minimum the short way round, so an angle of 360 passes
    // where the axis is locked at 0.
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
        // With turns allowed, an angle of -300 passes for a range of 0 to 90, because it stands
        // where 60 does. An angle that no whole turn brings inside is recorded as it is, not
        // reduced to one turn. The result is gathered with |= so that the remaining axes are still
        // checked and recorded after the first excess.
        if (!allowsTurns || !IsInsideByWholeTurns(angles[index], axis, tolerance))
            isOutside |= CheckAxis(angles[index], {axis.minimum, axis.maximum}, tolerance, record.axes[3 + index]);
    }
    return isOutside;
}

/// In the order of the record.
/// @throws vxPostException MissingLimitedAxis for a rotary axis that the machine doesn't have, or that stands still
Limits GetLimits(const vxMachDef& machine, std::size_t index)
{
    const vxMachDef::Point& minimum = machine.GetLinearAxes().minimum;
    const vxMachDef::Point& maximum = machine.GetLinearAxes().maximum;
    const Limits linear[] = {{minimum.x, maximum.x}, {minimum.y, maximum.y}, {minimum.z, maximum.z}};
    if (index < std::size(linear))
        return linear[index];
    const std::size_t rotary = index - std::size(linear);
    // Of a six-axis machine only the first two rotary axes have limits to report. Slot 5 of the
    // record gives rotary index 2 and thus throws.
    const std::size_t count = machine.GetMachineType() == vxMachDef::SixAxis ? 2 : machine.GetRotaryAxes().size();
    if (rotary >= count)
        throw vxPostException(codes::MissingLimitedAxis);
    return {machine.GetRotaryAxes()[rotary].minimum, machine.GetRotaryAxes()[rotary].maximum};
}

misc::vxstring DescribeExcess(const vxAxisLimitsRecord& record, const vxMachDef& machine)
{
    constexpr const char16_t* Names[] = {u"First Tr. Axis(X)",
                                         u"Second Tr. Axis(Y)",
                                         u"Third Tr. Axis(Z)",
                                         u"First Rot. Axis",
                                         u"Second Rot. Axis",
                                         u"Third Rot. Axis"};
    // A hundredth of a millimetre is about 0.0004 inch, which two decimals would hide. Angles are
    // written with the same number of decimals.
    const unsigned short decimals = machine.GetUnits() == measures::vxUnitsFactory::Metric ? 2 : 4;
    misc::vxstring text = u"The machine limits are reached and exceeded for:\n";
    const auto addLine = [&](const char16_t* name, double value, const misc::vxstring& limit)
    { text += misc::vxstring(u"\n\t") + name + u" = " + misc::ToString(value, decimals) + u" (" + limit + u")"; };
    for (std::size_t index = 0; index < record.axes.size(); ++index)
    {
        const auto& [below, above] = record.axes[index];
        // GetLimits is asked only where there is an excess, so empty slots of axes that the
        // machine lacks don't make it throw.
        if (below)
            addLine(Names[index], *below, u"min." + misc::ToString(GetLimits(machine, index).minimum, decimals));
        if (above)
            addLine(Names[index], *above, u"max." + misc::ToString(GetLimits(machine, index).maximum, decimals));
    }
    return text;
}

/// Answers with one of the checks, and forgets the record.
template <class Check>
bool Exceeds(const Check& check, const vxPostedMove& move, const vxMachDef& machine, double tolerance)
{
    vxAxisLimitsRecord record;
    return check(move, machine, tolerance, record);
}

} // namespace

vxMachDef::Point SettleLockedSlides(vxMachDef::Point point, const vxMachDef& machine)
{
    const LinearAxes& axes = machine.GetLinearAxes();
    const double tolerance = 0.001 * measures::GetScaleFactor(measures::vxUnitsFactory::Metric, machine.GetUnits());
    // Only a slide whose minimum equals its maximum is touched. Locked at 5 mm, it turns 5.0004
    // into 5, but leaves 5.002 alone, which CheckLinearLimits then still reports with the much
    // smaller LinearLimitTolerance.
    for (const auto axis : cadcam::Axes<vxMachDef::Point>)
        if (axes.minimum.*axis == axes.maximum.*axis && std::abs(point.*axis - axes.minimum.*axis) <= tolerance)
            point.*axis = axes.minimum.*axis;
    return point;
}

bool CheckLinearLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance, vxAxisLimitsRecord& record)
{
    const LinearAxes& axes = machine.GetLinearAxes();
    bool isOutside = false;
    std::size_t index = 0;
    // The order x, y, z has to match the first three slots of the record, as the index merely
    // counts along.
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
    // Runs before the return, and not as the right side of ||, because an excess of a rotary axis
    // would then skip the linear check and leave its values out of the record.
    const bool isLinearOutside = CheckLinearLimits(move, machine, LinearLimitTolerance, record);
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

void ThrowMachineLimitsError(const vxAxisLimitsRecord& record, const vxMachDef& machine, const misc::vxstring& advice)
{
    // The exception carries the record besides the text. DescribeExcess can throw
    // MissingLimitedAxis itself, and that then leaves here instead of LimitsExceeded.
    vxPostException error(codes::LimitsExceeded, nullptr, record);
    error.SetMessage(DescribeExcess(record, machine) + advice);
    throw error;
}

} // namespace post
