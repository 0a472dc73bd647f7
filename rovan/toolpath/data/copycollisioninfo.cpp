/*
 * Merges the collision marks of two toolpaths, operation by operation, once their point counts are
 * found to agree. The marks are runs keyed by their first point, so both maps are walked together
 * and a new one is built for the target.
 */
#include <rovan/toolpath/data/copycollisioninfo.h>

#include <rovan/toolpath/data/runs.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Keeper = vxToolpathGraphicOpKeeper<float>;
using Mark = Keeper::ObjectInterferenceType;

bool IsMark(const Mark* mark)
{
    return mark != nullptr && *mark != Mark::Unchecked && *mark != Mark::NotChecked;
}

void CopyMarks(const Keeper& target, const Keeper& source)
{
    std::map<std::size_t, Mark> marks;
    runs::ForEachStretch(
        0,
        target.GetPointsPtr()->size(),
        [&](std::size_t first, std::size_t, const Mark* own, const Mark* other)
        {
            // An unchecked entry of the source wins only where the target has none at all.
            // Stretches come in ascending order, which makes the end the right hint.
            if (const Mark* const mark = IsMark(other) || own == nullptr ? other : own; mark != nullptr)
                marks.emplace_hint(marks.end(), first, *mark);
        },
        *target.GetObjectInterferenceMapPtr(),
        *source.GetObjectInterferenceMapPtr());
    // Swapped in only now, because the walk above still reads the target's old map.
    target.GetObjectInterferenceMapPtr()->swap(marks);
}

} // namespace

bool CopyCollisionInfo(vxToolPathGraphic<float>& target, const vxToolPathGraphic<float>& source)
{
    const auto countPoints = [](const Keeper& operation) { return operation.GetPointsPtr()->size(); };
    const auto& operations = *target.GetOperationsVectorPtr();
    const auto& others = *source.GetOperationsVectorPtr();
    // Tested for all operations before any is changed, so a mismatch leaves the target as it was.
    if (operations.empty() || !std::ranges::equal(operations, others, {}, countPoints, countPoints))
        return false;
    for (std::size_t index = 0; index < operations.size(); ++index)
        CopyMarks(operations[index], others[index]);
    return true;
}

} // namespace rovan
