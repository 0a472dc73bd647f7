/*
 * Finds the object that a focused view moves along with. A lone candidate among the processor's
 * objects is taken at once; with none or several, the tool job of the current operation decides.
 * Both ways yield only a name, which is then looked up in the processor's object map, so a name
 * that isn't in there gives null.
 */
#include <rovan/shell/view/focusobject.h>

#include <rovan/machine/query/names.h>
#include <rovan/operations/tooljobs/jobobjects.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/verification/StockCutting.h>

namespace shell
{
namespace
{

using rovan::mkdObjectType;
using rovan::vxRovanMachDefHelper::CollectNamesOfKind;

// There must be a machine definition, which FindFocusObject checks before it calls this.
misc::vxstring FindOfCurrentOperation(const Core& core, ViewRecord::Focus focus)
{
    if (core.position.operation == nullptr)
        return {};
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const vxRovanToolAssociation::ToolJob job =
        vxRovanToolAssociation::GetToolJob(*core.position.operation, *core.programme->operations, machine);
    // A job without a tool name ends the search for the work area, too.
    if (focus == ViewRecord::Focus::Tool || job.toolName.empty())
        return job.toolName;
    // The stock is only asked for when the job has no workpiece.
    const misc::vxstring workpiece =
        vxRovanToolAssociation::FindObjectOfTypeForToolJob(job, machine, mkdObjectType::WorkPiece, false);
    return !workpiece.empty()
               ? workpiece
               : vxRovanToolAssociation::FindObjectOfTypeForToolJob(job, machine, mkdObjectType::StockGeometry, true);
}

} // namespace

mkdObjectType GetWorkAreaKind(const Core& core)
{
    const rovan::vxNameMap& objects = core.processor.GetObjectMap();
    // Verification being on isn't enough, as there must be a stock to cut. With a workpiece and no
    // stock the result is WorkPiece; with neither it is StockGeometry.
    const bool isCut = core.verification != nullptr && core.verification->IsEnabled() &&
                       !CollectNamesOfKind(objects, mkdObjectType::StockGeometry).empty();
    return isCut || CollectNamesOfKind(objects, mkdObjectType::WorkPiece).empty() ? mkdObjectType::StockGeometry
                                                                                  : mkdObjectType::WorkPiece;
}

const rovan::mkdKinematicObject* FindFocusObject(const Core& core, ViewRecord::Focus focus)
{
    if (focus == ViewRecord::Focus::None || !core.machine.GetMachineDefinition())
        return nullptr;
    const rovan::vxNameMap& objects = core.processor.GetObjectMap();
    const std::vector<misc::vxstring> names =
        CollectNamesOfKind(objects, focus == ViewRecord::Focus::Tool ? mkdObjectType::HeldTool : GetWorkAreaKind(core));
    // With two workpieces and no cutting, names has two entries, so the operation chooses between
    // them.
    const auto found = objects.find(names.size() == 1 ? names.front() : FindOfCurrentOperation(core, focus));
    return found != objects.end() ? found->second.position->GetValue().Get() : nullptr;
}

} // namespace shell
