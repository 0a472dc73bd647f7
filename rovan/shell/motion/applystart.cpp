/*
 * Takes axis values from the start position of the programme, matched to axis names by index,
 * either to place the machine or to look up one axis.
 */
#include <rovan/shell/motion/applystart.h>

#include <rovan/machine/model/mkdAxis.h>

#include <algorithm>

namespace shell
{

void ApplyStart(const Core& core, Motion& motion, const Programme::StartPosition& start)
{
    const Core::Operation& operation = core.GetCurrentOperation();
    std::vector<misc::vxstring> names;
    Core::Move move = start.move;
    for (std::size_t axis = 0; axis < start.axisNames.size(); ++axis)
    {
        const misc::vxstring& name = start.axisNames[axis];
        if (operation.transforms.contains(name) && !operation.HasAxis(name))
            continue;
        // Skipped axes close up: of X, T and Y with T left out, Y goes from index 2 to 1, so
        // values still match names.
        move.SetAxisValue(names.size(), start.move.GetAxisValue(axis));
        names.push_back(name);
    }
    motion.PutMachineAt(names, move);
}

double GetStartValue(const Core& core, const misc::vxstring& axis)
{
    const auto& [names, start] = core.programme->start;
    if (const auto found = std::ranges::find(names, axis); found != names.end())
        return start.GetAxisValue(static_cast<std::size_t>(found - names.begin()));
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    // The machine must have the axis, as the result is used at once.
    return rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(axis, machine.GetNameMap())->GetInitialValue();
}

} // namespace shell
