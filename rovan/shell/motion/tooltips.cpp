/*
 * Works out how the tip moves against the workpiece: whether a part is being turned, where a
 * posted arc leads between two points, and which values of the linear axes bring the tip to a
 * target. The functions keep no state of their own between calls. TakeTipTo leaves the search for
 * values to the processor and writes what it finds into the move it is given.
 */
#include <rovan/shell/motion/tooltips.h>

#include <rovan/machine/query/walks.h>
#include <rovan/verification/stock/postedarcs.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace shell
{

bool IsTurning(const Core& core, const misc::vxstring& part)
{
    using SpindleMode = vxRovanOperationDefines::TurningSpindleMode;
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const auto findAxis = [&](const misc::vxstring& name)
    {
        return machine.ContainsObject(name) ? rovan::vxRovanMachDefHelper::GetRotationalAxisAbove(machine, name)
                                            : rovan::vxRovanMachDef::Object();
    };
    const auto axis = findAxis(part);
    const auto turnsPart = [&](const vxRovanOperationDefines::SpindleInformation& spindle)
    {
        return spindle.GetMode() != SpindleMode::NotTurning && spindle.GetMode() != SpindleMode::Undefined &&
               findAxis(spindle.GetId()) == axis;
    };
    const Core::Operation& operation = core.GetCurrentOperation();
    // Where no axis is found for the part, a spindle without one would compare equal to it, hence
    // the test of the axis first.
    return axis && (std::ranges::any_of(operation.stockSpindles, turnsPart) ||
                    std::ranges::any_of(operation.chuckSpindles, turnsPart));
}

std::optional<rovan::RoundWay> FollowPostedArc(const Core& core, rovan::VerifiedSimulation& simulation,
                                               const vxRovanRTCPProcessor::Ends& ends, const vxArcAttribute& arc,
                                               const vxRovanRTCPProcessor::Point& from,
                                               const vxRovanRTCPProcessor::Point& to, rovan::ClosedArc closed)
{
    const auto workpiece =
        rovan::vxRovanMachDef::GetObject<rovan::mkdKinematicObject>(ends.workpiece, core.processor.GetObjectMap());
    return rovan::FollowArc(rovan::GetPostedArc(simulation, *workpiece, ends.tool, arc), from, to, closed);
}

bool IsWay(const vxArcAttribute& arc)
{
    return arc.GetAxis() != vxArcAttribute::Point() || arc.GetCenter() != vxArcAttribute::Point();
}

misc::vxstring DescribeWrongArcs(const std::set<std::uint32_t>& blocks)
{
    constexpr std::size_t MostNamed = 10;
    misc::vxstring moves;
    std::size_t named = 0;
    // The set is sorted, so the lowest numbers are named: 12 blocks give ten of them, then "and 2
    // others".
    for (auto block = blocks.begin(); block != blocks.end() && named < MostNamed; ++block, ++named)
        moves += (named == 0 ? u" " : u", ") + misc::ToString(*block);
    if (blocks.size() > named)
        moves += u" and " + misc::ToString(blocks.size() - named) + u" others";
    return u"These moves are simulated as straight lines, since their ends don't lie on an arc about the centre and "
           u"axis that they name:" +
           moves;
}

bool TakeTipTo(const vxRovanRTCPProcessor::Point& target, const Core& core, const vxRovanRTCPProcessor& processor,
               vxRovanRTCPProcessor::Axes linearAxes, const Core::Move& previous, const Core::Move& next,
               Core::Move& place)
{
    constexpr double Rounding = 1e-3; // in mm, of axis values, which come as floats
    // Even a target tolerance of 0 leaves 0.001 mm, so that rounding alone doesn't make the search
    // fail.
    const double tolerance = core.GetLengthFactor() * std::max(core.GetTargetTolerance(), Rounding);
    // The processor passes over an axis whose direction the earlier ones already cover, so the
    // order decides which of two parallel axes moves. With axes 0, 2 and 3, of which only 3
    // changes in the move, it gets 3, 0, 2.
    std::ranges::stable_partition(
        linearAxes, [&](std::size_t axis) { return previous.GetAxisValue(axis) != next.GetAxisValue(axis); });
    const auto values = processor.FindAxisValues(target, tolerance, place.GetAxisValues(), linearAxes);
    // Axes that weren't chosen, the rotary ones among them, come back with the values they had.
    for (std::size_t axis = 0; values && axis < values->size(); ++axis)
        place.SetAxisValue(axis, (*values)[axis]);
    return values.has_value();
}

} // namespace shell
