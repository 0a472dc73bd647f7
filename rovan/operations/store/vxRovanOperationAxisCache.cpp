/*
 * Works out which axes an operation has, which of them rotate, and where axes stand after an
 * operation or a jump. Only the rotary indices are remembered, under the pair of the operation and
 * the current one, because mountings decide where an axis is found. The keys are addresses, so an
 * entry left after unloading could be taken for that of a new operation. Values come from the
 * operation list: FindLastUser searches the ascending indexes of the operations that use an axis,
 * GetLastAxisValue reads the last move of the one found, and GetAxisStateForJump combines such
 * values with the target's first move.
 */
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/operations/input/columns.h>

#include <algorithm>

namespace opCollection
{

namespace
{

using rovan::vxRovanMachDef;

/// How many operations lie between the first one and the next that has the axis, on the way to another one that doesn't
/// count; nothing when none has it.
std::optional<std::size_t> FindOnWay(const std::vector<std::size_t>& users, std::size_t from, std::size_t to)
{
    // Forwards, the start counts and the target doesn't. With users 1, 4, 7, the way from 2 to 6
    // finds 4 and gives 2; from 4 it gives 0. Equal ends give nothing.
    if (from <= to)
    {
        const auto next = std::ranges::lower_bound(users, from);
        return next != users.end() && *next < to ? std::optional(*next - from) : std::nullopt;
    }
    // Backwards, the nearest user at or below the start is the one before the upper bound. With
    // users 1, 4, 7, the way from 6 to 2 finds 4 and gives 2, while from 6 to 4 gives nothing, as
    // the target doesn't count.
    const auto next = std::ranges::upper_bound(users, from);
    return next != users.begin() && *std::prev(next) > to ? std::optional(from - *std::prev(next)) : std::nullopt;
}

/// Where the operation finds the axis: in the machine as it stands, unless only the current operation has mounted it
/// there, else in what the operation itself mounts. Empty when it finds none.
vxRovanMachDef::Object FindAxisObject(const vxRovanCoreOperation& operation, const vxRovanCoreOperation& current,
                                      const vxRovanMachDef& machine, const misc::vxstring& name)
{
    const auto bringsAxis = [&](const vxRovanOperationDefines::Mounting& mounting)
    { return machine.ContainsObjectInTree(name, mounting.object); };

    // An axis that the current operation has mounted says nothing about another operation. If the
    // current one mounts a table with axis C, another finds C only in a mounting of its own.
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
    // Names may come in any order and more than once, and unique drops only neighbours, so sorting
    // comes first. For axes X, Y, C the names C, X, C give 2, 0, 2 and in the end 0, 2.
    std::ranges::sort(indices);
    indices.erase(std::ranges::unique(indices).begin(), indices.end());
    return indices;
}

vxRovanOperationAxisCache::Names vxRovanOperationAxisCache::GetMissingAxisNames(const vxRovanCoreOperation& operation,
                                                                                const vxRovanCoreOperation& other)
{
    Names missing = GetAxisNames(other);
    // The names left keep the order of the other operation: X, Y here and X, Z, B there give Z, B.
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
        // Counts axes that aren't rotary or aren't found as well, so that the index fits the
        // moves' values. For X, C, Y, B with C and B rotary the result is 1, 3.
        ++index;
    }
    // Insertions into a std::map leave references to its other entries valid, so the result can be
    // used until Clear.
    return m_rotaryAxes.emplace(key, std::move(indices)).first->second;
}

vxRovanOperationAxisCache::Names vxRovanOperationAxisCache::GetRotaryAxisNames(const vxRovanCoreOperation& operation,
                                                                               const vxRovanCoreOperation& current,
                                                                               const vxRovanMachDef& machine)
{
    const Names all = GetAxisNames(operation);
    Names names;
    // The indices were counted over the same list of names, so each of them fits into it.
    for (const std::size_t index : GetRotaryAxisIndices(operation, current, machine))
        names.push_back(all[index]);
    return names;
}

const vxRovanCoreOperation* vxRovanOperationAxisCache::FindLastUser(const misc::vxstring& axisName,
                                                                    const vxRovanCoreOperation& operation,
                                                                    const vxRovanOperationListImpl& operations)
{
    const auto users = operations.GetAxisUsers().find(axisName);
    if (users == operations.GetAxisUsers().end())
        return nullptr;
    // The operation itself counts. With users 1, 4, 7, operation 4 finds 4 and operation 6 does
    // too, while operation 0 has no user before it and gets null.
    const auto next = std::ranges::upper_bound(users->second, operation.index);
    return next != users->second.begin() ? operations.GetOperationAt(*std::prev(next)) : nullptr;
}

double vxRovanOperationAxisCache::GetLastAxisValue(const misc::vxstring& axisName,
                                                   const vxRovanCoreOperation& operation,
                                                   const vxRovanOperationListImpl& operations,
                                                   const vxRovanMachDef& machine)
{
    // Relies on the operation having at least one move, as back needs one.
    if (const vxRovanCoreOperation* const last = FindLastUser(axisName, operation, operations))
        return last->moves.back().GetAxisValue(last->GetAxisIndex(axisName));
    // No operation up to this one moves the axis, so it stands where the machine has it now.
    return vxRovanMachDef::GetObject<rovan::mkdAxis>(axisName, machine.GetNameMap())->GetValue();
}

vxRovanOperationAxisCache::AxisValues
vxRovanOperationAxisCache::GetAxisStateForJump(const vxRovanCoreOperation& from, const vxRovanCoreOperation& to,
                                               const vxRovanOperationListImpl& operations,
                                               const vxRovanMachDef& machine)
{
    std::vector<std::pair<std::size_t, const misc::vxstring*>> onWay;
    // Picks the axes that an operation on the way uses, that the target lacks and that the machine
    // has at the moment. The target's own axes follow from its first move below.
    for (const auto& [name, users] : operations.GetAxisUsers())
        if (const auto place = FindOnWay(users, from.index, to.index);
            place && !to.HasAxis(name) && machine.ContainsObjectInTree(name, {}))
            onWay.emplace_back(*place, &name);
    // Orders the axes by how soon the way meets them; those at the same distance keep their order.
    std::ranges::stable_sort(onWay, {}, &decltype(onWay)::value_type::first);

    AxisValues values;
    // These axes take the value that they have just before the target, whatever the direction of
    // the jump. For target 5 that is the state after operation 4. Target 0 has none before it and
    // stands in itself: since it lacks these axes, the value comes from the machine.
    const vxRovanCoreOperation& beforeTarget = to.index != 0 ? *operations.GetOperationAt(to.index - 1) : to;
    for (const auto& [place, name] : onWay)
        values.emplace_back(*name, GetLastAxisValue(*name, beforeTarget, operations, machine));
    const std::span<const float> start = to.moves.front().GetAxisValues();
    // Names without a value in the first move are left out: 3 names and 2 values add 2 entries.
    for (std::size_t axis = 0; const misc::vxstring& name : GetAxisNames(to))
        if (axis < start.size())
            values.emplace_back(name, start[axis++]);
    return values;
}

} // namespace opCollection
