#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/operations/input/columns.h>

#include <algorithm>

namespace opCollection
{

namespace
{

using rovan::vxRovanMachDef;

bool HasName(const vxRovanOperationAxisCache::AxisValues& values, const misc::vxstring& name)
{
    return std::ranges::find(values, name, &vxRovanOperationAxisCache::AxisValues::value_type::first) != values.end();
}

/// Where the operation finds the axis: in the machine as it stands, unless only the current operation has mounted it
/// there, else in what the operation itself mounts. Empty when it finds none.
vxRovanMachDef::Object FindAxisObject(const vxRovanCoreOperation& operation, const vxRovanCoreOperation& current,
                                      const vxRovanMachDef& machine, const misc::vxstring& name)
{
    const auto bringsAxis = [&](const vxRovanOperationDefines::Mounting& mounting)
    { return machine.ContainsObjectInTree(name, mounting.object); };

    if (machine.ContainsObjectInTree(name, {}) &&
        (&operation == &current || std::ranges::none_of(current.mountings, bringsAxis)))
        return machine.GetKinematicObject(name);
    const auto mounting = std::ranges::find_if(operation.mountings, bringsAxis);
    return mounting != operation.mountings.end() ? machine.GetKinematicObject(name, mounting->object)
                                                 : vxRovanMachDef::Object();
}

} // namespace

vxRovanOperationAxisCache::Names vxRovanOperationAxisCache::GetAxisNames(const vxRovanCoreOperation& operation)
{
    Names names;
    for (const misc::vxAutoPointer<misc::vxstring>& name : operation.axisNames.GetList())
        names.push_back(*name);
    return names;
}

misc::vxstring vxRovanOperationAxisCache::GetAxisColumnHeader(const vxRovanCoreOperation& operation)
{
    return JoinColumns(GetAxisNames(operation));
}

vxRovanOperationAxisCache::Indices vxRovanOperationAxisCache::GetAxisIndices(const vxRovanCoreOperation& operation,
                                                                             const Names& names)
{
    Indices indices;
    for (const misc::vxstring& name : names)
        if (const std::optional<std::size_t> index = operation.axisNames.Find(name))
            indices.push_back(*index);
    std::ranges::sort(indices);
    indices.erase(std::ranges::unique(indices).begin(), indices.end());
    return indices;
}

vxRovanOperationAxisCache::Names vxRovanOperationAxisCache::GetMissingAxisNames(const vxRovanCoreOperation& operation,
                                                                                const vxRovanCoreOperation& other)
{
    Names missing = GetAxisNames(other);
    std::erase_if(missing, [&](const misc::vxstring& name) { return operation.HasAxis(name); });
    return missing;
}

const vxRovanOperationAxisCache::Indices&
vxRovanOperationAxisCache::GetRotaryAxisIndices(const vxRovanCoreOperation& operation,
                                                const vxRovanCoreOperation& current, const vxRovanMachDef& machine)
{
    const Key key(&operation, &current);
    if (const auto known = m_rotaryAxes.find(key); known != m_rotaryAxes.end())
        return known->second;

    Indices indices;
    for (std::size_t index = 0; const misc::vxstring& name : GetAxisNames(operation))
    {
        const vxRovanMachDef::Object object = FindAxisObject(operation, current, machine, name);
        if (object && object->GetType() == rovan::mkdObjectType::RotationalAxis)
            indices.push_back(index);
        ++index;
    }
    return m_rotaryAxes.emplace(key, std::move(indices)).first->second;
}

vxRovanOperationAxisCache::Names vxRovanOperationAxisCache::GetRotaryAxisNames(const vxRovanCoreOperation& operation,
                                                                               const vxRovanCoreOperation& current,
                                                                               const vxRovanMachDef& machine)
{
    const Names all = GetAxisNames(operation);
    Names names;
    for (const std::size_t index : GetRotaryAxisIndices(operation, current, machine))
        names.push_back(all[index]);
    return names;
}

double vxRovanOperationAxisCache::GetLastAxisValue(const misc::vxstring& axisName,
                                                   const vxRovanCoreOperation& operation,
                                                   const vxRovanOperationListImpl& operations,
                                                   const vxRovanMachDef& machine)
{
    for (const vxRovanCoreOperation* before = &operation; before != nullptr;
         before = operations.GetOperationAt(before->index - 1))
        if (before->HasAxis(axisName))
            return before->moves.back().GetAxisValue(before->GetAxisIndex(axisName));
    return vxRovanMachDef::GetObject<rovan::mkdAxis>(axisName, machine.GetNameMap())->GetValue();
}

vxRovanOperationAxisCache::AxisValues
vxRovanOperationAxisCache::GetAxisStateForJump(const vxRovanCoreOperation& from, const vxRovanCoreOperation& to,
                                               const vxRovanOperationListImpl& operations,
                                               const vxRovanMachDef& machine)
{
    AxisValues values;
    const vxRovanCoreOperation& beforeTarget = to.index != 0 ? *operations.GetOperationAt(to.index - 1) : to;
    for (std::size_t index = from.index; index != to.index; index += from.index < to.index ? 1 : std::size_t(-1))
        for (const misc::vxstring& name : GetMissingAxisNames(to, *operations.GetOperationAt(index)))
            if (!HasName(values, name) && machine.ContainsObjectInTree(name, {}))
                values.emplace_back(name, GetLastAxisValue(name, beforeTarget, operations, machine));

    const std::span<const float> start = to.moves.front().GetAxisValues();
    for (std::size_t axis = 0; const misc::vxstring& name : GetAxisNames(to))
        if (axis < start.size())
            values.emplace_back(name, start[axis++]);
    return values;
}

} // namespace opCollection
