/*
 * Turns a clone command into pairs of parts, a source and a destination each, but doesn't copy
 * anything itself. Both names are looked up first, and a chain of checks then either warns the
 * user and answers with an empty list or lets the pair through. Two plain objects give at most one
 * pair. Two workpiece transforms are opened up instead, and what the source carries is paired by
 * type with what the destination carries.
 */
#include <rovan/shell/material/clonedparts.h>

#include <rovan/machine/query/walks.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/FillInserts.h>
#include <misc/messages/codes.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::mkdObjectType;
using Machine = rovan::vxRovanMachDef;
using Object = Machine::Object;

misc::vxstring Quote(const misc::vxstring& name)
{
    return u"\"" + name + u"\"";
}

void Tell(std::uint32_t code, std::initializer_list<misc::vxstring> inserts)
{
    rovan::Messages::DisplayWarning(misc::FillInserts(rovan::Messages::GetMsg(u"ErrorMessages", code), inserts));
}

/// Also in a magazine; null when there is none.
Object FindObject(const Machine& machine, const misc::vxstring& name)
{
    return machine.ContainsObject(name) ? machine.GetKinematicObject(name, machine.FindOwnerName(name)) : Object();
}

bool IsTransform(const Object& object)
{
    return object->GetType() == mkdObjectType::CoordinateTransform;
}

/// Workpiece transforms stand for all that they carry.
bool DoMatch(const Object& source, const Object& destination)
{
    // A name counts as a workpiece transform only if it begins with this word.
    // "workpiece_transform_2" matches another such name if both objects really are transforms, but
    // "workpiece_transform_2" and "stock" don't match. A name with the word further in, such as
    // "my_workpiece_transform", matches nothing, since the second test wants the word nowhere in
    // either name.
    constexpr std::u16string_view WorkpieceTransform = u"workpiece_transform";
    const auto position = [&](const Object& object) { return object->GetName().View().find(WorkpieceTransform); };
    if (position(source) == 0 && position(destination) == 0)
        return IsTransform(source) && IsTransform(destination);
    constexpr auto None = std::u16string_view::npos;
    return position(source) == None && position(destination) == None && !IsTransform(source) &&
           !IsTransform(destination);
}

/// Only what has a mesh can give one or take one.
void Add(std::vector<ClonedPart>& parts, const Object& source, const Object& destination)
{
    using Part = rovan::mkdPolygonalGeometry;
    // The cast gives null for objects of another class, and such a pair is dropped without a
    // message.
    const ClonedPart cloned{misc::DynamicPointerCast<Part>(source), misc::DynamicPointerCast<Part>(destination)};
    if (cloned.source && cloned.destination)
        parts.push_back(cloned);
}

std::vector<Object> GetCarried(const Machine& machine, const Object& transform)
{
    return rovan::vxRovanMachDefHelper::CollectSubtree(
        *machine.GetObjectNode(transform->GetName(), machine.FindOwnerName(transform->GetName())));
}

std::vector<ClonedPart> MatchCarried(const Machine& machine, const Object& source, const Object& destination)
{
    std::vector<ClonedPart> parts;
    const std::vector<Object> targets = GetCarried(machine, destination);
    for (const Object& object : GetCarried(machine, source))
    {
        // The first target of the same type is taken, and it stays in the list. With fixtures A
        // and B under the source and C and D under the destination, the pairs are A to C and B to
        // C. A type that the destination lacks costs a warning, but the other pairs are still
        // found.
        const auto target =
            std::ranges::find(targets, object->GetType(), [](const Object& each) { return each->GetType(); });
        if (target != targets.end())
            Add(parts, object, *target);
        else
            Tell(codes::NoKindToCloneOnto, {Quote(object->GetName()), Quote(destination->GetName())});
    }
    return parts;
}

} // namespace

std::vector<ClonedPart> FindClonedParts(const Machine& machine, const vxCLIFCloneCommand& command)
{
    const misc::vxstring& sourceName = command.GetSourceObject();
    const misc::vxstring& destinationName = command.GetDestinationObject();
    const Object source = FindObject(machine, sourceName);
    const Object destination = FindObject(machine, destinationName);
    const auto isHeldTool = [](const Object& object) { return object->GetType() == mkdObjectType::HeldTool; };
    // Null has to be ruled out first, since the checks after it look into both objects. When both
    // fail the same check, the message names the source.
    if (!source || !destination)
        Tell(codes::NothingToClone, {Quote(source ? destinationName : sourceName)});
    else if (isHeldTool(source) || isHeldTool(destination))
        Tell(codes::CantCloneHeldTool, {Quote(isHeldTool(source) ? sourceName : destinationName)});
    else if (!DoMatch(source, destination))
        Tell(codes::ObjectsDontMatch, {Quote(sourceName + u" - " + destinationName)});
    else if (IsTransform(source))
        return MatchCarried(machine, source, destination);
    else
    {
        std::vector<ClonedPart> parts;
        Add(parts, source, destination);
        return parts;
    }
    return {};
}

} // namespace shell
