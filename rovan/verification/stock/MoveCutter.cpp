/*
 * Turns a step of the simulation into cuts, for each tool that the verifier knows and that has a
 * place. The tool first gets its conditions, taken from the stream that moves it if there is one,
 * and then its way: a thread or an arc where the attributes say so, otherwise straight pieces.
 * StockTools must have followed the machine by then, as it supplies the start, the places between
 * and the end. The space that tools may have filled with material gathers in m_additions until it
 * is forgotten.
 */
#include <rovan/verification/stock/MoveCutter.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/operations/moves/begunmoves.h>
#include <rovan/verification/stock/postedarcs.h>
#include <rovan/verification/stock/toolmoves.h>

#include <engines/collision/rigidframes.h>

#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxThreadAttribute.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <utility>

namespace rovan
{
namespace
{

bool IsWire(const mkdHeldTool& place)
{
    return place.GetTool() && cadcam::vxToolTypes::IsWireTool(*place.GetTool());
}

} // namespace

void MoveCutter::Cut(const Step& step, const mkdStockGeometry& stock, const StockTools& tools)
{
    m_hasCutThread = false;
    // A tool without an index wasn't sent to the verifier, and one without a current frame has no
    // way to cut along.
    for (const StockTool& tool : tools.GetAll())
        if (tool.index && tool.now)
            Cut(step, stock, tool);
    // Done after the cuts, because GetClosure needs to know about the move before. A partial move
    // changes nothing, as the rest of it is still to come.
    if (!step.move.IsPartial())
        (step.hostStart ? m_isWithinHostArc : m_isWithinArc) = step.move.IsSubMove();
}

void MoveCutter::Cut(const Step& step, const mkdStockGeometry& stock, const StockTool& tool)
{
    const StreamLocation* const stream = step.hostStart || m_simulation.GetStreamMoves().empty()
                                             ? nullptr
                                             : FindToolLocation(m_simulation, step.move, tool.place->GetName());
    const vxEnrichedPostedMove& move = stream != nullptr ? *stream->move : step.move;
    if (move.IsRapid() && IsWire(*tool.place))
        return; // it is cut off, to be threaded at the next start
    m_verifier.SetCurrentTool(*tool.index);
    m_verifier.SetRapidMode(move.IsRapid());
    m_verifier.SetFeed(move.GetFeedRate());
    m_verifier.SetSpindleSpeed(move.GetSpindleSpeed());
    // Tag and comment come from the step even where a stream's move supplies feed, speed and rapid
    // mode.
    m_verifier.SetCutTag(step.position);
    m_verifier.SetMoveComment(step.move.GetComment());

    if (!move.GetExtendedAttributes().empty()) // as few of millions
    {
        const vxConcreteExtendedMoveAttributeRetriever attributes(move.GetExtendedAttributes());
        const auto thread = attributes.GetThreadAttribute();
        const auto arc = attributes.GetArcAttribute();
        if (thread)
            return CutThread(tool, *thread);
        // A waiting stream still stands at the arc that it has finished. Without this test the arc
        // would be cut again in each step; so the tool just goes straight to where it is.
        if (arc && IsOnTheWay(step, stream))
            return CutArc(step, stock, tool, *arc, stream);
    }
    CutStraight(tool);
}

void MoveCutter::CutStraight(const StockTool& tool)
{
    // Each end becomes the next start: A, B and C give the cuts A to B and B to C. The addition is
    // noted first, while the old start is still in place.
    vxRigidFrame from = tool.before;
    const auto cutTo = [&](const vxRigidFrame& to)
    {
        NoteAddition(tool, from, to, false);
        m_verifier.Cut(std::exchange(from, to), to);
    };
    std::ranges::for_each(tool.between, cutTo);
    cutTo(*tool.now);
}

/// An arc that turns by less than half about stays in the ball around both ends.
void MoveCutter::NoteAddition(const StockTool& tool, const vxRigidFrame& from, const vxRigidFrame& to, bool isArc)
{
    if (tool.layingReach == 0)
        return;
    const VerifiedStock::Point start(from.x, from.y, from.z);
    const VerifiedStock::Point end(to.x, to.y, to.z);
    VerifiedStock::Box way;
    way.Extend(start);
    way.Extend(end);
    // With a reach of 2 and ends 6 apart, the margin is 2 for a straight cut and 2 + 3 = 5 for an
    // arc, which may bulge out sideways.
    const float margin = tool.layingReach + (isArc ? GetLength(end - start) / 2 : 0);
    way.Inflate({margin, margin, margin});
    m_additions.Extend(way);
}

void MoveCutter::CutThread(const StockTool& tool, const vxThreadAttribute& thread)
{
    // A thread is a single cut from start to end; the places between are not used.
    m_hasCutThread = true;
    m_verifier.ThreadCut(tool.before,
                         *tool.now,
                         static_cast<float>(thread.GetSecondValue()),
                         static_cast<float>(thread.GetFirstValue()),
                         m_findsGougesAfterFastForward);
}

/// A stream that waits stands at the move that it has made.
bool MoveCutter::IsOnTheWay(const Step& step, const StreamLocation* stream) const
{
    // The stream must have left its first move and come further than before the step: from 0.4 to
    // 0.7 it is on its way, from 1 to 1 it waits.
    return stream == nullptr || (stream->move != stream->operation->GetEnrichedPostedTP()->begin() &&
                                 opCollection::GetFractionBefore(
                                     m_simulation.GetStreamMoves(), step.move.GetNciNr(), *stream) < stream->fraction);
}

/// Of an arc in pieces, none goes all the way round. Where the simulation stops within a move, the tool comes only as
/// near to its arc as the machine can take it.
ClosedArc MoveCutter::GetClosure(const Step& step, const StreamLocation* stream) const
{
    if (!step.hostStart)
    {
        constexpr double OfMachine = 1e-3;
        // The share of the move that is cut now. From 0.2 to 1 it is 0.8, so a closure is looked
        // up, and as this isn't the whole move, the tolerance is raised to 0.001 if it was
        // smaller. For a half or less nothing is looked up.
        const double part = step.move.GetCompletionFactor() - step.done;
        ClosedArc closed;
        if (part > 0.5)
            closed = stream != nullptr ? GetStreamClosure(m_simulation, *stream, step.move.GetNciNr())
                                       : GetPostedClosure(m_simulation, m_isWithinArc);
        if (part < 1)
            closed.tolerance = std::max(closed.tolerance, OfMachine);
        return closed;
    }
    // The last piece of an arc isn't a sub move itself and is known only by the flag that the
    // piece before it has set.
    if (m_isWithinHostArc || step.move.IsSubMove())
        return {};
    return GetHostClosure(m_simulation, *step.hostStart, step.move);
}

void MoveCutter::CutArc(const Step& step, const mkdStockGeometry& stock, const StockTool& tool,
                        const vxArcAttribute& attribute, const StreamLocation* stream)
{
    const Arc arc = GetPostedArc(m_simulation, stock, tool.place->GetName(), attribute);
    const auto places = DivideArc(arc, tool.before, *tool.now, GetClosure(step, stream));
    if (!places)
    {
        // The flag is exchanged last, so it is set only when there is something to tell. The log
        // gets one such message per cutter, and none for a partial move or a tool that has stayed
        // where it was.
        if (!step.move.IsPartial() && !AreFramesEqual(tool.before, *tool.now) && !std::exchange(m_hasToldOfArc, true))
            WriteToLog(u"An arc doesn't lead to the end of its move, where the tool now goes straight: move " +
                       misc::ToString(m_simulation.GetPosition().move->GetNciNr()));
        return CutStraight(tool);
    }
    // The places are the ends of the pieces, so the first piece starts where the tool was before.
    // Centre and axis are the same for all of them.
    vxRigidFrame from = tool.before;
    for (const vxRigidFrame& to : *places)
    {
        NoteAddition(tool, from, to, true);
        m_verifier.CircularCut(std::exchange(from, to), to, arc.centre, arc.axis);
    }
}

} // namespace rovan
