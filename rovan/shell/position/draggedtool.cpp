/*
 * Reads the tool's place and axis from the transforms of the machine's objects, and sets axis
 * values so that the tool gets to a given place. MoveToolTo expresses that place on the part, then
 * lets TryToMove attempt it with the linear axes alone, and after that with one set of rotary
 * turns after the other. TryToMove changes the machine only once all values are known to be
 * possible, so a failed attempt leaves no trace and the next one starts from the same stand.
 */
#include <rovan/shell/position/draggedtool.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/query/names.h>
#include <rovan/shell/motion/vxRovanRTCPProcessor.h>
#include <rovan/shell/position/otherangles.h>

#include <post/vxPostException.h>

#include <algorithm>
#include <cmath>
#include <functional>

namespace shell
{

namespace
{

constexpr double Tolerance = 0.01; // of places that come as floats

const misc::vxstring& RequireTool(const misc::vxstring& name)
{
    if (name.empty())
        throw exceptions::vxRovanException(0, u"No tool object available ");
    return name;
}

/// Of several, the same for all that dragging asks.
misc::vxstring GetToolName(const Core& core)
{
    return RequireTool(rovan::vxRovanMachDefHelper::FindTool(core.processor.GetObjectMap()));
}

/// Those of the current operation first.
std::vector<misc::vxstring> GetLinearAxes(const Core& core)
{
    std::vector<misc::vxstring> names = rovan::vxRovanMachDefHelper::CollectNamesOfKind(
        core.processor.GetObjectMap(), rovan::mkdObjectType::TranslationalAxis);
    // No axis is dropped: those that the operation lacks only move to the back, and each group
    // keeps its order.
    if (const Core::Operation* const operation = core.position.operation)
        std::ranges::stable_partition(names, [&](const misc::vxstring& name) { return operation->HasAxis(name); });
    return names;
}

/// Where an axis stands beyond its limits already, it may stay.
bool IsPossible(const Core& core, const misc::vxstring& name, float value)
{
    const auto axis = rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(name, core.processor.GetObjectMap());
    // Compared as floats, since the values to check were narrowed too; a double such as 0.1 would
    // differ from its own float.
    return value == static_cast<float>(axis->GetValue()) ||
           axis->CheckValue(value) == rovan::vxAxisLimitViolation::None;
}

/// An axis that is to stand at its limit may come out a bit beyond it.
float SettleAtLimit(const Core& core, const misc::vxstring& name, float value)
{
    const auto axis = rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(name, core.processor.GetObjectMap());
    const double inside = std::max(axis->GetMinValue(), std::min<double>(value, axis->GetMaxValue()));
    // With a limit of 500, 500.004 becomes 500, while 500.02 stays as it is and is left for
    // IsPossible to refuse.
    return std::abs(inside - value) <= Tolerance ? static_cast<float>(inside) : value;
}

/// With the rotary axes turned, or without, if the linear ones can do the rest.
bool TryToMove(Core& core, const vxRovanRTCPProcessor::Ends& ends, const vxRovanRTCPProcessor::Point& target,
               const Turns& turns)
{
    // Names and present run in parallel: entry by entry, linear axes first, then the turned ones.
    std::vector<misc::vxstring> names = GetLinearAxes(core);
    std::vector<float> present;
    for (const misc::vxstring& name : names)
        present.push_back(static_cast<float>(core.processor.GetAxisValue(name)));
    for (const auto& [name, angle] : turns)
    {
        names.push_back(name);
        // Turns are relative: an axis at 30 with a turn of 15 enters at 45.
        present.push_back(static_cast<float>(core.processor.GetAxisValue(name) + angle));
    }
    const vxRovanRTCPProcessor machine(core.processor, names, ends);
    auto values = machine.FindAxisValues(target, Tolerance, present, machine.GetLinearAxes());
    if (!values)
        return false;
    // Has to come before the check, which would refuse an axis that rounding has put just beyond
    // its limit.
    std::ranges::transform(names, *values, values->begin(), std::bind_front(SettleAtLimit, std::cref(core)));
    if (!std::ranges::equal(names, *values, std::bind_front(IsPossible, std::cref(core))))
        return false;
    core.isMovedByHand = true;
    core.processor.UpdateAxesValues(names, *values, false);
    return true;
}

} // namespace

cadcam::vxTPoint3d<float> GetToolTip(const Core& core)
{
    const auto tools =
        rovan::vxRovanMachDefHelper::CollectNamesOfKind(core.processor.GetObjectMap(), rovan::mkdObjectType::HeldTool);
    // RequireTool hands back a reference to a temporary name, which lasts to the end of this
    // statement; don't keep it. The empty name stands for an empty list, so that it throws instead
    // of reading a front that isn't there.
    return core.processor.GetObjectTransform(RequireTool(tools.empty() ? misc::vxstring() : tools.front()))
        .GetTranslation();
}

cadcam::vxTPoint3d<float> GetToolPosition(const Core& core)
{
    return core.processor.GetObjectTransform(GetToolName(core)).GetTranslation();
}

cadcam::vxTPoint3d<float> GetToolAxisDirection(const Core& core)
{
    const auto& place = core.processor.GetObjectTransform(GetToolName(core));
    // The third column of the matrix, which is the tool's own z axis as seen in the machine.
    return {place[2], place[6], place[10]};
}

void MoveToolTo(Core& core, Navigation& navigation, const cadcam::vxTPoint3d<float>& tip)
{
    if (core.processor.HasWireTool()) // which reaches from head to head
        return;
    const vxRovanRTCPProcessor::Ends ends{GetToolName(core),
                                          rovan::vxRovanMachDefHelper::FindWork(core.processor.GetObjectMap())};
    vxRovanRTCPProcessor::Point target(tip);
    // With the part at x = 100, a tip at x = 130 becomes 30 on the part. Without a workpiece the
    // machine's coordinates are kept.
    if (!ends.workpiece.empty())
        target.Transform(
            cadcam::vxMatrix<double, 4, 4>(core.processor.GetObjectTransform(ends.workpiece)).GetInverse());
    const auto move = [&](const Turns& turns) { return TryToMove(core, ends, target, turns); };
    // The other angles are only computed when the linear axes fail. The first set that works is
    // taken, hence the nearest one. FindOtherAngles gets the tip in the machine, not the target on
    // the part.
    if (!move({}) &&
        !std::ranges::any_of(FindOtherAngles(core, ends.tool, ends.workpiece, vxRovanRTCPProcessor::Point(tip)), move))
        throw post::vxPostException(post::codes::LimitsExceeded);
    navigation.OnCurrentMoveChanged();
}

} // namespace shell
