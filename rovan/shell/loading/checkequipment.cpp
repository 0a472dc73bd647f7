#include <rovan/shell/loading/checkequipment.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/shell/loading/buildoperation.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;
using Input = vxRovanCADCAMInputOperation;

void MountInstead(vxRovanMachDef& machine, const Input::Mountings& mountings)
{
    machine.ClearListedObjects();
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

/// @returns a text for each name that stands for nothing. Whatever it was to place, such as a tool, is elsewhere then,
/// and so are its contacts.
std::vector<misc::vxstring> CheckPlaces(const vxRovanMachDef& machine, const Input& input)
{
    constexpr double NoMotion = 1e-6;
    std::vector<misc::vxstring> texts;
    const rovan::vxNameMap& objects = machine.GetNameMap();
    const bool placesGeometries = objects.contains(u"T_f_axis");
    const auto isInMagazine = [&](const misc::vxstring& object)
    {
        return std::ranges::any_of(machine.GetMagazineNames(),
                                   [&](const auto& magazine)
                                   { return machine.ContainsObjectInTree(object, magazine); });
    };
    for (const auto& [name, matrix] : input.GetTransforms())
    {
        const auto found = objects.find(name);
        if (found == objects.end() && (isInMagazine(name) || matrix.IsIdentity(NoMotion)))
            continue; // other operations mount it, or the host says for all machines that nothing is displaced
        if (found == objects.end())
            texts.push_back(u"The job says where \"" + name + u"\" stands, but the machine has no such object.");
        else if (!placesGeometries &&
                 !misc::DynamicPointerCast<const rovan::mkdCoordinateTransform>(found->second.position->GetValue()))
            throw misc::vxException(0, u"\"" + name + u"\" can't be placed: only transforms can.");
    }
    return texts;
}

} // namespace

std::vector<misc::vxstring> CheckEquipment(const vxRovanOperationsProgramme::Operations& operations,
                                           const vxRovanMachDef& definition)
{
    const auto machine = definition.Clone(true);
    std::vector<misc::vxstring> mountPoints;
    for (const Input& input : operations)
        for (const vxRovanOperationDefines::Mounting& mounting : input.GetMountings())
            mountPoints.push_back(mounting.mountPoint);
    machine->SetObjectsToClear(std::move(mountPoints));
    machine->ClearListedObjects();

    std::vector<misc::vxstring> warnings;
    Input::Mountings mounted;
    for (const Input& input : operations)
        try
        {
            if (input.GetMountings() != mounted)
                MountInstead(*machine, mounted = input.GetMountings());
            RequireHoldersAndAxes(*machine, input);
            std::ranges::move(CheckPlaces(*machine, input), std::back_inserter(warnings));
        }
        catch (const misc::vxException& error)
        {
            const exceptions::vxRovanException later(
                codes::CantSetOperation, DescribeOperationError(input.GetNumber(), {}), &error);
            warnings.push_back(later.GetMessageWithHistory());
        }
    return warnings;
}

} // namespace shell
