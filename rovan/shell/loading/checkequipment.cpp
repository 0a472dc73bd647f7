/*
 * Goes through the operations of a job in order, on a copy of the machine that is refitted
 * whenever the mountings change, and looks there for tool holders, axes and the places that the
 * job names. The copy is shared, so at any time it stands for the operation being checked. Unknown
 * places come back as texts, while other shortcomings are thrown. CheckEquipment turns such an
 * exception into a failure that ends the check at the first operation, and into a warning at later
 * ones.
 */
#include <rovan/shell/loading/checkequipment.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/shell/loading/buildoperation.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;
using Input = vxRovanCADCAMInputOperation;

// Relies on SetObjectsToClear having named the mount points before, since ClearListedObjects goes
// by that list.
void MountInstead(vxRovanMachDef& machine, const Input::Mountings& mountings)
{
    machine.ClearListedObjects();
    for (const vxRovanOperationDefines::Mounting& mounting : mountings)
        rovan::vxRovanMachDefHelper::AddSubDefinition(machine, mounting.mountPoint, mounting.object);
}

/// Jobs that were made for another machine lack most of them, so the user hears of all.
void RequireHoldersAndAxes(const vxRovanMachDef& machine, const Input& input)
{
    misc::vxstring missing;
    std::uint32_t error = 0;
    // Collects instead of throwing at once. The code of the last thing missing wins: without
    // holder "T1" and axis "B" the text has both, and the error is AxisNameNotFound, as axes are
    // looked up after tools.
    const auto require =
        [&](const misc::vxstring& name, rovan::mkdObjectTypes types, const char16_t* kind, std::uint32_t code)
    {
        const auto found = machine.GetNameMap().find(name);
        if (found != machine.GetNameMap().end() && types.Contains(found->second.type))
            return;
        missing += (missing.empty() ? misc::vxstring() : u", ") + kind + u" \"" + name + u"\"";
        error = code;
    };
    for (const cadcam::vxEnrichedTool& tool : input.GetTools())
        require(tool.GetName(), rovan::mkdObjectType::HeldTool, u"no tool holder", codes::ToolNotFound);
    // Without moves there are no axis values to carry out, so the axes aren't asked for.
    if (input.GetEnrichedPostedTP() && !input.GetEnrichedPostedTP()->empty())
        for (const misc::vxstring& axis : input.GetAxisNames())
            require(axis, rovan::vxRovanMachDefHelper::AxisKinds, u"no axis", codes::AxisNameNotFound);
    if (missing.empty())
        return;
    misc::vxException failure(error, u"The job doesn't fit this machine, which has " + missing + u".");
    if (error == codes::AxisNameNotFound)
        failure.AddToHistory({{error, rovan::GetErrorText(*rovan::Messages::GetInstance(), error)}});
    throw failure;
}

/// @returns a text for each name that stands for nothing. Whatever it was to place, such as a tool, is elsewhere then,
/// and so are its contacts.
std::vector<misc::vxstring> CheckPlaces(const vxRovanMachDef& machine, const Input& input)
{
    constexpr double NoMotion = 1e-6;
    std::vector<misc::vxstring> texts;
    const rovan::vxNameMap& objects = machine.GetNameMap();
    // On a machine with this object, the rule below that only transforms can be placed doesn't
    // hold.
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
    // The mounting is done on this copy, as the caller's definition has to stay without anything
    // mounted.
    const auto machine = definition.Clone(true);
    std::vector<misc::vxstring> mountPoints;
    for (const Input& input : operations)
        for (const vxRovanOperationDefines::Mounting& mounting : input.GetMountings())
            mountPoints.push_back(mounting.mountPoint);
    // Has the mount points of all operations, since one copy serves them all. If the first mounts
    // at A and the second at B, A must be emptied too when the second has its turn.
    machine->SetObjectsToClear(std::move(mountPoints));

    std::vector<misc::vxstring> warnings;
    // Needs at least one operation. These mountings are made outside the try, so what they throw
    // reaches the caller as it is.
    Input::Mountings mounted = operations.front().GetMountings();
    MountInstead(*machine, mounted);
    for (const Input& input : operations)
        try
        {
            // Operations in a row with equal mountings share them.
            if (input.GetMountings() != mounted)
                MountInstead(*machine, mounted = input.GetMountings());
            // Has to follow the mounting, which may bring the very holders and places that are
            // looked up now.
            RequireHoldersAndAxes(*machine, input);
            std::ranges::move(CheckPlaces(*machine, input), std::back_inserter(warnings));
        }
        catch (const misc::vxException& error)
        {
            if (error.GetErrorCode() == codes::UnknownObject || error.GetErrorCode() == codes::UnknownMagazine)
                throw; // nothing can be mounted by these names
            const exceptions::vxRovanException failure(
                codes::CantSetOperation, DescribeOperationError(input.GetNumber(), {}), &error);
            // Compares addresses, not numbers, to tell whether this is the first operation.
            if (&input == &operations.front())
                throw failure;
            warnings.push_back(failure.GetMessageWithHistory());
        }
    return warnings;
}

} // namespace shell
