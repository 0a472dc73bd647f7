/*
 * Gives a copy of a machine the pose of the original, matching objects by name and in a fixed
 * order: the matrices of transforms and mount adapters, then the axis values, then the matrices of
 * axes that were given one. Those come last, as a value alone doesn't tell where such an axis
 * stands.
 */
#include <rovan/shell/motion/poselike.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/kinds.h>

using rovan::mkdObjectType;
using rovan::vxMachineKinematicsProcessor;
using rovan::vxMapValue;

void PoseLike(const vxMachineKinematicsProcessor& machine, vxMachineKinematicsProcessor& copy)
{
    std::map<misc::vxstring, vxMachineKinematicsProcessor::Matrix> matrices;
    machine.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& entry)
        {
            matrices.emplace(
                name,
                static_cast<const rovan::mkdCoordinateTransform&>(*entry.position->GetValue()).GetCurrentMatrix());
        },
        mkdObjectType::CoordinateTransform | mkdObjectType::MountAdapter);
    copy.SetCoordinateTransformMatrices(matrices);

    vxMachineKinematicsProcessor::AxisValues values;
    machine.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& /*entry*/)
        {
            // Axes that the copy lacks drop out here, and with them their matrices below, since
            // that loop goes by the same list.
            if (copy.GetObjectMap().contains(name))
                values.emplace_back(name, machine.GetAxisValue(name));
        },
        rovan::vxRovanMachDefHelper::AxisKinds);
    copy.ApplyAxisValues(values);

    matrices.clear();
    for (const auto& [name, value] : values)
        if (const auto axis = rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(name, machine.GetObjectMap());
            axis->HasGivenMatrix())
            matrices.emplace(name, axis->GetCurrentMatrix());
    if (!matrices.empty())
        copy.SetCoordinateTransformMatrices(matrices);
}
