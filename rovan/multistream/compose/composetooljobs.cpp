/*
 * Joins the tool jobs of the parts into one list and then sees to it that they name something to
 * work on. Without jobs, each tool of the composed operation gets one on the mounted workpiece, or
 * else on that of the machine. The operation must already have its tools and mountings, as they
 * are looked up there.
 */
#include <rovan/multistream/compose/composetooljobs.h>

#include <rovan/multistream/compose/mountedworkpiece.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <algorithm>

namespace
{

using Operation = vxRovanCADCAMInputOperation;
using Mountings = Operation::Mountings;
using ToolJob = Operation::Defines::ToolJob;
using rovan::mkdObjectType;
using rovan::vxRovanMachDef;

/// A wire cuts what it is told to, wherever that is.
bool HasWireTool(const StreamPart& part)
{
    const Operation& operation = *part.operation;
    if (operation.GetToolJobs().empty())
        return false;
    // Only the first job's tool counts, and only when the part's own operation lists it.
    const auto tool = std::ranges::find(
        operation.GetTools(), operation.GetToolJobs().front().toolName, &cadcam::vxEnrichedTool::GetName);
    return tool != operation.GetTools().end() && cadcam::vxToolTypes::IsWireTool(*tool->GetTool());
}

/// Whether the object is a workpiece or a place for one.
bool HasWorkpieceOrPlace(const vxRovanMachDef& definition, const misc::vxstring& treeName, const misc::vxstring& name)
{
    constexpr rovan::mkdObjectTypes Kinds =
        mkdObjectType::WorkPiece | mkdObjectType::MountAdapter | mkdObjectType::CoordinateTransform;
    const rovan::vxNameMap& names = definition.GetNameMap(treeName);
    const auto object = names.find(name);
    return object != names.end() && Kinds.Contains(object->second.type);
}

/// The object itself, or the workpiece that takes its place.
misc::vxstring FindJobObject(const misc::vxstring& name, const Mountings& mountings, const vxRovanMachDef& definition)
{
    if (HasWorkpieceOrPlace(definition, {}, name))
        return name;
    misc::vxstring workpiece;
    // Goes on after a hit, so the last mounted part that contains the name and yields a workpiece
    // or place decides.
    for (const Operation::Defines::Mounting& mounting : mountings)
        if (definition.HasMagazineTree(mounting.object) && definition.ContainsObjectInTree(name, mounting.object))
            workpiece = HasWorkpieceOrPlace(definition, mounting.object, name)
                            ? name
                            : definition.GetWorkpieceName(mounting.object);
    // No mounted part gave a workpiece for this name, so the first mounted one is used; without
    // that the name stays as it is.
    if (workpiece.empty())
        workpiece = FindMountedWorkpiece(definition, mountings);
    return workpiece.empty() ? name : workpiece;
}

Operation::ToolJobs MakeDefaultToolJobs(const Operation& operation, const vxRovanMachDef& definition)
{
    misc::vxstring workpiece = FindMountedWorkpiece(definition, operation.GetMountings());
    if (workpiece.empty())
        workpiece = definition.GetWorkpieceName();
    Operation::ToolJobs jobs;
    if (!workpiece.empty())
        for (const cadcam::vxEnrichedTool& tool : operation.GetTools())
            jobs.emplace_back(tool.GetName(), workpiece);
    return jobs;
}

} // namespace

Operation::ToolJobs ComposeToolJobs(StreamParts parts, const Operation& operation, const vxRovanMachDef& definition)
{
    Operation::ToolJobs jobs;
    for (const StreamPart& part : parts)
    {
        const Operation::ToolJobs& added = part.operation->GetToolJobs();
        // Inserting at the front keeps the order within the part: jobs 1, 2 put before 3 give 1,
        // 2, 3. Of two such parts the later one comes first.
        jobs.insert(part.keepsToolPoint ? jobs.begin() : jobs.end(), added.begin(), added.end());
    }
    if (jobs.empty())
        return MakeDefaultToolJobs(operation, definition);
    // One part with a wire tool leaves the objects of all jobs as they are, those of the other
    // parts included.
    if (std::ranges::none_of(parts, HasWireTool))
        for (ToolJob& job : jobs)
            job.objectName = FindJobObject(job.objectName, operation.GetMountings(), definition);
    return jobs;
}
