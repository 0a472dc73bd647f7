/*
 * Clones the machine and undoes on the clone what the job has changed, so the definition passed in
 * stays as it is. Objects are reset one by one, and units come last, when parts already show their
 * own shapes.
 */
#include <rovan/machine/query/withoutjob.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/scaletounits.h>

namespace rovan::vxRovanMachDefHelper
{

misc::vxAutoPointer<vxRovanMachDef> CopyWithoutJob(const vxRovanMachDef& definition,
                                                   measures::vxMeasurable::Units units)
{
    const misc::vxAutoPointer<vxRovanMachDef> copy = definition.Clone(false);
    copy->ClearListedObjects();
    copy->ReturnReplaced();
    copy->SetObjectsToClear({});
    copy->ForEachObjectOfAllTrees(
        [](const vxRovanMachDef::Object& object)
        {
            auto* const part = dynamic_cast<mkdPolygonalGeometry*>(object.Get());
            if (part != nullptr && !part->IsShowingOwnMesh())
                part->ShowOwnMesh();
            // Asked apart from the geometry above, so that neither test depends on the outcome of
            // the other.
            if (auto* const tool = dynamic_cast<mkdHeldTool*>(object.Get()))
                for (const ToolPartDisplays::Part toolPart : ToolPartDisplays::AllParts)
                    tool->GetPart(toolPart).ShowOwn();
        });
    ScaleToUnits(*copy, units);
    return copy;
}

} // namespace rovan::vxRovanMachDefHelper
