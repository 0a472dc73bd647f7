#include <rovan/verification/stock/MoveCutter.h>

#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/verification/stock/toolmoves.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>
#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxThreadAttribute.h>
#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <utility>

namespace rovan
{
namespace
{

misc::vxAutoPointer<vxThreadAttribute> FindThread(const vxEnrichedPostedMove& move)
{
    if (move.GetExtendedAttributes().empty()) // as nearly all of millions
        return {};
    return vxConcreteExtendedMoveAttributeRetriever(move.GetExtendedAttributes()).GetThreadAttribute();
}

} // namespace

bool MoveCutter::CutsWholeArcs(const Step& step) const
{
    return !step.isPartial && m_simulation.IsMoveBased() && m_simulation.GetStreamMoves().empty() &&
           m_simulation.GetCollisionDetectionParameters().GetMode() !=
               vxRovanCollisionDetectionParameters::Interpolated;
}

bool MoveCutter::IsPieceOfArc(const Step& step) const
{
    return step.move.IsSubMove() && !step.move.GetExtendedAttributes().empty() && CutsWholeArcs(step) &&
           vxArcAttributeRetriever(step.move.GetExtendedAttributes()).GetArcAttribute();
}

void MoveCutter::Cut(const Step& step, StockTools& tools)
{
    m_hasCutThread = false;
    for (const StockTool& tool : tools.GetAll())
        if (tool.index && tool.now)
            Cut(step, tool);
}

void MoveCutter::Cut(const Step& step, const StockTool& tool)
{
    const vxEnrichedPostedMove& move = FindToolMove(m_simulation, step.move, tool.place->GetName());
    const CutConditions conditions = {.tool = *tool.index,
                                      .isRapid = move.IsRapid(),
                                      .feedRate = move.GetFeedRate(),
                                      .spindleSpeed = move.GetSpindleSpeed(),
                                      .position = step.position,
                                      .comment = step.comment};
    ++m_cutCount;
    if (const auto* const wire = dynamic_cast<const cadcam::vxWireTool*>(tool.place->GetTool().Get()))
        return m_wires.Cut(conditions, tool.before, *tool.now, wire->GetDiameter());

    conditions.Tell(m_verifier);
    if (const auto thread = FindThread(move))
    {
        m_hasCutThread = true;
        return m_verifier.ThreadCut(tool.before,
                                    *tool.now,
                                    static_cast<float>(thread->GetSecondValue()),
                                    static_cast<float>(thread->GetFirstValue()),
                                    m_findsGougesAfterFastForward);
    }
    vxRigidFrame from = tool.before;
    for (const vxRigidFrame& passed : tool.between)
        m_verifier.Cut(std::exchange(from, passed), passed);
    m_verifier.Cut(from, *tool.now);
}

} // namespace rovan
