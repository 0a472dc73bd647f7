#include <rovan/operations/tooljobs/checktooljobs.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/model/mountedobjects.h>
#include <rovan/machine/query/carriers.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <optional>

namespace vxRovanToolAssociation
{
namespace
{

using rovan::mkdObjectType;
using rovan::mkdObjectTypes;
using rovan::vxRovanMachDef;
using Object = vxRovanMachDef::Object;
using Operation = vxRovanCADCAMInputOperation;
using Mounting = vxRovanOperationDefines::Mounting;
using Mountings = Operation::Mountings;
using ToolJobs = Operation::ToolJobs;

namespace helper = rovan::vxRovanMachDefHelper;

constexpr mkdObjectTypes GeometryKinds = mkdObjectType::WorkPiece | mkdObjectType::StockGeometry |
                                         mkdObjectType::ToolpathGeometry | mkdObjectType::InitialStock |
                                         mkdObjectType::Fixture;

/// Takes away what the mount points carry. Those that are themselves mounted are gone already.
void Unmount(vxRovanMachDef& machine, const Mountings& mountings)
{
    for (const Mounting& mounting : mountings)
        if (machine.ContainsObjectInTree(mounting.mountPoint, {}))
            for (const Object& object : GetMountedObjects(machine, mounting.mountPoint))
                machine.RemoveObject(object);
}

/// Several can stand on one mount point, as they do in the simulation.
/// @param machine with free mount points
void Mount(vxRovanMachDef& machine, const Mountings& mountings)
{
    for (const Mounting& mounting : mountings)
        helper::AddSubDefinition(machine, mounting.mountPoint, mounting.object);
}

/// The first geometry below a node, or the one of that name, or the first one on the transform of that name.
Object FindGeometry(const helper::Node& top, const misc::vxstring& name)
{
    for (const helper::Node* node = top.GetNext(top); node != nullptr; node = node->GetNext(top))
    {
        const Object& object = node->GetValue();
        if (!name.empty() && object->GetName() != name)
            continue;
        if (GeometryKinds.Contains(object->GetType()))
            return object;
        if (!name.empty() && object->GetType() == mkdObjectType::CoordinateTransform)
            return FindGeometry(*node, {});
    }
    return {};
}

Object FindMountedGeometry(const vxRovanMachDef& machine, const Mounting& mounting, const misc::vxstring& name)
{
    if (!machine.HasMagazineTree(mounting.object))
        return {};
    const bool isAnyGeometry = name == mounting.object || name == mounting.mountPoint;
    return FindGeometry(machine.GetTree(mounting.object).GetRoot(), isAnyGeometry ? misc::vxstring() : name);
}

/// A fixture may carry the workpiece or stand beside it. Without a workpiece, the next best thing takes its place.
/// @param branch empty when nothing carries the geometry
misc::vxstring FindWorkpieceFor(const vxRovanMachDef& machine, const Object& geometry, const misc::vxstring& branch)
{
    if (geometry->GetType() == mkdObjectType::WorkPiece)
        return geometry->GetName();
    for (const helper::Objects& related : {helper::CollectSubtree(*machine.GetObjectNode(geometry->GetName())),
                                           helper::GetSiblings(machine, geometry->GetName())})
        for (const Object& object : related)
            if (object->GetType() == mkdObjectType::WorkPiece)
                return object->GetName();
    if (branch.empty())
        return geometry->GetName();
    for (const mkdObjectType type : {mkdObjectType::WorkPiece,
                                     mkdObjectType::StockGeometry,
                                     mkdObjectType::InitialStock,
                                     mkdObjectType::ToolpathGeometry,
                                     mkdObjectType::Fixture})
        if (misc::vxstring found = helper::FindFirstOfKindBelow(machine.GetNameMap(), branch, type); !found.empty())
            return found;
    throw misc::vxException(0, u"Was not able to find any workpiece sibling under specified kinematic branch");
}

/// @param machine with all that the operation mounts
/// @param mounting through which the geometry was found, if any
ToolJob FillToolJob(const ToolJob& job, const vxRovanMachDef& machine, const Object& geometry, const Mounting* mounting)
{
    const Object carrier = helper::FindCarrier(machine, geometry->GetName());
    ToolJob filled(job.toolName, job.objectName);
    if (mounting != nullptr)
    {
        filled.mountingObject = mounting->mountPoint;
        filled.mountingTarget = mounting->object;
    }
    filled.workpieceName = FindWorkpieceFor(machine, geometry, carrier ? carrier->GetName() : misc::vxstring());
    filled.kinematicBranch = carrier ? carrier->GetName() : filled.workpieceName;
    return filled;
}

/// What kind of object the name has before anything is mounted; nothing when the object has yet to be mounted.
std::optional<mkdObjectType> FindType(const vxRovanMachDef& machine, const misc::vxstring& name)
{
    const auto entry = machine.GetNameMap().find(name);
    return entry != machine.GetNameMap().end() ? std::optional(entry->second.type) : std::nullopt;
}

/// @param type of the job's object, see FindType
/// @param machine with all that the operation mounts
/// @returns nothing when there is nothing to work on
std::optional<ToolJob> ResolveToolJob(const ToolJob& job, std::optional<mkdObjectType> type,
                                      const vxRovanMachDef& machine, const Mountings& mountings)
{
    if (!type || *type == mkdObjectType::MountAdapter)
    {
        for (const Mounting& mounting : mountings)
            if (!type || mounting.mountPoint == job.objectName)
                if (const Object geometry = FindMountedGeometry(machine, mounting, job.objectName))
                    return FillToolJob(job, machine, geometry, &mounting);
        return {};
    }
    Object geometry;
    if (GeometryKinds.Contains(*type))
        geometry = machine.GetKinematicObject(job.objectName);
    else if (*type == mkdObjectType::CoordinateTransform)
        geometry = FindGeometry(*machine.GetObjectNode(job.objectName), {});
    return geometry ? std::optional(FillToolJob(job, machine, geometry, nullptr)) : std::nullopt;
}

void RequireTools(const Operation& operation)
{
    for (const ToolJob& job : operation.GetToolJobs())
        if (std::ranges::find(operation.GetTools(), job.toolName, &cadcam::vxEnrichedTool::GetName) ==
            operation.GetTools().end())
            throw exceptions::vxRovanException(codes::ToolNotFound, {{codes::ToolNotFound, {}}, {0, job.toolName}});
}

/// @param machine loses what stood on the mount points
/// @param unresolved receives the objects of the jobs that are left out
ToolJobs ResolveToolJobs(const ToolJobs& jobs, const Mountings& mountings, vxRovanMachDef& machine,
                         std::vector<misc::vxstring>& unresolved)
{
    Unmount(machine, mountings);
    if (jobs.empty())
        return {};

    std::vector<std::optional<mkdObjectType>> types;
    for (const ToolJob& job : jobs)
        types.push_back(FindType(machine, job.objectName));
    Mount(machine, mountings);
    ToolJobs resolved;
    for (std::size_t index = 0; index < jobs.size(); ++index)
        if (const auto job = ResolveToolJob(jobs[index], types[index], machine, mountings))
            resolved.push_back(*job);
        else
            unresolved.push_back(jobs[index].objectName);
    Unmount(machine, mountings);
    return resolved;
}

[[noreturn]] void ThrowUnresolved(const std::vector<misc::vxstring>& names)
{
    misc::vxstring joined = names.front();
    for (std::size_t index = 1; index < names.size(); ++index)
        joined += u", " + names[index];
    throw exceptions::vxRovanException(codes::InvalidToolJobObject, {{codes::InvalidToolJobObject, {}}, {0, joined}});
}

} // namespace

void CheckToolJobs(std::list<Operation>& operations, const vxRovanMachDef& definition)
{
    const auto machine = definition.Clone(true);
    std::vector<ToolJobs> resolved;
    std::vector<misc::vxstring> unresolved;
    for (const Operation& operation : operations)
    {
        RequireTools(operation);
        resolved.push_back(ResolveToolJobs(operation.GetToolJobs(), operation.GetMountings(), *machine, unresolved));
    }
    if (!unresolved.empty())
        ThrowUnresolved(unresolved);
    auto jobs = resolved.begin();
    for (Operation& operation : operations)
        operation.SetToolJobs(*jobs++);
}

ToolJob BuildToolJob(const misc::vxstring& toolName, const Mountings& mountings, const vxRovanMachDef& definition)
{
    const auto machine = definition.Clone(true);
    machine->ClearListedObjects(); // another operation may be the current one
    Unmount(*machine, mountings);
    Mount(*machine, mountings);
    const ToolJob job(toolName, helper::FindWorkpiece(machine->GetNameMap()));
    std::vector<misc::vxstring> unresolved;
    const ToolJobs resolved = ResolveToolJobs({job}, mountings, *machine, unresolved);
    return resolved.empty() ? ToolJob() : resolved.front();
}

} // namespace vxRovanToolAssociation
