/*
 * Finds the branch, the nearest object of a kind and the toolpath of a filled-in tool job by
 * walking the machine tree. Both searches first ask GetToolJobBranch, and its answer limits how
 * far they look. A workpiece without a carrier is its own branch, so there the search turns to its
 * siblings instead of a subtree.
 */
#include <rovan/operations/tooljobs/jobobjects.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/carriers.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>

namespace vxRovanToolAssociation
{
namespace
{

using rovan::mkdObjectType;
using rovan::mkdObjectTypes;
using rovan::vxRovanMachDef;

namespace helper = rovan::vxRovanMachDefHelper;

/// Whether the carrier keeps its place and adds no displacement of its own.
bool IsTransparent(const rovan::mkdKinematicObject& carrier)
{
    constexpr float Tolerance = 1e-5F;
    // An axis counts even where it displaces nothing at the moment, because it can move later.
    if (helper::IsAxis(carrier))
        return false;
    if (!(mkdObjectType::CoordinateTransform | mkdObjectType::MountAdapter).Contains(carrier.GetType()))
        return true;
    // The cast is to a reference and throws std::bad_cast on a mismatch, so a kind may join the
    // test above only if its class derives from mkdCoordinateTransform.
    return dynamic_cast<const rovan::mkdCoordinateTransform&>(carrier).GetCurrentMatrix().IsIdentity(Tolerance);
}

/// Looks at what carries the object and not the other one.
bool StandsWith(const vxRovanMachDef& definition, const misc::vxstring& name, const misc::vxstring& other)
{
    // A carrier that also has the other object below it moves both together and can't part them,
    // so its kind and matrix don't matter.
    const auto isShared = [&](const helper::Object& carrier)
    { return helper::FindInSubtree(definition.GetNameMap(), carrier->GetName(), other); };
    return std::ranges::all_of(helper::GetAncestors(definition.GetNameMap(), name),
                               [&](const helper::Object& carrier)
                               { return isShared(carrier) || IsTransparent(*carrier); });
}

/// A workpiece that stands in the machine itself is its own branch, and what stands beside it belongs to it.
helper::Objects CollectBranch(const ToolJob& job, const vxRovanMachDef& definition, const misc::vxstring& branch)
{
    // The node is dereferenced, so the branch has to be in the tree. GetToolpathGeometryOfToolJob
    // checks that before it calls.
    return branch == job.workpieceName ? helper::GetSiblings(definition, branch)
                                       : helper::CollectSubtree(*definition.GetObjectNode(branch));
}

} // namespace

misc::vxstring GetToolJobBranch(const ToolJob& job, const vxRovanMachDef& definition)
{
    // A mounted part can stand under another carrier than when the job was filled in. The stored
    // branch holds only while the workpiece is still below it, else the carrier is looked up anew.
    if (job.mountingTarget.empty() ||
        helper::FindInSubtree(definition.GetNameMap(), job.kinematicBranch, job.workpieceName))
        return job.kinematicBranch;
    const helper::Object carrier = helper::FindCarrier(definition, job.workpieceName);
    return carrier ? carrier->GetName() : misc::vxstring();
}

misc::vxstring FindObjectOfTypeForToolJob(const ToolJob& job, const vxRovanMachDef& definition, mkdObjectType type,
                                          bool searchesMountedPart)
{
    const misc::vxstring branch = GetToolJobBranch(job, definition);
    if (!branch.empty() && definition.ContainsObjectInTree(job.workpieceName, {}))
    {
        // The kind is asked even for a workpiece, because FillToolJob may have put a stock or a
        // fixture in its place.
        if (definition.GetKinematicObject(job.workpieceName)->GetType() == type)
            return job.workpieceName;
        // Climbs one parent at a time, so the nearest match wins. For a part on transform T in
        // branch C it looks below the part, then below T, then below C, and stops there.
        for (misc::vxstring name = job.workpieceName; !name.empty();)
        {
            if (misc::vxstring found = helper::FindFirstOfKindBelow(definition.GetNameMap(), name, type);
                !found.empty())
                return found;
            const helper::Object parent = name != branch ? helper::GetParent(definition, name) : helper::Object();
            name = parent ? parent->GetName() : misc::vxstring();
        }
        // Here the climb ended at the workpiece itself, so what stands beside it has not been
        // looked at yet.
        if (branch == job.workpieceName)
            for (const helper::Object& object : CollectBranch(job, definition, branch))
                if (object->GetType() == type)
                    return object->GetName();
    }
    if (branch.empty() && searchesMountedPart && definition.HasMagazineTree(job.mountingTarget))
        for (const helper::Object& object : helper::CollectSubtree(definition.GetTree(job.mountingTarget).GetRoot()))
            if (object->GetType() == type)
                return object->GetName();
    return {};
}

misc::vxstring GetToolpathGeometryOfToolJob(const ToolJob& job, const vxRovanMachDef& definition,
                                            bool standsWithWorkpiece)
{
    constexpr mkdObjectTypes Sought =
        mkdObjectType::WorkPiece | mkdObjectType::StockGeometry | mkdObjectType::ToolpathGeometry;
    const misc::vxstring branch = GetToolJobBranch(job, definition);
    if (!definition.ContainsObjectInTree(branch, {}))
        return {};
    misc::vxstring toolpath;
    bool hasStock = false;
    for (const helper::Object& object : CollectBranch(job, definition, branch))
    {
        // Other kinds are passed over before the check of their carriers, so a displaced fixture
        // doesn't rule out the toolpath.
        if (!Sought.Contains(object->GetType()))
            continue;
        if (object->GetType() == mkdObjectType::ToolpathGeometry)
            toolpath = object->GetName();
        hasStock = hasStock || object->GetType() == mkdObjectType::StockGeometry;
        // One displaced object rejects the whole branch, even when a toolpath has been found
        // already.
        if (standsWithWorkpiece && !StandsWith(definition, object->GetName(), job.workpieceName))
            return {};
    }
    // The stock may come after the toolpath in the walk, so this can be decided only at the end.
    return hasStock ? toolpath : misc::vxstring();
}

} // namespace vxRovanToolAssociation
