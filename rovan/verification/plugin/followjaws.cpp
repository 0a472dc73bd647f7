/*
 * Works the chuck jaws in step with the cutting, one move ahead: after a move is cut, it looks for
 * jaw changes in the next one and has the clamping positions computed on the stock as it is then.
 * Closing comes before opening, and waiting cuts are made before the jaws close. What opened jaws
 * release is cut off only after the opening move itself has been cut. Making cuts can lead the
 * simulation elsewhere, so its place is checked again between the steps.
 */
#include <rovan/verification/plugin/followjaws.h>

#include <rovan/operations/moves/begunmoves.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

namespace rovan
{
namespace
{

using opCollection::vxRovanCoreMove;

// Both can be true at once, as when one chuck takes the part over from another.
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

/// As nearly all of millions.
bool HasNoJawChanges(const VerifiedSimulation& simulation, const opCollection::CoreMoves::Position& last)
{
    auto next = last;
    ++next;
    return last->GetExtendedAttributes().empty() && (next.IsEnd() || next->GetExtendedAttributes().empty()) &&
           simulation.GetStreamMoves().empty();
}

} // namespace

void FollowJaws(VerifiedSimulation& simulation, const opCollection::MovePlace& last,
                const std::function<void()>& executeCuts)
{
    if (!simulation.WatchHeldParts(executeCuts))
        return;
    if (HasNoJawChanges(simulation, last.move))
        return simulation.GetJaws().ClearClampRecords();
    const auto isThere =
        [&simulation, programme = simulation.GetProgramme(), place = last.move] // else a handler has gone elsewhere
    { return simulation.GetProgramme() == programme && simulation.GetPosition().move == place; };
    const JawChanges here = FindJawChanges(simulation, *last.move);
    const bool isStart = last.move == last.operation->moves.begin(); // whose own jaws haven't moved yet
    if (here.opens && !isStart)
        simulation.CutOffReleasedComponents();
    // Say the second move of an operation opens the jaws. After the first move, the look-ahead
    // finds this and computes the open position. After the second, here.opens has the released
    // components cut off, and if the third changes nothing, the clamp records are cleared.
    auto next = last.move;
    ++next;
    JawChanges changes = next.IsEnd() ? JawChanges() : FindJawChanges(simulation, *next);
    changes.closes = changes.closes || (isStart && here.closes);
    changes.opens = changes.opens || (isStart && here.opens);
    if (!changes.closes && !changes.opens)
    {
        simulation.GetJaws().ClearClampRecords();
        return;
    }
    if (changes.closes)
    {
        executeCuts();
        if (!isThere())
            return;
        simulation.GetJaws().ComputeClampingPositions(true);
    }
    if (changes.opens && isThere()) // after the other chuck has closed: so somebody always holds the part
        simulation.GetJaws().ComputeClampingPositions(false);
    if (!isThere())
        return;
    if (!changes.closes)
        simulation.GetJaws().EvaluateNextMoveClamping();
    simulation.GetJaws().PropagateClampRecords();
    if (here.opens && isStart)
        simulation.CutOffReleasedComponents();
}

} // namespace rovan
