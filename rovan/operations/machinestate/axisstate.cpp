/*
 * Reads where a machine's axes stand by walking its objects once and collecting names and values
 * side by side. The state at a move starts from that reading and then overwrites the axes that the
 * operation drives. The list for users takes its numbers straight from the axes, without the
 * limits that MakeFinite sets.
 */
#include <rovan/operations/machinestate/axisstate.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/kinds.h>

#include <cmath>

namespace rovan
{
namespace
{

template <class Function>
void ForEachAxis(const vxMachineKinematicsProcessor& processor, Function function)
{
    // The cast is to a reference, so an object of these kinds that isn't an mkdAxis throws
    // std::bad_cast and isn't passed over.
    processor.EnumerateObjects([&](const misc::vxstring& name, const vxMapValue& entry)
                               { function(name, dynamic_cast<const mkdAxis&>(*entry.position->GetValue())); },
                               vxRovanMachDefHelper::AxisKinds);
}

/// Moves hold floats, and a step refuses what has no end.
float MakeFinite(double value)
{
    // A float ends near 3.4e38, so larger doubles must be caught before the cast: 1e300 becomes
    // 1e12, and minus infinity becomes -1e12.
    constexpr double Endless = 3e38;
    constexpr double Nothing = 1e-38;
    constexpr float FarAway = 1e12F;
    if (std::abs(value) > Endless)
        return value > 0 ? FarAway : -FarAway;
    // Values too small for a normal float become a plain 0, such as 1e-40.
    return std::abs(value) < Nothing ? 0 : static_cast<float>(value);
}

} // namespace

AxisState GetAxisState(const vxMachineKinematicsProcessor& processor)
{
    AxisState state;
    ForEachAxis(processor,
                [&](const misc::vxstring& name, const mkdAxis& axis)
                {
                    state.names.push_back(name);
                    state.values.push_back(MakeFinite(axis.GetValue()));
                });
    return state;
}

AxisState GetAxisState(const vxMachineKinematicsProcessor& processor,
                       const opCollection::vxRovanCoreOperation& operation, const opCollection::vxRovanCoreMove& move)
{
    AxisState state = GetAxisState(processor);
    // The index found is the place in the move's values, not in the state. If the machine has X, Y
    // and C and the operation drives C alone, values[2] takes the move's value 0.
    for (std::size_t axis = 0; axis < state.names.size(); ++axis)
        if (const auto index = operation.axisNames.Find(state.names[axis]))
            state.values[axis] = move.GetAxisValue(*index);
    return state;
}

std::vector<opCollection::vxRovanOperationAxisCache::Axis> GetAxes(const vxMachineKinematicsProcessor& processor)
{
    std::vector<opCollection::vxRovanOperationAxisCache::Axis> axes;
    ForEachAxis(
        processor,
        [&](const misc::vxstring& name, const mkdAxis& axis)
        { axes.push_back({name, axis.GetValue(), axis.GetMinValue(), axis.GetMaxValue(), axis.GetShowSlider()}); });
    return axes;
}

} // namespace rovan
