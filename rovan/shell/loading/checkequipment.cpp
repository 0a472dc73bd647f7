#include <rovan/shell/loading/checkequipment.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/shell/loading/buildoperation.h>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;
using Input = vxRovanCADCAMInputOperation;

void MountInstead(vxRovanMachDef& machine, const Input::Mountings& mountings)
{
    machine.ClearListedObjects();
    std::vector<misc::vxstring> mountPoints;
    for (const vxRovanOperationDefines::Mounting& mounting : mountings)
        mountPoints.push_back(mounting.mountPoint);
    machine.SetObjectsToClear(std::move(mountPoints));
    for (const vxRovanOperationDefines::Mounting& mounting : mountings)
        rovan::vxRovanMachDefHelper::AddSubDefinition(machine, mounting.mountPoint, mounting.object);
}

void RequireHoldersAndAxes(const vxRovanMachDef& machine, const Input& input)
{
    for (const cadcam::vxEnrichedTool& tool : input.GetTools())
        static_cast<void>(vxRovanMachDef::GetObject<rovan::mkdHeldTool>(tool.GetName(), machine.GetNameMap()));
    if (input.GetEnrichedPostedTP() && !input.GetEnrichedPostedTP()->empty())
        for (const misc::vxstring& axis : input.GetAxisNames())
            static_cast<void>(vxRovanMachDef::GetObject<rovan::mkdAxis>(axis, machine.GetNameMap()));
}

} // namespace

void CheckEquipment(const vxRovanOperationsProgramme::Operations& operations, const vxRovanMachDef& definition)
{
    const auto machine = definition.Clone(true);
    Input::Mountings mounted;
    for (const Input& input : operations)
        try
        {
            if (input.GetMountings() != mounted)
                MountInstead(*machine, mounted = input.GetMountings());
            RequireHoldersAndAxes(*machine, input);
        }
        catch (const misc::vxException& error)
        {
            throw exceptions::vxRovanException(
                codes::CantSetOperation, DescribeOperationError(input.GetNumber(), {}), &error);
        }
}

} // namespace shell
