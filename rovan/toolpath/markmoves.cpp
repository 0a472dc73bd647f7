/*
 * Turns the outcome of contact checks into marks on toolpaths. A move done without contact is
 * marked in all paths, a contact only in those whose tool, object or workpiece moves along with
 * one of the two objects that met, which is read from the kinematic chains of the machine. Both
 * ways end in MarkMove, which sets the mark and then has the drawn colours around it updated.
 */
#include <rovan/toolpath/markmoves.h>

#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/toolpath/drawing/vxTpDrawChain.h>
#include <rovan/toolpath/moveplaces.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <algorithm>

namespace tpgraphic
{

namespace
{

using Processor = rovan::vxMachineKinematicsProcessor;

/// Null for what stands still.
Processor::Object GetNearestAxis(const std::vector<Processor::Object>& carriers)
{
    const auto isAxis = [](const Processor::Object& carrier) { return rovan::vxRovanMachDefHelper::IsAxis(*carrier); };
    const auto axis = std::ranges::find_if(carriers, isAxis);
    return axis != carriers.end() ? *axis : Processor::Object();
}

/// Whether the first object moves wherever the second one does, as a spindle does with its tool, and a vice with what
/// it holds.
bool GoesAlong(const Processor& processor, const misc::vxstring& name, const misc::vxstring& other)
{
    // An empty name goes along with nothing, not even with another empty one.
    if (other.empty() || name == other)
        return !other.empty();
    const auto& objects = processor.GetObjectMap();
    if (!objects.contains(other) || !objects.contains(name))
        return false;
    const std::vector<Processor::Object> carriers = processor.GetKinematicChain(name);
    const Processor::Object axis = GetNearestAxis(processor.GetKinematicChain(other));
    // The axis nearest to the second object has to carry the first one too. If the first hangs on
    // Y and X, and the second on X alone, the first goes along; the other way round it doesn't, as
    // Y can move without it. Where the second has no axis, the first must have none either.
    return axis ? std::ranges::find(carriers, axis) != carriers.end() : !GetNearestAxis(carriers);
}

bool HasToDoWith(const Processor& processor, const vxRovanOperationDefines::ToolJob& job, const misc::vxstring& name)
{
    return GoesAlong(processor, name, job.toolName) || GoesAlong(processor, name, job.objectName) ||
           GoesAlong(processor, name, job.workpieceName);
}

void MarkMove(JobToolpath& toolpath, const ToolpathPlace& move, ContactMarks::Mark mark)
{
    if (toolpath.marks.Set(move, mark) && toolpath.drawChain != nullptr)
        toolpath.drawChain->UpdateColors({{move.operation, move.point - 1}, {move.operation, move.point + 1}});
}

/// Cuts of an arc that is stepped through as a whole are made at its end, so nobody knows in which part of it the tool
/// has touched the stock.
bool HoldsForWholeArc(SteppedSimulation& simulation, const vxRovObjectInterferenceEvent& event,
                      const SteppedSimulation::Move& move, double fraction)
{
    const auto isStock = [&](const misc::vxstring& name)
    {
        const auto& objects = simulation.GetKinematicsProcessor().GetObjectMap();
        const auto found = objects.find(name);
        return found != objects.end() && found->second.type == rovan::mkdObjectType::StockGeometry;
    };
    // A contact without stock, or in a move only partly done, keeps to its own place.
    return fraction == 1 && !move.GetExtendedAttributes().empty() &&
           !vxArcAttributeRetriever(move.GetExtendedAttributes()).GetArcAttribute().IsNull() &&
           (isStock(event.GetFirstObjectId()) || isStock(event.GetSecondObjectId())) &&
           !simulation.GetSimulationController()->IsPositionInsideMoves();
}

} // namespace

void MarkCheckedMove(std::span<JobToolpath> toolpaths, SteppedSimulation& simulation)
{
    const SimulationPosition& position = simulation.GetPosition();
    if (position.move.IsEnd() || position.completion != 1 || simulation.IsInManualMode() || !simulation.ChecksMoves())
        return;
    // No look at the objects of the job here: a move without contact is free for every tool.
    for (JobToolpath& toolpath : toolpaths)
        MarkMove(toolpath, {position.operation->index, position.move.GetIndex()}, ContactMarks::Mark::Free);
}

void MarkContact(std::span<JobToolpath> toolpaths, SteppedSimulation& simulation,
                 const vxRovObjectInterferenceEvent& event, const opCollection::CoreMoves::Position& move,
                 double fraction, ContactMarks::Mark mark)
{
    if (move.IsEnd() || simulation.IsInManualMode())
        return;
    const ToolpathPlace last = GetPlaceOfMove(*simulation.GetProgramme(), move->GetNciNr());
    ToolpathPlace first = last;
    // Goes back over the sub-moves just before this one. With a contact at point 7, where 5 and 6
    // are sub-moves and 4 is not, the marks begin at 5. The point is compared with 0 before the
    // iterator steps back, so the walk stays within the operation.
    if (HoldsForWholeArc(simulation, event, *move, fraction))
        for (auto before = move; first.point > 0 && (--before)->IsSubMove();)
            --first.point;

    const Processor& processor = simulation.GetKinematicsProcessor();
    for (JobToolpath& toolpath : toolpaths)
    {
        // One of the two objects is enough. Paths that hold no marks for this operation are passed
        // over first.
        if (!toolpath.marks.Contains(last.operation) ||
            (!HasToDoWith(processor, toolpath.job, event.GetFirstObjectId()) &&
             !HasToDoWith(processor, toolpath.job, event.GetSecondObjectId())))
            continue;
        for (ToolpathPlace place = first; place <= last; ++place.point)
            MarkMove(toolpath, place, mark);
    }
}

void ClearMarks(std::span<JobToolpath> toolpaths)
{
    for (JobToolpath& toolpath : toolpaths)
    {
        // Marks go first, so that the colours are updated from the empty state, and for the whole
        // path, since any move may have had one.
        toolpath.marks.Clear();
        if (toolpath.drawChain != nullptr)
            toolpath.drawChain->UpdateColors();
    }
}

} // namespace tpgraphic
