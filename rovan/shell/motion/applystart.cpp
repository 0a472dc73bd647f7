#include <rovan/shell/motion/applystart.h>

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
        move.SetAxisValue(names.size(), start.move.GetAxisValue(axis));
        names.push_back(name);
    }
    motion.PutMachineAt(names, move);
}

} // namespace shell
