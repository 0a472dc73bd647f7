/*
 * Works out where objects stand at a given move without moving the real machine. The constructor
 * clones the definition, mounts the operation's parts, hands the copy to a processor of its own,
 * sets the transforms and then the axis values. The getters just read the result.
 */
#include <rovan/shell/material/RehearsedMachine.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/mounting.h>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;

misc::vxAutoPointer<vxRovanMachDef> CopyWith(const vxRovanMachDef& machine, const Core::Operation& operation)
{
    const auto copy = machine.Clone(true);
    // What the machine has mounted now goes first, so that the mount points carry what the given
    // operation wants.
    copy->ClearListedObjects();
    for (const vxRovanOperationDefines::Mounting& mounting : operation.mountings)
        rovan::vxRovanMachDefHelper::AddSubDefinition(*copy, mounting.mountPoint, mounting.object);
    return copy;
}

void TakeValues(std::map<misc::vxstring, double>& values, const Core::Operation& operation, const Core::Move& move)
{
    // Names beyond the move's axis count are skipped and keep the value of an earlier operation,
    // if there is one.
    for (std::size_t axis = 0; const auto& name : operation.axisNames.GetList())
        if (axis < move.GetAxisCount())
            values.insert_or_assign(*name, move.GetAxisValue(axis++));
}

} // namespace

RehearsedMachine::RehearsedMachine(const Core& core, const Core::Operation& operation, const Core::Move& move,
                                   const Programme::NamedMatrices& transforms)
{
    m_processor.SetMachineDefinition(*CopyWith(*core.machine.GetMachineDefinition(), operation));
    SetTransforms(operation.transforms);
    SetTransforms(transforms);

    std::map<misc::vxstring, double> values;
    // Later operations overwrite earlier ones: if the first ends at X 10, Y 5 and the second at X
    // 20, a move of the third to Y 7 gives X 20, Y 7.
    for (std::size_t index = 0; index < operation.index; ++index)
    {
        const Core::Operation& before = *core.programme->operations->GetOperationAt(index);
        TakeValues(values, before, before.moves.back());
    }
    TakeValues(values, operation, move);
    // Names that this copy doesn't have, perhaps from parts mounted earlier, and those that aren't
    // axes are dropped before the processor gets them.
    std::erase_if(values,
                  [this](const auto& value)
                  {
                      const auto found = m_processor.GetObjectMap().find(value.first);
                      return found == m_processor.GetObjectMap().end() ||
                             !rovan::vxRovanMachDefHelper::AxisKinds.Contains(found->second.type);
                  });
    m_processor.ApplyAxisValues({values.begin(), values.end()});
}

/// Those of parts for themselves move nothing else.
void RehearsedMachine::SetTransforms(const Programme::NamedMatrices& transforms)
{
    Programme::NamedMatrices ofCarriers;
    for (const auto& [name, matrix] : transforms)
        if (const auto found = m_processor.GetObjectMap().find(name);
            found != m_processor.GetObjectMap().end() &&
            dynamic_cast<const rovan::mkdCoordinateTransform*>(found->second.position->GetValue().Get()) != nullptr)
            ofCarriers.emplace(name, matrix);
    m_processor.SetCoordinateTransformMatrices(ofCarriers);
}

const RehearsedMachine::Matrix& RehearsedMachine::GetPlaceOnTop(const misc::vxstring& name) const
{
    return vxRovanMachDef::GetObject<rovan::mkdCoordinateTransform>(name, m_processor.GetObjectMap())
        ->GetChildTransform();
}

} // namespace shell
