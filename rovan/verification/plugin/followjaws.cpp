#include <rovan/verification/plugin/followjaws.h>

#include <rovan/operations/moves/begunmoves.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

namespace rovan
{
namespace
{

using opCollection::vxRovanCoreMove;

struct JawChanges
{
    bool closes = false;
    bool opens = false;
};

void Note(JawChanges& changes, const vxEnrichedPostedMove& move)
{
    for (const auto& attribute : move.GetExtendedAttributes())
        if (const auto* const change = dynamic_cast<const vxChuckJawsStateChangeAttribute*>(attribute.Get()))
            (change->GetClampState() == vxChuckJawsStateChangeAttribute::Clamp ? changes.closes : changes.opens) = true;
}

/// Of the move, or of those that streams begin there.
JawChanges FindJawChanges(const VerifiedSimulation& simulation, const vxRovanCoreMove& move)
{
    JawChanges changes;
    const auto& streamMoves = simulation.GetStreamMoves();
    if (streamMoves.empty())
        Note(changes, move);
    else
        for (const vxEnrichedPostedMove* const posted : opCollection::FindBegunMoves(streamMoves, move.GetNciNr()))
            Note(changes, *posted);
    return changes;
}

} // namespace

void FollowJaws(VerifiedSimulation& simulation, const opCollection::MovePlace& last,
                const std::function<void()>& executeCuts)
{
    const auto programme = simulation.GetProgramme();
    if (FindJawChanges(simulation, *last.move).opens)
        simulation.CutOffReleasedComponents();
    auto next = last.move;
    ++next;
    const JawChanges changes = next.IsEnd() ? JawChanges() : FindJawChanges(simulation, *next);
    if (!changes.closes && !changes.opens)
    {
        simulation.GetJaws().ClearClampRecords();
        return;
    }
    if (changes.closes)
    {
        executeCuts();
        if (simulation.GetProgramme() != programme || simulation.GetPosition().move != last.move)
            return; // a handler has gone elsewhere
        simulation.GetJaws().ComputeClampingPositions(true);
    }
    if (changes.opens) // after the other chuck has closed: so somebody always holds the part
        simulation.GetJaws().ComputeClampingPositions(false);
    if (!changes.closes)
        simulation.GetJaws().EvaluateNextMoveClamping();
    simulation.GetJaws().PropagateClampRecords();
}

} // namespace rovan
