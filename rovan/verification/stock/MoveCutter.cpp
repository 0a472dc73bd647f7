#include <rovan/verification/stock/MoveCutter.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/verification/stock/postedarcs.h>
#include <rovan/verification/stock/toolmoves.h>

#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxThreadAttribute.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <utility>

namespace rovan
{

void MoveCutter::Cut(const Step& step, const mkdStockGeometry& stock, const StockTools& tools)
{
    m_hasCutThread = false;
    for (const StockTool& tool : tools.GetAll())
        if (tool.index && tool.now)
            Cut(step, stock, tool);
    (step.hostStart ? m_isWithinHostArc : m_isWithinArc) = step.move.IsSubMove();
}

void MoveCutter::Cut(const Step& step, const mkdStockGeometry& stock, const StockTool& tool)
{
    const vxEnrichedPostedMove& move = FindToolMove(m_simulation, step.move, tool.place->GetName());
    const CutConditions conditions = {.tool = *tool.index,
                                      .isRapid = move.IsRapid(),
                                      .feedRate = move.GetFeedRate(),
                                      .spindleSpeed = move.GetSpindleSpeed(),
                                      .position = step.position,
                                      .comment = step.comment};
    if (const auto* const wire = dynamic_cast<const cadcam::vxWireTool*>(tool.place->GetTool().Get()))
    {
        if (!move.IsRapid()) // else it is cut off, to be threaded at the next start
            m_wires.Cut(conditions, tool.before, *tool.now, wire->GetDiameter());
        return;
    }

    conditions.Tell(m_verifier);
    if (!move.GetExtendedAttributes().empty()) // as few of millions
    {
        const vxConcreteExtendedMoveAttributeRetriever attributes(move.GetExtendedAttributes());
        if (const auto thread = attributes.GetThreadAttribute())
            return CutThread(tool, *thread);
        if (const auto arc = attributes.GetArcAttribute(); arc && FollowsArcs(step))
            return CutArc(step, stock, tool, *arc);
    }
    CutStraight(tool);
}

void MoveCutter::CutStraight(const StockTool& tool)
{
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
    const float margin = tool.layingReach + (isArc ? GetLength(end - start) / 2 : 0);
    way.Inflate({margin, margin, margin});
    m_additions.push_back(way);
}

void MoveCutter::CutThread(const StockTool& tool, const vxThreadAttribute& thread)
{
    m_hasCutThread = true;
    m_verifier.ThreadCut(tool.before,
                         *tool.now,
                         static_cast<float>(thread.GetSecondValue()),
                         static_cast<float>(thread.GetFirstValue()),
                         m_findsGougesAfterFastForward);
}

/// Only whole moves end on their arc: what lies between, the simulation reaches straight. Those of the host are whole.
bool MoveCutter::FollowsArcs(const Step& step) const
{
    if (step.hostStart)
        return true;
    return !step.isPartial && m_simulation.IsMoveBased() && m_simulation.GetStreamMoves().empty() &&
           m_simulation.GetCollisionDetectionParameters().GetMode() !=
               vxRovanCollisionDetectionParameters::Interpolated;
}

/// Of an arc in pieces, none goes all the way round.
ClosedArc MoveCutter::GetClosure(const Step& step) const
{
    if (!step.hostStart)
        return GetPostedClosure(m_simulation, m_isWithinArc);
    if (m_isWithinHostArc || step.move.IsSubMove())
        return {};
    return GetHostClosure(m_simulation, *step.hostStart, step.move);
}

void MoveCutter::CutArc(const Step& step, const mkdStockGeometry& stock, const StockTool& tool,
                        const vxArcAttribute& attribute)
{
    const Arc arc = GetPostedArc(m_simulation, stock, *tool.place, attribute);
    const auto places = DivideArc(arc, tool.before, *tool.now, GetClosure(step));
    if (!places)
    {
        if (!std::exchange(m_hasToldOfArc, true) && !AreFramesEqual(tool.before, *tool.now))
            WriteToLog(u"An arc doesn't lead to the end of its move, where the tool now goes straight: move " +
                       misc::ToString(m_simulation.GetPosition().move->GetNciNr()));
        return CutStraight(tool);
    }
    vxRigidFrame from = tool.before;
    for (const vxRigidFrame& to : *places)
    {
        NoteAddition(tool, from, to, true);
        m_verifier.CircularCut(std::exchange(from, to), to, arc.centre, arc.axis);
    }
}

} // namespace rovan
